import { clamp } from '../../pixels/curve.ts';
import { alphaOf, blank, type Layer, stretch } from '../../pixels/layer.ts';
import { sumOf } from '../../pixels/tones.ts';
import type { WardrobeView } from './wardrobe.ts';

/**
 * Turned to the side, a vest has an opening for the near arm, which must be below the moving shoulder. The vest is
 * widened on that side and the opening filled with its own cloth, as a second shoulder would otherwise be visible
 * beside the arm.
 */
export interface Armhole {
  /** The pixels of the opening, and their centre. */
  group: readonly number[];
  x: number;
  y: number;
  /** Horizontal distance of its centre from the expected position. */
  score: number;
  /** `mask` is white at the opening; `patch` is cloth that covers it and its surroundings. */
  mask: Layer;
  patch: Layer;
}

/** Position of the opening, as a fraction of the picture's width. */
const EXPECTED: Partial<Record<WardrobeView, number>> = { 'south-east': 0.23, east: 0.35, 'north-east': 0.72 };
const WHITE = 0xffffffff;

export function vestArmhole(image: Layer, view: WardrobeView): Armhole | undefined {
  const expected = EXPECTED[view];
  if (expected === undefined) return undefined;
  const { width, height } = image;
  let best: Omit<Armhole, 'mask' | 'patch'> | undefined;
  for (const group of openings(image)) {
    const x = group.reduce((sum, i) => sum + (i % width), 0) / group.length;
    const y = group.reduce((sum, i) => sum + Math.floor(i / width), 0) / group.length;
    const score = Math.abs(x / width - expected);
    if (y > 0.2 * height && y < 0.65 * height && score < Math.min(0.2, best?.score ?? 1)) best = { group, x, y, score };
  }
  if (!best) return undefined;
  const mask = blank(width, height);
  for (const i of best.group) mask.pixels[i] = WHITE;
  return { ...best, mask, patch: patchOver(image, best) };
}

const LEAST_OPENING = 16;

/** Finds the holes in a picture: groups of transparent pixels that are enclosed on all sides. */
function openings({ width, height, pixels }: Layer): number[][] {
  const seen = new Set<number>();
  const groups: number[][] = [];
  for (let first = 0; first < pixels.length; first++) {
    const group: number[] = [];
    const visit = (i: number): void => {
      if (seen.has(i) || alphaOf(pixels[i]!) > 128) return;
      seen.add(i);
      group.push(i);
    };
    visit(first);
    let closed = true;
    for (const i of group) {
      const x = i % width;
      const y = Math.floor(i / width);
      if (x === 0 || y === 0 || x === width - 1 || y === height - 1) closed = false;
      if (x > 0) visit(i - 1);
      if (x < width - 1) visit(i + 1);
      if (y > 0) visit(i - width);
      if (y < height - 1) visit(i + width);
    }
    if (closed && group.length > LEAST_OPENING) groups.push(group);
  }
  return groups;
}

const REACH = 8;

/** Covers the opening and the line around it with cloth from the middle of the vest. */
function patchOver(image: Layer, { group, x: middle }: Pick<Armhole, 'group' | 'x'>): Layer {
  const { width, height, pixels } = image;
  const patch = blank(width, height);
  const step = middle > width / 2 ? -1 : 1;
  const near = new Set<number>();
  for (const i of group)
    for (
      let y = Math.max(0, Math.floor(i / width) - REACH);
      y <= Math.min(height - 1, Math.floor(i / width) + REACH);
      y++
    )
      for (let x = Math.max(0, (i % width) - REACH); x <= Math.min(width - 1, (i % width) + REACH); x++)
        near.add(y * width + x);
  for (const i of near)
    for (let far = REACH + 1, x = (i % width) + step * far; x >= 0 && x < width; far++, x += step) {
      const color = pixels[Math.floor(i / width) * width + x]!;
      if (alphaOf(color) < 128 || sumOf(color) <= 120) continue;
      patch.pixels[i] = color;
      break;
    }
  return patch;
}

export interface VestPlace {
  x: number;
  y: number;
  width: number;
  height: number;
  hole?: Armhole;
  /** The column of the shoulder below which the opening must be. */
  shoulderX: number;
  mirror: boolean;
}

export function paintFieldVest(
  to: Layer,
  image: Layer,
  { x, y, width, height, hole, shoulderX, mirror }: VestPlace,
): void {
  const share = hole ? hole.x / image.width : 0.5;
  const ratio = mirror ? 1 - share : share;
  const shift = hole ? shoulderX - (x + ratio * width) : 0;
  const wider = clamp(ratio > 0.5 ? shift / ratio : -shift / (1 - ratio), -4, 9);
  const paint = (picture: Layer, mode: 'over' | 'erase'): void => {
    for (let r = 0; r < height; r++) {
      const more = wider * clamp((0.8 - r / height) / 0.35);
      const row = Math.floor((r / height) * image.height);
      const rows = Math.max(1, Math.ceil(image.height / height));
      const left = ratio < 0.5 ? x - more : x;
      stretch(to, picture, [0, row, image.width, rows], [left, y + r, width + more, 1], { flip: mirror, mode });
    }
  };
  if (hole) paint(hole.mask, 'erase');
  paint(image, 'over');
  if (hole) paint(hole.patch, 'over');
}
