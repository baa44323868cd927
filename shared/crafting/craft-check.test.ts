/*
 * Tests the plans for crafting, enhancing and repairing against the real recipe and item tables.
 * Small builders make a crafter who can do nearly everything, and a test then overrides the fields
 * that matter to it. Seeded random crafters check that the fast menu preview and the full craft
 * plan agree, and another test weighs the price of a recipe's materials against what its products
 * sell for. Refusals are compared by their exact player texts, so a reworded message has to be
 * changed here too.
 */
import { expect, test } from 'vitest';
import { npcSalePrice } from '../economy/npc-sale-price.ts';
import type { WarehouseRecord } from '../economy/warehouse.ts';
import { RECIPES } from '../items/customization.ts';
import { isGradedEquipment } from '../items/equipment-kinds.ts';
import { carriedWeight, inventorySlots } from '../items/inventory.ts';
import { craftingGradeRolls } from '../items/item-progression.ts';
import { ITEMS } from '../items/rules.ts';
import type { CraftRecipe, ItemUnit } from '../types/item.ts';
import {
  craftPreviewBatch,
  craftSuccessChance,
  isRefusal,
  planCraft,
  planEnhancement,
  planRepair,
  type BagStats,
  type Crafter,
  type CraftPlan,
} from './craft-check.ts';

const WORKSHOP = 'workshop-inside';
const CITY = 'bangphlat-2-inside';
/** Combat experience of level 20. */
const VETERAN = { combat: 25_000_000 };
/**
 * Limits so wide that a refusal in these tests comes from something other than the bag.
 */
const ROOMY = { capacity: 500, maxWeight: 9_000_000 };

/**
 * Ids are the prefix and an index, as in `scrap-0`. Units of one type in the bag and in the
 * warehouse need different prefixes, since plans report units by id.
 */
const units = (type: string, count: number, extra: Partial<ItemUnit> = {}, prefix = type): ItemUnit[] =>
  Array.from({ length: count }, (_, i) => ({ id: `${prefix}-${i}`, type, ...extra }));
const store = (extra: Partial<WarehouseRecord> = {}): WarehouseRecord => ({
  items: [],
  coins: 0,
  revision: 1,
  ...extra,
});
/**
 * The defaults satisfy level, gold and warehouse checks, so a refusal points to what the test has
 * overridden.
 */
const crafter = (extra: Partial<Crafter> = {}): Crafter => ({
  mapId: WORKSHOP,
  inventory: [],
  equipment: {},
  coins: 100_000,
  skills: VETERAN,
  serverTime: 1000,
  warehouse: store(),
  ...extra,
});
const recipe = (extra: Partial<CraftRecipe> = {}): CraftRecipe => ({
  name: 'test',
  output: 'medkit',
  materials: { scrap: 3 },
  fee: 100,
  ...extra,
});
/**
 * Throws the refusal's own text, so a test that expected a plan fails with the reason and not with
 * a missing field.
 */
const accepted = (plan: object): CraftPlan => {
  if (isRefusal(plan)) throw new Error(plan.error);
  return plan as CraftPlan;
};

/** Repeatable "random" numbers. */
function dice(seed: number): (sides: number) => number {
  let state = seed;
  return (sides) => {
    // Keeps the state an unsigned 32-bit number. Divided by 2 ** 32 it stays below 1, so a roll of
    // `sides` gives 0 to `sides - 1`.
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return Math.floor((state / 2 ** 32) * sides);
  };
}

/** A crafter with the materials of a few recipes, some perhaps missing, and an otherwise full bag. */
function anybody(seed: number): { player: Crafter; stats: BagStats } {
  // Every value below draws from this one sequence. Adding, removing or reordering a roll changes
  // the crafters of all seeds, and with them the refusals that the menu test gets to hear.
  const roll = dice(seed);
  const recipes = Object.entries(RECIPES);
  // Collects the materials of 12 random recipes, repeats allowed. Each count is off by -2 to +6,
  // so a material that needs 1 may be absent or come 7 times, and about one lot in 20 is broken.
  // The index `n` keeps ids distinct when a recipe is drawn twice.
  const some = (place: string): ItemUnit[] =>
    Array.from({ length: 12 }, () => recipes[roll(recipes.length)]!).flatMap(([id, { materials }], n) =>
      Object.entries(materials).flatMap(([type, count]) =>
        units(type, Math.max(0, count + roll(9) - 2), roll(20) ? {} : { broken: true }, `${place}-${n}-${id}-${type}`),
      ),
    );
  // The second pouch is worn below, so the weight of gold goes through the pouch reduction in both
  // the preview and the plan.
  const inventory = [...some('bag'), ...units('goldPouch10', 2)];
  const player = crafter({
    mapId: [WORKSHOP, CITY, 'pharmacy-inside', 'street'][roll(4)],
    inventory,
    equipment: { bag: 'goldPouch10-1' },
    coins: roll(3) * 8000,
    skills: { combat: roll(3) ? 25_000_000 : roll(600_000) },
    energyDaily: { day: 0, used: { enduranceLarge: roll(4) } },
    warehouse: store({ items: some('store'), coins: roll(20_000), revision: roll(4) ? 1 : -1 }),
    cityWarehouses: { 'bangphlat-haven': store({ items: some('hub'), coins: roll(20_000) }) },
  });
  const weight = Math.ceil(carriedWeight(inventory, player.coins, player.equipment));
  // Half of the crafters have no free slot but no weight limit. The others have slots to spare,
  // but may carry just what they carry now or 1000 less, so a craft fits only if it frees enough
  // weight.
  const limits = roll(2)
    ? { capacity: inventorySlots(inventory) }
    : { capacity: 9999, maxWeight: weight - roll(2) * 1000 };
  return { player, stats: { ...limits, craftRefundChance: roll(3) / 10 } };
}

