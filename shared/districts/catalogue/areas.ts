/*
 * Turns compact rows into the map data of six districts: a list of areas and, by district id, a
 * layout with buildings, roads and one open space. All of it is built once, while the module
 * loads. The area list comes first; then each area's id and size go through `layout`, which joins
 * the tables of blocks, landmarks, roads and open spaces. Those tables share the district id as
 * their key, so a new district needs an entry in each of them as well as an area row.
 */
import type { Rect } from '../../types/world.ts';
import { rect } from '../footprint.ts';
import type { ArtBuilding, Box } from '../footprint.ts';

/** Permanent map ids. `name` is what players read; it may name another place than the id does. */
export type DistrictId = 'latkrabang' | 'bangkhen' | 'donmueang' | 'rangsit' | 'pathumthani' | 'nonthaburi';

export interface ExpansionArea {
  id: string;
  name: string;
  /**
   * First and last level, both included. The ordinary enemies of a district span exactly this
   * range, and neighbouring districts share at least one level. A boss may lie outside it:
   * latkrabang has 11 to 13 and a boss of level 14.
   */
  levels: readonly [number, number];
  /**
   * Width, then height, the order in which `layout` unpacks them.
   */
  size: readonly [number, number];
  /** Enemies that live here at once. */
  population: number;
  theme: string;
}

export interface DistrictLayout {
  width: number;
  height: number;
  buildings: readonly ArtBuilding[];
  roads: readonly Rect[];
  /** Ground without buildings, for the district's bosses. */
  openSpace: Rect & { label: string };
}

/** In the order in which the road passes them. */
// prettier-ignore
const AREA_ROWS: readonly [DistrictId, string, readonly [number, number], readonly [number, number], number, string][] = [
  ['latkrabang', 'ลานคลองสาน', [11, 13], [56, 44], 11, 'คลังขนส่งและทางยกระดับ'],
  ['bangkhen', 'หอพักธนบุรี', [12, 15], [58, 46], 13, 'มหาวิทยาลัยและแฟลต'],
  ['donmueang', 'อู่ธนบุรี', [14, 17], [60, 48], 15, 'สนามบินและโรงเก็บเครื่องบิน'],
  ['rangsit', 'ตลาดบางกอกน้อย', [16, 18], [62, 50], 17, 'ห้าง ถนนใหญ่และคลอง'],
  ['pathumthani', 'โรงงานบางพลัด', [18, 19], [64, 52], 19, 'นิคมอุตสาหกรรมริมแม่น้ำ'],
  ['nonthaburi', 'ตึกบางพลัด', [19, 20], [66, 54], 21, 'แนวตึกสูง สถานีรถไฟฟ้า และด่านเข้าสู่มหานคร'],
];

/**
 * The freeze is shallow: it fixes the list, not the objects in it or the `levels` and `size`
 * tuples, which are the same arrays as in the rows.
 */
export const EXPANSION_AREAS: readonly (ExpansionArea & { id: DistrictId })[] = Object.freeze(
  AREA_ROWS.map(([id, name, levels, size, population, theme]) => ({ id, name, levels, size, population, theme })),
);

/** Label and art key of the three kinds of building in each district. */
// prettier-ignore
const LANDMARKS: Record<DistrictId, readonly [Landmark, Landmark, Landmark]> = {
  latkrabang: [['คลังขนส่ง', 'latkrabang-freight-terminal'], ['สำนักงานลานตู้', 'latkrabang-cargo-office'], ['อู่รถบรรทุก', 'latkrabang-truck-garage']],
  bangkhen: [['อาคารเรียน', 'bangkhen-university'], ['หอพัก', 'bangkhen-dorm'], ['โรงอาหาร', 'bangkhen-canteen']],
  donmueang: [['โรงเก็บเครื่องบิน', 'donmueang-hangar'], ['อาคารผู้โดยสาร', 'donmueang-terminal'], ['อาคารภาคพื้น', 'donmueang-ground-ops']],
  rangsit: [['ห้างร้าง', 'rangsit-mall'], ['ท่ารถ', 'rangsit-bus-station'], ['ตึกแถวริมคลอง', 'rangsit-canal-shophouse']],
  pathumthani: [['โรงงาน', 'pathumthani-factory'], ['สำนักงานนิคม', 'pathumthani-industrial-office'], ['คลังริมแม่น้ำ', 'pathumthani-river-warehouse']],
  nonthaburi: [['ศูนย์ราชการ', 'nonthaburi-civic'], ['สถานีรถไฟฟ้า', 'nonthaburi-metro-station'], ['อาคารศาล', 'nonthaburi-court']],
};
/**
 * A block's third number picks one of its district's three landmarks by position, so reordering a
 * district's landmarks changes which buildings stand on its map.
 */
type Landmark = readonly [label: string, artKey: string];

