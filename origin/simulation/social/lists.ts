/**
 * Lists that are replaced as a whole. A frozen one is known to stay what it is: views hand it on as the same list, and
 * nobody compares it again. What was read back from the city's file freezes at the first look.
 */
export const lasting = <T>(rows: readonly T[]): readonly T[] => Object.freeze(rows);

/** The list with one more at its end; the oldest go where there are too many. */
export const withLast = <T>(rows: readonly T[], row: T, most: number): readonly T[] =>
  lasting([...rows, row].slice(-most));

export const without = <T>(rows: readonly T[], gone: T): readonly T[] => lasting(rows.filter((row) => row !== gone));
