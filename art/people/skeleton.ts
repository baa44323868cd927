import { add, scale, sub, unit, type Vec } from '../kit/solid.ts';
import type { Build } from './look.ts';
import type { Limb, Pose } from './pose.ts';

export const DIRECTIONS = [
  'south',
  'south-east',
  'east',
  'north-east',
  'north',
  'north-west',
  'west',
  'south-west',
] as const;
export type Direction = (typeof DIRECTIONS)[number];

/** Converts lengths along a body's own axes (right, forward, up) to the world's axes. */
export type Axes = (side: number, front: number, up: number) => Vec;

/** The axes of a body that faces a direction and is pitched forward. With a pitch of π/2 it lies face down. */
export function facing(direction: Direction, turn = 0, pitch = 0): Axes {
  const angle = (DIRECTIONS.indexOf(direction) * Math.PI) / 4 + turn;
  const [x, y] = [Math.sin(angle), Math.cos(angle)];
  const [flat, steep] = [Math.cos(pitch), Math.sin(pitch)];
  return (side, front, up) => {
    const ahead = front * flat + up * steep;
    return [x * ahead - y * side, y * ahead + x * side, up * flat - front * steep];
  };
}

interface Leg {
  hip: Vec;
  knee: Vec;
  ankle: Vec;
  heel: Vec;
  toe: Vec;
}

interface Arm {
  shoulder: Vec;
  elbow: Vec;
  wrist: Vec;
  hand: Vec;
  /** The direction of the forearm. */
  along: Vec;
}

export interface Skeleton {
  hips: Axes;
  chest: Axes;
  gaze: Axes;
  legs: readonly [right: Leg, left: Leg];
  arms: readonly [right: Arm, left: Arm];
  /** A point relative to the back, which may be bent; `up` is measured from the hips. */
  spine(up: number, front?: number, side?: number): Vec;
  /** A point relative to the hips. */
  low(side: number, front: number, up: number): Vec;
}

export const TRUNK = 29;

/** Calls `make` for the right limb with side 1, and for the left one with side -1. */
const both = <T, U>([right, left]: readonly [T, T], make: (limb: T, side: 1 | -1) => U): [right: U, left: U] => [
  make(right, 1),
  make(left, -1),
];

/**
 * The positions of all joints. `s` is the scale, which is 1 for an adult of average height. With a `seat` the hips are
 * placed there; without one the lowest part of the body touches the ground.
 */
export function skeleton(pose: Pose, build: Build, direction: Direction, s: number, seat?: Vec): Skeleton {
  const hips = facing(direction, 0, pose.pitch);
  const chest = facing(direction, pose.twist, pose.pitch);
  const legs = both(pose.legs, (leg, side) => legOf(leg, side, build, s));
  const arms = both(pose.arms, (arm, side) => armOf(arm, side, build, pose, s));

  /** The lowest part of the body, which touches the ground: feet, knees, hands or seat. */
  const lowest = Math.min(
    hips(0, 0, 0)[2] - 7 * s,
    ...legs.flatMap(({ knee, heel, toe }) => [
      hips(...knee)[2] - 4 * s,
      hips(...heel)[2] - 2.9 * s,
      hips(...toe)[2] - 2.5 * s,
    ]),
    ...arms.flatMap(({ elbow, hand }) => [chest(...elbow)[2] - 3 * s, chest(...hand)[2] - 2.8 * s]),
  );
  const root = seat ?? add(hips(pose.sway * s, 0, 0), [0, 0, pose.lift * s - lowest]);
  const low = (side: number, front: number, up: number): Vec => add(root, hips(side, front, up));
  const high = (side: number, front: number, up: number): Vec => add(root, chest(side, front, up));
  return {
    hips,
    chest,
    gaze: facing(direction, pose.twist + pose.turn, pose.pitch),
    legs: both(legs, ({ hip, knee, ankle, heel, toe }) => ({
      hip: low(...hip),
      knee: low(...knee),
      ankle: low(...ankle),
      heel: low(...heel),
      toe: low(...toe),
    })),
    arms: both(arms, (arm) => {
      const [elbow, wrist] = [high(...arm.elbow), high(...arm.wrist)];
      return { shoulder: high(...arm.shoulder), elbow, wrist, hand: high(...arm.hand), along: unit(sub(wrist, elbow)) };
    }),
    spine: (up, front = 0, side = 0) =>
      high(side + Math.sin(pose.roll) * up, front + Math.sin(pose.lean) * up, Math.cos(pose.lean) * up),
    low,
  };
}

const swung = (swing: number, spread: number, length: number): Vec => [
  Math.sin(spread) * length,
  Math.sin(swing) * Math.cos(spread) * length,
  -Math.cos(swing) * Math.cos(spread) * length,
];

function legOf({ swing, bend, spread }: Limb, side: number, build: Build, s: number): Leg {
  const hip: Vec = [side * 4.6 * build.hips * s, 0, 0];
  const knee = add(hip, swung(swing, spread * side, 19 * s));
  const ankle = add(knee, swung(swing - bend, spread * side * 0.3, 17 * s));
  /** The foot stays level while it carries weight, and points down when the leg is behind. */
  const foot = Math.min(0, swing - bend) * 0.7;
  return {
    hip,
    knee,
    ankle,
    heel: add(ankle, [0, -s, -1.6 * s]),
    toe: add(ankle, [side * 0.6 * s, Math.cos(foot) * 5.6 * s, Math.sin(foot) * 5.6 * s - 2.2 * s]),
  };
}

function armOf({ swing, bend, spread }: Limb, side: number, build: Build, { lean, roll }: Pose, s: number) {
  const high = (26.5 - (build.slope ?? 0)) * s;
  const shoulder: Vec = [
    side * (10.6 * build.shoulders - 0.2) * s + Math.sin(roll) * high,
    Math.sin(lean) * high,
    Math.cos(lean) * high - side * Math.sin(roll) * 8 * s,
  ];
  const elbow = add(shoulder, swung(swing, spread * side, 14.5 * s));
  const wrist = add(elbow, swung(swing + bend, spread * side * 0.4, 13 * s));
  return { shoulder, elbow, wrist, hand: add(wrist, scale(unit(sub(wrist, elbow)), 2.2 * s)) };
}
