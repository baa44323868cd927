import { alphaAt, colorAt, put, raster, type Raster } from './raster.ts';

/** Small pictures written down pixel by pixel: each letter is a colour, everything else is left free. */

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

/** The same row so many times. */
export const run = (times: number, ...rows: readonly string[]): string[] =>
  Array.from({ length: times }, () => rows).flat();

/** Twice as large, with steps cut where an edge runs aslant, so that it stays an edge when the picture is turned. */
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
