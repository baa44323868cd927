/*
 * Works out where the joints of a front-facing pose land in the chosen view, then paints the
 * pictures of the parts onto those joints. drawFacingRig calls projectPose once and takes the
 * arms, the grip and the weapon's angle from its result, while drawLegs projects the legs again
 * through legIn. Trunk, arms and weapon go through a canvas that sinks and bobs with the body, but
 * legs and shadow are drawn straight onto the ground. Parts are painted from back to front, in one
 * order for views from behind and in another for the rest.
 */
import type { Direction } from '../../renderer/directions.ts';
import { distance, type Vec2 } from '../../pixels/curve.ts';
import { drawExpansionElbow, drawExpansionShield } from '../equipment/expansion-drawing.ts';
import {
  BARREL,
  expansionProjectedGrips,
  type Grips,
  gripsInReach,
  type Held,
  propSkew,
  shoulderDepth,
} from '../equipment/expansion-motion.ts';
import { type FacingView, rigProjection, type Side } from '../../renderer/facing.ts';
import { footContactShadow } from '../fitting/grounded-walk.ts';
import { katanaDirection } from '../fitting/katana-direction.ts';
import { drawRigBoot, legJointCover } from '../fitting/rig-leg-joints.ts';
import { drawRigWrist } from '../fitting/rig-wrist.ts';
import { REST, type RigPartKit } from '../kit/part-kit.ts';
import { PART, type PosedCanvas } from '../kit/posed.ts';
import { beforeTheChest, showsBehind } from '../native/arm-pose.ts';
import { chain, linear, moved, ontoBone, pinned, rotated } from '../../pixels/affine.ts';
import { type Box, FRAME, type Layer } from '../../pixels/layer.ts';
import { drawJoints } from './joints.ts';
import { type ArmRecord, hanging, type KitPose, type LegRecord } from './kit-pose.ts';
import { type DrawnLook, fitted, foreshortened, shifted } from './south-painter.ts';

/**
 * Turns a posed figure to another direction and draws it. All joints are rotated about the body's vertical axis, and
 * nearer parts cover farther ones.
 */

type Arm = Pick<ArmRecord, 'side' | 'S' | 'E' | 'H'>;

export interface FacingPose {
  projectedArms: Arm[];
  /**
   * Ankles, in the order of the pose's legs and not in the order in which they are drawn.
   */
  projectedFeet: Vec2[];
  katanaProjection?: ReturnType<typeof katanaDirection>;
  /** Position of the held thing, and how the view skews it. */
  propProjection: { grip: Vec2; a: number; b: number };
  propAngle: number;
  depth: 'far-hands-behind-back' | 'near-arm-front';
}

/**
 * Length of the upper arm and of the forearm, so a hand reaches 58 at most. It has to equal the
 * constant in kit-pose.ts, or elbows would jump between the two calculations.
 */
const BONE = 29;
/** Seen from behind, the shoulders of busy arms are this much nearer to the trunk. */
const BESIDE = 4;

