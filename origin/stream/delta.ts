import type { StateDelta } from '../../shared/types/packets.ts';

type Fields = Record<string, unknown>;

const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** The changes that turn one record into another; undefined if they are equal. Lists are sent as a whole. */
export function deltaOf(before: Fields, after: Fields): StateDelta | undefined {
  const delta: StateDelta = {};
  for (const key in after) {
    const old = before[key];
    const value = after[key];
    if (old === value || value === undefined || same(old, value)) continue;
    if (isRecord(old) && isRecord(value)) {
      const inner = deltaOf(old, value);
      if (inner) (delta.edit ??= {})[key] = inner;
    } else {
      (delta.set ??= {})[key] = value;
    }
  }
  for (const key in before) if (after[key] === undefined && before[key] !== undefined) (delta.drop ??= []).push(key);
  return delta.set || delta.edit || delta.drop ? delta : undefined;
}

/** Compares lists by content, but records only by identity: their changes are sent field by field. */
function same(a: unknown, b: unknown): boolean {
  if (a === b || !Array.isArray(a) || !Array.isArray(b) || a.length !== b.length) return a === b;
  return a.every((value, i) => same(value, b[i]) || (isRecord(value) && isRecord(b[i]) && !deltaOf(value, b[i])));
}
