/** Pictures written as text: several stand side by side in a table, and each letter is a tone. */

/** The directions that are drawn. Those to the west are mirrored ones to the east. */
export const VIEWS = ['south', 'south-east', 'east', 'north-east', 'north'] as const;
export type View = (typeof VIEWS)[number];

export const cell = (table: string, column = 0): string[] =>
  table
    .trim()
    .split('\n')
    .map((row) => row.trim().split(' ')[column]!);
