import { distance, mixPoint, type Vec2 } from '../../pixels/curve.ts';
import { generatedWeaponPose } from '../held/weapon-pose.ts';
import type { LimbPose } from '../limb.ts';
import { solveNativeArm } from '../native/arm-pose.ts';
import { otherSide } from '../native/held-arms.ts';
import type { NativeRig } from '../native/model.ts';
import type { NativeWeaponPose } from '../native/weapon-record.ts';
import type { RigPoseState } from '../policy.ts';
import { projectPose } from './facing-painter.ts';
import { kitPose, type PosedLook } from './kit-pose.ts';

/** What the hands do while somebody eats, bandages a wound or reloads. */

/** How much of a bent elbow is seen. */
const SHOWN = 0.65;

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
  return {
    type: 'unarmed',
    unarmed: true,
    generatedPose: true,
    gripSide: 'r',
    twoHand: true,
    worksInFront: true,
    angle: 0,
    arms: { l: reaching(armModels.la, l!.H), r: reaching(armModels.ra, r!.H) },
  };
}

/** Work is done close to the body: what an arm is longer than its way hangs down at the elbow. */
function reaching(arm: LimbPose, goal: Vec2): LimbPose {
  const { S, H } = solveNativeArm(arm, goal, 0, 0);
  const [x, y] = mixPoint(S, H, 0.5);
  const bone = (distance(arm.S, arm.E) + distance(arm.E, arm.H)) / 2;
  return { S, E: [x, y + SHOWN * Math.sqrt(Math.max(0, bone ** 2 - (distance(S, H) / 2) ** 2))], H };
}
