/*
 * Describes the hub city as plain data: its floors with their services, stairs and lift, its
 * residents, and its building in the district outside. Floor plans are written on a larger grid,
 * and the builders scale them once, when the module loads. The names of services link places to
 * residents, and the order of floors decides which way stairs lead.
 */
import type { Point, Rect } from '../types/world.ts';

/**
 * A counter or exit on a floor, with its position in scaled tiles.
 */
export interface HubPlace extends Point {
  service: string;
  artKey: string;
}

/**
 * One storey. Sizes and positions are already scaled here, so they can be fractions and must not
 * be scaled again.
 */
export interface HubFloor {
  id: string;
  name: string;
  size: readonly [width: number, height: number];
  style: string;
  services: readonly string[];
  places: readonly HubPlace[];
  /** Floors that stairs lead to from here. */
  stairs: readonly string[];
  /** Floors that the lift serves from here; the roof has none. */
  elevator: readonly string[];
  /**
   * Left out on the roof, where the lift doesn't stop.
   */
  elevatorWall?: { edge: 'north'; x: number; y: number; artKey: string };
  /** Where players arrive on the floor. */
  spawns: Point;
}

export interface HubNpc {
  id: string;
  name: string;
  role: string;
  floor: string;
  /**
   * Names a place on the same floor. Some places, such as the generator and the inn, have no
   * resident.
   */
  service: string;
  art: string;
  dialogueOnly?: boolean;
}

/** Floors are written on a larger grid and scaled down to about four fifths of its area. */
const ACROSS = 0.9;
/**
 * Together with ACROSS this leaves 0.9 × 8/9 = 0.8 of the area. A floor of 24 by 20 becomes 21.6
 * by about 17.8.
 */
const DOWN = 8 / 9;

const scaled = (x: number, y: number): Point => ({ x: x * ACROSS, y: y * DOWN });

/**
 * From the bottom up. Stair directions compare positions in this list, so a new floor must go in
 * at its real height.
 */
export const BANGPHLAT_FLOOR_ORDER: readonly string[] = Object.freeze(['B1', 'G', '2', '3', '4', 'roof']);

/**
 * The roof can be reached by the stairs from floor 4 but not by the lift.
 */
const LIFT_FLOORS = BANGPHLAT_FLOOR_ORDER.filter((id) => id !== 'roof');

/**
 * The picture's key is made from the service's name, so renaming a service also changes the art it
 * asks for.
 */
const place = (service: string, at: Point): HubPlace => ({ service, ...at, artKey: `bangphlat-service-${service}` });

/** `size`, `spawn` and `places` are in tiles of the larger grid. */
function floor(
  id: string,
  name: string,
  style: string,
  size: readonly [number, number],
  spawn: readonly [number, number],
  stairs: readonly string[],
  places: Readonly<Record<string, readonly [number, number]>>,
): HubFloor {
  // The lift wall's offset of 8 is subtracted after scaling: on a floor 28 wide it stands at 25.2
  // - 8 = 17.2.
  const { x: width, y: height } = scaled(...size);
  return {
    id,
    name,
    size: [width, height],
    style,
    services: Object.keys(places),
    places: Object.entries(places).map(([service, at]) => place(service, scaled(...at))),
    stairs,
    elevator: LIFT_FLOORS.filter((other) => other !== id),
    elevatorWall: { edge: 'north', x: width - 8, y: 0, artKey: 'bangphlat-elevator-wall' },
    spawns: scaled(...spawn),
  };
}

/**
 * Built apart from the other floors because it has no lift and holds a single place, the way on to
 * the next area.
 */
function roof(
  name: string,
  style: string,
  size: readonly [number, number],
  spawn: readonly [number, number],
): HubFloor {
  // The exit is placed from the scaled size, so its offsets are in final tiles: a roof of 28 by 22
  // puts it at 21.2 across and about 11.6 down.
  const { x: width, y: height } = scaled(...size);
  return {
    id: 'roof',
    name,
    size: [width, height],
    style,
    services: ['routeBangkokNoi'],
    places: [place('routeBangkokNoi', { x: width - 4, y: height - 8 })],
    stairs: ['4'],
    elevator: [],
    spawns: scaled(...spawn),
  };
}

/**
 * The freeze is shallow, so the floors and rules inside are still shared objects that callers must
 * leave as they are.
 */
export const BANGPHLAT_CITY = Object.freeze({
  id: 'bangphlat-haven',
  name: 'ศูนย์พักพิงบางพลัด',
  levelRange: [11, 20] as const,
  route: ['nonthaburi', 'bangphlat-haven', 'bangkoknoi'],
  exterior: {
    mapId: 'nonthaburi',
    footprint: { x: 47, y: 39, w: 10, h: 8 } satisfies Rect,
    artKey: 'bangphlat-haven-exterior',
    door: { x: 47.5, y: 43 },
    /** Tiles around the door without enemies. */
    spawnClearance: 4,
    note: 'ตึกใหญ่เป็นส่วนหนึ่งของฉากเขต ประตูอยู่บนแนวฐานตึกและเดินเข้าได้จริง',
  },
  rules: { safeZone: true, combat: false, zombieSpawns: 0, independentWarehouse: true },
  floors: [
    floor('B1', 'คลังและเครื่องปั่นไฟ', 'คอนกรีตเทา ท่อเหล็ก แสงเหลืองอุ่น', [24, 20], [12, 12], ['G'], {
      warehouse: [6, 6],
      generator: [18, 6],
    }),
    floor('G', 'โถงผู้รอดชีวิต', 'โถงเพดานสูง กระจกแตกที่ซ่อมไว้ แสงธรรมชาติ', [28, 22], [14, 18], ['B1', '2'], {
      reception: [7, 6],
      market: [13, 11],
      bank: [20, 13],
    }),
    floor('2', 'ชั้นค้าขาย', 'ร้านในอาคารเรียงห่างกัน มีทางเดินกลางกว้าง', [26, 22], [13, 15], ['G', '3'], {
      equipmentShop: [6, 6],
      ammoShop: [19, 6],
      foodShop: [12, 12],
    }),
    floor('3', 'ชั้นช่าง', 'โต๊ะช่าง เครื่องมือและแสงงานสีส้มหม่น', [26, 22], [13, 15], ['2', '4'], {
      crafting: [6, 6],
      enhancement: [19, 6],
      salvage: [12, 12],
    }),
    floor('4', 'ชั้นพักฟื้น', 'ห้องแพทย์และที่พัก กระจกมองออกไปยังเมือง', [24, 20], [12, 13], ['3', 'roof'], {
      clinic: [6, 6],
      inn: [17, 6],
    }),
    roof('ดาดฟ้าตึกจุดเซฟ', 'ลมแม่น้ำ ป้ายสัญญาณและบันไดหนีไฟ', [28, 22], [14, 15]),
  ],
});

