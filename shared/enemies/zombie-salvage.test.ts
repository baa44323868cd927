/*
 * Checks how kills are paid in crafting materials and which enemies drop the old Rares. Random
 * sources are passed in as plain functions, which makes every expected result exact.
 */
import { expect, test } from 'vitest';
import { LEGACY_RARE_ROUTES, rollLegacyRareDrops } from './expansion-legacy-rares.ts';
import { salvageMaterialTable, zombieSalvage } from './zombie-salvage.ts';

// A count is 2 × steady × the kind's pay ÷ a walker's pay at that level, so the walker's 3 stands
// for a steady multiplier of 1.5.
test.each<[string, Parameters<typeof salvageMaterialTable>, number]>([
  ['a walker', ['street', 1, 'walker'], 3],
  ['a brute', ['street', 5, 'brute'], 3.79],
  ['a dog', ['street', 3, 'dog'], 2.54],
  ['a boss', ['market', 7, 'brute', 'marketBoss'], 12.53],
  ['a district enemy', ['latkrabang', 12, 'zombie-canalMechanic'], 3],
])('%s pays in proportion to its old gold', (_, kill, count) => {
  const rows = salvageMaterialTable(...kill);
  expect(rows[0]!.count).toBeCloseTo(count, 2);
  expect(rows.reduce((sum, { chance }) => sum + chance, 0)).toBeCloseTo(1);
});

test('a level below every material pays scrap', () => {
  expect(salvageMaterialTable('street', 0, 'walker').map(({ type }) => type)).toEqual(['scrap']);
});

test('one draw picks the material, one the last unit', () => {
  // The draws are used up in order: the row first, then the fraction. A count of 3.79 gives 4
  // units at 0.78 and 3 at 0.8.
  const kill = (...draws: number[]): number =>
    zombieSalvage('street', 5, 'brute', undefined, () => draws.shift()!).length;
  expect([kill(0, 0.78), kill(0.999, 0.8)]).toEqual([4, 3]);
});

test('old Rares come from the enemies of levels 11 to 15 alone', () => {
  const kind = 'zombie-freightDriver';
  expect(rollLegacyRareDrops(kind, () => 0)).toEqual(LEGACY_RARE_ROUTES[kind]!.map(({ itemId }) => itemId));
  expect(rollLegacyRareDrops('zombie-terminalCleaner', () => 0)).toEqual([]);
});
