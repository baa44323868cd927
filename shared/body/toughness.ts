/*
 * Turns damage suffered into a toughness level with its bonuses, and works out what a hit takes.
 * `incomingDamage` is given the reduction as a plain share and looks up no level.
 */
import { extendMasteryTable, masteryFromTable } from '../crafting/expansion-mastery.ts';
import type { LevelProgress } from '../crafting/expansion-mastery.ts';

/** One XP for each HP lost to an enemy's attack. */
export const TOUGHNESS_XP = extendMasteryTable(
  [0, 500, 2000, 5500, 15_500, 35_500, 65_500, 209_500, 371_500, 551_500],
  'damage',
);

export interface ToughnessProgress extends LevelProgress {
  damageReduction: number;
  hp: number;
}

/**
 * Level 1 gives no bonus; level 10 gives a reduction of 0.09 and 18 HP.
 */
export function toughnessProgression(value?: number | null): ToughnessProgress {
  const progress = masteryFromTable(value, TOUGHNESS_XP);
  return { ...progress, damageReduction: (progress.level - 1) / 100, hp: (progress.level - 1) * 2 };
}

export interface Protection {
  defense?: number | null;
  toughnessDamageReduction?: number | null;
}

/** Damage that is left after armour and toughness, at least 1. */
export function incomingDamage(attack: number, { defense, toughnessDamageReduction }: Protection = {}): number {
  const afterArmor = Math.max(1, attack - (defense ?? 0));
  // Rounding to four decimals removes floating-point residue, so that 15 × 0.91 is exactly 13.65.
  const damage = Math.round(afterArmor * (1 - (toughnessDamageReduction ?? 0)) * 10_000) / 10_000;
  // The floor is needed again, because toughness would turn a 1 left by armour into 0.91.
  return Math.max(1, damage);
}
