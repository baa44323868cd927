/*
 * Paints two textures from plain filled rectangles. `chestAtlas` makes a grid with a column for
 * each worn direction and a row for each sex, and centres one `drawPlate` across each cell;
 * `battlePlates` tiles a sheet with scales. Rectangles are painted from back to front, so their
 * order decides what stays visible.
 */
import { CHEST_CELL, PLATE_SHEET } from '../../client/characters/sakura/native-catalog.ts';
import { WORN_DIRECTIONS } from '../../client/characters/worn-cells.ts';
import { INK } from '../kit/color.ts';
import { of } from '../kit/palette.ts';
import { fill, raster, type Raster } from '../kit/raster.ts';

/** Lacquered plates, laced in rose: chest plates for every way to face, and a texture for battle. */

const WIDE: Readonly<Record<string, number>> = { south: 34, north: 34, east: 26, west: 26 };
const FRONT = ['south', 'south-east', 'south-west'];
const ROWS = 7;

/** Women's are a little narrower. */
export function chestAtlas(): Raster {
  const { width, height } = CHEST_CELL;
  const atlas = raster(width * WORN_DIRECTIONS.length, height * 2);
  for (const sex of [0, 1])
    WORN_DIRECTIONS.forEach((direction, column) => {
      // Directions missing from `WIDE`, such as south-east, get 28, so the narrower row has 26
      // there.
      const wide = (WIDE[direction] ?? 28) - 2 * sex;
      drawPlate(atlas, column * width + (width - wide) / 2, height * sex + 7, wide, FRONT.includes(direction));
    });
  return atlas;
}

function drawPlate(atlas: Raster, left: number, top: number, wide: number, corded: boolean): void {
  const bar = (x: number, y: number, w: number, h: number, color: number): void =>
    fill(atlas, left + x, top + y, w, h, color);
  const [line, dark, mid, bright] = of.navy;
  const [, shade, lace, gleam] = of.rose;
  bar(0, 0, wide, 49, INK);
  bar(2, 2, wide - 4, 45, line);
  for (let row = 0; row < ROWS; row++) {
    // Rows start at 5, 11 and so on to 41, and the last ends at 47. The top row is inset by 4
    // instead of 2, which narrows the shoulders.
    const [inset, y] = [row ? 2 : 4, 5 + 6 * row];
    const long = wide - 2 * inset;
    bar(inset, y, long, 6, INK);
    bar(inset + 1, y + 1, long - 2, 1, bright);
    bar(inset + 1, y + 2, long - 2, 3, mid);
    bar(inset + 1, y + 4, long - 2, 1, dark);
    for (let x = 4; x <= long - 4; x += 7) {
      bar(inset + x, y + 1, 2, 3, lace);
      bar(inset + x, y + 1, 1, 1, gleam);
    }
  }
  bar(3, 1, wide - 6, 2, lace);
  if (corded) for (const x of [4, wide - 5]) bar(x, 3, 1, 8, of.amber[2]);
  bar(1, 46, wide - 2, 3, shade);
  bar(2, 46, wide - 4, 1, gleam);
}

const SCALE = 8;

/** Overlapping scales; whoever lays them shifts every other row. */
export function battlePlates(): Raster {
  const { width, height } = PLATE_SHEET;
  const texture = raster(width, height);
  for (let y = 0; y < height; y += SCALE)
    for (let x = 0; x < width; x += SCALE) {
      // The dark base stays visible in the left column and the two lowest rows of each scale,
      // which sets it off from its neighbours.
      fill(texture, x, y, SCALE, SCALE, 0x101318);
      fill(texture, x + 1, y, SCALE - 1, SCALE - 2, 0x2b3440);
      fill(texture, x + 1, y, SCALE - 2, 2, 0x4a5665);
      fill(texture, x + 3, y + 2, 2, 2, 0x9c3049);
    }
  return texture;
}
