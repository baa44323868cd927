/** Moments in the records of those who act: when something began, and when it comes or ends. */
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

/** Time stood still for these: whatever they were about goes on as if nothing had been between. 0 is no moment. */
export function postpone(records: readonly unknown[], ms: number, moments: readonly string[] = MOMENTS): void {
  for (const record of records as readonly (Record<string, unknown> | null | undefined)[]) {
    if (!record) continue;
    for (const name of moments) if (record[name] && typeof record[name] === 'number') record[name] += ms;
  }
}
