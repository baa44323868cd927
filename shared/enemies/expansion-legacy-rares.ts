/*
 * Gives the Rare materials of the first ten levels a second source among the enemies of levels 11
 * to 15. The chances come from the early spawns, doubled, and are worked out and checked on the
 * first read of any route, then kept in `known`. A kill looks up its enemy's routes and turns each
 * expected yield into a whole number of items.
 */
import { MATERIAL_ITEMS, materialDropChances } from '../crafting/crafting.ts';
import { EXPANSION_ZOMBIES } from '../districts/expansion-11-20.ts';
import { own } from '../kit/own.ts';
import { SPAWNS } from '../world/world.ts';
import { wholeUnits } from './zombie-salvage.ts';

/**
 * Applied to the best early chance. The product is a yield and not a chance, so it may pass 1.
 */
export const LEGACY_RARE_YIELD_MULTIPLIER = 2;

export interface LegacyRareRoute {
  itemId: string;
  name: string;
  /** The highest drop chance on the maps of the first ten levels. */
  originalChance: number;
  /**
   * The mean number of units from one kill: a chance of 0.6 gives 1.2.
   */
  expectedPerKill: number;
  /**
   * The yield capped at 1, so 1.2 becomes 1.
   */
  chanceAtLeastOne: number;
  /**
   * The yield rounded up: 0.3 gives at most 1 unit, 1.2 at most 2.
   */
  maxCount: number;
}

/** Enemies of levels 11 to 15, with the Rare materials of the first ten levels that they drop. */
// prettier-ignore
const ROUTES: readonly (readonly [kind: string, ...materials: string[]])[] = [
  ['zombie-freightDriver',     'แผ่นยางถนน', 'ปลายชะแลงคม', 'หัวเข็มขัดโลหะ'],
  ['zombie-warehousePicker',   'กุญแจหลังร้าน', 'ซิปกันน้ำ', 'ผ้าดำหนา'],
  ['zombie-forkliftOperator',  'เครื่องเชื่อมเสีย', 'หัวต่อแบตเตอรี่'],
  ['zombie-runwayCourier',     'สายรัดหนัง', 'พื้นรองเท้าหนา', 'ผ้ากันน้ำขาด'],
  ['zombie-canalMechanic',     'แผ่นกรองหนองบอน', 'แกนกรองเก่า'],
  ['zombie-tollCollector',     'แผนที่ซอยหนองบอน', 'ป้ายเขตปลอดภัย'],
  ['zombie-containerHauler',   'ถุงมือหนา', 'โฟมซับเสียง'],
  ['zombie-campusGuard',       'ตัวล็อกปืนเก่า', 'แผ่น Face Shield'],
  ['zombie-labAssistant',      'เข็ม Sterile', 'Serum Sample', 'เกล็ดกลายพันธุ์'],
  ['zombie-dormCaretaker',     'หัวเข็มเย็บสนาม', 'ไม้โลงไหม้'],
  ['zombie-stadiumRunner',     'พื้นยางนิ่ม', 'นกหวีดครูพละเก่า'],
  ['zombie-canteenCook',       'เครื่องเทศหายาก', 'สมุนไพรแห้ง', 'เถ้าปริศนา'],
  ['zombie-libraryClerk',      'หน้าคู่มือหายาก', 'รหัสสัญญาณ'],
  ['zombie-campusElectrician', 'แผงวงจร', 'ฉนวนเก่า'],
  ['zombie-groundCrew',        'เลนส์ขุ่น', 'ดินปืนเก่า'],
  ['zombie-baggageHandler',    'กล่องเสบียงยึดพื้นที่', 'ตะกรุดแตกร้าว'],
  ['zombie-aircraftMechanic',  'เลนส์เชื่อม'],
];

type Routes = Readonly<Record<string, readonly Readonly<LegacyRareRoute>[]>>;

/** Worked out by whoever reads it first: it takes a while, and a page that opens shows none of it. */
export const LEGACY_RARE_ROUTES: Routes = Object.freeze(
  Object.defineProperties(
    {},
    Object.fromEntries(ROUTES.map(([kind]) => [kind, { enumerable: true, get: () => (known ??= routes())[kind] }])),
  ),
);

/**
 * Shared by all the getters above, so one read fills the table for every enemy. They may stand
 * before this declaration because none runs while the module loads. If `routes` throws, this stays
 * empty and the next read tries again.
 */
let known: Routes | undefined;

/** Every such material must be dropped by exactly one enemy; otherwise this throws. */
function routes(): Record<string, readonly Readonly<LegacyRareRoute>[]> {
  // A material without `minLevel` counts as level 0 and so belongs to the old ones.
  const oldRares = Object.entries(MATERIAL_ITEMS).filter(
    ([, { rarity, minLevel = 0, standaloneDrop }]) => rarity === 'Rare' && minLevel <= 10 && !standaloneDrop,
  );
  // Keyed by name, as `ROUTES` lists names. Each entry is removed once routed, so a second mention
  // finds nothing and throws.
  const unrouted = new Map(oldRares.map(([itemId, { name }]) => [name, itemId]));
  const chances = bestOldChances();
  const carriers = new Set(EXPANSION_ZOMBIES.filter(({ level }) => level <= 15).map(({ id }) => id));

  const table = ROUTES.map(([kind, ...names]) => {
    if (!carriers.has(kind)) throw new Error(`Legacy Rare route has no Lv.11–15 zombie: ${kind}`);
    const rows = names.map((name) => {
      const itemId = unrouted.get(name);
      if (!itemId) throw new Error(`Missing or duplicated old Rare: ${name}`);
      unrouted.delete(name);
      const originalChance = chances.get(itemId);
      // Catches a material that no early spawn drops; doubling nothing would give a route without
      // a yield.
      if (!originalChance) throw new Error(`Old Rare has no Lv.1–10 route: ${name}`);
      return route(itemId, name, originalChance);
    });
    return [kind, Object.freeze(rows)] as const;
  });
  const used = table.flatMap(([, rows]) => rows).length;
  // The names listed are known to be valid and distinct by now, so a lower count means that some
  // old Rare has no carrier.
  if (used !== oldRares.length) throw new Error('Every old Rare material needs one Lv.11–15 route');
  return Object.fromEntries(table);
}

function route(itemId: string, name: string, originalChance: number): Readonly<LegacyRareRoute> {
  const expectedPerKill = originalChance * LEGACY_RARE_YIELD_MULTIPLIER;
  return Object.freeze({
    itemId,
    name,
    originalChance,
    expectedPerKill,
    chanceAtLeastOne: Math.min(1, expectedPerKill),
    maxCount: Math.ceil(expectedPerKill),
  });
}

/**
 * Keeps the highest chance per item over all spawn slots up to level 10.
 */
function bestOldChances(): Map<string, number> {
  const best = new Map<string, number>();
  for (const { mapId, level, kind } of SPAWNS.filter((slot) => slot.level <= 10))
    for (const [itemId, chance] of Object.entries(materialDropChances(mapId, level, kind)))
      best.set(itemId, Math.max(chance, best.get(itemId) ?? 0));
  return best;
}

/**
 * Repeats an item's id once per unit rolled. An enemy without routes gives an empty list.
 */
export const rollLegacyRareDrops = (zombieId: string, random: () => number): string[] =>
  (own(LEGACY_RARE_ROUTES, zombieId) ?? []).flatMap(({ itemId, expectedPerKill }) =>
    Array<string>(wholeUnits(expectedPerKill, random)).fill(itemId),
  );
