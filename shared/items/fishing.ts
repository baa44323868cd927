/*
 * Gathers the data of the fishing place: keeper, spots, pond, items and the rules of reeling in.
 * It also passes on the exports of the fish and mastery modules, so importers can take them from
 * here. The fish items are built from the fish catalog at load, so a species added there gets its
 * item, rarity and description without an entry here.
 */
import type { ItemDefinition } from '../types/item.ts';
import type { Rect, WorldObject } from '../types/world.ts';
import { FISH_CATALOG, FISH_GROUPS, fishChance } from './fishing-fish.ts';

export * from './fishing-fish.ts';
export * from './fishing-mastery.ts';

/**
 * The label and action here and on the spots are also checked by the English test, so a changed
 * text needs its row in an .en.txt file.
 */
export const FISHING_KEEPER = Object.freeze<WorldObject>({
  id: 'fishing-keeper',
  mapId: 'shelter',
  x: 29.5,
  y: 19.7,
  label: 'ลุงชื่น · ร้านเบ็ด · ขายปลา',
  name: 'ลุงชื่น',
  kind: 'fishing',
  npc: true,
  skinId: 'fishing-keeper-v1',
  facing: Math.PI / 4,
  action: 'ซื้อเบ็ด / เหยื่อ / ขายปลา',
});

export const FISHING_SPOT = Object.freeze<WorldObject>({
  id: 'fishing-spot',
  mapId: 'shelter',
  x: 31.2,
  y: 19.6,
  label: 'ท่าน้ำลุงชื่น',
  kind: 'fishing',
  action: 'ตกปลา',
});

/**
 * The order of the spreads matters: a place may replace the id and position, but label and action
 * come last and cannot be overridden by it. Map and kind carry over from FISHING_SPOT.
 */
const spot = (number: number, place: Partial<WorldObject> = {}): Readonly<WorldObject> =>
  Object.freeze({ ...FISHING_SPOT, ...place, label: `จุดตกปลา ${number}`, action: 'ใช้เบ็ดตกปลา' });

/**
 * The first spot shares the id and position of FISHING_SPOT; the others bring their own.
 */
export const FISHING_SPOTS = Object.freeze<readonly Readonly<WorldObject>[]>([
  spot(1),
  spot(2, { id: 'fishing-spot-west', x: 22.6, y: 22 }),
  spot(3, { id: 'fishing-spot-north', x: 26, y: 19.6 }),
  spot(4, { id: 'fishing-spot-west-lower', x: 22.6, y: 25 }),
]);

/**
 * Covers x 23 to 34 and y 20 to 28, so the spots at x 22.6 or y 19.6 lie just outside its edge.
 */
export const POND = Object.freeze<Rect>({ x: 23, y: 20, w: 11, h: 8 });

/** Most fish in one bag slot. */
export const FISH_STACK_LIMIT = 100;

/** Rod, bait and fish at the keeper's prices, before the economy's factor. */
export const FISHING_ITEMS = Object.freeze<Record<string, ItemDefinition>>({
  fishingRod: {
    name: 'เบ็ดไม้ไผ่ธรรมดา',
    kind: 'material',
    weight: 500,
    price: 120,
    icon: 'fishingRod',
    description: `ใช้ตกปลาริมบ่อ ${Object.keys(FISH_CATALOG).length} ชนิด · ไม่ต้องสวมเป็นอาวุธ`,
  },
  fishingBait: {
    name: 'เหยื่อไส้เดือน',
    kind: 'material',
    weight: 10,
    price: 3,
    icon: 'fishingBait',
    description: 'ใช้ 1 ชิ้นเมื่อเลือกใส่เหยื่อ แม้ปลาหลุดหรือสายขาด',
  },
  ...Object.fromEntries(
    Object.values(FISH_CATALOG).map(({ id, name, group, price }) => [
      id,
      {
        name,
        kind: 'material',
        weight: 0,
        price,
        icon: id,
        fishTier: group,
        rarity: FISH_GROUPS[group].rarity,
        description: `ปลาระดับ${FISH_GROUPS[group].label}จากบ่อประเวศ · ไม่นับน้ำหนักสัมภาระ · ซ้อนได้ ${FISH_STACK_LIMIT} ตัวต่อช่อง · โอกาส ${fishChance(id)}% เมื่อใส่เหยื่อและตกสำเร็จ · ขายให้ลุงชื่น ${price} เหรียญ`,
      } satisfies ItemDefinition,
    ]),
  ),
});

/** Rhythm and length of reeling in ms, the progress that lands a fish, and the cost of a cast. */
export const FISHING_RULES = Object.freeze({
  minInterval: 260,
  comfortableInterval: 450,
  maxInterval: 950,
  duration: 20_000,
  target: 100,
  hungerPerCast: 1,
  fatiguePerCast: 1,
});

/** Fishing has no daily limit. */
export const FISHING_FATIGUE = Object.freeze({ unlimited: true, normalLimit: null, premiumLimit: null, cooldownMs: 0 });
