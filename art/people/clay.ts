import type { Ramp } from '../kit/color.ts';
import { add, cross, dot, scale, sub, unit, type Paint, type Stage, type Vec } from '../kit/solid.ts';
import { block } from './doings/carried.ts';
import type { Axes } from './skeleton.ts';

/** A point on a body: pixels to its right, forward and up, for an adult of average size. */
export type Spot = readonly [side: number, front: number, up: number];

export const past = ([a, b, c]: Spot, [x, y, z]: Spot): Spot => [a + x, b + y, c + z];

/** Adds solids to a picture, at points relative to a body and scaled with it. */
export interface Clay {
  stage: Stage;
  size: number;
  at(spot: Spot): Vec;
  /** The same with another origin, and turned sideways, as for a head that looks around. */
  from(spot: Spot, turn?: number): Clay;
  ball(at: Spot, radii: Spot, ramp: Ramp, part: number, paint?: Paint): void;
  box(at: Spot, half: Spot, ramp: Ramp, part: number, paint?: Paint): void;
  /** A tube through several points, with a radius at each. */
  tube(path: readonly (readonly [spot: Spot, radius: number])[], ramp: Ramp, part: number, paint?: Paint): void;
  /** A patch of pixels on the surface. It grows with the body, but is never smaller than a pixel. */
  dab(at: Spot, ramp: Ramp, wide: number, high: number, reach?: number): void;
}

export function clay(stage: Stage, axes: Axes, size: number, origin: Vec = [0, 0, 0]): Clay {
  const span = ([side, front, up]: Spot): Vec => axes(side * size, front * size, up * size);
  const at = (spot: Spot): Vec => add(span(spot), origin);
  return {
    stage,
    size,
    at,
    from(spot, turn = 0) {
      const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
      const turned: Axes = (side, front, up) => axes(side * cos - front * sin, side * sin + front * cos, up);
      return clay(stage, turned, size, at(spot));
    },
    ball: (middle, [side, front, up], ramp, part, paint) =>
      stage.ball(at(middle), span([side, 0, 0]), span([0, front, 0]), span([0, 0, up]), {
        ramp,
        part,
        ...(paint && { paint }),
      }),
    box(middle, [side, front, up], ramp, part, paint) {
      const edges = [span([side, 0, 0]), span([0, front, 0]), span([0, 0, up])] as const;
      const centre = at(middle);
      /** `paint` gets positions relative to the box, from −1 to 1 along each edge. */
      const own: Paint | undefined =
        paint &&
        ((x, y, z, face) => {
          const [a, b, c] = edges.map((edge) => dot(sub([x, y, z], centre), edge) / dot(edge, edge));
          return paint(a!, b!, c!, face);
        });
      block(stage, centre, ...edges, { ramp, part, ...(own && { paint: own }) });
    },
    tube(path, ramp, part, paint) {
      path.slice(1).forEach(([to, end], i) => {
        const [from, start] = path[i]!;
        const run = sub(at(to), at(from));
        const step = scale(run, size / (dot(run, run) || 1));
        /**
         * Limbs are drawn as a row of balls. `share` is the ball's position along the limb, to which the position on
         * its surface is added.
         */
        const smooth: Paint | undefined =
          paint && ((share, x, y, z) => paint(share + dot([x, y, z], step) * (start + (end - start) * share), x, y, z));
        stage.limb(at(from), at(to), start * size, end * size, { ramp, part, ...(smooth && { paint: smooth }) });
      });
    },
    dab: (spot, ramp, wide, high, reach = 3) =>
      stage.dab(
        at(spot),
        ramp,
        Math.max(1, Math.round(wide * size)),
        Math.max(1, Math.round(high * size)),
        reach * size,
      ),
  };
}

/** Axes for items on a forearm: up is where it points. */
export function forearm(along: Vec, ahead: Vec): Axes {
  const flat = sub(ahead, scale(along, dot(ahead, along)));
  const front = unit(Math.hypot(...flat) < 0.05 ? [0, 0, 1] : flat);
  const side = cross(along, front);
  return (a, b, c) => add(scale(side, a), add(scale(front, b), scale(along, c)));
}
