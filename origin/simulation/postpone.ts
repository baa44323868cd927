/** Fields with a moment in the records of players and enemies. */
const MOMENTS = [
  'at',
  'startedAt',
  'arrivedAt',
  'until',
  'readyAt',
  'sharedReadyAt',
  'attackReadyAt',
  'exertedAt',
  'strikeAt',
  'strikesAt',
  'specialAt',
  'seenAt',
  'unseenSince',
];

/** Moves records on by time for which they stood still, so that everything continues as before. 0 is no moment. */
export function postpone(records: readonly unknown[], ms: number, moments: readonly string[] = MOMENTS): void {
  for (const record of records as readonly (Record<string, unknown> | null | undefined)[]) {
    if (!record) continue;
    for (const name of moments) if (record[name] && typeof record[name] === 'number') record[name] += ms;
  }
}
