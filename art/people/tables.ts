/** Tables in which several small pictures stand side by side, each letter a tone. */

/** The sides from which people are drawn; who looks west is who looks east, turned about. */
export const VIEWS = ['south', 'south-east', 'east', 'north-east', 'north'] as const;
export type View = (typeof VIEWS)[number];

export const cell = (table: string, column = 0): string[] =>
  table
    .trim()
    .split('\n')
    .map((row) => row.trim().split(' ')[column]!);
