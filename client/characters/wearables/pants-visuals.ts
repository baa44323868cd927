import type { Picture } from '../../renderer/surface.ts';
import { RIG_DIRECTIONS } from './first-three-equipment.ts';
import { nearest, nearestRow, pixelsOf, type Rgba } from './pixels.ts';
import { RELEASED_SLOTS } from './released-slots.ts';

/**
 * Trousers are drawn once, standing. In every other frame they have the shape of the cargo trousers, filled with the
 * cloth of that one picture, row by row and leg by leg.
 */

export const PANTS_ART_IDS: ReadonlySet<string> = new Set(
  Object.keys(RELEASED_SLOTS).filter((id) => RELEASED_SLOTS[id] === 'pants'),
);

const SKINS = ['male-02', 'female-01'];

/** The rows in which legs end, and how many rows of bare skin above a shoe are covered. */
const ANKLES = { from: 135, to: 177, shortest: 140, longest: 174, reach: 9 };
const GAP = { from: 130, reach: 23, highest: 110 };

export const pantsArtPath = (
  skin: string | undefined,
  item: string | undefined,
  direction: string,
): string | undefined =>
  SKINS.includes(skin!) && PANTS_ART_IDS.has(item!) && (RIG_DIRECTIONS as readonly string[]).includes(direction)
    ? `/assets/player-pants-v1/${skin}/${item}/${direction}.png`
    : undefined;

function isSkin(pixels: Rgba, at: number): boolean {
  const r = pixels[at]!;
  const g = pixels[at + 1]!;
  const b = pixels[at + 2]!;
  return r >= 180 && g >= 90 && b >= 60 && r > 1.18 * g && g > 1.1 * b;
}

const isCloth = (pixels: Rgba, at: number): boolean => pixels[at + 3]! > 0 && !isSkin(pixels, at);

type Run = [left: number, right: number];

/** Adjacent cloth pixels in a row: one run for each leg that can be told apart. */
function runsOf(pixels: Rgba, width: number, y: number): Run[] {
  const runs: Run[] = [];
  let open = false;
  for (let x = 0; x < width; x++) {
    const cloth = isCloth(pixels, (y * width + x) * 4);
    if (cloth && open) runs.at(-1)![1] = x;
    else if (cloth) runs.push([x, x]);
    open = cloth;
  }
  return runs;
}

function rowsOf(pixels: Rgba, width: number, height: number): { runs: Run[][]; rows: number[] } {
  const runs = Array.from({ length: height }, (_, y) => runsOf(pixels, width, y));
  return { runs, rows: runs.flatMap(({ length }, y) => (length ? [y] : [])) };
}

/** Calls `tell` for each pixel of the moving trousers and the standing one that lends its colour, as byte offsets. */
function eachLender(
  mask: Rgba,
  reference: Rgba,
  source: Rgba,
  width: number,
  height: number,
  tell: (at: number, lender: number) => void,
): void {
  const moving = rowsOf(mask, width, height);
  const standing = rowsOf(reference, width, height);
  if (!moving.rows.length || !standing.rows.length) return;
  const [movingTop, movingBottom] = [moving.rows[0]!, moving.rows.at(-1)!];
  const [standingTop, standingBottom] = [standing.rows[0]!, standing.rows.at(-1)!];

  for (const y of moving.rows) {
    const down = (y - movingTop) / Math.max(1, movingBottom - movingTop);
    const from = nearestRow(standing.rows, standingTop + nearest(down * (standingBottom - standingTop)));
    const [legs, lenders] = [moving.runs[y]!, standing.runs[from]!];
    legs.forEach(([left, right], leg) => {
      const [first, last] = lenders[Math.min(lenders.length - 1, Math.floor((leg * lenders.length) / legs.length))]!;
      for (let x = left; x <= right; x++) {
        const wanted = first + nearest(((x - left) / Math.max(1, right - left)) * (last - first));
        const lender = clothNear(source, from * width, wanted, first, last);
        if (lender !== undefined) tell((y * width + x) * 4, lender);
      }
    });
  }
}

/** The cloth pixel closest to a column; of two equally close ones the left. */
function clothNear(source: Rgba, row: number, wanted: number, first: number, last: number): number | undefined {
  for (let away = 0; away <= last - first; away++)
    for (const x of [wanted - away, wanted + away])
      if (x >= first && x <= last && isCloth(source, (row + x) * 4)) return (row + x) * 4;
  return undefined;
}

function lend(target: Rgba, to: number, source: Rgba, from: number): void {
  for (let i = 0; i < 3; i++) target[to + i] = source[from + i]!;
}

export function clothe(
  target: Rgba,
  mask: Rgba,
  source: Rgba,
  width: number,
  height: number,
  reference: Rgba = mask,
): void {
  eachLender(mask, reference, source, width, height, (at, lender) => {
    if (target[at + 3]) lend(target, at, source, lender);
  });
  coverAnkles(target, mask, width, height);
}

/** In a long stride the cargo trousers end above the ankles, so their last pixel is repeated over the skin below. */
function coverAnkles(target: Rgba, mask: Rgba, width: number, height: number): void {
  const { from, to, shortest, longest, reach } = ANKLES;
  for (let x = 0; x < width; x++) {
    let bottom = Math.min(height, to) - 1;
    while (bottom >= from && !mask[(bottom * width + x) * 4 + 3]) bottom--;
    const hem = (bottom * width + x) * 4;
    if (bottom < shortest || bottom > longest || !isCloth(target, hem)) continue;
    for (let y = bottom + 1; y <= Math.min(bottom + reach, to - 1, height - 1); y++) {
      const at = (y * width + x) * 4;
      if (target[at + 3] && isSkin(target, at)) lend(target, at, target, hem);
    }
  }
}

/** Covers skin that shows inside the boots with the trousers above it. */
export function closeBootGap(target: Rgba, boots: Rgba, pants: Rgba, width: number, height: number): void {
  for (let y = GAP.from; y < Math.min(height, ANKLES.to); y++)
    for (let x = 0; x < width; x++) {
      const at = (y * width + x) * 4;
      if (!boots[at + 3] || !target[at + 3] || !isSkin(target, at)) continue;
      for (let above = y - 1; above >= Math.max(GAP.highest, y - GAP.reach); above--) {
        const from = (above * width + x) * 4;
        if (!pants[from + 3] || !isCloth(target, from)) continue;
        lend(target, at, target, from);
        break;
      }
    }
}

function onCanvas(ctx: CanvasRenderingContext2D, width: number, height: number, change: (pixels: Rgba) => void): void {
  const picture = ctx.getImageData(0, 0, width, height);
  change(picture.data);
  ctx.putImageData(picture, 0, 0);
}

/** Draws other cloth on the trousers on a canvas. `reference` is the shape on which that cloth was drawn. */
export function paintPantsPixels(
  ctx: CanvasRenderingContext2D,
  mask: Picture,
  source: Picture,
  width: number,
  height: number,
  reference: Picture = mask,
): void {
  const [shape, cloth] = [pixelsOf(mask, width, height), pixelsOf(source, width, height)];
  const drawnOver = reference === mask ? shape : pixelsOf(reference, width, height);
  onCanvas(ctx, width, height, (target) => clothe(target, shape, cloth, width, height, drawnOver));
}

export function coverBootGap(
  ctx: CanvasRenderingContext2D,
  boots: Picture,
  pants: Picture,
  width: number,
  height: number,
): void {
  const [inBoots, inPants] = [pixelsOf(boots, width, height), pixelsOf(pants, width, height)];
  onCanvas(ctx, width, height, (target) => closeBootGap(target, inBoots, inPants, width, height));
}
