import type { QuestEntry, QuestObjective } from '../types/quests.ts';

/** Steps of quests outside the story. The server says which of them it counts (`quest-progress`). */
export type ErrandStep = 'punch' | 'uncle' | 'kills' | 'supplies' | 'medic';

interface Step {
  id: ErrandStep;
  label: string;
  current: number;
  total: number;
  location: string;
  mapId?: string;
}

/** A quest's objectives, and how many of them are done. */
export function stepsOf(steps: readonly Step[]): Pick<QuestEntry, 'objectives' | 'stepsDone' | 'next'> {
  const objectives: QuestObjective[] = steps.map((step) => ({ ...step, done: step.current >= step.total }));
  return {
    objectives,
    stepsDone: objectives.filter(({ done }) => done).length,
    next: objectives.find(({ done }) => !done),
  };
}

/** A saved counter as a whole number from 0 to `total`, whatever was saved. */
export const countedTo = (total: number, value: unknown): number =>
  Math.min(total, Math.max(0, Math.trunc(Number(value)) || 0));