/** x, y and landmark of each block. They leave one large open space. */
// prettier-ignore
const DISTRICT_BLOCKS: Record<DistrictId, readonly (readonly [number, number, 0 | 1 | 2])[]> = {
  latkrabang: [[3, 3, 0], [17, 3, 1], [31, 3, 2], [45, 3, 0], [3, 18, 2], [17, 18, 0], [3, 33, 1], [17, 33, 2], [31, 33, 0], [45, 35, 1]],
  bangkhen: [[4, 3, 0], [18, 3, 1], [32, 3, 0], [46, 3, 1], [4, 19, 2], [46, 19, 2], [4, 35, 1], [18, 35, 0], [32, 35, 1], [46, 35, 0]],
  donmueang: [[3, 3, 0], [17, 3, 2], [31, 3, 1], [47, 3, 0], [3, 20, 2], [47, 20, 1], [3, 38, 0], [17, 38, 2], [31, 38, 1], [47, 38, 0]],
  rangsit: [[3, 3, 0], [18, 3, 1], [33, 3, 2], [48, 3, 0], [3, 20, 2], [48, 20, 1], [3, 39, 1], [18, 39, 0], [33, 39, 2], [48, 39, 1]],
  pathumthani: [[3, 3, 0], [18, 3, 1], [33, 3, 2], [47, 3, 0], [3, 21, 2], [47, 21, 2], [3, 40, 1], [18, 40, 0], [33, 40, 2], [47, 40, 1]],
  nonthaburi: [[3, 3, 0], [18, 3, 1], [33, 3, 2], [48, 3, 0], [3, 21, 1], [48, 21, 1], [3, 42, 2], [18, 42, 0], [33, 42, 1]],
};

// prettier-ignore
const DISTRICT_ROADS: Record<DistrictId, readonly Box[]> = {
  latkrabang: [[0, 11, 56, 5], [0, 26, 56, 5], [11, 0, 5, 44], [25, 0, 5, 44], [39, 0, 5, 44]],
  bangkhen: [[0, 12, 58, 4], [0, 30, 58, 4], [12, 0, 4, 46], [42, 0, 4, 46]],
  donmueang: [[0, 12, 60, 5], [0, 30, 60, 5], [12, 0, 4, 48], [42, 0, 4, 48]],
  rangsit: [[0, 12, 62, 5], [0, 31, 62, 5], [13, 0, 4, 50], [43, 0, 4, 50]],
  pathumthani: [[0, 12, 64, 5], [0, 31, 64, 5], [12, 0, 5, 52], [42, 0, 5, 52]],
  nonthaburi: [[0, 12, 66, 5], [0, 29, 66, 4], [12, 0, 5, 54], [42, 0, 5, 54]],
};

/**
 * x, y, width, height and label. No block of the same district reaches into its rectangle, but a
 * road may: in latkrabang the space spans x 31 to 52, and the road from x 39 to 44 crosses it.
 */
const OPEN_SPACES: Record<DistrictId, readonly [...Box, string]> = {
  latkrabang: [31, 17, 21, 9, 'ลานโหลดสินค้า'],
  bangkhen: [14, 16, 30, 14, 'สนามกลางมหาวิทยาลัย'],
  donmueang: [13, 18, 34, 12, 'ลานเครื่องบิน'],
  rangsit: [16, 18, 27, 13, 'ลานหน้าห้าง'],
  pathumthani: [16, 17, 29, 14, 'ลานนิคม'],
  nonthaburi: [16, 17, 28, 14, 'ลานศูนย์ราชการ'],
};

/**
 * Has to stay below the tables, because `layout` reads them as soon as this statement runs.
 * `layout` itself may come later, since function declarations are hoisted.
 */
export const EXPANSION_LAYOUTS: Readonly<Record<DistrictId, DistrictLayout>> = Object.freeze(
  Object.fromEntries(EXPANSION_AREAS.map((area) => [area.id, layout(area.id, area.size)])) as Record<
    DistrictId,
    DistrictLayout
  >,
);

function layout(id: DistrictId, [width, height]: readonly [number, number]): DistrictLayout {
  const [x, y, w, h, label] = OPEN_SPACES[id];
  return {
    width,
    height,
    buildings: DISTRICT_BLOCKS[id].map(([x, y, kind]) => {
      // `x`, `y` and `label` in this callback hide the outer ones, which belong to the open space.
      // In latkrabang, [17, 3, 1] gives a building at 17, 3 with the second landmark,
      // 'latkrabang-cargo-office'.
      const [label, artKey] = LANDMARKS[id][kind];
      // Every building has the same footprint, and the blocks are spaced for it: in latkrabang the
      // one at x 17 ends at 24, one unit before the road at 25.
      return { x, y, w: 7, h: 6, label, artKey };
    }),
    roads: DISTRICT_ROADS[id].map(rect),
    openSpace: { x, y, w, h, label },
  };
}
