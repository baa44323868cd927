/*
 * Checks how rarity and enhancement change an item's stats, what the next enhancement costs, and
 * how grades are drawn. Units are built from a small catalogue that is passed in, so these cases
 * don't depend on the stats of real items. Fees, chances and grade tickets do come from the live
 * tables, so rebalancing those means updating the expected numbers.
 */
import { expect, test } from 'vitest';
import type { ItemDefinition, ItemUnit } from '../types/item.ts';
import {
  craftingGradeRolls,
  enhancementChance,
  enhancementFailureStack,
  enhancementLevel,
  enhancementRecipe,
  itemDefinition,
  rollRarity,
} from './item-progression.ts';

const CATALOG: Record<string, ItemDefinition> = {
  crowbar: { name: 'crowbar', kind: 'weapon', damage: 20, weight: 2000 },
  vest: { name: 'vest', kind: 'armor', defense: 2, speedPercent: -0.02, rarity: 'Epic' },
  backpack: { name: 'backpack', kind: 'bag', capacity: 8, carryWeight: 15_000 },
  city: { name: 'city', kind: 'armor', craftOnly: true, minLevel: 11 },
};
const unit = (type: string, more: Partial<ItemUnit> = {}): ItemUnit => ({ id: 'u', type, ...more });

// The third row combines both effects: 20 × 1.4 = 28 damage, then 5 levels of 28 × 0.05 = 1.4 make
// 35. The vest gains a full point per level, as 5% of 2 is less, and its speed penalty stays.
test.each<[string, Partial<ItemUnit>, Partial<ItemDefinition>]>([
  ['crowbar', { enhancement: 5 }, { damage: 25, weight: 2000 }],
  ['crowbar', { rarity: 'Divine' }, { damage: 28 }],
  ['crowbar', { rarity: 'Divine', enhancement: 5 }, { damage: 35 }],
  ['crowbar', { rarity: 'Rare' }, { damage: 20 }],
  ['vest', { enhancement: 5 }, { defense: 7, speedPercent: -0.02, rarity: 'Epic' }],
  ['backpack', { enhancement: 10 }, { capacity: 18, carryWeight: 22_500 }],
])('a held %s %j is %j', (type, more, expected) => {
  expect(itemDefinition(unit(type, more), CATALOG)).toMatchObject(expected);
});

test('types and levels that make no sense read as nothing', () => {
  // Every plain object inherits "constructor", so a bare lookup would find something here.
  expect(itemDefinition(unit('constructor'), CATALOG)).toBeUndefined();
  expect([21, -1, 2.5, '3', null].map((enhancement) => enhancementLevel({ enhancement }))).toEqual([0, 0, 0, 0, 0]);
  expect([15, 3, 0, -3, 2.5].map((enhancementFailures) => enhancementFailureStack({ enhancementFailures }))).toEqual([
    10, 3, 0, 0, 0,
  ]);
});

// Rows without fee and chance expect both to be undefined, as no further step exists. Four
// failures before +7 give 0.55 + 4 × 0.035 = 0.69.
test.each<[string, Partial<ItemUnit>, Record<string, number> | undefined, number?, number?]>([
  ['crowbar', {}, { enhanceStone: 1 }, 12, 1],
  ['crowbar', { enhancement: 5, rarity: 'Uncommon' }, { rareEnhanceStone: 2 }, 519, 0.65],
  ['crowbar', { enhancement: 5, rarity: 'Divine' }, { rareEnhanceStone: 3 }, 1296, 0.65],
  ['crowbar', { enhancement: 6, enhancementFailures: 4 }, { rareEnhanceStone: 2 }, 588, 0.69],
  ['crowbar', { enhancement: 9, rarity: 'Divine' }, { rareEnhanceStone: 5 }, 3600, 0.3],
  ['crowbar', { enhancement: 10 }, undefined],
  ['city', { enhancement: 10 }, { advancedEnhanceStone: 1 }, 1452, 0.25],
  ['city', { enhancement: 19, rarity: 'Cosmic' }, { advancedEnhanceStone: 4 }, 19_200, 0.01],
  ['city', { enhancement: 20 }, undefined],
])('the next enhancement of %s %j takes %j', (type, more, materials, fee, chance) => {
  const item = unit(type, more);
  const step = enhancementRecipe(item, CATALOG[type]);
  expect(step?.materials).toEqual(materials);
  expect([step?.fee, enhancementChance(item, CATALOG[type])]).toEqual([fee, chance]);
});

test('grades are drawn by tickets, and mastery moves them upwards', () => {
  // Rolls of 1 and 2 lie outside the usual range and are clamped to the last ticket.
  expect([0, 0.79989, 0.7999, 1, 2].map((roll) => rollRarity(() => roll))).toEqual([
    'Common',
    'Common',
    'Uncommon',
    'Divine',
    'Divine',
  ]);
  const tickets = (xp: number) => craftingGradeRolls(xp).map((row) => row.tickets);
  expect(tickets(10)).toEqual([79_187, 19_577, 1111, 111, 14]);
  expect(tickets(20_440)).toEqual([64_707, 31_777, 3111, 311, 94]);
});
