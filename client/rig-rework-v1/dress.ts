import type { Appearance } from '../../shared/types/appearance.ts';
import { BODY_TONES, CELLS, type CellName } from './cells.ts';
import type { Piece } from './easel.ts';

/** Lays what is worn over the body, in the player's own colours. */

/** A decoded sheet: pixels as a canvas keeps them. */
export interface Sheet {
  width: number;
  height: number;
  pixels: Uint32Array;
}

type Rgb = readonly [r: number, g: number, b: number];

const rgbOf = (color: number): Rgb => [(color >> 16) & 255, (color >> 8) & 255, color & 255];
const packed = ([r, g, b]: Rgb): number => (0xff000000 | (b << 16) | (g << 8) | r) >>> 0;
const brightness = ([r, g, b]: Rgb): number => (r + g + b) / 3;

const HEX = /^#[0-9a-f]{6}$/i;

/** From the colours in which the art is drawn to those that somebody chose. */
export type Dye = ReadonlyMap<number, number>;

/** Darker tones scale the colour, lighter ones lean to white, so that the art's shading survives. */
function dye(tones: readonly number[], chosen: unknown): [number, number][] {
  if (typeof chosen !== 'string' || !HEX.test(chosen)) return [];
  const target = rgbOf(parseInt(chosen.slice(1), 16));
  const middle = brightness(rgbOf(tones[1]!));
  return tones.map((tone) => {
    const shade = brightness(rgbOf(tone)) / middle;
    const light = Math.min(0.45, (shade - 1) * 0.5);
    const color = target.map((part) => Math.round(shade <= 1 ? part * shade : part + (255 - part) * light));
    return [packed(rgbOf(tone)), packed(color as unknown as Rgb)];
  });
}

export const bodyDye = ({ skin, shirt, pants }: Appearance): Dye =>
  new Map([...dye(BODY_TONES.skin, skin), ...dye(BODY_TONES.shirt, shirt), ...dye(BODY_TONES.dark, pants)]);

export const hairDye = ({ hairColor }: Appearance): Dye => new Map(dye(BODY_TONES.dark, hairColor));

/** One row of a sheet: a part of the body from all eight sides. */
export type Strip = Uint32Array;

export const stripOf = (name: CellName): Strip => new Uint32Array(CELLS[name].width * CELLS[name].height * 8);

/** Lays the part that a sheet has in its `row`th row over a strip. */
export function layOver(
  strip: Strip,
  name: CellName,
  sheet: Sheet,
  rows: readonly CellName[],
  row: number,
  colors?: Dye,
): void {
  const { width, height } = CELLS[name];
  const top = rows.slice(0, row).reduce((sum, above) => sum + CELLS[above].height, 0);
  const wide = width * 8;
  for (let y = 0; y < height; y++)
    for (let x = 0; x < wide; x++) {
      const color = sheet.pixels[(top + y) * sheet.width + x]!;
      if (color >>> 24) strip[y * wide + x] = colors?.get(color) ?? color;
    }
}

/** The part as it is seen from one side. */
export function pieceOf(strip: Strip, name: CellName, column: number): Piece {
  const { width, height, jointX, jointY } = CELLS[name];
  const pixels = new Uint32Array(width * height);
  for (let y = 0; y < height; y++)
    pixels.set(strip.subarray((y * 8 + column) * width, (y * 8 + column + 1) * width), y * width);
  return { width, height, jointX, jointY, pixels };
}
