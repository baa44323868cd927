/*
 * Checks the boss drop tables, the draws made from them, and the links from boss data to recipes
 * and maps. The expected chances are the boosted ones, so a part written as 0.05 appears as 0.1.
 */
import { expect, test } from 'vitest';
import { RECIPES } from '../items/customization.ts';
import { getMap } from '../world/world.ts';
import { BOSS_SIGNATURES, BOSS_SPAWNS, bossDrops, bossDropTable } from './bosses.ts';

test('drop rows keep their order, the signature part last', () => {
  const rows = (boss: string): [string, number][] => bossDropTable(boss).map(({ type, chance }) => [type, chance]);
  expect(rows('portBoss')).toEqual([
    ['enhanceFragment', 1],
    ['enhanceStone', 0.4],
    ['rareEnhanceFragment', 0.12],
    ['rareEnhanceStone', 0.08],
    ['rareEnhanceStone', 0.02],
    ['portSample', 0.1],
  ]);
  // Level 7 brings in the two rare rows, but this boss has no signature part.
  expect(rows('gardenBoss')).toHaveLength(4);
  // An inherited property name must not pass for a boss id.
  expect(rows('constructor')).toEqual([]);
});

test('a row drops when its draw is below its chance', () => {
  // A draw of 0.3 is still below the stone's 0.4 but not below the steel's boosted chance.
  expect(bossDrops('crashBoss', () => 0.3)).toEqual(['enhanceFragment', 'enhanceStone']);
  expect(bossDrops('crashBoss', () => 0.1)).toEqual(['enhanceFragment', 'enhanceStone', 'crashSteel']);
});

test('every signature part is of use, and no boss stands in a safe place', () => {
  for (const { type, recipe } of Object.values(BOSS_SIGNATURES))
    expect(RECIPES[recipe]?.materials).toHaveProperty(type);
  for (const { mapId } of BOSS_SPAWNS) expect(getMap(mapId)).toMatchObject({ id: mapId, zone: 'pve' });
});
