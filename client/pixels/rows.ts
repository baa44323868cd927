import { alphaOf, blank, type Box, bounds, copyOf, FRAME, type Layer, lay, repaint, stretch } from './layer.ts';
import { eachPart } from './tones.ts';

/** Measuring and bending parts of the body row by row. */

export const isSolid = (color: number): boolean => alphaOf(color) > 128;
export const isSeen = (color: number): boolean => color !== 0;

export function countSeen({ pixels }: Layer): number {
  let count = 0;
  for (let i = 0; i < pixels.length; i++) if (pixels[i]) count++;
  return count;
}

/** Columns that contain every body, without what hangs beside it. */
export const BODY_COLUMNS = [55, 137] as const;

/** The mean column of all pixels from row `top` to before `end`; nothing if they are empty. */
export function meanColumn(
  { width, pixels }: Layer,
  top: number,
  end: number,
  counts: (color: number) => boolean = isSolid,
  [left, right]: readonly [first: number, last: number] = [0, width - 1],
): number | undefined {
  let [sum, count] = [0, 0];
  for (let y = Math.max(0, top); y < Math.min(pixels.length / width, end); y++)
    for (let x = left; x <= right; x++)
      if (counts(pixels[y * width + x]!)) {
        sum += x;
        count++;
      }
  return count ? sum / count : undefined;
}

/** The new place of a row: left column, horizontal scale, and source row. */
export type RowPlace = readonly [x: number, scale: number, from?: number];

/** Redraws rows from `top` to before `end`, each at a new place. */
export function redrawRows(
  from: Layer,
  top: number,
  end: number,
  place: (y: number) => RowPlace,
  to: Layer = blank(),
): Layer {
  for (let y = Math.max(0, top); y < Math.min(FRAME, end); y++) {
    const [x, scale, row = y] = place(y);
    if (row < 0 || row >= FRAME) continue;
    const first = Math.max(0, Math.ceil(x - 0.5));
    const last = Math.min(FRAME, Math.ceil(x + FRAME * scale - 0.5));
    for (let column = first; column < last; column++) {
      const color = from.pixels[row * FRAME + Math.floor((column + 0.5 - x) / scale)]!;
      if (color) to.pixels[y * FRAME + column] = color;
    }
  }
  return to;
}

/** Scales a row horizontally about a column. */
export const narrowed = (about: number, scale: number): RowPlace => [about * (1 - scale), scale];

/** A darker copy, for parts behind others. */
export const shaded = (layer: Layer): Layer => repaint(copyOf(layer), (color) => eachPart(color, (part) => part * 0.9));

/** Combines pictures, the lowest first. */
export function stacked(lowest: Layer, ...others: readonly Layer[]): Layer {
  const { width, height, pixels } = copyOf(lowest);
  const whole: Layer = { width, height, pixels };
  for (const layer of others) lay(whole, layer);
  return whole;
}

/** The bounds of opaque pixels in some rows. */
export const solidBox = (
  layer: Layer,
  top = 0,
  end = FRAME,
  [first, last]: readonly [number, number] = [0, FRAME - 1],
): Box | undefined => bounds(layer, [first, top, last - first + 1, end - top], 128);

export const middleOf = ([x, , width]: Box): number => x + (width - 1) / 2;

/** Scales a picture's content into a box; does nothing if either is missing. */
export function fitInto(to: Layer, from: Layer | undefined, box: Box | undefined): void {
  const shown = from && solidBox(from);
  if (shown && box) stretch(to, from, shown, box);
}