/** An id is shared by the NPC's world object, conversation and portrait. */
// prettier-ignore
const NPC_ROWS: readonly (readonly [id: string, name: string, role: string, floor: string, service: string, art: string])[] = [
  ['bank', 'วริน', 'ฝาก–ถอนทองและเพชร', 'G', 'bank', 'หญิงสวมแว่น เสื้อเชิ้ตเทา พกสมุดบัญชี'],
  ['market', 'ธาม', 'ตลาดร่วมประเวศ · ซื้อ–ฝากขาย', 'G', 'market', 'ชายหนุ่มผมยาวรวบ เสื้อกั๊กผ้าใบ สะพายถุงสินค้า'],
  ['salvage', 'ช่างกร', 'ย่อยอุปกรณ์คืนวัสดุ', '3', 'salvage', 'ชายร่างใหญ่ ผ้ากันเปื้อนหนัง ถุงมือหนา'],
  ['nida', 'นิดา', 'ตั้งจุดเซฟ · แนะนำบริการ', 'G', 'reception', 'หญิงผมสั้น เสื้อเจ้าหน้าที่สีน้ำเงิน ป้ายชื่อที่อก'],
  ['tee', 'ตี๋', 'ผู้ดูแลเสบียง · พูดคุย', 'B1', 'warehouse', 'ชายวัยรุ่น หมวกแก๊ป เสื้อยืดเปื้อนฝุ่นลัง'],
  ['fon', 'ฝน', 'แบบคราฟอุปกรณ์ · รับซื้อของ', '2', 'equipmentShop', 'หญิงผมหางม้า เสื้อช่างสีเขียว ม้วนแบบใต้แขน'],
  ['kit', 'กิต', 'ซื้อกระสุน · ขายของ', '2', 'ammoShop', 'ชายผอม เสื้อกั๊กกระเป๋าเยอะ เข็มขัดกระสุน'],
  ['maeoy', 'แม่อ้อย', 'อาหารบัฟ · เสบียง · ขายของ', '2', 'foodShop', 'หญิงวัยกลางคน ผ้ากันเปื้อนลายดอก ทัพพีในมือ'],
  ['pat', 'ภัทร', 'คราฟอุปกรณ์และวัสดุ', '3', 'crafting', 'ชายไว้เครา เสื้อพับแขน สายวัดคล้องคอ'],
  ['mook', 'ศิลา', 'ซ่อม · ตีบ\u2060วก Lv.11–20', '3', 'enhancement', 'ชายผิวเข้ม แว่นช่างบนหน้าผาก ค้อนคู่มือ'],
  ['doctor', 'หมออร', 'ซื้อยาและเซรุ่ม', '4', 'clinic', 'หญิงเสื้อกาวน์ขาว หูฟังแพทย์คล้องคอ'],
  ['watch', 'ลุงวิธาน', 'ทางลงชุมชนบางพลัด', 'roof', 'routeBangkokNoi', 'ชายสูงวัย เสื้อกันลม กล้องส่องทางไกล'],
];

/**
 * Ids get a common prefix, so the row "bank" becomes npc-bangphlat-bank. The flag dialogueOnly is
 * absent, not false, for residents other than "tee".
 */
export const BANGPHLAT_NPCS: readonly HubNpc[] = Object.freeze(
  NPC_ROWS.map(([id, name, role, floor, service, art]) => ({
    id: `npc-bangphlat-${id}`,
    name,
    role,
    floor,
    service,
    art,
    ...(id === 'tee' && { dialogueOnly: true }),
  })),
);

/**
 * The same floor twice counts as down. An id that isn't in the order has position -1 and so ranks
 * below B1.
 */
export const bangphlatStairDirection = (from: string, to: string): 'up' | 'down' =>
  BANGPHLAT_FLOOR_ORDER.indexOf(to) > BANGPHLAT_FLOOR_ORDER.indexOf(from) ? 'up' : 'down';

/** All stairs stand along the west wall, those that lead down near its south end. */
export function bangphlatStairPoint({ id, size: [, height] }: HubFloor, to: string): Point {
  // On floor G, about 19.6 high, the stairs to B1 stand at y 15.6 and those to floor 2 at 9.8. Two
  // stairs in the same direction would share one point, so a floor can have one of each.
  return { x: 2.4, y: bangphlatStairDirection(id, to) === 'down' ? height - 4 : height / 2 };
}
