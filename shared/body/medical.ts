import { masteryFromTable } from '../crafting/expansion-mastery.ts';
import type { LevelProgress } from '../crafting/expansion-mastery.ts';
import { TOUGHNESS_XP } from './toughness.ts';

/** One XP for each HP healed with items; the levels are the same as for toughness. */
export const MEDICAL_XP = TOUGHNESS_XP;

export interface MedicalProgress extends LevelProgress {
  healPercent: number;
}

export function medicalProgression(value?: number | null): MedicalProgress {
  const progress = masteryFromTable(value, MEDICAL_XP);
  return { ...progress, healPercent: (progress.level - 1) * 0.05 };
}
