/*
 * Works out the shoulder, elbow and hand of both arms from the weapon's pose, the rig's arm models
 * and the walk. holdArms sets a goal for each hand, solves both arms, then adjusts them in steps:
 * a relaxed stretch, a free arm that swings, the sway of the walk. Each step starts from the hands
 * the previous one reached, so their order matters. The second hand of a two-handed hold comes
 * last, because it follows the place where the gripping hand ended up.
 */
import { clamp, distance, smooth, type Vec2 } from '../../pixels/curve.ts';
import { armBend, FACINGS, type Side, SIDES } from '../../renderer/facing.ts';
import type { LimbPose } from '../limb.ts';
import type { RigPoseState } from '../policy.ts';
import { armMotionSide, beyondWrist, solveGripArm, solveRigArm, walkingFreeArm, walkingShoulder } from './arm-pose.ts';
import type { NativeArmModel, NativeRig } from './model.ts';
import type { NativeWeaponPose } from './weapon-record.ts';

/** Where both arms are while the hands hold something or strike. */
export interface HeldArms {
  arms: Record<Side, LimbPose>;
  /** Where the second hand holds, and which hand that is. */
  supportTarget?: Vec2;
  supportSide?: Side;
}

/** A moment of the walk: `phase` in radians, and `blend` from 0 (standing) to 1 (walking). */
export interface Stride {
  phase: number;
  blend: number;
}

export const otherSide = (side: Side): Side => (side === 'l' ? 'r' : 'l');

const modelOf = ({ armModels }: NativeRig, side: Side): NativeArmModel => armModels[`${side}a`];

/**
 * Bare hands skip the solver: shoulders come from the rig and hands go exactly to their goals. In
 * all other cases a later step may overwrite an arm that an earlier one has solved.
 */
export function holdArms(rig: NativeRig, state: RigPoseState, weapon: NativeWeaponPose, stride: Stride): HeldArms {
  const { direction, generated } = rig;
  const { gripSide, twoHand, unarmed, generatedPose, guardArm, expansion } = weapon;
  const attacks = state.attackMs !== undefined;
  const free = otherSide(gripSide);
  const bendOf = (side: Side): number => armBend(direction, side, generated);
  const reach = (side: Side, goal: Vec2, arm: LimbPose = modelOf(rig, side)): LimbPose =>
    solveRigArm(rig, arm, goal, bendOf(side));
  const shift = loweredGuard(rig, state, weapon);
  const goals = {
    l: plus(weapon.arms.l.H, shift),
    r: plus(weapon.arms.r.H, shift),
  };

  if (unarmed) {
    const struck = (side: Side): LimbPose => {
      const { S, E } = modelOf(rig, side);
      return { S, E: weapon.arms[side].E ?? E, H: goals[side] };
    };
    return { arms: { l: struck('l'), r: struck('r') } };
  }

  const arms: Record<Side, LimbPose> = { l: reach('l', goals.l), r: reach('r', goals.r) };
  if (!attacks && !generatedPose) {
    /** Without an attack, arms aren't fully stretched. */
    const { S, E, H } = modelOf(rig, gripSide);
    const run = minus(arms[gripSide].H, S);
    // The factor minus one, so it is zero or negative. With an arm of 50 and a hand 50 away, 0.84
    // * 50 / 50 - 1 = -0.16 pulls the hand back by 8; at a distance of 40 the factor is capped at
    // 1 and nothing moves.
    const ease = Math.min(1, (0.84 * (distance(S, E) + distance(E, H))) / Math.max(1, Math.hypot(...run))) - 1;
    // Both hands move by the same vector, taken from the gripping arm, so the weapon isn't pulled
    // out of the other hand.
    for (const side of SIDES) arms[side] = reach(side, plus(arms[side].H, [run[0] * ease, run[1] * ease]));
  }
  // During an attack the free arm keeps its place in the weapon's pose, unless that pose is a
  // generated one without a guarding arm.
  if (!twoHand && (!attacks || (generatedPose && !guardArm))) {
    const leg = armMotionSide(rig.armView, free, rig.legLabelsScreen);
    arms[free] = walkingFreeArm(modelOf(rig, free), stride.phase, leg, direction, stride.blend);
  }
  // Measured from where the right hand really got to, which keeps the hands as far apart as their
  // goals are.
  if (expansion && twoHand) arms.l = reach('l', plus(arms.r.H, minus(goals.l, goals.r)));
  if (stride.blend && !attacks && !generatedPose) {
    const { forward } = FACINGS[direction];
    // The cosine of twice the phase makes the hands rise and fall twice per cycle, once for each
    // step, while they sway sideways once.
    const sway: Vec2 = [
      forward * Math.sin(stride.phase) * stride.blend * 4,
      Math.cos(2 * stride.phase) * stride.blend * 1.8,
    ];
    // With one hand on the weapon, the other arm already has its walking pose and must not sway
    // again.
    for (const side of twoHand ? SIDES : [gripSide]) {
      const shoulder = walkingShoulder(modelOf(rig, side), stride.phase, side, direction, stride.blend);
      arms[side] = reach(side, plus(arms[side].H, sway), shoulder);
    }
  }
  if (!twoHand) return { arms };

  const grip = goals[gripSide];
  const apart = minus(weapon.type === 'sakuraKatana' ? alongHandle(weapon, grip) : goals[free], grip);
  if (!generatedPose) {
    arms[free] = reach(free, plus(arms[gripSide].H, apart));
    return { arms };
  }
  // Here the offset starts beyond the wrist instead of at it, and the target is returned together
  // with the arm.
  const supportTarget = plus(beyondWrist(arms[gripSide]), apart);
  arms[free] = solveGripArm(rig, modelOf(rig, free), supportTarget, bendOf(free));
  return { arms, supportTarget, supportSide: free };
}

