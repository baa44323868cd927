/** Removes the oldest entries until few enough are left. */
export function trimOldest(
  entries: { size: number; keys(): Iterator<unknown>; delete(key: never): unknown },
  most: number,
): void {
  while (entries.size > most) entries.delete(entries.keys().next().value as never);
}
