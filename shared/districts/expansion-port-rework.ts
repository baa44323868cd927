/*
 * Describes the rebuilt port as plain data: size, colours, gates, arenas, water, roads, buildings
 * and props. All positions share one grid of 52 by 42 tiles, so the parts have to be moved with
 * regard to each other. For example, a building at y 32 is 6 high and ends at 38, where the water
 * starts. The freeze covers the outer object only; the nested arrays and objects can still be
 * changed.
 */
import { rect } from './footprint.ts';
import type { ArtBuilding } from './footprint.ts';

/**
 * Each building takes 7 by 6 tiles, which just fits between the roads: one at x 31 begins where
 * the road from 27 with width 4 ends.
 */
const building = (x: number, y: number, artKey: string, label: string): ArtBuilding => ({
  x,
  y,
  w: 7,
  h: 6,
  artKey,
  label,
});

/**
 * Cargo piles carry no size of their own, and only the label tells them apart.
 */
const cargo = (x: number, y: number, label: string) => ({ x, y, artKey: 'port-cargo-pile', label });

/** The old port, rebuilt as the gateway to the districts beyond it. */
export const EXPANSION_PORT_REWORK = Object.freeze({
  id: 'port',
  name: 'คลองเตย · ท่าเรือใหม่',
  size: [52, 42] as const,
  levels: [9, 10] as const,
  mood: 'โกดังศุลกากร เครน ลานตู้ และริมน้ำ; ถนนขนส่งกว้างต่อถึงด่านลานคลองสาน',
  palette: { ground: '#343f3d', road: '#455053', water: '#255057', ambient: '#d2a16e' },
  /** Where the gate from Khlong Toei stands on the larger map. */
  entrance: { edge: 'east', at: { x: 51.2, y: 27 }, from: 'khlongtoei' } as const,
  storyExit: { edge: 'west', at: { x: 0.8, y: 30 }, to: 'latkrabang', gateId: 'port-latkrabang-blockade' } as const,
  bossArena: { x: 11, y: 17, w: 25, h: 10, label: 'ลานราชาเชื้อท่าเรือ' },
  sewerArena: { x: 4, y: 30, w: 9, h: 7, label: 'ทางระบายน้ำ' },
  water: rect([0, 38, 52, 4]),
  roads: [rect([0, 10, 52, 5]), rect([0, 27, 52, 4]), rect([11, 0, 4, 42]), rect([27, 0, 4, 42]), rect([39, 0, 4, 42])],
  buildings: [
    building(3, 3, 'port-customs-office', 'ด่านศุลกากร'),
    building(17, 3, 'port-container-depot', 'ลานตู้สินค้าเหนือ'),
    building(31, 3, 'port-crane-control', 'ห้องควบคุมเครน'),
    building(44, 3, 'port-customs-office', 'สำนักงานท่าเรือ'),
    building(3, 16, 'port-radio-relay', 'สถานีวิทยุ'),
    building(44, 19, 'port-container-depot', 'คลังส่งออก'),
    building(17, 32, 'port-container-depot', 'คลังริมน้ำ'),
    building(31, 32, 'port-customs-office', 'โรงตรวจสินค้า'),
    building(44, 32, 'port-crane-control', 'หอเครนใต้'),
  ],
  props: [
    cargo(37, 21, 'ตู้ขนส่ง'),
    cargo(26.6, 6, 'ตู้รอตรวจ'),
    cargo(26.6, 35, 'ตู้ส่งออก'),
    cargo(7.5, 25, 'ลานกักกันตู้ติดเชื้อ'),
  ],
});
