import { put, raster, type Raster } from '../kit/raster.ts';

/** Small pictures as rows of letters, each letter a tone. Several stand side by side in one table. */

/** The sides from which people are drawn; who looks west is who looks east, turned about. */
export const VIEWS = ['south', 'south-east', 'east', 'north-east', 'north'] as const;
export type View = (typeof VIEWS)[number];

export type Tones = Readonly<Record<string, number>>;

export const cell = (table: string, column = 0): string[] =>
  table
    .trim()
    .split('\n')
    .map((row) => row.trim().split(' ')[column]!);

/** Letters without a tone stay empty. */
export function painted(rows: readonly string[], tones: Tones): Raster {
  const picture = raster(rows[0]!.length, rows.length);
  rows.forEach((row, y) =>
    [...row].forEach((letter, x) => {
      const tone = tones[letter];
      if (tone !== undefined) put(picture, x, y, tone);
    }),
  );
  return picture;
}
