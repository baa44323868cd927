// Only for the rig editor, and while the generated body is switched off.
import type { BagRig } from '../body/bag-rig.ts';
import { mix, type Vec2 } from '../../pixels/curve.ts';
import { drawExpansionElbow, drawExpansionShield } from '../equipment/expansion-drawing.ts';
import { SIDES } from '../../renderer/facing.ts';
import { footContactShadow } from '../fitting/grounded-walk.ts';
import { drawRigBoot, legJointCover } from '../fitting/rig-leg-joints.ts';
import { drawRigWrist } from '../fitting/rig-wrist.ts';
import { REST, type RigPartKit } from '../kit/part-kit.ts';
import { PART, type PosedCanvas } from '../kit/posed.ts';
import { chain, linear, moved, ontoBone, pinned, rotated, STILL } from '../../pixels/affine.ts';
import { type Affine, type Box, FRAME, type Layer } from '../../pixels/layer.ts';
import { drawJoints } from './joints.ts';
import type { KitPose } from './kit-pose.ts';

/** Draws a posed figure that faces the viewer, from the ground up and from back to front. */

export interface DrawnLook {
  kit: RigPartKit;
  bag: BagRig;
  /**
   * The picture of the held weapon, upright as stored; `pose.pivot` is the point in it that is put
   * on the hand.
   */
  prop: Layer;
}

/** The same canvas, with `by` applied to everything drawn on it. */
export const shifted = (canvas: PosedCanvas, by: Affine): PosedCanvas => ({
  // `by` comes after the picture's own map, so shifted canvases can be nested. The box still
  // refers to the unmoved picture.
  draw: (part, picture, map, box) => canvas.draw(part, picture, chain(by, map), box),
  // Shadows ignore `by`, so they stay on the ground when a body bobs or sinks.
  shadow: (x, y, radiusX, radiusY, alpha) => canvas.shadow(x, y, radiusX, radiusY, alpha),
});

/**
 * The share of height that a long gun keeps when seen from the front: 20 pixels become 13.
 */
const SQUASH = 0.65;

