/*
 * Paints a character at any stage between standing and sitting, with `state.sit` clamped to 0 to 1
 * as the blend. Leg poses come first, because each hand aims at the knee on its own side; the
 * trunk's transform carries hips, shoulders and worn items along. Each leg is cut once into cloth,
 * which bends, and a rigid boot, which is set on the ground. The returned metadata reports the
 * poses as painted, so it is put together after the drawing.
 */
import type { Direction } from '../../renderer/directions.ts';
import { shoeTop } from '../body/generated-feet.ts';
import { clamp, mix, mixPoint, type Vec2 } from '../../pixels/curve.ts';
import { drawExpansionShield } from '../equipment/expansion-drawing.ts';
import { armBend, FACINGS, type Side, SIDES } from '../../renderer/facing.ts';
import type { LimbPose } from '../limb.ts';
import { chain, linear, mapped, moved, pinned, rotated, STILL } from '../../pixels/affine.ts';
import type { Affine } from '../../pixels/layer.ts';
import type { RigPoseState } from '../policy.ts';
import { solveNativeArm } from './arm-pose.ts';
import { type Easel, PART, type PartId } from './easel.ts';
import { type RigPaintMeta, selectionsOf, torsoBones } from './meta.ts';
import type { NativeLegModel, NativeRig } from './model.ts';
import { paintNativeArm, posed } from './paint-limbs.ts';
import { joinedPieces, type Piece, rowsOfPiece } from './piece.ts';
import { paintPixelLimb } from './pixel-limb.ts';

/** Draws somebody who sits on the ground, or is sitting down, with the far leg folded and the near knee raised. */

/** How far the hips are lowered when seated. */
export const SEATED_DROP = 46;

/** `turn` is the boot's rotation about its ankle. */
export interface SeatedLeg extends LimbPose {
  turn: number;
}

/**
 * Blends a resting leg towards its seated pose: `amount` 0 keeps the joints and 1 puts the knee on
 * row 166 if folded, otherwise on 146. The sideways arc uses 4q(1 - q), which is 0 at both ends
 * and 1 halfway, so it changes neither end pose.
 */
export function seatedLegPose(
  { S, E, H }: LimbPose,
  side: Side,
  direction: Direction,
  amount: number,
  folded = false,
): SeatedLeg {
  const q = clamp(amount);
  const { forward, depth } = FACINGS[direction];
  // A hip exactly on the middle column 96 has no sign, so the side decides.
  const outward = Math.sign(S[0] - 96) || (side === 'l' ? -1 : 1);
  const offset = outward * Math.abs(depth) * (folded ? 12 : 8);
  const end = offset + forward * (folded ? 14 : 26);
  let knee = E[0] + end;
  /** Half from behind, a folded thigh would otherwise be hidden by the hip. */
  if (folded && Math.abs(knee - S[0]) < 8) knee = S[0] + outward * 14;
  /** While sitting down, the knee moves sideways, so that the thigh keeps some length as the hip passes it. */
  const arc = folded
    ? 0
    : 4 * q * (1 - q) * (Math.sign(end) || outward) * (Math.abs(depth) * 12 + Math.abs(forward) * 6);
  // With a `depth` of 1 or -1, a folded leg's ankle ends at the middle column, shifted by twice
  // `forward`.
  const reach = folded ? (96 - H[0]) * Math.abs(depth) + 2 * forward : offset + 32 * forward;
  return {
    S: [S[0], S[1] + SEATED_DROP * q],
    E: [mix(E[0], knee, q) + arc, mix(E[1], folded ? 166 : 146, q)],
    H: [H[0] + reach * q, H[1] + (folded ? 3 : -3) * q],
    turn: folded ? depth * (Math.PI / 2) * q : 0,
  };
}

/** The first row of a boot, which keeps its shape while the leg bends. */
const bootTop = (footwear: string | undefined): number => (footwear === undefined ? 173 : shoeTop(footwear));

