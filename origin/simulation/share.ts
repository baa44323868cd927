import { assign } from '../../shared/kit/assign.ts';
type Fields = Record<string, unknown>;

const NOTHING: Fields = {};

/**
 * Copies a record, reusing every part of the earlier copy that has not changed. Two copies then differ exactly where
 * their parts are different objects. Copies are frozen, so that one that is part of another record needs no second
 * copy.
 */
export function share<T>(before: unknown, now: T): T {
  if (typeof now !== 'object' || now === null || before === now || Object.isFrozen(now)) return now;
  return (Array.isArray(now) ? shareList(before, now) : shareFields(before, [now as Fields])) as T;
}

function shareList(before: unknown, now: unknown[]): unknown[] {
  const held = Array.isArray(before) ? before : [];
  const copy = now.map((value, i) => share(held[i], value));
  return Array.isArray(before) && copy.length === held.length && copy.every((value, i) => value === held[i])
    ? held
    : (Object.freeze(copy) as unknown[]);
}

/**
 * The same for one record given in several parts without common fields. Most records change in few fields or none, so a
 * new object is made only at the first difference.
 */
export const shareParts = <Whole extends object>(
  before: Whole | undefined,
  ...parts: readonly Partial<Whole>[]
): Whole => shareFields(before, parts as readonly Fields[]) as Whole;

function shareFields(before: unknown, parts: readonly Fields[]): Fields {
  const known = typeof before === 'object' && before !== null && !Array.isArray(before);
  const held = known ? (before as Fields) : NOTHING;
  // Objects made by one `assign` are faster to read and clone than those that grow field by field.
  let copy: Fields | undefined = known ? undefined : assign({}, ...parts);
  let count = 0;
  for (const now of parts)
    for (const key of Object.keys(now)) {
      // An absent value and an undefined one are the same on the wire.
      const field = now[key];
      if (field === undefined) continue;
      count += 1;
      const old = held[key];
      const value = field === old ? old : share(old, field);
      if (value !== old) (copy ??= { ...held })[key] = value;
    }
  const whole = copy ?? held;
  const keys = Object.keys(whole);
  if (keys.length === count) return Object.freeze(whole);
  const present = keys.filter((key) => parts.some((now) => now[key] !== undefined));
  return Object.freeze(Object.fromEntries(present.map((key) => [key, whole[key]])));
}
