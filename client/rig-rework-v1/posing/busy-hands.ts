import { distance, mixPoint, type Vec2 } from '../../pixels/curve.ts';
import type { Direction } from '../../renderer/directions.ts';
import { FACINGS, rigProjection, type Side } from '../../renderer/facing.ts';
import { generatedWeaponPose } from '../held/weapon-pose.ts';
import type { LimbPose } from '../limb.ts';
import { beyondWrist, solveNativeArm } from '../native/arm-pose.ts';
import { awayFrom, BOWL, eating } from '../native/eating.ts';
import { otherSide } from '../native/held-arms.ts';
import type { NativeRig } from '../native/model.ts';
import { place, type Posture } from '../native/settled.ts';
import type { NativeWeaponPose } from '../native/weapon-record.ts';
import type { RigPoseState } from '../policy.ts';
import { ROUND_MS } from '../timing.ts';

/** What the hands do while somebody eats, bandages a wound or reloads. */

/** How much of the elbow's bend is visible, and how far it stands out to the side. */
const SHOWN = 0.65;
const OUTWARD = 7;

export function busyHands(rig: NativeRig, state: RigPoseState): NativeWeaponPose {
  const turn = (state.motionMs / ROUND_MS) * 2 * Math.PI;
  if (state.special === 'reload' && rig.generatedWeapon) return reloading(rig, rig.generatedWeapon, turn, state);
  const { armModels, direction } = rig;
  const view = rigProjection(direction);
  const { hands, held } = state.special === 'eat' ? eating(BOWL, turn, direction) : bandaging(turn, direction);
  const arm = (side: Side): LimbPose => {
    const { beside, y, ahead } = hands[side];
    const goal = view.point([96 + (side === 'l' ? -beside : beside), y], ahead);
    return reaching(armModels[`${side}a`], goal, Math.abs(FACINGS[direction].depth));
  };
  const arms = { l: arm('l'), r: arm('r') };
  return {
    type: 'unarmed',
    unarmed: true,
    generatedPose: true,
    gripSide: 'r',
    twoHand: true,
    worksInFront: true,
    inHands: held?.({ l: beyondWrist(arms.l), r: beyondWrist(arms.r) }, view),
    angle: 0,
    arms,
  };
}

/** One forearm is held in front of the belly, while the other hand winds the bandage around it. */
const bandaging = (turn: number, direction: Direction): Pick<Posture, 'hands' | 'held'> => {
  const winds = awayFrom(direction);
  const still = place(2, 97, 14);
  return { hands: { l: still, r: still, [winds]: place(3 * Math.cos(turn) - 10, 92 + 3 * Math.sin(turn), 17) } };
};

/** The weapon stays where it is, and the other hand reaches it from below. */
function reloading(
  rig: NativeRig,
  weapon: NonNullable<NativeRig['generatedWeapon']>,
  turn: number,
  state: RigPoseState,
): NativeWeaponPose {
  const held = generatedWeaponPose(rig, weapon, { ...state, attackMs: undefined });
  const [x, y] = held.arms[held.gripSide].H;
  const { a } = held.projection!;
  const working: Vec2 = [x + 9 * a, y + 9 + 5 * Math.cos(turn)];
  return { ...held, twoHand: true, arms: { ...held.arms, [otherSide(held.gripSide)]: { H: working } } };
}

/** Poses an arm that works close to the body. If it is longer than needed, the elbow hangs down. */
function reaching(arm: LimbPose, goal: Vec2, frontal: number): LimbPose {
  const { S, H } = solveNativeArm(arm, goal, 0, 0);
  const [x, y] = mixPoint(S, H, 0.5);
  const bone = (distance(arm.S, arm.E) + distance(arm.E, arm.H)) / 2;
  const sag = SHOWN * Math.sqrt(Math.max(0, bone ** 2 - (distance(S, H) / 2) ** 2));
  return { S, E: [x + OUTWARD * frontal * Math.sign(S[0] - 96), y + sag], H };
}
