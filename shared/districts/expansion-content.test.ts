/*
 * Checks the derived recipes, drops and labels against worked examples, and then the crafting
 * catalogue that is built from them. The catalogue's tables are imported already filled, so these
 * tests also cover the installation that happens on loading.
 */
import { expect, test } from 'vitest';
import { CRAFT_ITEMS, CRAFT_RECIPES, MATERIAL_ITEMS, SETS } from '../crafting/crafting.ts';
import { BANGPHLAT_STOCK } from './expansion-bangphlat-city.ts';
import { installExpansionCatalog } from './expansion-catalog.ts';
import {
  EXPANSION_ITEM_DEFINITIONS,
  EXPANSION_MATERIAL_DEFINITIONS,
  EXPANSION_NEW_DROP_TABLE,
  EXPANSION_RECIPES,
} from './expansion-content.ts';

test('a recipe asks for what its district drops at that level', () => {
  // Level 11 gives the base amounts 14, 2 and 4. The last three materials come from
  // mixedCityMaterials and not from the district.
  expect(EXPANSION_RECIPES['gear-freight-head']!.materials).toEqual({
    'mat-freightDriver-common': 14,
    'mat-freightDriver-rare': 2,
    'mat-region-1': 4,
    'material-d7fjth': 1,
    cloth: 2,
    rope: 2,
  });
  // Nine levels up, the amounts are 14 + 18 = 32, 2 + 3 = 5 and 4 + 4 = 8. The emergencyOperator
  // pair is the fixed extra of this weapon.
  expect(EXPANSION_RECIPES['weapon-civicServicePistol']!.materials).toEqual({
    'mat-skywalkCleaner-common': 32,
    'mat-skywalkCleaner-rare': 5,
    'mat-region-10': 8,
    'mat-emergencyOperator-common': 4,
    'mat-emergencyOperator-rare': 2,
    'material-14x400m': 1,
    rope: 5,
    scrap: 4,
  });
  // A recipe must not need a material from above its own level. Materials outside the expansion
  // have no entry and count as level 0. Output and id are part of the comparison so that a failure
  // names the recipe and the material.
  for (const { output, minLevel, materials } of Object.values(EXPANSION_RECIPES))
    for (const id of Object.keys(materials))
      expect([output, id, (EXPANSION_MATERIAL_DEFINITIONS[id]?.minLevel ?? 0) <= minLevel!]).toEqual([
        output,
        id,
        true,
      ]);
});

test('every enemy carries its own materials, a boss one that is certain in the end', () => {
  // One entry for each of the 40 zombies and 10 bosses.
  expect(Object.keys(EXPANSION_NEW_DROP_TABLE)).toHaveLength(50);
  expect(EXPANSION_NEW_DROP_TABLE['boss-mallTitan']).toEqual([
    { itemId: 'mat-mallTitan', chance: 0.08, count: 1, guaranteedAfterCreditedKills: 20 },
  ]);
  const chances = (enemy: string) => EXPANSION_NEW_DROP_TABLE[enemy]!.map(({ chance }) => chance);
  // The first chance is the same for both enemies, while the other two differ.
  expect(chances('zombie-leveePatrol')).toEqual([0.38, 0.022, 0.025]);
  expect(chances('zombie-containerHauler')).toEqual([0.38, 0.04, 0.12]);
});

test('the crafting catalogue holds the expansion in copies, with labels', () => {
  // With the switch off, nothing may be written, not even in part.
  const empty = { gear: {}, materials: {}, recipes: {}, sets: {} };
  expect(installExpansionCatalog(empty, false)).toBe(false);
  expect(empty).toEqual({ gear: {}, materials: {}, recipes: {}, sets: {} });

  const labels = (id: string) => SETS[id]!.bonuses.map(({ label }) => label);
  expect(labels('freight').slice(0, 2)).toEqual(['รับน้ำหนัก +3 กก.', 'ความเหนื่อยจากเดิน -6%']);
  expect(labels('civic').at(-1)).toBe('โจมตีบอส +4% · เหนื่อยต่อการโจมตี +0.5');
  expect(CRAFT_ITEMS['expansion-bolt']).toMatchObject({ kind: 'material', price: 0 });
  expect(MATERIAL_ITEMS['mat-region-1']).toMatchObject({ standaloneDrop: true, hunters: ['zombie-freightDriver'] });
  // The base fee at level 11 is 1200, so 2400 also pins the balance factor at 2.
  expect(CRAFT_RECIPES['gear-freight-head']).toMatchObject({ fee: 2400, fixedFee: true });
  // Equal contents aren't enough here: it must be a different object, or a change in the catalogue
  // would reach the source table.
  expect(CRAFT_RECIPES['gear-freight-head']!.materials).not.toBe(EXPANSION_RECIPES['gear-freight-head']!.materials);
});

test('the city sells no finished weapon', () => {
  const stock = BANGPHLAT_STOCK.equipmentShop!.stock!;
  // The exact count catches gear that enters or leaves the shelf through a change of slot or
  // level.
  expect(stock).toHaveLength(35);
  expect(stock.filter((id) => EXPANSION_ITEM_DEFINITIONS[id]!.kind === 'weapon')).toEqual([]);
});
