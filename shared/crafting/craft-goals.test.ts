/*
 * Checks goal planning with a seeker who stands beside a real workshop of the world table. Tests
 * override single fields of that fixture, so the expected numbers follow from its stock, split
 * between bag and warehouse, and from the real recipes. Changing either moves them.
 */
import { expect, test } from 'vitest';
import { RECIPES } from '../items/customization.ts';
import type { ItemUnit } from '../types/item.ts';
import { OBJECTS } from '../world/world.ts';
import { isRefusal } from './craft-check.ts';
import { craftGoalPlan, validCraftGoal, type CraftGoalPlan, type GoalSeeker } from './craft-goals.ts';

/**
 * The prefix keeps the ids of bag and warehouse units apart.
 */
const scraps = (count: number, prefix: string): ItemUnit[] =>
  Array.from({ length: count }, (_, i) => ({ id: `${prefix}${i}`, type: 'scrap' }));
const smith = OBJECTS.find(({ service, id, kind }) => [service, id, kind].includes('workshop'))!;

const seeker = (extra: Partial<GoalSeeker> = {}): GoalSeeker => ({
  mapId: smith.mapId,
  x: smith.x + 1,
  y: smith.y,
  coins: 60,
  skills: {},
  inventory: [...scraps(4, 's'), { id: 'c1', type: 'cloth' }, { id: 'c2', type: 'cloth' }],
  warehouse: { items: scraps(5, 'w'), coins: 40, revision: 1 },
  ...extra,
});

/**
 * Throwing the refusal's own text shows why a plan failed, and narrows the type for the tests.
 */
function goal(player: GoalSeeker, recipeId: string, quantity?: number): CraftGoalPlan {
  const plan = craftGoalPlan(player, recipeId, { quantity });
  if (isRefusal(plan)) throw new Error(plan.error);
  return plan;
}

test('a goal names one known recipe and 1 to 20 crafts', () => {
  // The string '3' fails because only real numbers count as safe integers.
  for (const quantity of [0, 21, 2.5, '3']) expect(validCraftGoal('jacket', quantity)).toBe(false);
  // Plain objects inherit `constructor`, so an unguarded lookup would take it for a recipe.
  expect([validCraftGoal('jacket'), validCraftGoal('constructor'), validCraftGoal(null)]).toEqual([true, false, false]);
  expect(craftGoalPlan(seeker(), 'jacket', { quantity: 21 })).toEqual({ error: 'เลือกสูตรที่มีอยู่และจำนวน 1–20 รอบคราฟ' });
});

test('one craft can be ready while the goal is not funded', () => {
  // Three jackets cost 3 × 50 = 150 against 60 carried and 40 stored, which leaves 50 missing. A
  // single one needs 50 gold, 2 cloth and 4 scrap, all of it in the bag.
  const plan = goal(seeker(), 'jacket', 3);
  expect(plan).toMatchObject({
    fee: 150,
    goldAvailable: 100,
    goldMissing: 50,
    firstBatchReady: true,
    canFundGoal: false,
  });
  // For scrap, 3 × 4 = 12 are required; 4 carried and 5 stored leave 3 missing.
  expect(
    plan.materials.map(({ type, required, carried, stored, missing }) => [type, required, carried, stored, missing]),
  ).toEqual([
    ['cloth', 6, 2, 0, 4],
    ['scrap', 12, 4, 5, 3],
  ]);
  expect(plan.marketGap).toEqual([
    { type: 'cloth', name: 'ผ้าเก่า', quantity: 4 },
    { type: 'scrap', name: 'เศษวัสดุ', quantity: 3 },
  ]);
  // Only the distance differs for the second seeker: 1 to the side is within reach, 1.9 is not.
  expect([plan.canCraftNow, goal(seeker({ x: smith.x + 1.9 }), 'jacket').canCraftNow]).toEqual([true, false]);
});

test('away from a storage town nothing stored counts', () => {
  const plan = goal(seeker({ mapId: 'street' }), 'jacket');
  expect(plan).toMatchObject({ storedGold: 0, warehouseIncluded: false, warehouseTownId: undefined });
  expect(plan.materials.every(({ stored }) => stored === 0)).toBe(true);
});

test('the new piece is compared with the one that is worn', () => {
  const vest = { id: 'v', type: 'vest', enhancement: 5 };
  const worn = seeker({ inventory: [vest], equipment: { armor: 'v' } });
  // The difference is new minus worn, 5 - 7 = -2, so a loss of defence is negative.
  expect(goal(worn, 'jacket').comparison).toMatchObject({
    slotName: 'เสื้อ',
    current: { type: 'vest', enhancement: 5 },
    stats: [{ key: 'defense', current: 7, goal: 5, difference: -2 }],
  });
  expect(goal(seeker(), 'jacket').comparison).toMatchObject({ current: undefined, stats: [{ current: 0, goal: 5 }] });
  // A medkit fits no slot, so there is nothing to compare.
  expect(goal(seeker(), 'medkit').comparison).toBeUndefined();
});

test('every material of every recipe tells where it comes from', () => {
  // Collecting the offenders, rather than asserting one by one, makes a failure list the types
  // without a source.
  const nowhere = Object.keys(RECIPES).flatMap((id) =>
    goal(seeker(), id).materials.filter(
      ({ maps, recipes, boss, sourceLocation }) => !maps.length && !recipes.length && !boss && !sourceLocation,
    ),
  );
  expect(nowhere.map(({ type }) => type)).toEqual([]);
  // Rows keep the order of the recipe's materials: cloth, then scrap.
  const scrap = goal(seeker(), 'jacket').materials[1]!;
  expect([scrap.maps.length, scrap.hunters.length].every((count) => count > 3)).toBe(true);
  for (const id of Object.keys(RECIPES)) expect(goal(seeker(), id).destinations, id).not.toEqual([]);
});
