/*
 * Draws one arm or one leg by moving its pictures from the joints they were drawn with to the
 * joints of a pose. Continuous limbs go through paintPixelLimb, others are drawn as two stiff
 * segments, and hand and shoe are separate pictures in both cases. Arms get a ready pose, while
 * paintNativeLeg solves its own from the foot and returns it. The order of drawing decides what
 * covers the joints, and it differs between generated and cut limbs.
 */
import { mixPoint, type Vec2 } from '../../pixels/curve.ts';
import type { LimbPose } from '../limb.ts';
import { chain, linear, mapped, moved, ontoBone, pinned, rotated, STILL } from '../../pixels/affine.ts';
import type { Affine } from '../../pixels/layer.ts';
import type { Brush, Easel } from './easel.ts';
import { footRollOffset, type GaitFoot, solveGaitLeg } from './gait.ts';
import type { NativeArmModel, NativeLegModel } from './model.ts';
import type { Piece } from './piece.ts';
import { type LimbBrush, paintPixelLimb, type Section } from './pixel-limb.ts';

const angleOf = ([ax, ay]: Vec2, [bx, by]: Vec2): number => Math.atan2(by - ay, bx - ax);

export interface ArmBrush extends Omit<LimbBrush, 'section'> {
  /** `hand` draws only the hand, to close it around something that covers the arm. */
  section?: Section | 'hand';
  /** The hand carries nothing. */
  relaxed?: boolean;
  /** Scale of a fist that moves towards the viewer. */
  fistScale?: number;
}

export function paintNativeArm(
  easel: Easel,
  arm: NativeArmModel,
  pose: LimbPose,
  around: Affine,
  brush: ArmBrush,
): void {
  const { section = 'whole', relaxed, fistScale = 1 } = brush;
  const { S, E, H, layers, continuous, generated } = arm;
  const hand = (): void => {
    if (section === 'upper') return;
    const picture = (relaxed && arm.relaxedHand) || arm.holdingHand || layers[2];
    // The hand turns by as much as the forearm has turned from its drawn direction, so the angle
    // at the wrist stays the same.
    const turn = rotated(angleOf(pose.E, pose.H) - angleOf(E, H));
    const onWrist = pinned(H, pose.H, turn);
    const knuckles: Vec2 = [H[0], H[1] + 5];
    const scaled = relaxed ? 1 : fistScale;
    // The rightmost map in a chain acts first: the fist grows around a point 5 pixels below the
    // wrist, before it is turned and moved to the posed wrist.
    const fist = pinned(knuckles, knuckles, linear(scaled, 0, 0, scaled));
    easel.draw(picture, chain(around, moved(0, generated ? 0 : -4), onWrist, fist), brush);
  };
  if (section === 'hand') return hand();
  // A generated hand goes under the end of the forearm, a cut one over it.
  if (generated) hand();
  if (continuous) paintPixelLimb(easel, arm, pose, around, { ...brush, section });
  else {
    if (section !== 'fore') easel.draw(layers[0], chain(around, ontoBone(S, E, pose.S, pose.E)), brush);
    if (section !== 'upper') easel.draw(layers[1], chain(around, ontoBone(E, H, pose.E, pose.H)), brush);
  }
  if (!generated) hand();
}

/** Draws a leg during a step and returns the position of its joints. */
export function paintNativeLeg(easel: Easel, leg: NativeLegModel, foot: GaitFoot, brush: Brush): LimbPose {
  const { S, E, H, layers, jointPatches, continuous, generated } = leg;
  const rolled = footRollOffset(leg, foot);
  // Rolling the foot shifts the ankle, so that offset is added before the leg is solved, and knee
  // and ankle already allow for it.
  const solved = solveGaitLeg(leg, { ...foot, dx: foot.dx + rolled.dx, dy: foot.dy + rolled.dy });
  const hip = solved.S;
  // A blend of 0 gives the resting leg, 1 the solved step. The resting knee follows the hip, but
  // the resting ankle does not, so the foot stays where it stands while the body moves.
  const pose: LimbPose = {
    S: hip,
    E: mixPoint([E[0] + hip[0] - S[0], E[1] + hip[1] - S[1]], solved.E, foot.blend),
    H: mixPoint([H[0] + (foot.restDx ?? 0), H[1]], solved.H, foot.blend),
  };
  const patch = (picture: Piece, from: Vec2, to: Vec2): void =>
    easel.draw(picture, moved(to[0] - from[0], to[1] - from[1]), brush);
  const shoe = (): void =>
    easel.draw(
      layers[2],
      pinned(H, pose.H, chain(rotated(foot.roll), linear(foot.footDepthScale ?? 1, 0, 0, 1))),
      brush,
    );

  if (generated) shoe();
  // Patches are only moved, not turned, and lie below the segments to fill the gap that a bend
  // opens. A continuous limb needs none at the knee.
  if (!continuous) patch(jointPatches[0], E, pose.E);
  patch(jointPatches[1], H, pose.H);
  if (continuous) paintPixelLimb(easel, leg, pose, STILL, brush);
  else {
    easel.draw(layers[0], ontoBone(S, E, pose.S, pose.E), brush);
    easel.draw(layers[1], ontoBone(E, H, pose.E, pose.H), brush);
  }
  if (!generated) shoe();
  return pose;
}

export const posed = ({ S, E, H }: LimbPose, around: Affine): LimbPose => ({
  S: mapped(around, S),
  E: mapped(around, E),
  H: mapped(around, H),
});
