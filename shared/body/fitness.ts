/*
 * Turns exercise XP into a level by way of a mastery table, and derives from that level a share of
 * extra HP and a saving on fatigue.
 */
import { extendMasteryTable, masteryFromTable } from '../crafting/expansion-mastery.ts';
import type { LevelProgress } from '../crafting/expansion-mastery.ts';

/** One XP for each exercise finished with the trainer. */
export const FITNESS_XP = extendMasteryTable([0, 10, 30, 70, 150, 310, 630, 1270, 2550, 5110], 'actions');

export interface FitnessProgress extends LevelProgress {
  hpPercent: number;
  fatigueReduction: number;
}

export function fitnessProgression(value?: number | null): FitnessProgress {
  const progress = masteryFromTable(value, FITNESS_XP);
  return { ...progress, hpPercent: (progress.level - 1) * 0.02, fatigueReduction: progress.level * 0.01 };
}

/**
 * Even level 1 saves 1 %, so an amount of 100 costs 33 there and 30 at level 10.
 */
export const fitnessFatigueCost = (amount: number, xp?: number | null): number =>
  (amount * (1 - fitnessProgression(xp).fatigueReduction)) / 3;
