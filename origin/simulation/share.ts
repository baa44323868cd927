type Fields = Record<string, unknown>;

const NOTHING: Fields = {};

/**
 * A copy of a record that holds every part of an earlier copy that has not changed. Two copies then differ
 * exactly where their parts are different objects, and neither changes when the record does. Copies are frozen: what
 * can't change needs neither a look nor a copy when it comes along again as part of something else.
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
 * The same for one record that is told in several parts; no part has a field of another. Most records differ in few
 * fields or in none: the copy is begun at the first one that does.
 */
export const shareParts = <Whole extends object>(
  before: Whole | undefined,
  ...parts: readonly Partial<Whole>[]
): Whole => shareFields(before, parts as readonly Fields[]) as Whole;

function shareFields(before: unknown, parts: readonly Fields[]): Fields {
  const known = typeof before === 'object' && before !== null && !Array.isArray(before);
  const held = known ? (before as Fields) : NOTHING;
  // A record that is cloned whole stays quick to read and to clone; one that grows field by field does not.
  let copy: Fields | undefined = known ? undefined : Object.assign({}, ...parts);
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
