import { CRAFTING_XP } from '../crafting/crafting-mastery.ts';
import { masteryFromTable, type LevelProgress } from '../crafting/expansion-mastery.ts';

const UPPER_LEVELS = [8000, 12_000, 18_000, 26_000, 38_000, 55_000, 80_000, 115_000, 165_000, 240_000];

/** One XP for each fish that is landed and kept; as many levels as crafting has. */
export const FISHING_XP: readonly number[] = Object.freeze(
  [...CRAFTING_XP.slice(0, 10), ...UPPER_LEVELS].slice(0, CRAFTING_XP.length),
);

export interface FishingProgress extends LevelProgress {
  /** Share by which rare fish bite more often, and by which all fish bite faster. */
  rareBonus: number;
}

export function fishingProgression(xp?: unknown): FishingProgress {
  const progress = masteryFromTable(xp, FISHING_XP);
  return { ...progress, rareBonus: ((progress.level - 1) / 9) * 0.1 };
}

export const fishingSpeed = (xp?: unknown, premium = false): number =>
  (premium ? 2 : 1) * (1 + fishingProgression(xp).rareBonus);