// Both ways count the bag differently: the plan asks `canReceive` about the whole bag, while the
// preview only applies a recipe's changes to a summary. This test keeps the two from drifting
// apart.
test('the menu says of every recipe what the craft itself will say', () => {
  const heard = new Set<string>();
  for (let seed = 1; seed <= 60; seed++) {
    const { player, stats } = anybody(seed);
    // One preview serves all recipes of a crafter, so a check that altered the shared summary
    // would show up in a later recipe.
    const preview = craftPreviewBatch(player, stats);
    for (const [id, made] of Object.entries(RECIPES)) {
      const plan = planCraft(player, made, stats);
      // On a refusal both values are undefined, but then the comparison uses the whole refusal
      // instead.
      const { carriedGold, warehouseGold } = plan as CraftPlan;
      expect(preview(made), `${id}, crafter ${seed}`).toEqual(isRefusal(plan) ? plan : { carriedGold, warehouseGold });
      // Cuts off the name after a colon or the number after a space, so that "ต้องมีเลเวล 12" and
      // "ต้องมีเลเวล 15" count as one kind of refusal.
      heard.add(isRefusal(plan) ? plan.error.replace(/(:| \d).*/, '') : 'crafted');
    }
  }
  // Proves that the random crafters reach a success and each of these refusals; otherwise the
  // comparison above could pass without testing them. The refusal for an unknown recipe can't
  // occur here, since the loop only visits existing ones.
  expect([...heard].sort()).toEqual(
    [
      'crafted',
      'ข้อมูลคลังเปลี่ยนแล้ว กรุณาเปิดเมนูใหม่',
      'ช่องหรือน้ำหนักสัมภาระเต็ม',
      'ต้องมีเลเวล',
      'ทองค่าคราฟในตัวและคลังไม่พอ',
      'ปรุงยาได้ที่เภสัชก้องในร้านยาประเวศเท่านั้น',
      'วันนี้ซื้อหรือคราฟชูกำลังชนิดนี้ครบโควต้าแล้ว',
      'วัสดุปกติไม่ครบ',
      'สูตร Lv.11–20 และวัสดุขั้นสูง คราฟได้ที่ช่างภัทร เมืองบางพลัดเท่านั้น',
    ].sort(),
  );
});

test('in a full bag there is room for what joins a stack', () => {
  const made = recipe({ output: 'crafted9mm', materials: {} });
  // The recipe uses no materials, so nothing frees the single slot. The new unit fits only by
  // joining the marked one; the locked, unmarked one leaves it without a place.
  const full = (extra: Partial<ItemUnit>) =>
    planCraft(crafter({ inventory: units('crafted9mm', 1, extra) }), made, { ...ROOMY, capacity: 1 });
  expect([full({ materialSaleVersion: 1 }), full({ locked: true })].map(isRefusal)).toEqual([false, true]);
});

