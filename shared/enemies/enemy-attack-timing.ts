/*
 * Works out how often an enemy attacks, how long it warns, how long it recovers and how far it
 * reaches. The level-based tempo of the outer districts is tried first, and every other enemy gets
 * the rhythm of its kind, with its own numbers in place of the defaults. Encounter pacing is
 * applied last to whichever result came out, so neither source may include it already. Times are
 * in milliseconds.
 */
import { own } from '../kit/own.ts';
import type { EnemyCombat } from '../types/enemies.ts';
import { enemyPacing } from './combat-pacing.ts';
import type { EncounterMarks } from './combat-pacing.ts';
import { hasPlainRhythm } from './expansion-enemies.ts';
import type { AttackRhythm } from './expansion-enemies.ts';
import { ordinaryZombie } from './zombie-behavior.ts';
import { ZOMBIES } from './zombies.ts';

export interface AttackTiming {
  /** Time between the starts of two attacks. */
  cooldown: number;
  /** Warning before the strike. */
  windup: number;
  recovery: number;
  range: number;
}

export interface AttackingEnemy extends EncounterMarks, AttackRhythm {
  level?: number | null;
  home?: { level?: number | null } | null;
  combat?: EnemyCombat | null;
}

/**
 * Base values before the adjustments for level, boss and encounter.
 */
const RHYTHM: Readonly<Record<string, readonly [cooldown: number, windup: number]>> = {
  walker: [3000, 800],
  nurse: [3200, 900],
  runner: [2500, 650],
  brute: [3900, 1100],
  worker: [3400, 900],
  police: [3000, 800],
  hazmat: [3600, 1000],
  commuter: [3200, 850],
  dog: [2600, 700],
  rat: [2800, 750],
  slime: [4000, 1150],
  boss: [4000, 1100],
  gigi: [3300, 1000],
};

const clamp = (value: number, low: number, high: number): number => Math.min(high, Math.max(low, value));

const isNumber = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value);

export function enemyAttackTiming(enemy?: AttackingEnemy | null): AttackTiming {
  // A missing enemy becomes an empty object, which pacing treats as ordinary. Passing null on
  // would select the neutral profile instead.
  const written = writtenTiming(enemy ?? {});
  const pacing = enemyPacing(enemy ?? {});
  const cooldown = Math.round(written.cooldown * pacing.cooldown);
  // The warning must end before the next attack starts.
  return { ...written, cooldown, windup: Math.min(cooldown - 100, written.windup + pacing.windup) };
}

function writtenTiming(enemy: AttackingEnemy): AttackTiming {
  // The combat record replaces the enemy's top-level attack fields as a whole. If it exists but
  // lacks a value, the default of the kind applies, not the top-level field.
  const combat = enemy.combat ?? enemy;
  return cityTempo(enemy, combat) ?? kindRhythm(enemy, combat);
}

/** Ordinary enemies of the outer districts attack faster at higher levels. */
function cityTempo(enemy: AttackingEnemy, combat: AttackRhythm): AttackTiming | undefined {
  const entry = own(ZOMBIES, enemy.kind);
  // Levels are cut to whole numbers, so 11.9 counts as 11, and a level above 20 gains nothing
  // more.
  const level = clamp(Math.trunc(enemy.level ?? enemy.home?.level ?? entry?.baseLevel ?? 1), 1, 20);
  // Older saved enemies lack the marker; they are recognised by their unchanged values.
  const follows =
    level >= 11 &&
    entry?.combat?.ordinaryTempo &&
    !enemy.radioRescueRun &&
    ordinaryZombie(enemy) &&
    hasPlainRhythm(combat) &&
    combat.attackRecovery == null;
  if (!follows) return undefined;
  // Steps above level 11, from 0 to 9. At level 20 this gives 2120, 615 and 510 before pacing.
  const above = level - 11;
  return { cooldown: 2300 - 20 * above, windup: 750 - 15 * above, recovery: 600 - 10 * above, range: 1.3 };
}

/** Weak enemies warn longer, and bosses are slow. An enemy's own values take precedence. */
function kindRhythm(enemy: AttackingEnemy, combat: AttackRhythm): AttackTiming {
  const entry = own(ZOMBIES, enemy.kind);
  // A kind without its own row borrows the one of its profile, and the walker row is the last
  // resort.
  const [cooldown, windup] = own(RHYTHM, enemy.kind) ?? own(RHYTHM, entry?.profile) ?? RHYTHM.walker!;
  const level = clamp(enemy.level ?? entry?.baseLevel ?? 1, 1, 10);
  const beginner = level <= 3;
  // Speeds attacks up from level 4 on. The level is capped at 10, so at most 7 steps count: a
  // walker's cooldown goes down to 3000 - 315 = 2685.
  const skilled = Math.max(0, level - 3);
  const heavy = Boolean(enemy.bossId);
  // Own numbers skip the level and boss adjustments and are only bounded. With a cooldown of at
  // least 1100, the later limit on the warning stays at 1000 or more under the present factors.
  const { attackCooldown, attackWindup, attackRange } = combat;
  return {
    cooldown: isNumber(attackCooldown)
      ? Math.max(1100, attackCooldown)
      : Math.round((cooldown + (beginner ? 450 : 0) - 45 * skilled) * (heavy ? 1.15 : 1)),
    windup: isNumber(attackWindup)
      ? Math.max(300, attackWindup)
      : Math.round((windup + (beginner ? 150 : 0) - 15 * skilled) * (heavy ? 1.1 : 1)),
    recovery: 550,
    range: isNumber(attackRange) ? clamp(attackRange, 0.8, 3) : 1.3,
  };
}
