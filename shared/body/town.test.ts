/*
 * Checks combat levels at the edges of the XP table, the conversion of older progress and the
 * levels of enemies.
 */
import { expect, test } from 'vitest';
import { combatNextLevelXp, enemyLevel, migrateProgression, playerProgression, progression } from './town.ts';
import type { CombatRecord } from './town.ts';

// The row for level 10 needs the later levels to be open: 800,000 − 551,500 = 248,500.
test.each([
  [499, { level: 1, xp: 499, nextXp: 500 }],
  [500, { level: 2, xp: 0, nextXp: 1500 }],
  [551_500, { level: 10, xp: 0, nextXp: 248_500 }],
  [30_000_000, { level: 20, xp: 0, nextXp: 0 }],
  [NaN, { level: 1, xp: 0, nextXp: 500 }],
])('%d XP', (xp, progress) => {
  expect(progression(xp)).toEqual(progress);
});

test('the next level is planned from whole levels alone', () => {
  expect([10, 19, 20, 0, 2.5, '3'].map(combatNextLevelXp)).toEqual([248_500, 2_000_000, 0, 0, 0, 0]);
});

// 600 XP was level 3 with 100 of 250 done, hence 2000 + 0.4 × 3500 = 3400. From level 10 on, the
// larger of the total and 551,500 counts.
test.each([
  [600, 3400],
  [2249.5, 551_140],
  [3000, 551_500],
  [600_000, 600_000],
])('%d XP on the older curve are worth %d, once', (combat, worth) => {
  const player: CombatRecord = { skills: { combat } };
  migrateProgression(player);
  // The first call sets the version, so this one must leave the offset alone.
  migrateProgression(player);
  expect(combat + player.combatXpOffset!).toBe(worth);
  expect(playerProgression(player)).toEqual(progression(worth));
});

test.each([
  [{ kind: 'runner', mapId: 'quarantine' }, 4],
  [{ kind: 'runner', mapId: 'quarantine', home: { level: 9 } }, 9],
  [{ kind: 'boss', mapId: 'market' }, 5],
  [{ kind: 'walker', mapId: 'rangsit' }, 1],
])('the level of %j is %i', (enemy, level) => {
  expect(enemyLevel(enemy)).toBe(level);
});
