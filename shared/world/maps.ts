import { type Box, rect } from '../districts/footprint.ts';
import type { MapBuilding, MapPalette, MapProp, MapRecord, ZoneId } from '../types/world.ts';

type Building = readonly [
  x: number,
  y: number,
  w: number,
  h: number,
  style: string,
  label?: string,
  more?: Partial<MapBuilding>,
];

export const building = ([x, y, w, h, style, label = '', more]: Building): MapBuilding => ({
  x,
  y,
  w,
  h,
  style,
  label,
  ...more,
});

const prop = ([x, y]: readonly [number, number]): MapProp => ({ x, y });

interface Place {
  label: string;
  zone: ZoneId;
  size: readonly [width: number, height: number];
  levels: [number, number];
  description: string;
  buildings: readonly Building[];
  roads: readonly Box[];
  props?: readonly (readonly [number, number])[];
  palette: readonly [road: string, ground: string, ambient: string];
}

export const palette = ([road, ground, ambient]: Place['palette']): MapPalette => ({ road, ground, ambient });

export const place = (id: string, { label, zone, size, levels, description, ...ground }: Place): MapRecord => ({
  id,
  label,
  zone,
  width: size[0],
  height: size[1],
  description,
  levelRange: levels,
  buildings: ground.buildings.map(building),
  roads: ground.roads.map(rect),
  props: (ground.props ?? []).map(prop),
  palette: palette(ground.palette),
  tileWidth: 72,
  tileHeight: 36,
});

const town = (): Place => ({
  label: 'เมืองประเวศ',
  zone: 'safe',
  size: [34, 28],
  levels: [1, 5],
  description: 'เมืองประเวศ · เมืองกำแพงกันซอมบี้ / ตลาดผู้เล่น / ที่พักและบริการ',
  // Only append: doors, art and services refer to buildings by index.
  buildings: [
    [2, 2, 5, 3, 'shelter', 'ศูนย์บัญชาการ'],
    [2, 10, 4, 3, 'clinic', 'หน่วยแพทย์', { service: 'pharmacy-entry' }],
    [12, 2, 4, 3, 'shelter', 'บ้านพักแสงอรุณ', { service: 'inn-entry' }],
    [13.5, 13, 5.5, 4, 'shop', 'ร้านกะเพราป้ามาลี', { service: 'restaurant', collision: rect([14.7, 15.15, 3.1, 1.35]) }],
    [2, 16, 3, 2, 'shelter', 'โรงคราฟช่างเอก', { service: 'workshop-entry' }],
    [17, 2, 3, 3, 'shop', 'สหกรณ์ชุมชน', { service: 'shop-entry' }],
    [24, 2, 4, 3, 'shop', 'ร้านสัตว์เลี้ยงพี่แก้ว', { service: 'petShop-entry' }],
    [13.2, 22, 4.8, 2.2, 'shop', 'อู่ช่างบอย', { service: 'garage-entry' }],
  ],
  roads: [
    [0, 6, 22, 3],
    [8, 0, 4, 20],
    [11, 10, 11, 3],
    [0, 14, 12, 2],
    [20, 6, 14, 3],
    [23, 9, 4, 17],
    [11, 19, 20, 3],
  ],
  palette: ['#55513bc2', '#435039c0', '#75633308'],
});

const street = (): Place => ({
  label: 'ถนนร้าง · ประเวศ',
  zone: 'pve',
  size: [32, 28],
  levels: [1, 2],
  description: 'ถนนสายหลัก · ซอมบี้เคลื่อนที่ช้า · ประตูสู่ย่านอื่น',
  buildings: [
    [2, 2, 5, 3, 'ruin'],
    [9, 2, 3, 3, 'shop'],
    [19, 2, 5, 3, 'ruin'],
    [2, 11, 5, 4, 'ruin'],
    [22, 11, 5, 4, 'shop'],
    [3, 21, 5, 4, 'shop'],
    [19, 21, 5, 4, 'ruin'],
    [27, 21, 3, 4, 'ruin'],
  ],
  roads: [
    [0, 6, 32, 4],
    [12, 0, 6, 28],
    [0, 17, 32, 3],
    [24, 19, 3, 9],
  ],
  props: [
    [20, 7.5],
    [13, 19],
    [27, 18],
  ],
  palette: ['#182325c4', '#303932a6', '#091b1920'],
});

const hospital = (): Place => ({
  label: 'ประเวศ · โรงพยาบาลร้าง',
  zone: 'pve',
  size: [26, 24],
  levels: [3, 4],
  description: 'ลานโรงพยาบาล · ค้นหาเวชภัณฑ์แล้วกลับศูนย์พักพิง',
  buildings: [
    [3, 2, 7, 5, 'hospital', 'อาคารผู้ป่วย'],
    [16, 2, 6, 5, 'hospital', 'อาคารฉุกเฉิน'],
    [3, 15, 5, 4, 'clinic', 'ห้องเก็บยา'],
    [18, 16, 5, 4, 'ruin'],
  ],
  roads: [
    [10, 0, 6, 24],
    [0, 9, 26, 5],
  ],
  props: [[19, 11]],
  palette: ['#202f35c8', '#344247af', '#12334225'],
});

