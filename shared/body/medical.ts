import { masteryFromTable } from '../crafting/expansion-mastery.ts';
import type { LevelProgress } from '../crafting/expansion-mastery.ts';
import { TOUGHNESS_XP } from './toughness.ts';

/** One XP for each HP that an item gave back, on the curve of the HP that fights take. */
export const MEDICAL_XP = TOUGHNESS_XP;

export interface MedicalProgress extends LevelProgress {
  healPercent: number;
}

export function medicalProgression(value?: number | null): MedicalProgress {
  const progress = masteryFromTable(value, MEDICAL_XP);
  return { ...progress, healPercent: (progress.level - 1) * 0.05 };
}