/** The positions of a pose as seen from a direction. */
export function projectPose(pose: KitPose, direction: Direction, ranged = false): FacingPose {
  const view = rigProjection(direction);
  const { co, si, back } = view;
  const { seated, armed, motion, center, angle, arms, recoil, samuraiPose, special, pistol, twoHand } = pose;
  // While this is set, its grip and skew replace the general ones, and `barInBothHands` is
  // skipped.
  const katana = samuraiPose && !special && !seated ? katanaDirection(co, si, center, angle) : undefined;
  const grips = armed
    ? (expansionProjectedGrips(view, motion, center, angle, arms, recoil) ??
      (twoHand && !katana ? barInBothHands(view, center, arms) : undefined))
    : undefined;
  // With `si` 0, as in the front view, the left side counts as near. drawFacingRig repeats this
  // rule, and both must agree.
  const near: Side = si >= 0 ? 'l' : 'r';

  const projected = arms.map((arm): Arm => {
    const { side, free, walkDepth } = arm;
    const own = shoulderDepth(view, side);
    const ahead = side === near ? -1 : 1;
    const S = view.point(arm.S, own);
    // Depth of the hand in front of the body's axis. A hand at a weapon gets 25, the same as the
    // weapon's grip below, so the two stay together in each direction.
    const hand = seated ? 15 : free ? own + walkDepth : 25;
    const elbow = seated ? 9 : free ? own + 0.4 * walkDepth : 12;
    // The left hand holds the grip and the right one follows 6 behind it along the blade's
    // direction, as `behind` does in kit-pose.ts.
    const cut: Vec2 | undefined =
      katana &&
      (side === 'l' ? katana.grip : [katana.grip[0] - 6 * katana.forward[0], katana.grip[1] - 6 * katana.forward[1]]);
    // Hands go where the weapon needs them, and only without such a target is the hand of the
    // front view rotated. The last term keeps the two hands 4 apart in depth: 23 for the near one
    // and 27 for the far one at a weapon.
    const H = grips?.targets[side] ?? cut ?? view.point(arm.H, hand + 2 * ahead);
    const E = view.point(arm.E, elbow + 3 * ahead);
    if (free || seated) return { side, S, E, H };
    // The hand may have been moved to a grip, so the rotated elbow no longer fits and serves only
    // as a hint for the side to which the arm bends.
    if (!view.back) return { side, S, E: nearestElbow(S, H, E), H };
    // Moves the shoulder towards the axis at x 96: one at 112 goes to 108, one at 80 to 84.
    const beside: Vec2 = [S[0] - BESIDE * Math.sign(S[0] - 96), S[1]];
    return { side, S: beside, E: beforeTheChest(hanging(beside), H).E, H };
  });
  // A katana's own skew is spread after the general one and so replaces it. A gun's angle comes
  // from the view: before BARREL and recoil are applied, it is a quarter turn (down the picture)
  // for `co` 1 and `si` 0, and 0 (to the right) for `co` 0 and `si` 1.
  return {
    projectedArms: projected,
    projectedFeet: pose.legs.map((leg) => legIn(view, leg, seated).ankle),
    katanaProjection: katana,
    propProjection: {
      grip: grips?.grip ?? katana?.grip ?? view.point(center, 25),
      ...propSkew(view),
      ...(katana && { a: katana.a, b: katana.b }),
    },
    propAngle: pistol || ranged ? Math.atan2(0.45 * co, si) + BARREL - 0.14 * recoil : angle,
    depth: back ? 'far-hands-behind-back' : 'near-arm-front',
  };
}

/**
 * Lower limit for that closeness. Seen exactly from the side, hands 20 apart would otherwise fall
 * onto one point, but here they keep 9 before the skew.
 */
const SEEN_APART = 0.45;

/** Keeps both hands on a bar. The more it is seen from the side, the closer together they are. */
function barInBothHands(view: FacingView, center: Vec2, arms: readonly Arm[]): Grips {
  const { a, b } = propSkew(view);
  const offsets = arms.map(({ side, H }): Held => {
    const apart = Math.max(SEEN_APART, Math.abs(view.co));
    const [dx, dy] = [(H[0] - center[0]) * apart, (H[1] - center[1]) * apart];
    // The same skew that `weapon` applies to the picture, so the hands follow the slanted bar.
    return [side, [a * dx, b * dx + dy]];
  });
  return gripsInReach(view, view.point(center, 25), offsets, arms);
}

