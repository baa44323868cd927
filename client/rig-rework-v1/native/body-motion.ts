import { clamp, type Vec2 } from '../../pixels/curve.ts';
import { FACINGS, type Side } from '../../renderer/facing.ts';
import { mapped, moved, pinned, rotated, chain } from '../../pixels/affine.ts';
import type { Affine } from '../../pixels/layer.ts';
import type { RigPoseState } from '../policy.ts';
import { ATTACK_MS, KATANA_ATTACK_MS } from '../timing.ts';
import { type GaitFoot, gaitFoot } from './gait.ts';
import type { NativeLegModel, NativeRig } from './model.ts';
import type { NativeWeaponPose } from './weapon-record.ts';

/** The movement of feet and trunk: the hips sink and sway with the steps, and follow an attack. */
export interface BodyMotion {
  feet: Record<Side, GaitFoot>;
  shift: { x: number; y: number };
  /** Maps the upper body from its resting position to the current one. */
  upper: Affine;
}

/** The leg as drawn from the rig's direction. In profile, both legs may share one picture. */
export const legModelOf = ({ legModels, profile, separateLegs }: NativeRig, side: Side): NativeLegModel =>
  profile && !separateLegs ? (side === 'r' && legModels.far) || legModels.rl : legModels[`${side}l`];

/** If both legs share one picture, the far one is drawn slightly ahead. */
const aheadOf = ({ profile, separateLegs, direction }: NativeRig, side: Side): number =>
  profile && !separateLegs && side === 'r' ? 3 * FACINGS[direction].forward : 0;

export function bodyMotion(
  rig: NativeRig,
  state: RigPoseState,
  phase: number,
  blend: number,
  weapon: NativeWeaponPose | undefined,
): BodyMotion {
  const { direction, generated, profile } = rig;
  const { forward, depth, diagonal } = FACINGS[direction];
  const straight = !profile && !diagonal;
  const step = Math.sin(phase) * blend;
  const weight = attackWeight(state, weapon);
  const unarmed = Boolean(weapon?.unarmed);
  const carry = weight && carryOf(rig, weapon!);
  const feet = { l: footOf(rig, state, phase, blend, 'l'), r: footOf(rig, state, phase, blend, 'r') };

  const shift = {
    x: depth * step * (generated && straight ? -0.9 : 0.6) + carry * weight * (unarmed ? 3 : 0.8),
    y: feet.l.bob,
  };
  const bob = feet.l.bob + weight * (unarmed ? depth * 3 : 0.6);
  const sway = depth * Math.sin(phase);
  const roll = (generated ? sway * 0.006 : forward * 0.025 + sway * 0.012) * blend + carry * weight * 0.024;
  const middle: Vec2 = [96, 125];
  const upper = chain(moved(shift.x, bob), pinned(middle, middle, rotated(roll)));

  for (const side of ['l', 'r'] as const) {
    const { S } = legModelOf(rig, side);
    const foot = feet[side];
    const hip = mapped(upper, S);
    foot.rootDx = hip[0] + aheadOf(rig, side) - S[0];
    foot.rootDy = hip[1] - S[1] - foot.bob;
  }
  return { feet, shift, upper };
}

function footOf(rig: NativeRig, { pose }: RigPoseState, phase: number, blend: number, side: Side): GaitFoot {
  const { direction, generated, profile, legModels } = rig;
  const { depth, diagonal } = FACINGS[direction];
  const { S, H } = legModels.rl;
  const foot = gaitFoot(phase, side, blend, direction, H[1] - S[1]);
  const leg = legModelOf(rig, side);
  const ahead = aheadOf(rig, side);
  foot.restDx = ahead;
  foot.baseDx = ahead + (profile ? (leg.S[0] - leg.H[0]) * blend : 0);
  if (generated && diagonal) {
    foot.dx *= 0.4;
    foot.lift *= 0.6;
  } else if (generated && !profile) {
    foot.lift *= 0.6;
    foot.bob *= 0.8;
    foot.footDepthScale = 1 + depth * Math.sin(side === 'l' ? phase : phase + Math.PI) * 0.065 * blend;
  }
  if (pose === 'run') {
    foot.dx *= 1.18;
    foot.lift *= 1.5;
    foot.bob *= 1.15;
  }
  return foot;
}

/** How far the body follows an attack, from 0 to 1 and back to 0. */
function attackWeight({ attackMs }: RigPoseState, weapon: NativeWeaponPose | undefined): number {
  if (!weapon?.generatedPose || attackMs === undefined) return 0;
  if (weapon.unarmed) return weapon.drive ?? 0;
  if (weapon.ranged) return 0;
  const t = clamp(attackMs / (weapon.type === 'sakuraKatana' ? KATANA_ATTACK_MS : ATTACK_MS));
  if (t < 0.32) return Math.sin((t / 0.32) * (Math.PI / 2));
  return t < 0.62 ? Math.cos(((t - 0.32) / 0.3) * (Math.PI / 2)) : 0;
}

/** The side to which an attack moves the body: negative is left. */
function carryOf({ direction }: NativeRig, { unarmed, gripSide }: NativeWeaponPose): number {
  const { forward, depth } = FACINGS[direction];
  if (unarmed) return forward;
  if (Math.abs(forward) > 0.01) return Math.sign(forward);
  return (gripSide === 'l' ? -1 : 1) * (depth < 0 ? -1 : 1);
}
