import { alphaAt, colorAt, put, raster, type Raster } from './raster.ts';

/** Small pictures written as text: each letter stands for a colour, all other characters are transparent. */

export type Thread = Readonly<Record<string, number>>;

export function stitched(rows: readonly string[], thread: Thread): Raster {
  const picture = raster(Math.max(...rows.map((row) => row.length)), rows.length);
  rows.forEach((row, y) =>
    [...row].forEach((letter, x) => {
      const color = thread[letter];
      if (color !== undefined) put(picture, x, y, color);
    }),
  );
  return picture;
}

/** Repeats rows. */
export const run = (times: number, ...rows: readonly string[]): string[] =>
  Array.from({ length: times }, () => rows).flat();

/** Doubles a picture and smooths its diagonal edges, so that they stay clean when the picture is rotated. */
export function smoothed(from: Raster): Raster {
  const { width, height } = from;
  const to = raster(width * 2, height * 2);
  const NOTHING = -1;
  const at = (x: number, y: number): number => (alphaAt(from, x, y) ? colorAt(from, x, y) : NOTHING);
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const own = at(x, y);
      const [north, south, west, east] = [at(x, y - 1), at(x, y + 1), at(x - 1, y), at(x + 1, y)];
      const corners = [
        west === north && west !== south && north !== east ? west : own,
        north === east && north !== west && east !== south ? east : own,
        south === west && south !== east && west !== north ? west : own,
        east === south && east !== north && south !== west ? east : own,
      ];
      corners.forEach((color, i) => {
        if (color !== NOTHING) put(to, x * 2 + (i % 2), y * 2 + (i >> 1), color);
      });
    }
  return to;
}