/** Of the two ways to bend an arm, the one with the lower elbow for hanging hands, else the one nearer to `before`. */
function nearestElbow(S: Vec2, H: Vec2, before: Vec2): Vec2 {
  const angle = Math.atan2(H[1] - S[1], H[0] - S[0]);
  // Both bones are equally long, so half the distance over one bone is the cosine: 29 gives 60
  // degrees, and 58 or more a straight arm. Without the limit of 1, acos would return NaN for a
  // hand out of reach.
  const bend = Math.acos(Math.min(1, distance(S, H) / (2 * BONE)));
  const bent = (by: number): Vec2 => [S[0] + BONE * Math.cos(angle + by), S[1] + BONE * Math.sin(angle + by)];
  const [a, b] = [bent(bend), bent(-bend)];
  // The y axis points down, so the larger y is the lower elbow.
  if (H[1] - S[1] > 12) return a[1] >= b[1] ? a : b;
  return distance(a, before) <= distance(b, before) ? a : b;
}

interface ProjectedLeg {
  hip: Vec2;
  knee: Vec2;
  ankle: Vec2;
  groundY: number;
}

function legIn(view: FacingView, { side, axis, hip, knee, ankle, step }: LegRecord, seated: boolean): ProjectedLeg {
  const outward = side === 'l' ? -1 : 1;
  // In a side view, depth becomes horizontal distance, so the hips are moved apart by less there.
  const own = outward * (Math.abs(view.co) < 0.1 ? 1 : 4);
  // Seated feet get opposite depths, 8 and -8, because the shins cross. A walking foot moves by
  // its whole travel, and the knee by half of it.
  const foot = seated ? -8 * outward : own + step.travel;
  return {
    hip: view.point(hip, seated ? 0 : own),
    knee: view.point(knee, seated ? 7 * outward : own + step.travel / 2),
    ankle: view.point(ankle, foot),
    groundY: view.point([axis, 175], foot)[1],
  };
}

/** Draws the figure and returns the positions of its parts. */
export function drawFacingRig(
  ground: PosedCanvas,
  look: DrawnLook,
  pose: KitPose,
  direction: Direction,
  joints = false,
): FacingPose {
  const { kit, bag, prop } = look;
  const view = rigProjection(direction);
  const { co, si, back } = view;
  const { q, bob, seated, armed, twoHand, pistol } = pose;
  const facing = projectPose(pose, direction, kit.expansionRanged);
  const near: Side = si >= 0 ? 'l' : 'r';
  const arms = Object.fromEntries(facing.projectedArms.map((arm) => [arm.side, arm])) as Record<Side, Arm>;
  const [nearArm, farArm] = near === 'l' ? [arms.l, arms.r] : [arms.r, arms.l];

  // Sitting down fully lowers the trunk by 50, and a step's bob lifts it. The feet must not
  // follow, so the legs are drawn on `ground`.
  const body = shifted(ground, moved(0, 50 * q - bob));
  const partOf = (arm: Arm) => (arm === nearArm ? PART.nearArm : PART.farArm);
  const piece = (part: Parameters<PosedCanvas['draw']>[0], picture: Layer, depth = 0): void =>
    body.draw(part, picture, moved(depth * si, 0.19 * depth * co));
  const upper = (arm: Arm): void => {
    const { shoulder, elbow } = REST[arm.side];
    body.draw(partOf(arm), kit[`${arm.side}u`], ontoBone(shoulder, elbow, arm.S, arm.E));
  };
  const sleeve = (arm: Arm): void => {
    const { elbow, wrist } = REST[arm.side];
    upper(arm);
    drawExpansionElbow(body, partOf(arm), kit, arm.side, arm.E);
    body.draw(partOf(arm), kit[`${arm.side}f`], ontoBone(elbow, wrist, arm.E, arm.H));
  };
  const hand = (arm: Arm): void => {
    // A hand at a pistol is cut out of its picture and fitted to 10 by 15 around the hand's
    // position, without a wrist.
    if (!pistol || seated) return drawRigWrist(body, partOf(arm), kit, arm);
    const box: Box = [arm.side === 'l' ? 68 : 111, 105, 14, 14];
    body.draw(partOf(arm), kit[`${arm.side}h`], fitted(box, [arm.H[0] - 5, arm.H[1] - 7, 10, 15]), box);
  };
  const weapon = (): void => {
    if (!armed) return;
    const { grip, a, b } = facing.propProjection;
    const turned = rotated(facing.propAngle);
    // A gun's angle already follows the view, so its picture is only turned. Other weapons have
    // the angle of the front view and need the skew too.
    const map = pistol || kit.expansionRanged ? turned : chain(linear(a, b, 0, 1), turned);
    body.draw(PART.held, prop, pinned(pose.pivot, grip, map));
  };

  ground.shadow(96, 186, 26, 5, 0.25);
  const pack = kit.directionalBag ?? bag.rear;
  if (!back) piece(PART.bag, pack, -14);
  drawLegs(ground, kit, pose, view);

  // From behind, the trunk covers arms and weapon, so they come first. The hands follow the weapon
  // to close around it.
  if (back) {
    for (const arm of [farArm, nearArm]) sleeve(arm);
    weapon();
    for (const arm of [farArm, nearArm]) hand(arm);
  } else {
    sleeve(farArm);
    hand(farArm);
  }
  if (q > 0) body.draw(PART.body, kit.pelvis, foreshortened(90, 1 - q / 2), [0, 90, FRAME, 50]);
  else piece(PART.body, kit.pelvis);
  piece(PART.body, kit.torso);
  piece(PART.body, kit.head);
  if (!back && Math.abs(co) > 0.35) piece(PART.worn, bag.front);
  piece(PART.worn, kit.directionalAttachments);
  if (kit.trinkets) piece(PART.worn, kit.trinkets);
  if (back) {
    // Draws these upper arms a second time, as the trunk has just covered them.
    for (const arm of [farArm, nearArm]) if (showsBehind(arm)) upper(arm);
    piece(PART.bag, pack, -14);
    drawExpansionShield(body, kit, arms.l, twoHand);
  } else {
    // The weapon lies between the hands: it covers the far one, drawn before the trunk, and the
    // near one closes over it.
    sleeve(nearArm);
    weapon();
    hand(nearArm);
    if (!twoHand) drawExpansionShield(body, kit, arms.l);
  }
  if (joints) for (const arm of facing.projectedArms) drawJoints(body, arm);
  return facing;
}

