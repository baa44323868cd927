/*
 * Checks storage and the rules around it: which town's warehouse applies on a map, what extensions
 * cost, which units share a listing, what membership adds and how old gold and bound materials are
 * moved. Most tests build their players from store and bound, which return new objects, so a
 * change made in one test can't reach another. Times are small plain numbers passed as arguments,
 * so no clock has to be faked.
 */
import { expect, test } from 'vitest';
import type { ItemUnit } from '../types/item.ts';
import { migrateNormalGoldAndMaterials, normalizeItemBinding } from './item-binding.ts';
import { marketBatchKey, marketVariantKey } from './player-market.ts';
import { awardSkillXp, premiumEnemyGoldBonus, storageCapacity } from './skill-xp.ts';
import {
  BANGPHLAT_WAREHOUSE_DIAMOND_PRICES,
  currentWarehouse,
  WAREHOUSE_DIAMOND_PRICES,
  warehouseGold,
  warehouseTiers,
  warehouseTownFor,
  warehouseUpgrade,
  warehouseUpgradeMaterials,
  type WarehouseRecord,
} from './warehouse.ts';

const HUB = 'bangphlat-haven';
const store = (extra: Partial<WarehouseRecord> = {}): WarehouseRecord => ({
  items: [],
  coins: 0,
  capacity: 10_000,
  revision: 3,
  ...extra,
});

// A result of shelter for pharmacy-inside can only come from climbing to a parent map. The
// constructor row guards against finding names that every plain object inherits, and undefined
// ends the search before it starts.
test.each([
  ['shelter', 'shelter'],
  ['pharmacy-inside', 'shelter'],
  ['bangphlat-G-inside', HUB],
  ['street', undefined],
  ['constructor', undefined],
  [undefined, undefined],
])('%s keeps its things in %s', (mapId, town) => {
  expect(warehouseTownFor(mapId)).toBe(town);
});

test('each town has its own warehouse; elsewhere the home one stays at hand', () => {
  const home = store({ coins: 7 });
  const player = { mapId: 'street', warehouse: home, cityWarehouses: {} as Record<string, WarehouseRecord> };
  expect(currentWarehouse(player)).toBe(home);
  player.mapId = 'bangphlat-G-inside';
  // Without create, a read gives the shared frozen empty record and must not add anything to the
  // player.
  expect(currentWarehouse(player)).toMatchObject({ coins: 0, capacity: 10_000, revision: 0 });
  expect(player.cityWarehouses).toEqual({});
  // With create, the hub's record is stored on the player, so this write is seen by the next read.
  // The gold of both towns is then 7 + 5 = 12.
  currentWarehouse(player, { create: true }).coins = 5;
  expect([currentWarehouse(player).coins, warehouseGold(player)]).toEqual([5, 12]);
  const view = store({ townId: HUB });
  expect(currentWarehouse({ mapId: 'bangphlat-G-inside', warehouse: view })).toBe(view);
});

test('upgrades cost gold and materials up to 200 kg, and diamonds beyond', () => {
  expect(warehouseUpgrade(10_000)).toEqual({
    toWeight: 20_000,
    earned: { coins: 200, scrap: 10, level: 2 },
    diamonds: 10,
  });
  // Tier 1 in the hub: 400 × 1³ coins, level 11 + 0, 80 + 40 = 120 common and 10 + 5 = 15 rare
  // materials of the first source.
  expect(warehouseUpgrade(10_000, HUB)).toEqual({
    toWeight: 20_000,
    earned: { coins: 400, level: 11, materials: { 'mat-freightDriver-common': 120, 'mat-freightDriver-rare': 15 } },
    diamonds: 5,
  });
  // Tier 19 is the last that gold can pay for. Its level would be 1 + 10 = 11 but is capped at 10;
  // in the hub it is 11 + 9 = 20, which picks the tenth and last source.
  expect(warehouseUpgrade(190_000)?.earned?.level).toBe(10);
  expect(Object.keys(warehouseUpgrade(190_000, HUB)?.earned?.materials ?? {})[0]).toBe('mat-courtGuard-common');
  expect(warehouseUpgrade(200_000)).toEqual({ toWeight: 210_000, diamonds: 80 });
  // The maximum has no next step; 5000 and 15,000 aren't whole steps, 0 is below the start, and
  // the fraction and NaN aren't integers.
  for (const capacity of [400_000, 5000, 15_000, 10_000.5, 0, NaN]) expect(warehouseUpgrade(capacity)).toBeUndefined();
  expect(warehouseTiers()).toHaveLength(39);
  expect(warehouseUpgradeMaterials({ scrap: 10 })).toEqual({ scrap: 10 });
  expect(warehouseUpgradeMaterials(undefined)).toEqual({});
  const sum = (prices: readonly number[]): number => prices.reduce((all, price) => all + price, 0);
  // The first 29 steps lead from 10 kg to 300 kg, the other ten to 400 kg.
  expect([sum(WAREHOUSE_DIAMOND_PRICES.slice(0, 29)), sum(WAREHOUSE_DIAMOND_PRICES.slice(29))]).toEqual([2000, 1000]);
  expect(sum(BANGPHLAT_WAREHOUSE_DIAMOND_PRICES)).toBe(6000);
});

