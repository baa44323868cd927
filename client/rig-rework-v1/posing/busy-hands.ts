import type { Vec2 } from '../curve.ts';
import { armBend, type Side } from '../facing.ts';
import { generatedWeaponPose } from '../held/weapon-pose.ts';
import { solveNativeArm } from '../native/arm-pose.ts';
import { otherSide } from '../native/held-arms.ts';
import type { NativeRig } from '../native/model.ts';
import type { NativeWeaponPose } from '../native/weapon-record.ts';
import type { RigPoseState } from '../policy.ts';
import { projectPose } from './facing-painter.ts';
import { kitPose, type PosedLook } from './kit-pose.ts';

/** What the hands do while somebody eats, bandages a wound or reloads. */

const ELBOW = 0.65;

export function busyHands(rig: NativeRig, look: PosedLook, state: RigPoseState): NativeWeaponPose {
  const { direction, armModels, generatedWeapon } = rig;
  const pose = kitPose(look, state, direction);
  const [l, r] = direction === 'south' ? pose.arms : projectPose(pose, direction).projectedArms;
  if (state.special === 'reload' && generatedWeapon) {
    /** The weapon stays where it is held, and the other hand goes to work on it. */
    const held = generatedWeaponPose(rig, generatedWeapon, { ...state, attackMs: undefined });
    const grip = held.arms[held.gripSide].H;
    const free = otherSide(held.gripSide);
    const working: Vec2 = [grip[0] + l!.H[0] - r!.H[0], grip[1] + l!.H[1] - r!.H[1]];
    return { ...held, twoHand: true, arms: { ...held.arms, [free]: { H: working } } };
  }
  const reaching = (side: Side, goal: Vec2): { H: Vec2; E: Vec2 } =>
    solveNativeArm(armModels[`${side}a`], goal, armBend(direction, side, true), ELBOW);
  return {
    type: 'unarmed',
    unarmed: true,
    generatedPose: true,
    gripSide: 'r',
    twoHand: true,
    angle: 0,
    arms: { l: reaching('l', l!.H), r: reaching('r', r!.H) },
  };
}
