import { distance, mixPoint, type Vec2 } from '../../pixels/curve.ts';
import { FACINGS, rigProjection, type Side } from '../../renderer/facing.ts';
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

/** How much of a bent elbow is seen, and how far it stands out from the chest. */
const SHOWN = 0.65;
const OUTWARD = 7;

export function busyHands(rig: NativeRig, look: PosedLook, state: RigPoseState): NativeWeaponPose {
  if (state.special === 'reload' && rig.generatedWeapon) return reloading(rig, rig.generatedWeapon, look, state);
  const { armModels, direction } = rig;
  const view = rigProjection(direction);
  const arm = (side: Side): LimbPose => {
    const [x, y, ahead] = workOf(side, state);
    return reaching(armModels[`${side}a`], view.point([x, y], ahead), Math.abs(FACINGS[direction].depth));
  };
  return {
    type: 'unarmed',
    unarmed: true,
    generatedPose: true,
    gripSide: 'r',
    twoHand: true,
    worksInFront: true,
    angle: 0,
    arms: { l: arm('l'), r: arm('r') },
  };
}

/** Where a wrist is on somebody who faces the viewer, and how far before the chest. */
function workOf(side: Side, { special, motionMs }: RigPoseState): readonly [x: number, y: number, ahead: number] {
  if (special === 'eat') return side === 'l' ? [86, 96, 14] : [98, 56 + 2 * Math.sin(motionMs / 180), 13];
  /** One forearm lies before the belly, and the other hand winds the bandage round it. */
  const turn = motionMs / 150;
  return side === 'l' ? [94, 97, 14] : [86 + 3 * Math.cos(turn), 92 + 3 * Math.sin(turn), 17];
}

/** The weapon stays where it is held, and the other hand goes to work on it. */
function reloading(
  rig: NativeRig,
  weapon: NonNullable<NativeRig['generatedWeapon']>,
  look: PosedLook,
  state: RigPoseState,
): NativeWeaponPose {
  const { direction } = rig;
  const pose = kitPose(look, state, direction);
  const [l, r] = direction === 'south' ? pose.arms : projectPose(pose, direction).projectedArms;
  const held = generatedWeaponPose(rig, weapon, { ...state, attackMs: undefined });
  const grip = held.arms[held.gripSide].H;
  const working: Vec2 = [grip[0] + l!.H[0] - r!.H[0], grip[1] + l!.H[1] - r!.H[1]];
  return { ...held, twoHand: true, arms: { ...held.arms, [otherSide(held.gripSide)]: { H: working } } };
}

/** Work is done close to the body: what an arm is longer than its way hangs down at the elbow. */
function reaching(arm: LimbPose, goal: Vec2, frontal: number): LimbPose {
  const { S, H } = solveNativeArm(arm, goal, 0, 0);
  const [x, y] = mixPoint(S, H, 0.5);
  const bone = (distance(arm.S, arm.E) + distance(arm.E, arm.H)) / 2;
  const sag = SHOWN * Math.sqrt(Math.max(0, bone ** 2 - (distance(S, H) / 2) ** 2));
  return { S, E: [x + OUTWARD * frontal * Math.sign(S[0] - 96), y + sag], H };
}