/** The old market; the canal district changes its layout. */
const market = (): Place => ({
  label: 'ตลาดร้าง · ดอกไม้',
  zone: 'pve',
  size: [28, 24],
  levels: [2, 3],
  description: 'ตรอกตลาดเก่า · แหล่งเสบียงในย่านที่เงียบงัน',
  buildings: [
    [2, 2, 3, 3, 'shop', 'ร้านชำ'],
    [9, 2, 3, 3, 'shelter'],
    [16, 2, 3, 3, 'shop'],
    [22, 2, 3, 3, 'ruin'],
    [2, 13, 3, 3, 'shop'],
    [9, 13, 3, 3, 'ruin'],
    [16, 13, 3, 3, 'shop'],
    [22, 13, 3, 3, 'shelter'],
  ],
  roads: [
    [0, 6, 28, 5],
    [5, 0, 3, 24],
    [19, 0, 3, 24],
    [0, 18, 28, 3],
    [13, 0, 3, 7],
  ],
  props: [
    [17, 8],
    [20, 19],
  ],
  palette: ['#342c21c5', '#504535b4', '#422a101b'],
});

const QUARANTINE_LEVELS: [number, number] = [4, 5];

const quarantine = (): Place => ({
  label: 'ดอกไม้ · เขตกักกัน',
  zone: 'pve',
  size: [30, 26],
  levels: QUARANTINE_LEVELS,
  description: `PvE ระดับ ${QUARANTINE_LEVELS.join('–')} · ผู้ติดเชื้อร่างใหญ่ · ผู้เล่นช่วยกันต่อสู้`,
  buildings: [
    [2, 2, 5, 4, 'warehouse', 'แนวกักกัน'],
    [13, 2, 5, 4, 'ruin'],
    [23, 2, 4, 4, 'ruin'],
    [2, 13, 5, 5, 'ruin'],
    [13, 13, 4, 4, 'warehouse'],
    [23, 16, 4, 5, 'ruin'],
  ],
  roads: [
    [0, 8, 30, 4],
    [8, 0, 4, 26],
    [19, 0, 3, 26],
  ],
  props: [
    [16, 9],
    [21, 20],
  ],
  palette: ['#2e2021c8', '#43352eae', '#41180f22'],
});

export interface WesternDistrict {
  id: string;
  label: string;
  levels: [number, number];
  description: string;
  ground: string;
}

type District = [id: string, label: string, levels: [number, number], description: string, ground: string];

/** The districts along the road west. A district's index decides its first enemies. */
export const WESTERN_DISTRICTS: readonly WesternDistrict[] = (
  [
    ['suanluang', 'สวนหลวง · ชุมชนริมคลอง', [6, 6], 'ซอยริมคลองและชุมชนร้าง', '#354539b8'],
    ['onnut', 'อ่อนนุช · ตลาดเก่า', [6, 7], 'ตลาดเก่าและโกดังเสบียง', '#4a4230b8'],
    ['phrakhanong', 'พระโขนง · สถานีขนส่ง', [7, 8], 'สถานีขนส่งและถนนที่ถูกปิด', '#344445b8'],
    ['khlongtoei', 'คลองเตย · ย่านโกดัง', [8, 9], 'โกดังร้างและแนวกักกัน', '#4a3830b8'],
    ['port', 'คลองเตย · ท่าเรือ', [9, 10], 'ท่าเรือและคลังสินค้าปลายทาง', '#2f4248b8'],
  ] satisfies District[]
).map(([id, label, levels, description, ground]) => ({ id, label, levels, description, ground }));

const district = ({ label, levels, description, ground }: WesternDistrict, index: number): Place => ({
  label,
  zone: 'pve',
  size: [44, 36],
  levels: [...levels],
  description: `${description} · ร่วมมือกันสำรวจ`,
  buildings: [
    [3, 3, 5 + 0.3 * index, 5, 'shop', label.split(' · ')[0]],
    [16, 3, 6, 5, 'ruin'],
    [31, 3, 7, 5, 'warehouse'],
    [3, 17, 6, 5, 'ruin'],
    [16, 17, 6, 5, 'shop'],
    [31, 17, 7, 5, 'warehouse'],
    [3, 28, 6, 5, 'shop'],
    [16, 28, 6, 5, 'ruin'],
    [31, 28, 7, 5, 'warehouse'],
  ],
  roads: [
    [0, 10, 44, 5],
    [0, 24, 44, 3],
    [11, 0, 4, 36],
    [25, 0, 4, 36],
    [40, 0, 3, 36],
  ],
  props: [
    [20, 12],
    [33, 25],
    [12, 30],
  ],
  palette: ['#263032c4', ground, '#12232818'],
});

/** The ten oldest maps, in the order shown to players. */
export const outdoorMaps = (): Record<string, MapRecord> =>
  Object.fromEntries(
    [
      place('shelter', town()),
      place('street', street()),
      place('hospital', hospital()),
      place('market', market()),
      place('quarantine', quarantine()),
      ...WESTERN_DISTRICTS.map((row, index) => place(row.id, district(row, index))),
    ].map((map) => [map.id, map]),
  );
