// Only while the generated body is switched off.
import { bounds, copyOf, FRAME, isSkin, type Layer } from '../../pixels/layer.ts';
import { isSeen } from '../../pixels/rows.ts';
import { sumOf } from '../../pixels/tones.ts';

/**
 * Completes the trunk of a body that was cut out of a picture, as its arms leave holes when they move. Cloth is
 * restored from the picture, other holes are filled with neighbouring colours, and the sides are widened slightly.
 */

const MIDDLE = 96;
const SIDES = [65, 130] as const;
const SPECK = 20;

type Span = readonly [left: number, right: number];

export function torsoUnderlap(body: Layer, source: Layer, hint: Layer, arms: readonly Layer[]): Layer {
  const socket = copyOf(body);
  const hips = bounds(hint, [65, 125, 68, 4]);
  takeClothBack(socket, source, hint);
  if (hips) closeArmHoles(socket, body, source, arms, [hips[0], hips[0] + hips[2] - 1]);
  clearSpecks(socket);
  widenSides(socket);
  fillHipSocket(socket, source, hint);
  return socket;
}

const at = ({ pixels }: Layer, x: number, y: number): number => pixels[y * FRAME + x]!;
const isTrunk = (hint: Layer, x: number, y: number): boolean => isSeen(at(hint, x, y)) && !isSkin(at(hint, x, y));

/** The run of columns around the middle for which `is` holds. */
function runThroughMiddle(is: (x: number) => boolean, [least, most]: Span): Span | undefined {
  if (!is(MIDDLE)) return undefined;
  let [left, right] = [MIDDLE, MIDDLE];
  while (left > least && is(left - 1)) left--;
  while (right < most && is(right + 1)) right++;
  return [left, right];
}

function takeClothBack(socket: Layer, source: Layer, hint: Layer): void {
  for (let y = 60; y <= 115; y++) {
    const run = runThroughMiddle((x) => isTrunk(hint, x, y), [55, 138]);
    for (let x = run?.[0] ?? 1; x <= (run?.[1] ?? 0); x++)
      if (at(source, x, y)) socket.pixels[y * FRAME + x] = at(source, x, y);
  }
}

function closeArmHoles(socket: Layer, body: Layer, source: Layer, arms: readonly Layer[], hips: Span): void {
  let outline: Span | undefined;
  for (let y = 60; y <= 118; y++) {
    /** Rows without trunk in the middle are as wide as the last one that had some. */
    outline = runThroughMiddle((x) => isSeen(at(body, x, y)), hips) ?? outline;
    if (!outline) continue;
    for (let x = Math.max(hips[0], outline[0]); x <= Math.min(hips[1], outline[1]); x++) {
      if (at(body, x, y) || !at(source, x, y) || !arms.some((arm) => at(arm, x, y))) continue;
      const donor = nearestCloth(body, x, y, hips);
      if (donor) socket.pixels[y * FRAME + x] = donor;
    }
  }
}

/** Dark pixels beside an arm are lines, not cloth. */
const isLine = (color: number): boolean => sumOf(color) <= 120;

/** The nearest cloth. Rows count twice as far as columns, and lines are only used if there is nothing else. */
function nearestCloth(body: Layer, x: number, y: number, [left, right]: Span): number | undefined {
  let [nearest, found]: [number, number | undefined] = [Infinity, undefined];
  for (let row = Math.max(60, y - 3); row <= Math.min(118, y + 3); row++)
    for (let column = left; column <= right; column++) {
      const color = at(body, column, row);
      const far = (column - x) ** 2 + 4 * (row - y) ** 2 + (isLine(color) ? FRAME ** 2 : 0);
      if (color && far < nearest) [nearest, found] = [far, color];
    }
  return found;
}

/** Removes small groups of pixels between arms and trunk, but not those that continue beyond the first or last row. */
function clearSpecks({ pixels }: Layer): void {
  const [top, bottom] = [61, 117];
  const seen = new Set<number>();
  for (let first = top * FRAME; first < (bottom + 1) * FRAME; first++) {
    if (!pixels[first] || seen.has(first)) continue;
    const group = [first];
    seen.add(first);
    for (const i of group)
      for (const dy of [-1, 0, 1])
        for (const dx of [-1, 0, 1]) {
          const x = (i % FRAME) + dx;
          const y = Math.floor(i / FRAME) + dy;
          const next = y * FRAME + x;
          if (x < 0 || x >= FRAME || y < top || y > bottom || seen.has(next) || !pixels[next]) continue;
          seen.add(next);
          group.push(next);
        }
    const reachesEdge = group.some((i) => i < (top + 1) * FRAME || i >= bottom * FRAME);
    if (!reachesEdge && group.length < SPECK) for (const i of group) pixels[i] = 0;
  }
}

function widenSides(socket: Layer): void {
  const before = copyOf(socket);
  for (let y = 64; y <= 105; y++) {
    const run = runThroughMiddle((x) => isSeen(at(before, x, y)), SIDES);
    if (!run) continue;
    const [left, right] = run;
    const inside = Math.min(2, right - left);
    const margin = Math.round(Math.sin(((y - 64) / 42) * Math.PI) * 3);
    for (let n = 1; n <= margin; n++) {
      if (!at(before, left - n, y)) socket.pixels[y * FRAME + left - n] = at(before, left + inside, y);
      if (!at(before, right + n, y)) socket.pixels[y * FRAME + right + n] = at(before, right - inside, y);
    }
  }
}

/** Extends the trunk by a few rows, so that no gap opens above moving legs. */
function fillHipSocket(socket: Layer, source: Layer, hint: Layer): void {
  const run = runThroughMiddle((x) => isSeen(at(socket, x, 118)), SIDES);
  if (!run) return;
  for (let k = 0; k < 4; k++)
    for (let x = run[0] + k; x <= run[1] - k; x++) {
      const y = 119 + k;
      if (at(socket, x, y) || !at(socket, x, 118)) continue;
      const cloth = isTrunk(hint, x, y) && at(source, x, y);
      socket.pixels[y * FRAME + x] = cloth || at(socket, x, 118);
    }
}
