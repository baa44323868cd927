/*
 * Turns total crafting XP into a level, and that level into tickets out of 100,000.
 */
import { extendMasteryTable, masteryFromTable, type LevelProgress } from './expansion-mastery.ts';

/** One XP for each successful craft, however many units it makes. */
export const CRAFTING_XP: readonly number[] = extendMasteryTable(
  [0, 10, 30, 70, 150, 310, 630, 1270, 2550, 5110],
  'actions',
);

export interface CraftingProgress extends LevelProgress {
  divineTickets: number;
  divineChance: number;
}

export function craftingProgression(value?: unknown): CraftingProgress {
  const progress = masteryFromTable(value, CRAFTING_XP);
  // Level 1 has 10 tickets, level 10 has 50, and level 20 has 10 + floor(84.4) = 94.
  const divineTickets = 10 + Math.floor(((progress.level - 1) * 40) / 9);
  return { ...progress, divineTickets, divineChance: divineTickets / 100_000 };
}
