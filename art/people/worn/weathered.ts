/*
 * Repaints the opaque pixels of a picture into a new raster, leaving the original untouched and
 * dark lines in their exact colour.
 */
import { red, green, blue, rgb, mix } from '../../kit/color.ts';
import { chance } from '../../kit/chance.ts';
import { alphaAt, colorAt, put, raster, type Raster } from '../../kit/raster.ts';

/** Makes gear look old: bright edges, scuffs, and dust towards the bottom. */

const DUST = 0x8a7a5c;
/** Darker than this is a line or a fold. */
const LINE = 96;

const lighter = (color: number, by: number): number => rgb(red(color) + by, green(color) + by, blue(color) + by);

export function weathered(plain: Raster, seed: string): Raster {
  const worn = raster(plain.width, plain.height);
  const roll = chance(seed);
  for (let y = 0; y < plain.height; y++)
    for (let x = 0; x < plain.width; x++) {
      if (!alphaAt(plain, x, y)) continue;
      const color = colorAt(plain, x, y);
      // Rolled before the test for lines, so that every opaque pixel uses up one roll, whatever
      // its colour.
      const scuffed = roll();
      if (red(color) + green(color) + blue(color) < LINE) {
        put(worn, x, y, color);
        continue;
      }
      // Only left and upper edges count, as if lit from there.
      const edge = !alphaAt(plain, x - 1, y) || !alphaAt(plain, x, y - 1);
      const scuff = scuffed < 0.05 ? -12 : scuffed > 0.96 ? 10 : 0;
      // The share of dust grows from 0 in the top row to almost 0.1 at the bottom.
      put(worn, x, y, mix(lighter(color, (edge ? 8 : 0) + scuff), DUST, (0.1 * y) / plain.height));
    }
  return worn;
}
