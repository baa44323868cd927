/**
 * Fields with a moment are recognised by name: `at`, `until`, or an ending in At, Until or Since. If a record has such
 * a name (`readyAt`, by skill), all its values are moments. These are the exceptions.
 */
const OTHERS: ReadonlySet<string> = new Set([
  'lastWarp',
  'lastAttack',
  'lastPull',
  'invited',
  'workers',
  'bossReturns',
]);

const isMoment = (name: string): boolean => /^(at|until)$|(At|Until|Since)$/.test(name) || OTHERS.has(name);

/**
 * Adds `ms` to every moment in a record, at any depth, but not below the names in `stays`. `now` is the time before.
 * `met` keeps a record that is reachable twice from being moved twice.
 */
export function moveMoments(
  record: unknown,
  ms: number,
  now: number,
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
    if (typeof value !== 'number') moveMoments(value, ms, now, stays, met, moves);
    // Whatever its name, a number that is nearer to 0 than to the present is a duration, a progress or no moment at all.
    else if (!moves || Math.abs(value) <= now / 2) continue;
    else if (isMap) record.set(name, value + ms);
    else if (!Object.isFrozen(record)) (record as Record<string, number>)[name] = value + ms;
  }
}
