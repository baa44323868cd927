import type { Direction } from '../../renderer/directions.ts';
import { clamp, type Vec2 } from '../../pixels/curve.ts';
import { FACINGS, type Side } from '../../renderer/facing.ts';
import type { LimbPose } from '../limb.ts';
import type { Sole } from './model.ts';
import { middleJoint } from './two-bones.ts';

/** One foot at one moment of the walk. */
export interface GaitFoot {
  /** Offset of the ankle from its resting position, and its height above the ground. */
  dx: number;
  dy: number;
  lift: number;
  planted: boolean;
  /** How far the hips sink. */
  bob: number;
  /** How much of the knee's bend is visible; negative to the left. */
  kneeForward: number;
  /** Rotation of the foot while it rolls, and the point of the sole that it rolls over, from heel (0) to toe (1). */
  roll: number;
  contactMix: number;
  blend: number;
  /** Offset of the hip, as the body moves. */
  rootDx?: number;
  rootDy?: number;
  /** Added to the ankle while walking, and while standing. */
  baseDx?: number;
  baseDy?: number;
  restDx?: number;
  /** Horizontal scale of the foot, as nearer feet look larger. */
  footDepthScale?: number;
}

const STRIDE = 18;
const REST = Math.sqrt(0.02);

/** Where a foot is at a phase of the walk, in radians; `reach` is the leg's height from hip to ankle. */
export function gaitFoot(phase: number, side: Side, blend: number, direction: Direction, reach = 49): GaitFoot {
  const { forward, depth } = FACINGS[direction];
  const t = side === 'l' ? phase : phase + Math.PI;
  const s = Math.sin(t);
  const swing = Math.max(0, Math.cos(t));
  const spread = STRIDE * forward * Math.sin(phase);
  const sink = (Math.sqrt(Math.sin(phase) ** 2 + 0.02) - REST) / (Math.sqrt(1.02) - REST);
  return {
    dx: forward * s * STRIDE * blend,
    dy: depth * s * 5 * blend,
    lift: swing ** 2 * 7 * blend,
    planted: swing === 0 || blend === 0,
    bob: (reach - Math.sqrt(Math.max(0, reach ** 2 - spread ** 2)) + Math.abs(depth) * sink * 3) * blend,
    kneeForward: forward,
    roll: forward * (-0.15 * s + 0.03 * s * s - 0.08 * swing ** 2) * blend,
    contactMix: (1 - s) / 2,
    blend,
  };
}

export interface GaitLeg extends LimbPose {
  sole: Sole;
}

/** How the ankle must move so that the foot rolls over the point on which it stands. */
export function footRollOffset(
  { H, sole }: GaitLeg,
  { kneeForward, contactMix, roll }: GaitFoot,
): { dx: number; dy: number; pivot: Vec2 } {
  const [heel, toe] = kneeForward >= 0 ? [sole.left, sole.right] : [sole.right, sole.left];
  const pivot: Vec2 = [heel + (toe - heel) * contactMix, sole.y];
  const [x, y] = [pivot[0] - H[0], pivot[1] - H[1]];
  const [cos, sin] = [Math.cos(roll), Math.sin(roll)];
  return { dx: x - (x * cos - y * sin), dy: y - (x * sin + y * cos), pivot };
}

/** Legs are stretched to this share of their length at most, so that the knee stays slightly bent. */
const STRETCH = 0.998;

/** Places the ankle for a step. If it is out of reach, the step becomes shorter, but not lower. */
export function solveGaitLeg({ S, E, H }: LimbPose, foot: GaitFoot): LimbPose {
  const hip: Vec2 = [S[0] + (foot.rootDx ?? 0), S[1] + foot.bob + (foot.rootDy ?? 0)];
  const bones = [Math.abs(E[1] - S[1]), Math.abs(H[1] - E[1])] as const;
  const limit = STRETCH * (bones[0] + bones[1]);
  const dy = clamp(H[1] + foot.dy - foot.lift + (foot.baseDy ?? 0) - hip[1], -limit, limit);
  const room = Math.sqrt(Math.max(0, limit ** 2 - dy ** 2));
  const dx = clamp(H[0] + foot.dx + (foot.baseDx ?? 0) - hip[0], -room, room);
  const far = Math.hypot(dx, dy);
  const length = Math.max(Math.abs(bones[0] - bones[1]) + 0.01, Math.min(far, limit));
  const way: Vec2 = [dx / Math.max(0.01, far), dy / Math.max(0.01, far)];
  return {
    S: hip,
    E: middleJoint(hip, way, length, bones, -foot.kneeForward),
    H: [hip[0] + length * way[0], hip[1] + length * way[1]],
  };
}