export function paintSouth(ground: PosedCanvas, { kit, bag, prop }: DrawnLook, pose: KitPose, joints = false): void {
  const { q, bob, seated, armed, legs, arms, twoHand, pistol, motion, recoil } = pose;
  ground.shadow(96, 186, 26, 5, 0.24);
  // Sitting lowers the upper body by up to 50 pixels, and `bob` raises it. With q = 0 and a bob of
  // 2 it is drawn 2 pixels higher.
  const body = shifted(ground, moved(0, 50 * q - bob));
  body.draw(PART.bag, bag.rear, STILL);
  // With both hands on the weapon, the shield is drawn without an arm and before the torso.
  // Otherwise it follows the left arm, after the hands.
  if (twoHand) drawExpansionShield(body, kit, undefined, true);

  // Legs go on the unshifted ground, or planted feet would bob along with the body.
  for (const leg of legs) drawLeg(ground, kit, leg, seated);

  // The hips sink with the body but don't bob. Row 90 stays fixed while they shrink: q = 0.5
  // leaves 37.5 of 50 rows, q = 1 leaves 25.
  const hips = shifted(ground, moved(0, 50 * q));
  /** Seated, the hips look shorter. */
  if (q > 0) hips.draw(PART.body, kit.pelvis, foreshortened(90, mix(50, 25, q) / 50), [0, 90, FRAME, 50]);
  else hips.draw(PART.body, kit.pelvis, STILL);
  body.draw(PART.body, kit.torso, STILL);
  body.draw(PART.body, kit.head, STILL);
  body.draw(PART.worn, bag.front, STILL);
  body.draw(PART.worn, kit.directionalAttachments, STILL);
  if (kit.trinkets) body.draw(PART.worn, kit.trinkets, STILL);

  // Both halves of an arm are stretched from their resting bones onto the posed ones. They share
  // E, which keeps them joined, and the forearm comes last to overlap the elbow.
  for (const { side, S, E, H } of arms) {
    const { shoulder, elbow, wrist } = REST[side];
    const part = side === 'l' ? PART.farArm : PART.nearArm;
    body.draw(part, kit[`${side}u`], ontoBone(shoulder, elbow, S, E));
    drawExpansionElbow(body, part, kit, side, E);
    body.draw(part, kit[`${side}f`], ontoBone(elbow, wrist, E, H));
  }

  const flat = motion?.ranged && !motion.pistol ? linear(1, 0, 0, SQUASH) : STILL;
  // The weapon is turned first and skewed afterwards, so that the squash acts along the screen's
  // vertical and not along the weapon.
  const held = (at: Vec2, ...skew: Affine[]): void =>
    body.draw(PART.held, prop, pinned(pose.pivot, at, chain(...skew, rotated(pose.angle))));
  // A pistol waits until the left hand is drawn. A weapon with a `cut` is placed at the grip of
  // that projection instead of `center`.
  if (armed && !pistol)
    if (pose.cut) held(pose.cut.grip, linear(pose.cut.a, pose.cut.b, 0, 1));
    else held(pose.center, flat);

  // Relies on `arms` being ordered left, then right, as the joints below do.
  const [left, right] = arms;
  // The pistol goes between the hands: the left one behind it, the right one over its grip. Seated
  // figures get ordinary wrists and no pistol.
  if (pistol && !seated) {
    body.draw(
      PART.farArm,
      kit.lh,
      fitted([68, 105, 14, 14], [left.H[0] - 5, left.H[1] - 4, 10, 10]),
      [68, 105, 14, 14],
    );
    if (armed) held(pose.center);
    const hand: Box = [111, 105, 14, 14];
    // The hand is scaled around its own origin, tilted, and only then moved to the wrist. The tilt
    // of 0.14 per unit of recoil is the one `pistolSwing` gives the gun, so the two kick together.
    const gripping = chain(pinned([0, 0], right.H, rotated(-0.14 * recoil)), fitted(hand, [-5, -7, 10, 15]));
    body.draw(PART.nearArm, kit.rh, gripping, hand);
  } else for (const arm of arms) drawRigWrist(body, arm.side === 'l' ? PART.farArm : PART.nearArm, kit, arm);
  if (!twoHand) drawExpansionShield(body, kit, left);
  if (joints) for (const side of SIDES) drawJoints(body, arms[side === 'l' ? 0 : 1]);
}

/** Maps one box onto another. */
export const fitted = ([x, y, w, h]: Box, [tx, ty, tw, th]: Box): Affine =>
  chain(moved(tx, ty), linear(tw / w, 0, 0, th / h), moved(-x, -y));

/** Scales a picture vertically, from a fixed row. */
export const foreshortened = (row: number, share: number): Affine => pinned([0, row], [0, row], linear(1, 0, 0, share));

function drawLeg(canvas: PosedCanvas, kit: RigPartKit, leg: KitPose['legs'][number], seated: boolean): void {
  const { side, axis, hip, knee, ankle, step } = leg;
  const part = side === 'l' ? PART.farLeg : PART.nearLeg;
  const rest = REST[side];
  // The shadow's row follows the stride: a travel of 8 puts it at 176.52 instead of 175.
  if (!seated) footContactShadow(canvas, ankle, 175 + 0.19 * step.travel, step.planted, step.lift);
  legJointCover(canvas, part, kit, side, axis, knee, ankle);
  canvas.draw(part, kit[`${side}t`], ontoBone(rest.hip, rest.knee, hip, knee));
  // A lifted foot may use one rigid picture from the knee down. A kit that sets `rigidLowerLegs`
  // must have that picture for both sides, as the next line doesn't check.
  const stiff = !step.planted && kit.rigidLowerLegs;
  canvas.draw(part, stiff ? kit[`${side}lower`]! : kit[`${side}s`], ontoBone(rest.knee, rest.ankle, knee, ankle));
  // The rigid picture gets no separate boot, except on seated figures.
  if (seated || !stiff)
    drawRigBoot(canvas, part, kit[`${side}p`], axis, knee, ankle, seated, Boolean(kit.straightAnkles), step.planted);
}
