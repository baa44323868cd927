/*
 * Checks item texts against the live tables for effects, recipes and drops, so a changed number
 * fails only where a text no longer follows it.
 */
import { expect, test } from 'vitest';
import { effectText } from '../crafting/crafting.ts';
import { enhancementDropTable } from './item-progression.ts';
import { MAPS } from '../world/world.ts';
import { RECIPES } from './customization.ts';
import { itemText } from './item-text.ts';
import { ITEMS } from './rules.ts';

const types = Object.keys(ITEMS);

test('what a thing does stands in its text once, and no place goes by its inner id', () => {
  // Takes the words before a signed number as a label: "โจมตี +23.0" gives "โจมตี".
  const labels = types.flatMap((type) => effectText(ITEMS[type]!).match(/[^·]+(?= [+-]\d)/g) ?? []);
  const told = new Set([...labels.map((label) => label.trim()), 'ดาเมจ', 'พลังโจมตี']);
  // A label with a plus sign in the description would state an effect twice, as itemText already
  // puts the effects in front.
  const repeated = types.filter((type) =>
    [...told].some((label) => ITEMS[type]!.description?.includes(`${label} +`) && type !== 'food'),
  );
  expect(repeated).toEqual([]);
  // Splits texts into whole words, so a map id inside a longer word does not count.
  expect(
    types.filter((type) =>
      itemText(type)
        .split(/[ ·/]+/)
        .some((word) => Object.hasOwn(MAPS, word)),
    ),
  ).toEqual([]);
});

test.each(['advancedEnhanceStone', 'advancedEnhanceWard', 'sakuraKey'])('%s tells what its recipe takes', (type) => {
  const { materials, fee } = RECIPES[type]!;
  const pieces = itemText(type).split(' · ');
  // Name and count must form a whole piece between the separators.
  for (const [material, count] of Object.entries(materials))
    expect(pieces).toContain(`${ITEMS[material]!.name} ${count}`);
  expect(pieces).toContain(`ทอง ${fee.toLocaleString('en-US')}`);
});

test('texts quote the tables that the game plays by', () => {
  const [drop] = enhancementDropTable(4);
  const { enhanceStone, crafted9mm } = RECIPES;
  expect(itemText('enhanceFragment')).toContain(
    `ดรอป ${drop!.chance * 100}% · ใช้ ${enhanceStone!.materials.enhanceFragment} ชิ้น`,
  );
  expect(itemText('crafted9mm')).toContain(`ได้ ${crafted9mm!.outputCount} นัด`);
  expect(itemText('crafted9mm')).toContain(ITEMS['gear-terminalPistol']!.name);
  // An exact match, so an added description fails here too.
  expect(itemText('nailedBat')).toBe('โจมตี +23.0');
});
