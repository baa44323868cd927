import { EXPANSION_XP_STEPS } from '../districts/expansion-11-20.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../districts/expansion-release.ts';
import { own } from '../kit/own.ts';

/** Progress within a level, from a table of total XP; both values are 0 at the last level. */
export interface LevelProgress {
  level: number;
  total: number;
  xp: number;
  nextXp: number;
}

/** Adds levels 11 to 20 to a mastery's table of ten levels; `kind` is how its XP is earned. */
export function extendMasteryTable(
  base: readonly number[],
  kind: string,
  enabled: boolean = EXPANSION_RUNTIME_ENABLED,
): readonly number[] {
  if (!Array.isArray(base) || base.length !== 10 || base[0] !== 0)
    throw new Error('Expected original ten-level mastery table');
  const steps = own(EXPANSION_XP_STEPS, kind);
  if (!steps) throw new Error('Unknown mastery XP type');

  const table = [...base];
  if (enabled) for (const step of steps) table.push(table.at(-1)! + step);
  return Object.freeze(table);
}

export function masteryFromTable(value: unknown, table: readonly number[]): LevelProgress {
  const total = typeof value === 'number' && Number.isFinite(value) ? Math.max(0, value) : 0;
  let level = 1;
  while (level < table.length && total >= table[level]!) level++;
  const start = table[level - 1]!;
  const next = table[level];
  return next === undefined
    ? { level, total, xp: 0, nextXp: 0 }
    : { level, total, xp: total - start, nextXp: next - start };
}
