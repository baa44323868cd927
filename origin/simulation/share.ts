type Fields = Record<string, unknown>;

const NOTHING: Fields = {};

/**
 * A copy of a record that holds every part of an earlier copy that has not changed. Two copies then differ
 * exactly where their parts are different objects, and neither changes when the record does. What is frozen can't
 * change, and needs no copy.
 */
export function share<T>(before: unknown, now: T): T {
  if (typeof now !== 'object' || now === null || before === now || Object.isFrozen(now)) return now;
  return (Array.isArray(now) ? shareList(before, now) : shareFields(before, now as Fields)) as T;
}

function shareList(before: unknown, now: unknown[]): unknown[] {
  const held = Array.isArray(before) ? before : [];
  const copy = now.map((value, i) => share(held[i], value));
  return Array.isArray(before) && copy.length === held.length && copy.every((value, i) => value === held[i])
    ? held
    : copy;
}

/** Most records differ in few fields or in none: the copy is begun at the first one that does. */
function shareFields(before: unknown, now: Fields): Fields {
  const known = typeof before === 'object' && before !== null && !Array.isArray(before);
  const held = known ? (before as Fields) : NOTHING;
  let copy: Fields | undefined = known ? undefined : {};
  let count = 0;
  for (const key of Object.keys(now)) {
    // An absent value and an undefined one are the same on the wire.
    if (now[key] === undefined) continue;
    count += 1;
    const value = share(held[key], now[key]);
    if (value !== held[key]) (copy ??= { ...held })[key] = value;
  }
  const whole = copy ?? held;
  const keys = Object.keys(whole);
  if (keys.length === count) return whole;
  return Object.fromEntries(keys.filter((key) => now[key] !== undefined).map((key) => [key, whole[key]]));
}
