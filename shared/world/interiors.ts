import type { InteriorRecord, MapBuilding, MapRecord } from '../types/world.ts';
import { rect } from '../districts/footprint.ts';
import { building, palette, place } from './maps.ts';
import { assign } from '../kit/assign.ts';

type Row = [
  id: string,
  label: string,
  npc: string,
  door: [number, number],
  returnAt: [number, number],
  furniture: 'counter' | 'bed' | 'table',
  outdoor?: true,
];

const ROWS: readonly Row[] = [
  ['petShop', 'ร้านสัตว์เลี้ยงพี่แก้ว', 'พี่แก้ว · ผู้ดูแลสัตว์', [25.5, 5.8], [25.5, 7], 'counter'],
  ['inn', 'บ้านพักแสงอรุณ', 'พี่อรุณ · เจ้าของที่พัก', [13.5, 5.8], [13.5, 7], 'bed'],
  ['restaurant', 'ร้านกะเพราป้ามาลี', 'ป้ามาลี · แม่ครัว', [15.8, 17.2], [12, 14.5], 'table', true],
  ['shop', 'สหกรณ์ชุมชน', 'ลุงชัย · พ่อค้า', [18.5, 5.8], [18.5, 7], 'counter'],
  ['pharmacy', 'ร้านยาชุมชน', 'เภสัชเมย์', [4, 13.8], [5.5, 14.5], 'counter'],
  ['workshop', 'โรงคราฟช่างเอก', 'ช่างเอก', [5.8, 17], [7, 17], 'counter'],
  ['garage', 'อู่ยานพาหนะ', 'ช่างบอย · ช่างรถ', [18.8, 23.2], [19.4, 23.2], 'counter', true],
];

/** The town's buildings by service. Outdoor ones serve at their door. */
export const townInteriors = (): Record<string, InteriorRecord> =>
  Object.fromEntries(
    ROWS.map(([id, label, npc, door, returnAt, furniture, outdoor]) => [
      id,
      { label, npc, door, returnAt, furniture, outdoor },
    ]),
  );

export const insideOf = (id: string): string => `${id}-inside`;

/** A plain room with two pieces of furniture; most rooms are changed later. */
export const interiorMap = (id: string, { label, npc, furniture: sprite, outdoor }: InteriorRecord): MapRecord => ({
  ...place(insideOf(id), {
    label: `${label} · ภายใน`,
    zone: 'safe',
    size: [12, 11],
    levels: [1, 5],
    description: `พื้นที่ภายในอาคาร · พูดคุยกับ ${npc}`,
    buildings: [
      [1.2, 1.2, 2, 2, 'furniture', '', { sprite }],
      [8.2, 2, 2, 2, 'furniture', '', { sprite }],
    ],
    roads: [
      [4, 0, 4, 11],
      [0, 5, 12, 3],
    ],
    palette: ['#84725780', '#534b36a0', '#59431d0b'],
  }),
  indoor: true,
  legacy: outdoor,
  parent: 'shelter',
});

const furniture = (
  x: number,
  y: number,
  w: number,
  h: number,
  sprite: string,
  displayWidth: number,
  more?: Partial<MapBuilding>,
): MapBuilding => building([x, y, w, h, 'furniture', '', { sprite, displayWidth, ...more }]);

/** Four counters with free ground in front. */
export const refitWorkshop = (workshop: MapRecord): MapRecord =>
  assign(workshop, {
    width: 16,
    height: 14,
    exitAt: [8, 12.5],
    buildings: [
      furniture(1.35, 4.2, 2.6, 1.6, 'workshop.stone-rack', 158),
      furniture(6.45, 1.05, 2.6, 1.85, 'workshop.forge', 168),
      furniture(11.75, 4.15, 2.65, 1.7, 'workshop.repair-bench', 154),
      furniture(2.15, 8.45, 2.6, 1.9, 'workshop.salvage-station', 162),
    ],
    roads: [rect([6.2, 3.2, 3.6, 10.8]), rect([3.7, 5.8, 9.1, 2.2]), rect([4.3, 9.3, 6.8, 1.7])],
    palette: palette(['#74624d77', '#473d329c', '#bf802514']),
    workshopRenovation: true,
  } satisfies Partial<MapRecord>);

/** Narrow desks, which leave room in front of the pharmacists. */
export const refitPharmacy = (pharmacy: MapRecord): MapRecord =>
  assign(pharmacy, {
    buildings: [
      furniture(1.1, 1.35, 2.1, 1.25, 'clinic.medicine-cabinet', 90),
      furniture(8.7, 1.4, 2.15, 1.25, 'clinic.medicine-cabinet', 90),
      furniture(5.05, 4.42, 1.9, 0.68, 'clinic.may-desk', 100),
      furniture(7.0, 3.85, 1.6, 0.65, 'clinic.may-desk', 100, {
        id: 'pharmacy-crafter-desk',
        label: 'โต๊ะปรุงยาเภสัชก้อง',
      }),
      furniture(8.75, 6.55, 2.0, 1.15, 'clinic.exam-bed', 122),
    ],
    roads: [rect([4.35, 5.2, 3.3, 5.8]), rect([2.7, 5.5, 6.5, 2.3])],
    palette: palette(['#c5c9af3d', '#e8e3c626', '#91a88a08']),
    pharmacyRenovation: true,
  } satisfies Partial<MapRecord>);