test('what is carried goes first, what is stored only in a storage town', () => {
  const player = crafter({
    inventory: [
      ...units('scrap', 1, { broken: true }, 'broken'),
      ...units('scrap', 1, {}, 'worn'),
      ...units('scrap', 2),
    ],
    equipment: { charm: 'worn-0' },
    coins: 30,
    warehouse: store({ items: units('scrap', 2, {}, 'stored'), coins: 70 }),
  });
  // Of the four carried scrap units, one is broken and one is worn. The recipe needs three, so two
  // come from the bag and one from the warehouse. The fee of 100 is split the same way, into 30
  // carried and 70 stored.
  const plan = accepted(planCraft(player, recipe(), ROOMY));
  expect(plan).toMatchObject({ carriedGold: 30, warehouseGold: 70, warehouseConsumed: ['stored-0'] });
  expect(plan.consumed).toEqual(['scrap-0', 'scrap-1', 'stored-0']);
  expect(plan.remaining.map(({ id }) => id)).toEqual(['broken-0', 'worn-0']);
  expect(plan.warehouseRemaining.map(({ id }) => id)).toEqual(['stored-1']);

  // On the street the warehouse is out of reach: 30 gold can't pay 100, and without a fee two
  // usable scrap units are still one too few. `useActivityGold` changes only the wording.
  const away = { ...player, mapId: 'street' };
  expect(planCraft(away, recipe(), ROOMY)).toEqual({ error: 'ทองค่าคราฟในตัวและคลังไม่พอ' });
  expect(planCraft(away, recipe({ fee: 0 }), ROOMY, { useActivityGold: true })).toEqual({ error: 'วัสดุไม่ครบ: เศษวัสดุ' });
  // Changes the warehouse that `away` shares, so it has to come last. With no fee to pay, the
  // refusal comes from the one scrap unit that must be taken from storage.
  player.warehouse!.revision = NaN;
  expect(planCraft(player, recipe({ fee: 0 }), ROOMY)).toEqual({ error: 'ข้อมูลคลังเปลี่ยนแล้ว กรุณาเปิดเมนูใหม่' });
});

test('no recipe mints gold by being sold again', () => {
  for (const [id, made] of Object.entries(RECIPES)) {
    const graded = isGradedEquipment(ITEMS[made.output]);
    // Leaves out products that are neither graded equipment nor material.
    if (!graded && ITEMS[made.output]?.kind !== 'material') continue;
    const inventory = Object.entries(made.materials).flatMap(([type, count]) =>
      units(type, count, { materialSaleVersion: 1 }),
    );
    const player = crafter({ inventory, mapId: made.shop ? CITY : WORKSHOP });
    if (made.shop === 'pharmacy-crafting') player.mapId = 'pharmacy-inside';
    const craftRefundChance = 0.2;
    const { outputs, refundSaleCeiling } = accepted(planCraft(player, made, { ...ROOMY, craftRefundChance }));

    const paid = made.fee + inventory.reduce((sum, unit) => sum + npcSalePrice(ITEMS[unit.type], unit), 0);
    // The plan sets a ceiling only when returned scrap must sell for less than usual; otherwise
    // the normal price applies.
    const scrap = refundSaleCeiling ?? npcSalePrice(ITEMS.scrap);
    // The crafter has no crafting skill, hence the rolls for 0. Ungraded products get a single
    // entry with all 100,000 tickets, so the sum below counts their price once.
    const grades = graded
      ? (made.gradeRolls ?? craftingGradeRolls(0))
      : [{ rarity: 'Common' as const, tickets: 100_000 }];
    const sold = grades.reduce((sum, { rarity, tickets }) => {
      const prices = outputs.map((unit) => npcSalePrice(ITEMS[unit.type], graded ? { ...unit, rarity } : unit));
      return sum + (tickets / 100_000) * prices.reduce((all, price) => all + price, 0);
    }, 0);
    // Compares averages over many crafts, not a lucky single one. The tiny allowance absorbs
    // floating-point error.
    expect(sold * craftSuccessChance(made) + craftRefundChance * scrap, id).toBeLessThanOrEqual(paid + 1e-6);
  }
});

test('a craft makes as many units as its recipe says, and its chance falls with its level', () => {
  const player = crafter({ inventory: units('scrap', 3) });
  const { outputs } = accepted(planCraft(player, recipe({ outputCount: 9 }), ROOMY));
  expect(outputs.map(({ id }) => id)).toEqual(Array.from({ length: 9 }, (_, n) => `craft-preview-${n}`));
  expect([undefined, 2, 15].map((minLevel) => craftSuccessChance(recipe({ minLevel })))).toEqual([0.98, 0.96, 0.8]);
  expect(craftSuccessChance(recipe({ successChance: 1 }))).toBe(1);
  expect(planCraft(player, undefined, ROOMY)).toEqual({ error: 'ไม่มีสูตรนี้' });
});

/**
 * Takes the first craft-only item of level 11, so the item table must contain one; the later tests
 * build on it.
 */
const CITY_GEAR = Object.keys(ITEMS).find((type) => ITEMS[type]!.craftOnly && ITEMS[type]!.minLevel === 11)!;
const stones = [
  ...units('enhanceStone', 5),
  ...units('rareEnhanceStone', 5),
  ...units('advancedEnhanceStone', 5),
  ...units('enhanceWard', 1),
  ...units('advancedEnhanceWard', 1),
];

