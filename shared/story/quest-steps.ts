import type { QuestEntry, QuestObjective } from '../types/quests.ts';

interface Step {
  id: string;
  label: string;
  current: number;
  total: number;
  location: string;
  mapId?: string;
}

/** A quest's to-do list, and how far along it is. */
export function stepsOf(steps: readonly Step[]): Pick<QuestEntry, 'objectives' | 'stepsDone' | 'next'> {
  const objectives: QuestObjective[] = steps.map((step) => ({ ...step, done: step.current >= step.total }));
  return {
    objectives,
    stepsDone: objectives.filter(({ done }) => done).length,
    next: objectives.find(({ done }) => !done),
  };
}

/** A saved counter, whatever it holds, as a whole number up to the total. */
export const countedTo = (total: number, value: unknown): number =>
  Math.min(total, Math.max(0, Math.trunc(Number(value)) || 0));