test('units go into one listing only when all but their id is equal', () => {
  const unit = { id: 'a', type: 'crowbar', roll: { x: 1, y: [2, 3] } };
  const same = { roll: { y: [2, 3], x: 1 }, type: 'crowbar', id: 'b' };
  const other = { ...unit, roll: { x: 1, y: [3, 2] } };
  expect(marketBatchKey(same)).toBe(marketBatchKey(unit));
  // The order of properties doesn't matter to the key, but the order within an array does.
  expect(marketBatchKey(other)).not.toBe(marketBatchKey(unit));
  expect(marketVariantKey({ id: 'a', type: 'crowbar', rarity: 'Epic', enhancement: 4 })).toBe('["crowbar","Epic",4]');
  expect(marketVariantKey({ id: 'a', type: 'constructor' })).toBe('["constructor","Common",0]');
});

test('membership adds room, gold and experience, unless a payment is on hold', () => {
  const member = { mapId: 'shelter', warehouse: store(), premiumUntil: 100, skills: { combat: 1 } };
  const potion = { buffs: [{ source: 'masteryPotionBasic', stat: 'masteryXp', until: 100 }] };
  expect(storageCapacity(member, 50)).toBe(160_000);
  expect(storageCapacity({ ...member, supporterUntil: 100 }, 50)).toBe(260_000);
  expect(storageCapacity({ ...member, paymentHold: true }, 50)).toBe(10_000);
  // At 100 the membership is already over, because premiumUntil itself no longer counts.
  expect([premiumEnemyGoldBonus(member, 19, 50), premiumEnemyGoldBonus(member, 19, 100)]).toEqual([1, 0]);
  const player = { ...member, ...potion };
  awardSkillXp(player, 'combat', 1, 50);
  expect(player).toMatchObject({ skills: { combat: 2.2 }, expRanking: { earned: { combat: 1.2 } } });
  expect(awardSkillXp(player, 'scavenging', 1, 50)).toBe(0);
});

/** Frozen, as all units are that somebody keeps. */
const bound = (type: string, extra: Partial<ItemUnit> = {}): ItemUnit =>
  Object.freeze({ id: type, type, bound: true, ...extra });

test.each([
  [bound('scrap'), false],
  [bound('crowbar'), true],
  [bound('crowbar', { questReward: true }), false],
  [bound('crowbar', { questReward: true, adminGift: true }), true],
])('%o stays bound: %s', (unit, stays) => {
  expect(!!normalizeItemBinding(unit).bound).toBe(stays);
});

test('the old purse moves into the warehouse, all or nothing', () => {
  const player = {
    coins: 1,
    activityGold: 20,
    inventory: [bound('scrap')],
    warehouse: store({ coins: 5 }),
    cityWarehouses: { [HUB]: store(), other: store({ items: [bound('cloth')] }) },
  };
  // The failing cases run on clones, so that player is still untouched for the successful run
  // below. The copy in before reveals any change made ahead of the throw.
  const broken = { ...structuredClone(player), warehouse: store({ coins: 0.5 }) };
  const before = structuredClone(broken);
  expect(() => migrateNormalGoldAndMaterials(broken)).toThrow('Invalid warehouse gold migration total');
  expect(broken).toEqual(before);
  // The revision has to rise by one, which the largest safe integer can't do.
  const full = { ...structuredClone(player), warehouse: store({ revision: Number.MAX_SAFE_INTEGER }) };
  expect(() => migrateNormalGoldAndMaterials(full)).toThrow('Invalid warehouse migration revision');

  migrateNormalGoldAndMaterials(player);
  expect(player).toMatchObject({ coins: 1, activityGold: 0, warehouse: { coins: 25, revision: 4 } });
  // Only a warehouse whose contents change gets a new revision: the empty hub stays at 3, while
  // the one with bound cloth goes to 4.
  expect([player.cityWarehouses[HUB]!.revision, player.cityWarehouses.other.revision]).toEqual([3, 4]);
  // The units are frozen, so losing the binding means that new objects take their places.
  expect([player.inventory[0]!.bound, player.cityWarehouses.other.items[0]!.bound]).toEqual([undefined, undefined]);
});