const plus = ([ax, ay]: Vec2, [bx, by]: Vec2): Vec2 => [ax + bx, ay + by];
const minus = ([ax, ay]: Vec2, [bx, by]: Vec2): Vec2 => [ax - bx, ay - by];

/** Offset of a katana's guard position. In the sprites' poses it is too high for this body, except during the cut. */
function loweredGuard({ direction, generated }: NativeRig, { attackMs }: RigPoseState, weapon: NativeWeaponPose): Vec2 {
  if (!generated || weapon.generatedPose || weapon.type !== 'sakuraKatana') return [0, 0];
  const { forward, rear, diagonal } = FACINGS[direction];
  // The weight is 1 at rest, fades during the first 200 ms, stays at its lowest until 410 ms and
  // is back in full at 620 ms.
  const weight =
    attackMs === undefined ? 1 : attackMs < 200 ? 1 - smooth(attackMs / 200) : smooth(clamp((attackMs - 410) / 210));
  return [(rear && diagonal ? -14 * Math.sign(forward) : 0) * weight, (direction === 'north' ? 21 : 13) * weight];
}

/** Offset of the second hand, which holds the handle behind the first. */
function alongHandle({ pivot = [0, 0], tip, angle, projection }: NativeWeaponPose, grip: Vec2): Vec2 {
  const [dx, dy] = tip ? minus(tip, pivot) : [-60, 0];
  const [x, y] = [dx * Math.cos(angle) - dy * Math.sin(angle), dx * Math.sin(angle) + dy * Math.cos(angle)];
  const seen: Vec2 = [x * (projection?.a ?? 1), y + x * (projection?.b ?? 0)];
  // A blade seen exactly end on has no length; dividing by 1 then leaves the second hand at the
  // grip.
  const length = Math.hypot(...seen) || 1;
  return [grip[0] - (8 * seen[0]) / length, grip[1] - (8 * seen[1]) / length];
}
