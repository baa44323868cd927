/**
 * Freezes a list that is only ever replaced as a whole. Views share frozen lists without comparing or copying them;
 * those read from the city's file are frozen when first used.
 */
export const lasting = <T>(rows: readonly T[]): readonly T[] => Object.freeze(rows);

/** The list with one more row at its end, without the oldest if there are too many. */
export const withLast = <T>(rows: readonly T[], row: T, most: number): readonly T[] =>
  lasting([...rows, row].slice(-most));

export const without = <T>(rows: readonly T[], gone: T): readonly T[] => lasting(rows.filter((row) => row !== gone));
