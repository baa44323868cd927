/*
 * Finds the joints of a leg, splits its picture into thigh, calf and foot, and adds joint patches
 * and the extent of the sole. Joints measured by legBind on the bare body can be passed to
 * prepareNativeLeg as `bind`; they then also decide which pixels belong to the leg. Without them
 * the joints are read from the picture itself. fittedFoot works on its own and yields a foot layer
 * and sole that can replace those of a finished model. All positions are columns and rows of the
 * square frame.
 */
import type { Segments } from '../body/anatomy.ts';
import { clamp, type Vec2 } from '../../pixels/curve.ts';
import type { Side } from '../../renderer/facing.ts';
import type { LimbPose } from '../limb.ts';
import { blank, bounds, clearBox, copyOf, FRAME, type Layer, rowsOf, stretch } from '../../pixels/layer.ts';
import { isSeen, meanColumn } from '../../pixels/rows.ts';
import type { ArmRows } from './arm-model.ts';
import type { NativeLegModel, Sole } from './model.ts';

/** Turns the picture of a leg into a model that can be posed. */

export const HIP_ROW = 118;
export const KNEE_ROW = 148;
export const ANKLE_ROW = 174;
const FOOT_ROW = 177;

type Span = readonly [left: number, right: number];

/**
 * The outermost visible pixels of a row. Gaps between them count as inside, so two legs side by
 * side give one span.
 */
function spanOf({ pixels }: Layer, y: number): Span | undefined {
  const row = pixels.subarray(y * FRAME, (y + 1) * FRAME);
  const left = row.findIndex(isSeen);
  return left < 0 ? undefined : [left, row.findLastIndex(isSeen)];
}

/**
 * Both ends of the span are kept. The second box is wider than what remains of the row and counts
 * on clearBox to stop at the frame's edge.
 */
const clearRow = (leg: Layer, y: number, [left, right]: Span): void => {
  clearBox(leg, [0, y, left, 1]);
  clearBox(leg, [right + 1, y, FRAME, 1]);
};

/** In profile, one leg hides the other. Removes everything that doesn't belong to the near one. */
function nearLeg(piece: Layer, bind: LimbPose | undefined): Layer {
  // Clearing works on a copy, as the caller still uses the piece.
  const leg = copyOf(piece);
  const span: Span | undefined = bind ? [bind.H[0] - 6, bind.H[0] + 6] : spanOf(leg, ANKLE_ROW);
  const middle = span ? (span[0] + span[1]) / 2 : undefined;
  if (middle !== undefined)
    for (let y = 116; y <= 176; y++) {
      const share = clamp((y - KNEE_ROW) / (ANKLE_ROW - KNEE_ROW));
      // Above the knee the share is 0 and the axis stays at the knee's column. With the knee at
      // 100 and the ankle at 92, row 161 is halfway: the axis is 96 and columns 90 to 102 remain.
      const axis = bind ? bind.E[0] + (bind.H[0] - bind.E[0]) * share : middle;
      const half = y < KNEE_ROW ? 8 : 6;
      clearRow(leg, y, [Math.ceil(axis - half), Math.floor(axis + half)]);
    }
  // The foot is followed row by row, because a shoe reaches further forward than the narrow strip
  // kept for the calf.
  let axis = bind?.H[0] ?? middle ?? 95.5;
  for (let y = FOOT_ROW; y < FRAME; y++) {
    const run = nearestRun(leg, y, axis);
    if (!run) continue;
    const kept: Span = [Math.max(run[0], Math.floor(axis) - 10), Math.min(run[1], Math.floor(axis) + 10)];
    clearRow(leg, y, kept);
    // Moves only if the kept run has left the axis behind, so the next row is searched from there.
    axis = clamp(axis, kept[0], kept[1]);
  }
  return leg;
}

/**
 * Distance is 0 for a run that contains the axis. Of two equally near runs the left one wins.
 */
function nearestRun({ pixels }: Layer, y: number, axis: number): Span | undefined {
  let [nearest, found]: [number, Span | undefined] = [Infinity, undefined];
  for (let x = 0; x < FRAME; x++) {
    if (!pixels[y * FRAME + x]) continue;
    const left = x;
    while (x + 1 < FRAME && pixels[y * FRAME + x + 1]) x++;
    const far = Math.max(0, left - axis, axis - x);
    if (far < nearest) [nearest, found] = [far, [left, x]];
  }
  return found;
}

/** A patch that covers the gap between two stiff pieces at a bent joint, in the colours around it. */
export function jointPatch(leg: Layer, [px, py]: Vec2): Layer {
  const patch = blank();
  const [cx, cy] = [Math.round(px), Math.round(py)];
  for (let y = cy - 3; y <= cy + 3; y++)
    for (let x = cx - 3; x <= cx + 3; x++)
      if ((x - cx) ** 2 / 12 + (y - cy) ** 2 / 9 <= 1) patch.pixels[y * FRAME + x] = nearestColor(leg, x, y);
  return patch;
}

