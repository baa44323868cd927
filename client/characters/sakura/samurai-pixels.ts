import { alphaOf, blueOf, FRAME, greenOf, type Layer, redOf } from '../../pixels/layer.ts';
import type { Run } from './native-catalog.ts';

/** Colour tests and pixel operations for fitting the samurai set. */

/** A test of a packed colour. It runs for every pixel. */
export type ColorTest = (color: number) => boolean;
const byParts =
  (test: (r: number, g: number, b: number) => boolean): ColorTest =>
  (color) =>
    alphaOf(color) > 0 && test(redOf(color), greenOf(color), blueOf(color));

export const isPainted: ColorTest = (color) => alphaOf(color) > 0;

/** Bare skin, which no material covers. */
export const isBareSkin = byParts((r, g, b) => r > 90 && r > 1.18 * g && g > 1.08 * b && b > 22);
/** A stricter test for skin, which excludes wood and leather. */
export const isFinger = byParts((r, g, b) => r > 90 && r > 1.2 * g && r < 1.8 * g && b > 0.5 * g && b < 0.85 * g);
export const isNeck = byParts((r, g, b) => r > 90 && r > 1.15 * g && b < 0.9 * g);
export const isRedLace = byParts((r, g, b) => r > 90 && g < 55 && b < 55 && r > 2 * g);
/** Almost white, without a tint. */
export const isPaper = byParts((r, g, b) => Math.min(r, g, b) >= 230 && Math.max(r, g, b) - Math.min(r, g, b) < 20);
/** Metal: bright and almost without colour. */
export const isMetal = byParts((r, g, b) => Math.min(r, g, b) > 110 && Math.max(r, g, b) - Math.min(r, g, b) < 35);
/** A shirt that shows between plates, and the plates themselves. */
export const isLightCloth = byParts((r, g, b) => Math.min(r, g, b) >= 160);
export const isPlate = byParts((r, g, b) => Math.max(r, g, b) < 145);
/** Everything but dark outlines. */
export const isNoLine = byParts((r, g, b) => Math.max(r, g, b) >= 20);
/** Clothes without their outlines. */
export const isCloth: ColorTest = (color) => isNoLine(color) && !isBareSkin(color);

export interface Reach {
  /** The rows to search; `to` is excluded. */
  from?: number;
  to?: number;
  /** Whether pixels that touch only at a corner belong together. */
  corners?: boolean;
  counts?: ColorTest;
}

/** Groups of touching pixels, as lists of pixel indices, in the order of their first pixels. */
export function groupsOf(
  { width, height, pixels }: Layer,
  { from = 0, to = height, corners = true, counts = isPainted }: Reach = {},
): number[][] {
  const seen = new Uint8Array(pixels.length);
  const groups: number[][] = [];
  for (let first = from * width; first < to * width; first++) {
    if (seen[first] || !counts(pixels[first]!)) continue;
    const group = [first];
    seen[first] = 1;
    for (const i of group) {
      const x = i % width;
      const y = Math.floor(i / width);
      for (let ny = Math.max(from, y - 1); ny <= Math.min(to - 1, y + 1); ny++)
        for (let nx = Math.max(0, x - 1); nx <= Math.min(width - 1, x + 1); nx++) {
          const n = ny * width + nx;
          if (seen[n] || (!corners && nx !== x && ny !== y) || !counts(pixels[n]!)) continue;
          seen[n] = 1;
          group.push(n);
        }
    }
    groups.push(group);
  }
  return groups;
}

/** The largest of some groups; the first of equal ones. */
export const largestOf = (groups: readonly number[][]): number[] | undefined =>
  groups.reduce<number[] | undefined>((best, group) => (group.length > (best?.length ?? 0) ? group : best), undefined);

export function empty(layer: Layer, places: Iterable<number>): void {
  for (const i of places) layer.pixels[i] = 0;
}

/** Clears groups with fewer than `smallest` pixels. */
export function clearFlecks(layer: Layer, smallest: number): Layer {
  for (const group of groupsOf(layer)) if (group.length < smallest) empty(layer, group);
  return layer;
}

/** Calls `visit` with the index of every pixel in the runs. */
export function eachPlace(runs: readonly Run[], visit: (i: number) => void, width = FRAME): void {
  for (const [y, x, length] of runs) for (let i = y * width + x; i < y * width + x + length; i++) visit(i);
}

/** A mask with a 1 for every pixel in the runs. */
export function coverOf(runs: readonly Run[]): Uint8Array {
  const cover = new Uint8Array(FRAME * FRAME);
  eachPlace(runs, (i) => (cover[i] = 1));
  return cover;
}

/** Clears all pixels in the runs. */
export function without(layer: Layer, runs: readonly Run[]): Layer {
  eachPlace(runs, (i) => (layer.pixels[i] = 0), layer.width);
  return layer;
}

/** The columns of a row whose pixels pass the test, from left to right. */
export function columnsOf({ width, pixels }: Layer, y: number, counts = isPainted): number[] {
  const columns: number[] = [];
  for (let x = 0; x < width; x++) if (counts(pixels[y * width + x]!)) columns.push(x);
  return columns;
}

/** Joins adjacent columns: each leg of a pair is one stretch. */
export function stretchesOf(columns: readonly number[]): [left: number, right: number][] {
  const stretches: [number, number][] = [];
  for (const x of columns) {
    const last = stretches.at(-1);
    if (last && last[1] === x - 1) last[1] = x;
    else stretches.push([x, x]);
  }
  return stretches;
}

/** The columns of every row, and the rows that have any. */
export function rowsWith(layer: Layer, counts = isPainted): { rows: number[][]; filled: number[] } {
  const rows = Array.from({ length: layer.height }, (_, y) => columnsOf(layer, y, counts));
  return { rows, filled: rows.flatMap(({ length }, y) => (length ? [y] : [])) };
}
