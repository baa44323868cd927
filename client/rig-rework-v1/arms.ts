import type { Direction } from '../renderer/directions.ts';
import { clamp, distance, mixPoint, smooth, type Vec2 } from './curve.ts';
import { FACINGS, type Side } from './facing.ts';
import type { LimbPose } from './limb.ts';

/** Brings the wrist to the goal as far as the arm reaches; `projection` tells how much of the bend the view shows. */
export function solveNativeArm({ S, E, H }: LimbPose, goal: Vec2, bend: number, projection: number): LimbPose {
  const upper = distance(S, E);
  const lower = distance(E, H);
  const far = Math.max(0.01, distance(S, goal));
  const length = clamp(far, Math.abs(upper - lower) + 0.01, upper + lower);
  const [ux, uy] = [(goal[0] - S[0]) / far, (goal[1] - S[1]) / far];
  const along = (upper ** 2 - lower ** 2 + length ** 2) / (2 * length);
  const out = Math.sqrt(Math.max(0, upper ** 2 - along ** 2)) * bend * projection;
  return {
    S,
    E: [S[0] + along * ux - out * uy, S[1] + along * uy + out * ux],
    H: far > length ? [S[0] + length * ux, S[1] + length * uy] : goal,
  };
}

/** The same with the bend as a view shows it; the elbow straightens over the last pixels before full reach. */
export function solveRigArm(direction: Direction, arm: LimbPose, goal: Vec2, bend: number): LimbPose {
  const { forward, rear } = FACINGS[direction];
  const shown = rear ? 0.4 : 0.35 + 0.65 * Math.abs(forward);
  const full = Math.max(20, distance(arm.S, arm.E)) + Math.max(20, distance(arm.E, arm.H));
  const far = distance(arm.S, goal);
  const reach = full * clamp(far / full, 1, 1.1);
  return solveNativeArm(arm, goal, bend, shown * smooth((reach - far) / 4));
}

/** An arm that carries nothing swings against the leg of its side. */
export function walkingFreeArm(
  { S, E, H }: LimbPose,
  phase: number,
  side: Side,
  direction: Direction,
  blend: number,
): LimbPose {
  const { forward, depth } = FACINGS[direction];
  const swing = -Math.sin(phase) * (side === 'l' ? 1 : -1);
  const [upper, lower] = [distance(S, E), distance(E, H)];
  const a = swing * 0.23;
  const b = a + 0.1 + 0.08 * Math.max(0, swing);
  const frontal = Math.abs(forward) < 0.01;
  const across = frontal ? 0.65 * swing * (S[0] < 96 ? -1 : 1) : 0;
  const gain = frontal ? 0.26 : 0.19;
  const elbow: Vec2 = [
    S[0] + forward * Math.sin(a) * upper + 0.4 * across + (frontal ? E[0] - S[0] : 0),
    S[1] + (Math.cos(a) + depth * Math.sin(a) * gain) * upper,
  ];
  const wrist: Vec2 = [
    elbow[0] + forward * Math.sin(b) * lower + 0.6 * across + (frontal ? H[0] - E[0] : 0),
    elbow[1] + (Math.cos(b) + depth * Math.sin(b) * gain) * lower,
  ];
  return { S, E: mixPoint(E, elbow, blend), H: mixPoint(H, wrist, blend) };
}
