import type { Direction } from '../renderer/directions.ts';
import { clamp } from './curve.ts';
import { FACINGS, type Side } from './facing.ts';
import type { LimbPose } from './limb.ts';

/** One foot at one moment of the walk. */
export interface GaitFoot {
  dx: number;
  dy: number;
  lift: number;
  planted: boolean;
  /** How far the hips sink. */
  bob: number;
  /** To which side, and how far, the knee shows its bend. */
  kneeForward: number;
  /** How the foot turns while it rolls off. */
  roll: number;
  blend: number;
  rootDx?: number;
  rootDy?: number;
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
    blend,
  };
}

/** Most that a leg stretches, so that a knee never locks. */
const STRETCH = 0.998;

/** Sets the ankle where the step wants it; out of reach it gives up distance, never height. */
export function solveGaitLeg({ S, E, H }: LimbPose, foot: GaitFoot): LimbPose {
  const hip = [S[0] + (foot.rootDx ?? 0), S[1] + foot.bob + (foot.rootDy ?? 0)] as const;
  const upper = Math.abs(E[1] - S[1]);
  const lower = Math.abs(H[1] - E[1]);
  const limit = STRETCH * (upper + lower);
  const dy = clamp(H[1] + foot.dy - foot.lift - hip[1], -limit, limit);
  const room = Math.sqrt(Math.max(0, limit ** 2 - dy ** 2));
  const dx = clamp(H[0] + foot.dx - hip[0], -room, room);
  const far = Math.hypot(dx, dy);
  const length = Math.max(Math.abs(upper - lower) + 0.01, Math.min(far, limit));
  const [ux, uy] = [dx / Math.max(0.01, far), dy / Math.max(0.01, far)];
  const along = (upper ** 2 - lower ** 2 + length ** 2) / (2 * length);
  const bend = Math.sqrt(Math.max(0, upper ** 2 - along ** 2)) * foot.kneeForward;
  return {
    S: hip,
    E: [hip[0] + along * ux + bend * uy, hip[1] + along * uy - bend * ux],
    H: [hip[0] + length * ux, hip[1] + length * uy],
  };
}
