import type { Direction } from '../../renderer/directions.ts';
import { clamp, distance, mixPoint, smooth, type Vec2 } from '../../pixels/curve.ts';
import { FACINGS, type Side } from '../../renderer/facing.ts';
import type { LimbPose } from '../limb.ts';
import type { ArmView } from './arm-view.ts';
import type { NativeArmModel } from './model.ts';
import { middleJoint } from './two-bones.ts';

/** Moves the wrist to `goal`, or as near as possible. `projection` is how much of the elbow's bend is visible. */
export function solveNativeArm({ S, E, H }: LimbPose, goal: Vec2, bend: number, projection: number): LimbPose {
  const bones = [distance(S, E), distance(E, H)] as const;
  const far = Math.max(0.01, distance(S, goal));
  const length = clamp(far, Math.abs(bones[0] - bones[1]) + 0.01, bones[0] + bones[1]);
  const way: Vec2 = [(goal[0] - S[0]) / far, (goal[1] - S[1]) / far];
  return {
    S,
    E: middleJoint(S, way, length, bones, bend * projection),
    H: far > length ? [S[0] + length * way[0], S[1] + length * way[1]] : goal,
  };
}

/** The least horizontal distance between a shoulder and its elbow. */
const ELBOW_BESIDE = 8;

/** Poses an arm that works close to the body. If it is longer than needed, the elbow hangs down beside the trunk. */
export function beforeTheChest(arm: LimbPose, goal: Vec2): LimbPose {
  const { S, H } = solveNativeArm(arm, goal, 0, 0);
  const outward = Math.sign(S[0] - 96);
  /** The hand may cross the chest, but the elbow stays on its side. */
  const [x, y] = mixPoint(S, [outward * Math.max(outward * H[0], outward * S[0]), H[1]], 0.5);
  const bone = (distance(arm.S, arm.E) + distance(arm.E, arm.H)) / 2;
  const sag = 0.9 * Math.sqrt(Math.max(0, bone ** 2 - distance(S, [x, y]) ** 2));
  return { S, E: [outward * Math.max(outward * x, outward * S[0] + ELBOW_BESIDE), y + sag], H };
}

/** Like `solveNativeArm`, with the bend as seen from the rig's direction, and a smooth transition to full reach. */
export function solveRigArm(
  { direction, generated }: { direction: Direction; generated: boolean },
  arm: LimbPose,
  goal: Vec2,
  bend: number,
): LimbPose {
  if (!generated) return solveNativeArm(arm, goal, bend, 1);
  const { forward, rear } = FACINGS[direction];
  if (rear) return beforeTheChest(arm, goal);
  const shown = 0.35 + 0.65 * Math.abs(forward);
  const full = Math.max(20, distance(arm.S, arm.E)) + Math.max(20, distance(arm.E, arm.H));
  const far = distance(arm.S, goal);
  const reach = full * clamp(far / full, 1, 1.1);
  const solved = solveNativeArm(arm, goal, bend, shown * smooth((reach - far) / 4));
  if (forward) return solved;
  /** Seen from the front, the elbow of a raised hand hangs below it. Bent sideways, the arm would look like a stump. */
  const raised = smooth((arm.S[1] + 30 - goal[1]) / 16);
  return { ...solved, E: mixPoint(solved.E, beforeTheChest(arm, goal).E, raised) };
}

const GRIP_BEYOND_WRIST = 5;

/** A point on the line of the forearm, `far` beyond the wrist. */
export function beyondWrist({ E, H }: LimbPose, far = GRIP_BEYOND_WRIST): Vec2 {
  const length = distance(E, H) || 1;
  return mixPoint(E, H, 1 + far / length);
}

/** Poses an arm so that its grip, which is just beyond the wrist, is at `target`. */
export function solveGripArm(
  rig: { direction: Direction; generated: boolean },
  model: LimbPose,
  target: Vec2,
  bend: number,
): LimbPose {
  const solved = solveRigArm(rig, { ...model, H: beyondWrist(model) }, target, bend);
  return { ...solved, H: beyondWrist(solved, -GRIP_BEYOND_WRIST) };
}

/** The leg with which an arm moves in opposition. */
export function armMotionSide(view: ArmView, side: Side, screenRegistered = false): Side {
  if (!screenRegistered) return side;
  if (view.profile) return side === view.near ? 'l' : 'r';
  return view[side]!.startsWith('l') ? 'l' : 'r';
}

/** Shoulders follow the steps a little. */
export function walkingShoulder(
  arm: NativeArmModel,
  phase: number,
  side: Side,
  direction: Direction,
  blend: number,
): NativeArmModel {
  const { forward, depth } = FACINGS[direction];
  const swing = Math.sin(phase) * (side === 'l' ? 1 : -1) * blend;
  const move = ([x, y]: Vec2): Vec2 => [x + forward * swing * 0.65, y + depth * swing * 0.7];
  return { ...arm, S: move(arm.S), E: move(arm.E), H: move(arm.H) };
}

/** An arm that carries nothing swings against the leg of its side. */
export function walkingFreeArm(
  { S, E, H, generated }: LimbPose & { generated: boolean },
  phase: number,
  side: Side,
  direction: Direction,
  blend: number,
): LimbPose {
  const { forward, depth } = FACINGS[direction];
  const swing = -Math.sin(phase) * (side === 'l' ? 1 : -1);
  const [upper, lower] = [distance(S, E), distance(E, H)];
  const a = swing * (generated ? 0.23 : 0.28);
  const b = a + (generated ? 0.1 : 0.18) + 0.08 * Math.max(0, swing);
  const frontal = generated && Math.abs(forward) < 0.01;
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

/** Seen from behind, a raised arm is visible if its elbow is at least this far outside the shoulder. */
const RAISED_ELBOW = 6;

/** Whether an arm is visible from behind, and not hidden by the back: its elbow must be far enough to the side. */
export function showsBehind({ S, E, H }: LimbPose): boolean {
  const outward = (E[0] - S[0]) * Math.sign(S[0] - 96);
  return outward >= (H[1] < E[1] ? RAISED_ELBOW : 0);
}
