import type { Vec2 } from '../../pixels/curve.ts';
import type { LimbPose } from '../limb.ts';
import { chain, linear, mapped, rotated } from '../../pixels/affine.ts';
import { type Affine, alphaOf, isSkin } from '../../pixels/layer.ts';
import { sumOf } from '../../pixels/tones.ts';
import { type Brush, type Easel, PART } from './easel.ts';
import type { NativeArmModel, NativeLegModel } from './model.ts';
import { joinedPieces, type Piece, pieceAt } from './piece.ts';

/**
 * Bends a limb smoothly: each row of its picture is drawn across the posed bone, at the position that it has on the
 * resting one.
 */

type LimbModel = Pick<NativeArmModel | NativeLegModel, 'S' | 'E' | 'H' | 'layers' | 'generated'>;

/** The whole limb, or only the part above or below the elbow. */
export type Section = 'whole' | 'upper' | 'fore';

interface LimbSource {
  image: Piece;
  /** Generated limbs repeat this row until their end, which would otherwise be transparent. */
  lastRow: number;
}

const sources = new WeakMap<object, LimbSource>();

const isDark = (color: number): boolean => alphaOf(color) > 0 && sumOf(color) <= 210;
/** Thicker dark areas are cloth that reaches down to the joint, not lines. */
const THICKEST_LINE = 4;

function isLine(limb: Piece, x: number, y: number): boolean {
  let top = y;
  let end = y;
  while (isDark(pieceAt(limb, x, top - 1))) top--;
  while (isDark(pieceAt(limb, x, end))) end++;
  return end > y && end - top <= THICKEST_LINE;
}

/** Two pictures that meet at a joint each have a line there. Replaces these lines with nearby skin. */
function withoutJointLines(limb: Piece, joint: number): Piece {
  const { box, pixels } = limb;
  const [left, top, width] = box;
  const clean = pixels.slice();
  for (let y = joint - 4; y <= joint + 4; y++) {
    const columns = Array.from({ length: width }, (_, i) => left + i).filter((x) => alphaOf(pieceAt(limb, x, y)) > 128);
    for (let x = (columns[0] ?? 0) + 2; x <= (columns.at(-1) ?? 0) - 2; x++)
      if (isLine(limb, x, y)) clean[(y - top) * width + x - left] = nearestSkin(limb, x, y) ?? pieceAt(limb, x, y);
  }
  return { box, pixels: clean };
}

function nearestSkin(limb: Piece, x: number, y: number): number | undefined {
  let [nearest, found]: [number, number | undefined] = [Infinity, undefined];
  for (let dy = -6; dy <= 6; dy++)
    for (let dx = -3; dx <= 3; dx++) {
      const color = pieceAt(limb, x + dx, y + dy);
      const far = dx * dx + dy * dy;
      if (far < nearest && alphaOf(color) > 128 && isSkin(color)) [nearest, found] = [far, color];
    }
  return found;
}

function sourceOf(model: LimbModel): LimbSource {
  let source = sources.get(model);
  if (!source) {
    const { layers, E, H, generated } = model;
    const image = withoutJointLines(joinedPieces(layers[0], layers[1]), Math.round(E[1]));
    let lastRow = Math.floor(H[1]) - 1;
    if (generated)
      for (let y = Math.floor(H[1]) - 6; y < H[1]; y++) {
        const [left, , width] = image.box;
        for (let x = left; x < left + width; x++) if (alphaOf(pieceAt(image, x, y)) >= 64) lastRow = y;
      }
    source = { image, lastRow };
    sources.set(model, source);
  }
  return source;
}

/** A bone in its resting and its current position. Places on it are given as rows of the resting one. */
interface Bone {
  from: Vec2;
  to: Vec2;
  posedFrom: Vec2;
  run: Vec2;
  length: number;
  angle: number;
  rowHeight: number;
}

