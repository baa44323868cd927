/*
 * Computes both arms for a punch, in coordinates of the figure. Three weights that depend on the
 * attack's progress shape it: one raises the arms from their walking position to the guard, one
 * draws the fist back, and one drives it forwards. Each arm is first solved for its guard, then
 * blended with the free arm, and finally shifted towards the target.
 */
import { clamp, mix, mixPoint, smooth, type Vec2 } from '../../pixels/curve.ts';
import { armBend, FACINGS, type Side } from '../../renderer/facing.ts';
import { armMotionSide, solveNativeArm, walkingFreeArm } from '../native/arm-pose.ts';
import type { NativeRig } from '../native/model.ts';
import type { NativeWeaponPose } from '../native/weapon-record.ts';
import type { RigPoseState } from '../policy.ts';
import { ATTACK_MS, CYCLE_MS } from '../timing.ts';

/** A straight punch from the guard position, or undefined without an attack. */
export function generatedUnarmedPose(rig: NativeRig, state: RigPoseState): NativeWeaponPose | undefined {
  const t = clamp((state.attackMs ?? 0) / ATTACK_MS);
  // A missing attack time counts as 0, so both an idle fighter and a finished attack end here.
  if (t === 0 || t === 1) return undefined;
  const { direction, armModels, armView, legLabelsScreen } = rig;
  const { forward, depth } = FACINGS[direction];
  const raised = t < 0.14 ? smooth(t / 0.14) : t > 0.86 ? 1 - smooth((t - 0.86) / 0.14) : 1;
  const drawn = t < 0.14 || t >= 0.5 ? 0 : t < 0.3 ? smooth((t - 0.14) / 0.16) : 1 - smooth((t - 0.3) / 0.2);
  // The blow begins at 0.3, when the fist is drawn back furthest, and is over by 0.86, when the
  // guard starts to drop. At 0.6, the arms are raised, nothing is drawn back, and the strike is at
  // its full 1.
  const strike = t < 0.3 ? 0 : t < 0.5 ? smooth((t - 0.3) / 0.2) : t < 0.68 ? 1 : 1 - smooth((t - 0.68) / 0.18);
  const fist: Side = Math.abs(forward) > 0.3 ? armView.near : 'r';
  const phase = (state.motionMs / CYCLE_MS) * Math.PI * 2;
  const blend = state.pose === 'walk' || state.pose === 'run' ? (state.walkBlend ?? 1) : 0;

  const posed = (side: Side): { H: Vec2; E: Vec2 } => {
    const arm = armModels[`${side}a`];
    const [x, y] = arm.S;
    const punches = side === fist;
    const back = punches ? drawn : 0;
    const reach = punches ? strike : 0;
    const free = walkingFreeArm(arm, phase, armMotionSide(armView, side, legLabelsScreen), direction, blend);
    // Only the punching fist is drawn back. In profile, it moves from 9 pixels ahead of the
    // shoulder to 3.
    const goal: Vec2 = [x + forward * ((punches ? 9 : 3) - 6 * back), y + (punches ? 10 : 16) - 5 * depth * back];
    const guarded = solveNativeArm(arm, goal, armBend(direction, side, true), 0.55);
    /** Straight ahead of its own shoulder, not across the chest. */
    const target: Vec2 = [x + 46 * forward, y + depth * (depth > 0 ? 24 : 18)];
    // The shift below is measured from the guard, which the arms have fully reached whenever a
    // strike is under way. At full reach, the guard therefore cancels out, and the hand lands
    // exactly on the target.
    const [H, E] = [mixPoint(free.H, guarded.H, raised), mixPoint(free.E, guarded.E, raised)];
    return {
      H: [H[0] + reach * (target[0] - guarded.H[0]), H[1] + reach * (target[1] - guarded.H[1])],
      E: [
        E[0] + reach * (mix(x, target[0], 0.52) - guarded.E[0]),
        E[1] + reach * (mix(y, target[1], 0.52) - guarded.E[1]),
      ],
    };
  };
  return {
    type: 'unarmed',
    unarmed: true,
    generatedPose: true,
    twoHand: true,
    gripSide: fist,
    arms: { l: posed('l'), r: posed('r') },
    angle: 0,
    projection: { a: 1, b: 0 },
    drive: strike,
    /** A fist that approaches the viewer becomes larger. */
    fistScale: 1 + (0.8 * Math.max(0, depth) - 0.2 * Math.max(0, -depth)) * strike,
  };
}