interface CutLeg {
  cloth: NativeLegModel;
  boot: Piece;
  top: number;
  /** Offsets of the boot's pixels from the ankle. */
  footPixels: readonly Vec2[];
}

/**
 * Keyed by the leg alone: the first footwear fixes the cut, so a model must keep the same
 * footwear. Reusing the cut also keeps the `cloth` object the same, on which the cache in
 * `paintPixelLimb` depends.
 */
const cuts = new WeakMap<NativeLegModel, CutLeg>();
const GROUND = 185;

function cutLeg(leg: NativeLegModel, footwear: string | undefined): CutLeg {
  let cut = cuts.get(leg);
  if (!cut) {
    const top = bootTop(footwear);
    const { H, layers } = leg;
    const whole = layers.reduce(joinedPieces);
    const boot = rowsOfPiece(whole, top, Infinity);
    const [left, first, width] = boot.box;
    const footPixels = Array.from(boot.pixels.keys())
      .filter((i) => boot.pixels[i])
      .map((i): Vec2 => [left + (i % width) - H[0], first + Math.floor(i / width) - H[1]]);
    // The cloth ends where the boot begins, so its lower bone runs to the boot's top row instead
    // of the ankle. The empty second piece is there because `paintPixelLimb` joins the first two
    // layers, and the first already holds the whole leg.
    const cloth: NativeLegModel = {
      ...leg,
      H: [H[0], top],
      layers: [rowsOfPiece(whole, 0, top), { box: [0, 0, 0, 0], pixels: new Uint32Array() }, layers[2]],
    };
    cut = { cloth, boot, top, footPixels };
    cuts.set(leg, cut);
  }
  return cut;
}

/** Draws a bent leg with its boot on the ground, however the boot is rotated. */
export function paintBentLeg(
  easel: Easel,
  leg: NativeLegModel,
  pose: SeatedLeg,
  footwear: string | undefined,
  part: PartId,
  crossSection = 1,
  ground = leg.sole.y || GROUND,
): LimbPose {
  const { cloth, boot, top, footPixels } = cutLeg(leg, footwear);
  const [sin, cos] = [Math.sin(pose.turn), Math.cos(pose.turn)];
  // Row offset of the lowest boot pixel after the rotation. Unrotated, a sole 10 rows below the
  // ankle on ground 185 puts the ankle on row 175; after a quarter turn the largest x offset
  // counts instead.
  const lowest = footPixels.reduce((most, [x, y]) => Math.max(most, x * sin + y * cos), -Infinity);
  const H: Vec2 = footPixels.length ? [pose.H[0], ground - lowest] : pose.H;
  const up = top - leg.H[1];
  // The boot's top centre, rotated with it about the ankle, so that the cloth still meets the
  // boot.
  const shaft: Vec2 = [H[0] - sin * up, H[1] + cos * up];
  paintPixelLimb(easel, cloth, { S: pose.S, E: pose.E, H: shaft }, STILL, { part, crossSection });
  easel.draw(boot, pinned(leg.H, H, rotated(pose.turn)), { part });
  return { S: pose.S, E: pose.E, H };
}

