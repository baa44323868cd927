import { CHEST_CELL, PLATE_SHEET } from '../../../client/characters/sakura/native-catalog.ts';
import { WORN_DIRECTIONS } from '../../../client/characters/worn-cells.ts';
import { INK } from '../../kit/color.ts';
import { of } from '../../kit/palette.ts';
import { fill, raster, type Raster } from '../../kit/raster.ts';

/** Lacquered plates: a breastplate for each direction, and a texture for battle. */

const WIDE: Readonly<Record<string, number>> = { south: 34, north: 34, east: 26, west: 26 };
/** How far the crest is from the middle. */
const CREST: Readonly<Record<string, number>> = { south: 0, 'south-east': 6, 'south-west': -6 };

/** Breastplates for men in the upper row, and slightly narrower ones for women below. */
export function chestAtlas(): Raster {
  const { width, height } = CHEST_CELL;
  const atlas = raster(width * WORN_DIRECTIONS.length, height * 2);
  for (const sex of [0, 1])
    WORN_DIRECTIONS.forEach((direction, column) => {
      const wide = (WIDE[direction] ?? 28) - 2 * sex;
      drawPlate(atlas, column * width + (width - wide) / 2, height * sex + 7, wide, CREST[direction]);
    });
  return atlas;
}

/** One smooth plate, as on the set's own pictures, with a sash below and a golden crest. */
function drawPlate(atlas: Raster, left: number, top: number, wide: number, crest: number | undefined): void {
  const bar = (x: number, y: number, w: number, h: number, color: number): void =>
    fill(atlas, left + x, top + y, w, h, color);
  const [, dark, mid, bright] = of.navy;
  const [, shade, sash, gleam] = of.rose;
  bar(0, 2, wide, 46, INK);
  bar(4, 0, wide - 8, 2, INK);
  bar(2, 2, wide - 4, 44, mid);
  bar(2, 2, 4, 36, bright);
  bar(wide - 6, 2, 4, 36, dark);
  bar(2, 38, wide - 4, 8, sash);
  bar(2, 38, 4, 8, gleam);
  bar(wide - 6, 38, 4, 8, shade);
  if (crest === undefined) return;
  const [, gilt, gold, shine] = of.amber;
  const middle = wide / 2 + crest;
  bar(middle - 4, 12, 8, 18, gold);
  bar(middle - 6, 14, 12, 14, gold);
  bar(middle - 6, 14, 2, 10, shine);
  bar(middle + 4, 18, 2, 10, gilt);
}

const SCALE = 8;

/** A texture of scales. `SakuraBattleOutfit` shifts every other row. */
export function battlePlates(): Raster {
  const { width, height } = PLATE_SHEET;
  const texture = raster(width, height);
  for (let y = 0; y < height; y += SCALE)
    for (let x = 0; x < width; x += SCALE) {
      fill(texture, x, y, SCALE, SCALE, 0x101318);
      fill(texture, x + 1, y, SCALE - 1, SCALE - 2, 0x2b3440);
      fill(texture, x + 1, y, SCALE - 2, 2, 0x4a5665);
      fill(texture, x + 3, y + 2, 2, 2, 0x9c3049);
    }
  return texture;
}
