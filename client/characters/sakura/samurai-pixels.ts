import { alphaOf, blueOf, FRAME, greenOf, type Layer, redOf } from '../../rig-rework-v1/pixels/layer.ts';
import type { Run } from './native-catalog.ts';

/** What all fitting of the samurai set asks of its pictures. */

export type Parts = readonly [red: number, green: number, blue: number];

export const partsOf = (color: number): Parts => [redOf(color), greenOf(color), blueOf(color)];

/** Bare skin, which no material may cover. */
export function isBareSkin(color: number): boolean {
  const [r, g, b] = partsOf(color);
  return alphaOf(color) > 0 && r > 90 && r > 1.18 * g && g > 1.08 * b && b > 22;
}

/** White, and no colour in it. */
export function isPaper(color: number): boolean {
  const parts = partsOf(color);
  return alphaOf(color) > 0 && Math.min(...parts) >= 230 && Math.max(...parts) - Math.min(...parts) < 20;
}

export interface Reach {
  /** Rows; the last is left out. */
  from?: number;
  to?: number;
  /** Pixels that touch at a corner belong together. */
  corners?: boolean;
  /** What counts as painted. */
  shown?: (color: number) => boolean;
}

/** The groups of touching pixels, by the place of their first one; each is a list of places. */
export function groupsOf(layer: Layer, { from = 0, to = layer.height, corners = true, shown }: Reach = {}): number[][] {
  const { width, pixels } = layer;
  const counts = shown ?? ((color: number) => alphaOf(color) > 0);
  const seen = new Uint8Array(pixels.length);
  const groups: number[][] = [];
  for (let first = from * width; first < to * width; first++) {
    if (seen[first] || !counts(pixels[first]!)) continue;
    const group = [first];
    seen[first] = 1;
    for (const i of group) {
      const [x, y] = [i % width, Math.floor(i / width)];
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

/** Clears what is too small to be anything. */
export function clearFlecks(layer: Layer, smallest: number): Layer {
  for (const group of groupsOf(layer)) if (group.length < smallest) empty(layer, group);
  return layer;
}

/** The places that some runs cover. */
export function* placesOf(runs: readonly Run[], width = FRAME): Generator<number> {
  for (const [y, x, length] of runs) for (let i = 0; i < length; i++) yield y * width + x + i;
}

/** A picture without what some runs cover. */
export function without(layer: Layer, runs: readonly Run[]): Layer {
  empty(layer, placesOf(runs, layer.width));
  return layer;
}

/** The columns of a row that are painted, from left to right. */
export function columnsOf(
  { width, pixels }: Layer,
  y: number,
  counts = (color: number) => alphaOf(color) > 0,
): number[] {
  const columns: number[] = [];
  for (let x = 0; x < width; x++) if (counts(pixels[y * width + x]!)) columns.push(x);
  return columns;
}
