/*
 * Checks which pacing profile an enemy's marks select and how the scaled values are bounded.
 * Several rows carry marks that compete, so they fix the order of precedence as well as the single
 * cases.
 */
import { expect, test } from 'vitest';
import { COMBAT_PACING, enemyPacing, pacedEnemyHealth, pacedInfectionChance } from './combat-pacing.ts';
import type { EncounterMarks, PacingName } from './combat-pacing.ts';

test.each<[EncounterMarks | undefined, PacingName]>([
  [undefined, 'neutral'],
  [{ kind: 'walker' }, 'ordinary'],
  [{ kind: 'walker', owner: 'p1', bossId: 'portBoss' }, 'neutral'],
  [{ kind: 'boss', bossId: 'portBoss', radioRescueRun: 'r1' }, 'radio'],
  [{ kind: 'boss', dungeonRun: 'd1' }, 'dungeonBoss'],
  [{ kind: 'walker', dungeonRun: 'd1' }, 'dungeon'],
  [{ kind: 'brute', bossId: 'marketBoss', mapId: 'canal77' }, 'boss'],
  [{ kind: 'walker', combatPacing: 'boss' }, 'boss'],
  [{ kind: 'zombie-courtGuard', combat: { miniBoss: true } }, 'miniboss'],
  [{ kind: 'walker', mapId: 'canal77' }, 'neutral'],
  [{ kind: 'boss' }, 'neutral'],
])('%j is paced as %s', (enemy, name) => {
  // Profiles are shared frozen objects, so comparing by identity tells apart even two with equal
  // numbers.
  expect(enemyPacing(enemy)).toBe(COMBAT_PACING[name]);
});

test('values stay in their bounds', () => {
  // 0.2 times 1.6 rounds to 0, and the lower bound lifts it to 1.
  expect(pacedEnemyHealth(0.2, { kind: 'walker' })).toBe(1);
  expect(pacedEnemyHealth(NaN, { kind: 'walker' })).toBe(0);
  expect(pacedInfectionChance(2, { owner: 'p1' })).toBe(1);
});
