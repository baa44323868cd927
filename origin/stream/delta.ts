import type { StateDelta } from '../../shared/types/packets.ts';

type Fields = Record<string, unknown>;

const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** What turns one record into another; none when they say the same. Lists change as a whole. */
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

/** Lists are compared by what they hold; records only by being the same one, since their changes are told inside. */
function same(a: unknown, b: unknown): boolean {
  if (a === b || !Array.isArray(a) || !Array.isArray(b) || a.length !== b.length) return a === b;
  return a.every((value, i) => same(value, b[i]) || (isRecord(value) && isRecord(b[i]) && !deltaOf(value, b[i])));
}