export function paintSeatedNative(easel: Easel, rig: NativeRig, state: RigPoseState): RigPaintMeta {
  const { direction, armModels, armView, legModels, sourceHeight, footwearSelection } = rig;
  const { forward, depth, rear } = FACINGS[direction];
  const { near, far } = armView;
  const q = clamp(state.sit);
  const drop = SEATED_DROP * q;
  const nearSign = Math.sign(armModels[`${near}a`].S[0] - 96);
  const lean = (nearSign * Math.abs(depth) * 0.05 + forward * 0.08) * q;
  // Leans about the hips first, then lowers: at half way the pivot moves from row 118 to 141.
  const upper = chain(moved(0, drop), pinned([96, 118], [96, 118], rotated(lean)));

  const legOf = (side: Side): SeatedLeg => {
    const model = legModels[`${side}l`];
    // Replaces the hip from `seatedLegPose`, which is only lowered, with one that also follows the
    // lean.
    return { ...seatedLegPose(model, side, direction, q, side === far), S: mapped(upper, model.S) };
  };
  const legs = { l: legOf('l'), r: legOf('r') };
  const armOf = (side: Side): LimbPose => {
    const { S, E, H } = posed(armModels[`${side}a`], upper);
    const [x, y] = legs[side].E;
    const goal: Vec2 = side === near ? [x + nearSign * Math.abs(depth) * 8 - forward * 4, y - 2] : [x, y - 8];
    const solved = solveNativeArm({ S, E, H }, goal, armBend(direction, side, true), 0.65);
    // At 0 the arm just follows the trunk; at 1 it fully reaches for the knee.
    return { S, E: mixPoint(E, solved.E, q), H: mixPoint(H, solved.H, q) };
  };
  const arms = { l: armOf('l'), r: armOf('r') };

  // Filled by `leg` while painting, far side first.
  const legPoses: (LimbPose & { side: Side })[] = [];
  const leg = (side: Side): void => {
    const [part, width] = side === near ? [PART.nearLeg, 1] : [PART.farLeg, 1 - 0.3 * q];
    const pose = paintBentLeg(easel, legModels[`${side}l`], legs[side], footwearSelection?.id, part, width);
    legPoses.push({ side, ...pose });
  };
  const front = (): void => {
    leg(near);
    for (const side of [far, near]) {
      const part = side === near ? PART.nearArm : PART.farArm;
      paintNativeArm(easel, armModels[`${side}a`], arms[side], STILL, { part, relaxed: true });
    }
  };
  const worn = (picture: Piece | undefined, part: PartId): void => easel.draw(picture, upper, { part });

  worn(rig.bagRear, PART.bag);
  leg(far);
  // The near leg and both arms are painted once, either here under the trunk or after it.
  if (rear) front();
  paintTrunk(easel, rig.parts.body, upper, q);
  worn(rig.bagOverlay, PART.bag);
  worn(rig.attachments, PART.worn);
  if (!rear) worn(rig.expansionBagFront, PART.worn);
  else if (rig.expansionBag) worn(rig.bagRear, PART.bag);
  if (!rear) front();
  drawExpansionShield<Piece>({ draw: (part, picture, map) => easel.draw(picture, map, { part }) }, rig, arms.l);

  const [left, top, width] = rig.parts.body.box;
  // Leaning raises one upper corner of the body's box above the other, so the higher one counts.
  const crown = Math.min(mapped(upper, [left, top])[1], mapped(upper, [left + width - 1, top])[1]);
  return {
    nativeRegistration: true,
    nativeSeatedRig: true,
    nativeSeatedRatio: (184 - crown) / sourceHeight,
    nativeArmPoses: [far, near].map((side) => ({ side, ...arms[side] })),
    nativeLegPoses: legPoses,
    groundContacts: SIDES.map((side) => ({ side, planted: true, lift: 0 })),
    nativeBodyShift: { x: 0, y: drop },
    nativeTorsoBones: torsoBones((point) => mapped(upper, point)),
    sourceHeight,
    ...selectionsOf(rig),
  };
}

const WAIST_ROW = 100;

/** Draws the trunk, with shorter hips while somebody sits. */
function paintTrunk(easel: Easel, body: Piece, upper: Affine, q: number): void {
  const brush = { part: PART.body };
  // Row 100 stays fixed, so the two halves still meet. Fully seated, row 125 moves to 100 + 25 *
  // 0.76 = 119. The squeeze is applied before `upper`, so it runs along the leaning trunk.
  const squeezed = pinned([0, WAIST_ROW], [0, WAIST_ROW], linear(1, 0, 0, 1 - 0.24 * q));
  easel.draw(rowsOfPiece(body, 0, WAIST_ROW), upper, brush);
  easel.draw(rowsOfPiece(body, WAIST_ROW, Infinity), chain(upper, squeezed), brush);
}