// Each row gives changes to the item, changes to the crafter, the chosen ward and the expected
// text. The name `constructor` checks that a property every object inherits isn't mistaken for a
// ward in the bag.
test.each<[string, Partial<ItemUnit>, Partial<Crafter>, string | undefined, string]>([
  ['a material', { type: 'scrap' }, {}, undefined, 'เลือกอุปกรณ์ในสัมภาระเพื่อตีบวก'],
  ['a broken piece', { broken: true }, {}, undefined, 'อุปกรณ์พัง ต้องซ่อมก่อนตีบวก'],
  ['ordinary gear in the city', {}, { mapId: CITY }, undefined, 'ช่างศิลารับตีบวกเฉพาะอุปกรณ์ Lv.11–20'],
  ['city gear at home', { type: CITY_GEAR }, {}, undefined, 'อุปกรณ์ Lv.11–20 ตีบวกได้ที่ช่างศิลา เมืองบางพลัดเท่านั้น'],
  ['a finished piece', { enhancement: 10 }, {}, undefined, 'ตีบวกสูงสุด +10 แล้ว'],
  ['finished city gear', { type: CITY_GEAR, enhancement: 20 }, { mapId: CITY }, undefined, 'ตีบวกสูงสุด +20 แล้ว'],
  ['city gear above the level', { type: CITY_GEAR }, { mapId: CITY, skills: {} }, undefined, 'เลเวลยังไม่ถึงสำหรับอุปกรณ์นี้'],
  ['an empty purse', {}, { coins: 0 }, undefined, 'ทองค่าตีบวกไม่พอ'],
  ['a ward of nobody', {}, {}, 'constructor', 'ไม่พบเครื่องรางคุ้มครองตีบวกที่เลือก'],
  ['a worn ward', {}, { equipment: { charm: 'enhanceWard-0' } }, 'enhanceWard-0', 'ไม่พบเครื่องรางคุ้มครองตีบวกที่เลือก'],
  [
    'a plain ward from +11 on',
    { type: CITY_GEAR, enhancement: 10 },
    { mapId: CITY },
    'enhanceWard-0',
    'ตั้งแต่เป้าหมาย +11 ต้องใช้เครื่องรางกันแตกขั้นสูง',
  ],
])('enhancing is refused for %s', (_, item, extra, ward, error) => {
  const unit = { id: 'gear', type: 'crowbar', ...item };
  const player = crafter({ inventory: [unit, ...stones], ...extra });
  // Passes the item's own level as the expected one, so that the refusal for a changed level can't
  // hide the one under test.
  expect(planEnhancement(player, 'gear', unit.enhancement ?? 0, ward)).toEqual({ error });
});

test('enhancing takes the ward first, then the stones, and works on what is worn', () => {
  const gear = { id: 'gear', type: CITY_GEAR, enhancement: 10 };
  const player = crafter({ mapId: CITY, inventory: [gear, ...stones], equipment: { weapon: 'gear' } });
  const plan = planEnhancement(player, 'gear', 10, 'advancedEnhanceWard-0');
  // The target is +11, which calls for the advanced ward and stone. The order of `consumed` is
  // part of what is checked.
  expect(plan).toMatchObject({ item: gear, consumed: ['advancedEnhanceWard-0', 'advancedEnhanceStone-0'] });
  // The caller names the level it last saw. It expects 9 while the item is at 10, so the plan is
  // refused.
  expect(planEnhancement(player, 'gear', 9)).toEqual({ error: 'ระดับตีบวกเปลี่ยนแล้ว กรุณาเลือกไอเท็มอีกครั้ง' });
  player.inventory = [gear];
  expect(planEnhancement(player, 'gear', 10)).toEqual({ error: 'วัสดุตีบวกไม่ครบ: หินตีบวกขั้นสูง' });
});

// The spare must be exactly one level below the broken piece, but not below 0: +4 needs +3, while
// +1 and +0 both need +0. A spare without `enhancement` counts as +0.
test.each([
  [0, {}, true],
  [1, {}, true],
  [4, { enhancement: 3 }, true],
  [4, { enhancement: 4 }, false],
  [0, { broken: true }, false],
  [0, { type: 'vest' }, false],
])('a broken +%s crowbar is mended with %o: %s', (enhancement, spare, mended) => {
  const item = { id: 'a', type: 'crowbar', broken: true, enhancement };
  const material = { id: 'b', type: 'crowbar', ...spare };
  const plan = planRepair(crafter({ inventory: [item, material] }), 'a', 'b');
  const error = `ใช้ของชนิดเดียวกัน +${Math.max(0, enhancement - 1)} ที่ไม่พังและไม่ได้สวมอยู่`;
  expect(plan).toEqual(mended ? { item, material } : { error });
});
