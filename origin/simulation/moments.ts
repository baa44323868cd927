/**
 * Moments are known by their names: `at`, `until`, or whatever ends in At, Until or Since. Where a whole record has such
 * a name (`readyAt`, by skill), everything in it is one. These few are called otherwise.
 */
const OTHERS: ReadonlySet<string> = new Set([
  'lastWarp',
  'lastAttack',
  'lastPull',
  'invited',
  'away',
  'workers',
  'bossReturns',
]);

const isMoment = (name: string): boolean => /^(at|until)$|(At|Until|Since)$/.test(name) || OTHERS.has(name);

/**
 * Puts off every moment in a record, however deep, except below the names that stay. Each record is moved once, however
 * often it is met.
 */
export function moveMoments(
  record: unknown,
  ms: number,
  stays: ReadonlySet<string> = new Set(),
  met = new Set<unknown>(),
  all = false,
): void {
  if (typeof record !== 'object' || record === null || met.has(record)) return;
  met.add(record);
  const isMap = record instanceof Map;
  for (const [name, value] of isMap ? [...record] : Object.entries(record)) {
    if (stays.has(name)) continue;
    const moves = all || isMoment(String(name));
    if (typeof value !== 'number') moveMoments(value, ms, stays, met, moves);
    // Nothing is at no time, and what never comes is put off for ever.
    else if (!moves || !value) continue;
    else if (isMap) record.set(name, value + ms);
    else if (!Object.isFrozen(record)) (record as Record<string, number>)[name] = value + ms;
  }
}
