import type { Ramp } from '../../kit/color.ts';
import { cross, unit, type Stage, type Vec } from '../../kit/solid.ts';
import { clay, forearm, past, type Clay, type Spot } from '../clay.ts';
import type { Pose } from '../pose.ts';
import type { Axes, Skeleton } from '../skeleton.ts';

/** Places on a body where growths are attached. Lengths are in pixels of an adult. */
export interface Trunk {
  /** Origin at the hips, tilted with the back. */
  back: Clay;
  /** Origin at the neck, always upright. */
  neck: Clay;
  /** Origin on the ground between the feet. */
  floor: Clay;
  /** Origin at each fist, with up in the direction of the forearm. */
  fists: readonly [right: Clay, left: Clay];
  /** Origin at each elbow, with up in the direction of the forearm. */
  elbows: readonly [right: Clay, left: Clay];
  /** Origin at each fist, always upright. */
  grips: readonly [right: Clay, left: Clay];
  /** Progress of the special attack from 0 to 1. */
  deed: number;
}

export type Growth = (trunk: Trunk) => void;

/** Axes along the bent back, so that attached parts tilt as a whole and keep their shape. */
function bent({ lean, roll }: Pose, chest: Axes): Axes {
  const up = unit([Math.sin(roll), Math.sin(lean), Math.cos(lean)]);
  const front: Vec = [0, Math.cos(lean), -Math.sin(lean)];
  const side = cross(front, up);
  return (a, b, c) =>
    chest(
      a * side[0] + b * front[0] + c * up[0],
      a * side[1] + b * front[1] + c * up[1],
      a * side[2] + b * front[2] + c * up[2],
    );
}

export function grow(stage: Stage, growths: readonly Growth[], bones: Skeleton, pose: Pose, s: number): void {
  const hips = bones.spine(0);
  const ahead = bones.chest(0, 1, 0);
  const [right, left] = bones.arms;
  const both = <T>(make: (arm: typeof right) => T): readonly [T, T] => [make(right), make(left)];
  const trunk: Trunk = {
    back: clay(stage, bent(pose, bones.chest), s, hips),
    neck: clay(stage, bones.hips, s, bones.spine(30 * s)),
    floor: clay(stage, bones.hips, s, [hips[0], hips[1], 0]),
    fists: both(({ along, hand }) => clay(stage, forearm(along, ahead), s, hand)),
    elbows: both(({ along, elbow }) => clay(stage, forearm(along, ahead), s, elbow)),
    grips: both(({ hand }) => clay(stage, bones.hips, s, hand)),
    deed: pose.deed ?? 0,
  };
  for (const growth of growths) growth(trunk);
}

const LINK = 66;

/** A closed ring of tube in the plane of `across` and `along`. */
export function ring(
  clay: Clay,
  middle: Spot,
  across: Spot,
  along: Spot,
  thick: number,
  tone: (i: number) => Ramp,
): void {
  const point = (i: number): Spot => {
    const [cos, sin] = [Math.cos((i / 12) * Math.PI * 2), Math.sin((i / 12) * Math.PI * 2)];
    return past(middle, [
      across[0] * cos + along[0] * sin,
      across[1] * cos + along[1] * sin,
      across[2] * cos + along[2] * sin,
    ]);
  };
  for (let i = 0; i < 12; i++)
    clay.tube(
      [
        [point(i), thick],
        [point(i + 1), thick],
      ],
      tone(i),
      LINK,
    );
}

/** A chain along a path, whose links lie flat and stand upright by turns. */
export function chain(clay: Clay, path: readonly Spot[], thick: number, tone: Ramp, part = LINK): void {
  path.slice(1).forEach((to, leg) => {
    const from = path[leg]!;
    const links = Math.max(
      2,
      Math.round(Math.hypot(to[0] - from[0], to[1] - from[1], to[2] - from[2]) / (thick * 1.7)),
    );
    for (let i = 0; i < links; i++) {
      const share = i / links;
      const at = past(from, [(to[0] - from[0]) * share, (to[1] - from[1]) * share, (to[2] - from[2]) * share]);
      clay.ball(at, i % 2 ? [thick, thick, thick] : [thick * 0.6, thick * 0.6, thick * 1.1], tone, part + (i % 2));
    }
  });
}