function boneOf(from: Vec2, to: Vec2, posedFrom: Vec2, posedTo: Vec2): Bone {
  const run: Vec2 = [posedTo[0] - posedFrom[0], posedTo[1] - posedFrom[1]];
  const length = Math.max(1, to[1] - from[1]);
  return {
    from,
    to,
    posedFrom,
    run,
    length,
    angle: Math.atan2(-run[0], run[1]),
    rowHeight: Math.hypot(...run) / length + 0.8,
  };
}

const restColumn = ({ from, to, length }: Bone, y: number): number =>
  from[0] + ((to[0] - from[0]) * (y - from[1])) / length;

const posedPoint = ({ from, posedFrom, run, length }: Bone, y: number): Vec2 => {
  const share = (y - from[1]) / length;
  return [posedFrom[0] + run[0] * share, posedFrom[1] + run[1] * share];
};

/** The number of rows at the top of an arm that merge with the trunk. */
const SHOULDER = 9;

export interface LimbBrush extends Brush {
  section?: Section;
  /** Scales the limb's width. */
  crossSection?: number;
}

export function paintPixelLimb(easel: Easel, model: LimbModel, pose: LimbPose, around: Affine, brush: LimbBrush): void {
  const { section = 'whole', crossSection = 1 } = brush;
  const { S, E, H, generated } = model;
  const { image, lastRow } = sourceOf(model);
  const upper = boneOf(S, E, pose.S, pose.E);
  const lower = boneOf(E, H, pose.E, pose.H);
  const boneAt = (y: number): Bone => (y < E[1] ? upper : lower);
  const across = linear(crossSection, 0, 0, 1);
  /** The rotation is the same for all rows of a bone. */
  const turned = (angle: number): Affine => chain(around, rotated(angle), across);
  const [upperTurn, lowerTurn] = [turned(upper.angle), turned(lower.angle)];
  const layRow = (row: number, at: Vec2, [a, b, c, d]: Affine, above: number, height: number): void => {
    const [x, y] = mapped(around, at);
    const axis = restColumn(boneAt(row), row);
    easel.row(image, row, [a, b, c, d, x - a * axis, y - b * axis], above, height, row < armpit ? shoulder : brush);
  };

  const isArm = brush.part === PART.nearArm || brush.part === PART.farArm;
  const armpit = generated && isArm ? S[1] + SHOULDER : 0;
  const shoulder: Brush = { ...brush, part: PART.shoulder };

  easel.nextPiece();
  const start = section === 'fore' ? Math.floor(E[1]) - 2 : Math.floor(S[1]) - 3;
  const end = section === 'upper' ? E[1] + 2 : generated ? H[1] + 1 : H[1];
  for (let y = start; y < end; y++) {
    const bone = boneAt(y);
    if (generated) {
      if (y === Math.ceil(E[1]))
        fanOut(upper, lower, (angle, height) => layRow(y, pose.E, turned(angle), -0.4, height));
      const turn = bone === upper ? upperTurn : lowerTurn;
      layRow(Math.min(y, lastRow), posedPoint(bone, y), turn, -0.4, bone.rowHeight);
    } else {
      const [before, after] = [posedPoint(boneAt(y - 2), y - 2), posedPoint(boneAt(y + 2), y + 2)];
      const [dx, dy] = [after[0] - before[0], after[1] - before[1]];
      layRow(y, posedPoint(bone, y), turned(Math.atan2(-dx, dy)), -0.3, Math.hypot(dx, dy) / 4 + 0.6);
    }
  }
}

const FAN_STEP = 0.2;

/** Closes the gap between two bones at a sharp bend by drawing the joint's row at several angles in between. */
function fanOut(upper: Bone, lower: Bone, lay: (angle: number, height: number) => void): void {
  const turn = Math.atan2(Math.sin(lower.angle - upper.angle), Math.cos(lower.angle - upper.angle));
  const steps = Math.floor(Math.abs(turn) / FAN_STEP);
  for (let i = 1; i <= steps; i++) lay(upper.angle + (turn * i) / (steps + 1), 2);
}
