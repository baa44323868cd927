/*
 * Checks the number rules of crafting against figures written out by hand: levels from XP, fee
 * cuts, the materials of city gear and the profiles of city counters. A deliberate change of a
 * table or formula has to be repeated here. The rows above level 9 also need the expansion's
 * levels to be switched on.
 */
import { expect, test } from 'vitest';
import type { CraftRecipe } from '../types/item.ts';
import { balancedCraftFee } from './craft-fee-balance.ts';
import { CRAFTING_XP, craftingProgression } from './crafting-mastery.ts';
import { extendMasteryTable } from './expansion-mastery.ts';
import { mixedCityMaterials } from './expansion-mixed-materials.ts';
import { expansionServiceProfile } from './expansion-services.ts';

// A string counts as no XP at all. Level 9 starts at 2550, so 5109 is 2559 into it, one short of
// level 10. At the last level both values are 0.
test.each([
  [undefined, { level: 1, total: 0, xp: 0, nextXp: 10, divineTickets: 10 }],
  ['5110', { level: 1, total: 0 }],
  [5109, { level: 9, xp: 2559, nextXp: 2560 }],
  [5110, { level: 10, xp: 0, nextXp: 600, divineTickets: 50 }],
  [1e9, { level: 20, xp: 0, nextXp: 0, divineTickets: 94 }],
])('%s crafting XP is %j', (xp, progress) => {
  expect(craftingProgression(xp)).toMatchObject(progress);
});

test('only whole ten-level tables grow', () => {
  const ten = CRAFTING_XP.slice(0, 10);
  // Passing the flag makes these two lines independent of the release switch.
  expect(extendMasteryTable(ten, 'actions', false)).toEqual(ten);
  expect(extendMasteryTable(ten, 'actions', true).at(-1)).toBe(20_440);
  expect(() => extendMasteryTable(ten.slice(1), 'actions')).toThrow('Expected original ten-level mastery table');
  // `toString` is inherited by plain objects, so it checks that only the table's own kinds are
  // accepted.
  expect(() => extendMasteryTable(ten, 'toString')).toThrow('Unknown mastery XP type');
});

// The cut starts at exactly 10,000. A fee of 30,000 would become 12,000 and is held at 8000. In
// the city shop gear is cut at any price, while other goods follow the usual rule.
test.each([
  ['', 'boots', 9999, 9999],
  ['', 'boots', 10_000, 4000],
  ['', 'boots', 14_000, 5600],
  ['', 'boots', 30_000, 8000],
  ['bangphlat-crafting', 'gear-x', 1000, 400],
  ['bangphlat-crafting', 'enhanceStone', 1000, 1000],
])('%s %s: a fee of %i becomes %i', (shop, output, fee, paid) => {
  const recipe: CraftRecipe = { name: '', output, shop, fee, materials: {} };
  expect(balancedCraftFee(recipe, fee)).toBe(paid);
});

test('city gear keeps the older districts in trade', () => {
  // Comparing entries makes the order of materials count, which toEqual ignores for objects. The
  // scrap passed in the first case doesn't reach the result.
  const entries = (materials: object) => Object.entries(materials);
  expect(entries(mixedCityMaterials({ level: 11, slot: 'armor' }, 0, { new: 40, scrap: 9 }))).toEqual(
    entries({ new: 40, 'material-15b755z': 1, cloth: 5, rope: 5 }),
  );
  expect(entries(mixedCityMaterials({ level: 20, slot: 'weapon', group: 'pistol' }, 3, { new: 30 }))).toEqual(
    entries({ new: 30, 'material-14x400m': 1, rope: 3, scrap: 2 }),
  );
  expect(() => mixedCityMaterials({ level: 11, slot: 'wings' }, 0, {})).toThrow(
    'Missing legacy material plan for slot: wings',
  );
});

test('city counters know their trade', () => {
  expect(expansionServiceProfile('bangphlat-crafting')).toMatchObject({ service: 'workshop', craftOnlyCatalog: false });
  expect(expansionServiceProfile('bangphlat-crafting')!.recipeIds).toContain('advancedEnhanceWard');
  expect(expansionServiceProfile('bangphlat-inn')).toMatchObject({ service: 'inn', stock: [], recipeIds: [] });
  // A name without the city prefix, the bare prefix, an inherited property name and null all have
  // no profile.
  expect(['workshop', 'bangphlat-', 'bangphlat-constructor', null].map(expansionServiceProfile)).toEqual(
    Array(4).fill(undefined),
  );
});