/** Draws the far leg first, which is the one higher in the picture. */
function drawLegs(canvas: PosedCanvas, kit: RigPartKit, { legs, seated }: KitPose, view: FacingView): void {
  const placed = legs
    .map((leg) => ({ ...leg, at: legIn(view, leg, seated) }))
    .sort((a, b) => a.at.hip[1] - b.at.hip[1]);
  placed.forEach(({ side, axis, step, at: { hip, knee, ankle, groundY } }, i) => {
    const part = i ? PART.nearLeg : PART.farLeg;
    const rest = REST[side];
    if (!seated) footContactShadow(canvas, ankle, groundY, step.planted, step.lift);
    legJointCover(canvas, part, kit, side, axis, knee, ankle);
    canvas.draw(part, kit[`${side}t`], ontoBone(rest.hip, rest.knee, hip, knee, LEG_WIDTH));
    // A lifted foot may use one picture for the whole lower leg. It replaces the separate boot, so
    // kits with `rigidLowerLegs` must have both `lower` pictures.
    const stiff = !step.planted && kit.rigidLowerLegs;
    const shin = stiff ? kit[`${side}lower`]! : kit[`${side}s`];
    canvas.draw(part, shin, ontoBone(rest.knee, rest.ankle, knee, ankle, LEG_WIDTH));
    if (!stiff)
      drawRigBoot(canvas, part, kit[`${side}p`], axis, knee, ankle, seated, Boolean(kit.straightAnkles), step.planted);
  });
}

/**
 * Shared by thigh and shin, so that they match at the knee.
 */
const LEG_WIDTH = 0.94;