/**
 * A pixel that has a colour keeps it, at distance 0. If nothing is visible within 5 pixels each
 * way, the result is 0, which leaves the patch transparent there.
 */
function nearestColor({ pixels }: Layer, x: number, y: number): number {
  let [nearest, found] = [Infinity, 0];
  for (let dy = -5; dy <= 5; dy++)
    for (let dx = -5; dx <= 5; dx++) {
      const u = x + dx;
      const v = y + dy;
      const far = dx * dx + dy * dy;
      if (far >= nearest || u < 0 || v < 0 || u >= FRAME || v >= FRAME) continue;
      const color = pixels[v * FRAME + u]!;
      if (color) [nearest, found] = [far, color];
    }
  return found;
}

/**
 * The sole never lies above the ankle's row. A leg without a visible foot gets a sole from 5 left
 * to 8 right of the ankle.
 */
function soleOf(leg: Layer, [ankle]: Vec2): Sole {
  const box = bounds(leg, [0, 173, FRAME, FRAME - 173]);
  if (!box) return { left: ankle - 5, right: ankle + 8, y: ANKLE_ROW };
  const [left, top, width, height] = box;
  return { left, right: left + width - 1, y: Math.max(ANKLE_ROW, top + height - 1) };
}

export function prepareNativeLeg(
  piece: Layer,
  profile = false,
  segments?: Segments,
  bind?: LimbPose,
): NativeLegModel<Layer> {
  const leg = profile || (bind && !segments) ? nearLeg(piece, bind) : piece;
  // The rows of neighbouring pieces overlap around knee and ankle, so both have pixels at the
  // joint about which they turn.
  const layers = segments ?? ([rowsOf(leg, 116, 151), rowsOf(leg, 145, 177), rowsOf(leg, 173, FRAME)] as const);
  const at = (row: number, otherwise: number): number => meanColumn(leg, row, row + 4, isSeen) ?? otherwise;
  const S = bind?.S ?? [at(HIP_ROW, 96), HIP_ROW];
  // Each joint falls back to the column of the one above it, so missing rows give a vertical leg.
  const E = bind?.E ?? [at(KNEE_ROW, S[0]), KNEE_ROW];
  const H = bind?.H ?? [segments?.[2].rigAnkleX ?? at(ANKLE_ROW, E[0]), ANKLE_ROW];
  return {
    S,
    E,
    H,
    layers,
    continuous: Boolean(bind && !segments),
    generated: false,
    jointPatches: [jointPatch(leg, E), jointPatch(leg, H)],
    sole: soleOf(leg, H),
  };
}

/** Measures the joints of a leg on the bare body, ignoring hands that hang beside it. */
export function legBind(hint: Layer, profile: boolean, side: Side, arms?: ArmRows): LimbPose {
  // In profile the knee is measured only within the width of the calf, give or take a pixel, so
  // that whatever sticks out beside it can't shift the mean.
  const calf = profile ? spanOf(hint, 164) : undefined;
  const middle = (row: number, otherwise: number): number => {
    let [sum, count] = [0, 0];
    for (let y = row; y < row + 4; y++)
      for (let x = 0; x < FRAME; x++) {
        if (!hint.pixels[y * FRAME + x] || (!profile && x < 96 !== (side === 'l'))) continue;
        if (calf && row === KNEE_ROW && (x < calf[0] - 1 || x > calf[1] + 1)) continue;
        const bare = Object.values(arms?.get(y) ?? {});
        if (bare.some(([left, right]) => x >= left && x <= right)) continue;
        sum += x;
        count++;
      }
    return count ? sum / count : otherwise;
  };
  const hip = middle(HIP_ROW, 96);
  const knee = middle(KNEE_ROW, hip);
  // The ankle's column is read ten rows higher than the ankle is placed.
  return { S: [hip, HIP_ROW], E: [knee, KNEE_ROW], H: [middle(164, knee), ANKLE_ROW] };
}

/**
 * Taller shoes are squashed to this height; their width stays.
 */
const TALLEST_SHOE = 12;

/** Places a shoe under an ankle, with the sole on the ground. */
export function fittedFoot(image: Layer, [ankleX, ankleY]: Vec2): { image: Layer; sole: Sole } | undefined {
  const box = bounds(image, [0, 150, FRAME, FRAME - 150]);
  if (!box) return undefined;
  const [left, top, width, height] = box;
  const shaft = image.rigAnkleX ?? meanColumn(image, top, top + 4, isSeen)!;
  const high = Math.min(TALLEST_SHOE, height);
  // Moves the shaft's column onto the ankle. With the ankle at (96, 174), a shoe from column 85,
  // 20 wide and 16 high, with its shaft at 92, fills columns 89 to 108 and rows 173 to 184, where
  // the sole is.
  const x = left + ankleX - shaft;
  return {
    image: stretch(blank(), image, box, [x, ankleY + 11 - high, width, high]),
    sole: { left: x, right: x + width - 1, y: ankleY + 10 },
  };
}
