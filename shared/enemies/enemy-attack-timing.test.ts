/*
 * Checks the final attack rhythm, after pacing, for the level-based city tempo, the rhythm by kind
 * and an enemy's own numbers. Each row lists only the fields that matter to its case, since the
 * match is partial.
 */
import { expect, test } from 'vitest';
import { enemyAttackTiming } from './enemy-attack-timing.ts';
import type { AttackingEnemy, AttackTiming } from './enemy-attack-timing.ts';

/**
 * These are exactly the default district values; changing any of them here would take the city
 * rows off the level-based tempo.
 */
const plain = { attackCooldown: 2100, attackWindup: 650, attackRange: 1.3 };
const trucker = 'zombie-freightDriver';

test.each<[string, AttackingEnemy | undefined, Partial<AttackTiming>]>([
  ['nobody', undefined, { cooldown: 3795, windup: 1040, recovery: 550, range: 1.3 }],
  ['a beginner’s walker', { kind: 'walker', level: 1 }, { cooldown: 3795, windup: 1040 }],
  ['a skilled walker', { kind: 'walker', level: 5 }, { cooldown: 3201, windup: 860 }],
  ['a heavy field boss', { kind: 'brute', level: 7, bossId: 'marketBoss' }, { cooldown: 4492, windup: 1224 }],
  ['the city at level 11', { kind: trucker, level: 11, combat: plain }, { cooldown: 2530, windup: 840, recovery: 600 }],
  ['the city at level 20', { kind: trucker, level: 20, combat: plain }, { cooldown: 2332, windup: 705, recovery: 510 }],
  ['a mission in the city', { kind: trucker, level: 11, combat: plain, radioRescueRun: 'r' }, { recovery: 550 }],
  [
    'a mini-boss by its own numbers',
    { kind: 'zombie-courtGuard', combat: { miniBoss: true, attackCooldown: 2450, attackWindup: 800, attackRange: 2 } },
    { cooldown: 2646, windup: 890, range: 2 },
  ],
  [
    'numbers beyond the bounds',
    { kind: 'walker', owner: 'p1', attackCooldown: 900, attackWindup: 5000, attackRange: 5 },
    { cooldown: 1100, windup: 1000, range: 3 },
  ],
])('the rhythm of %s', (_, enemy, timing) => {
  // For the level 5 walker, 3000 less 2 steps of 45 is 2910, times 1.1 is 3201. Its warning is 800
  // less 30 plus 90, which is 860.
  expect(enemyAttackTiming(enemy)).toMatchObject(timing);
});
