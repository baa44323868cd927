/*
 * Draws two-wheeled vehicles and tells where a rider's hips, hands and feet belong on them. Both
 * the drawing and the sockets read their measures from `SHAPES`, so a changed seat or handlebar
 * moves the rider along with it. Wheels and handlebar are common to the three kinds, and the parts
 * between them are drawn by kind.
 */
import { glow, type Ramp } from '../../kit/color.ts';
import { light, of } from '../../kit/palette.ts';
import { add, type Stage, type Vec } from '../../kit/solid.ts';
import type { Axes } from '../skeleton.ts';

/** Vehicles with two wheels. Positions are pixels to the right, ahead and up, from the ground below the middle. */
export interface Cycle {
  body: Ramp;
  trim: Ramp;
  kind: 'bike' | 'scooter' | 'board';
}

/**
 * Unscaled offsets from the ground point, not yet turned: the caller has to apply direction and
 * size.
 */
export interface Sockets {
  seat: Vec;
  grips: readonly [right: Vec, left: Vec];
  board: Vec;
}

/**
 * `base` is the distance from the middle to each hub, so the hubs are twice that apart. `wheel` is
 * the tyre's radius, and `ahead` tells how far forward the handlebar's column ends.
 */
const SHAPES = {
  bike: { base: 28, wheel: 11, seat: 33, bars: 47, ahead: 21 },
  scooter: { base: 26, wheel: 8.5, seat: 31, bars: 45, ahead: 22 },
  board: { base: 20, wheel: 5.5, seat: 8, bars: 48, ahead: 19 },
} as const;

export const cycleSockets = (kind: Cycle['kind']): Sockets => {
  const { seat, bars, ahead } = SHAPES[kind];
  return {
    seat: [0, -6, seat],
    grips: [
      [9, ahead - 2, bars],
      [-9, ahead - 2, bars],
    ],
    board: [0, kind === 'board' ? -3 : 5, 9],
  };
};

export function drawCycle(stage: Stage, { body, trim, kind }: Cycle, axes: Axes, foot: Vec, s: number, roll = 0): void {
  const { base, wheel, seat, bars, ahead } = SHAPES[kind];
  // For places only, as it adds `foot`. Radii go through `axes` alone, because they are lengths
  // and must not be shifted.
  const at = (side: number, front: number, up: number): Vec => add(foot, axes(side * s, front * s, up * s));
  // Adds 700 to the part number, which keeps it clear of the numbers used for a person's body.
  // Calls to `stage.ball` give the full number themselves.
  const tube = (a: Vec, b: Vec, r: number, ramp: Ramp, part: number, end = r): void =>
    stage.limb(at(...a), at(...b), r * s, end * s, { ramp, part: 700 + part });
  for (const front of [-base, base]) {
    // As high as the radius, so the tyre stands on the ground.
    const hub = at(0, front, wheel);
    stage.ball(hub, axes(2.6 * s, 0, 0), axes(0, wheel * s, 0), [0, 0, wheel * s], { ramp: of.coal, part: 701 });
    // The disc reaches out to 2 + 1.4 = 3.4, beyond the tyre's 2.6, and so shows on both sides.
    for (const side of [-1, 1])
      stage.ball(
        at(side * 2, front, wheel),
        axes(1.4 * s, 0, 0),
        axes(0, wheel * 0.52 * s, 0),
        [0, 0, wheel * 0.52 * s],
        {
          ramp: of.steel,
          part: 702,
          // `roll` is in radians and shifts the stripes round the hub. The remainder may be -1 for
          // negative angles, which counts as true too.
          paint: (_, b, c) => (Math.floor((Math.atan2(c, b) + roll) * 2.2) % 2 ? of.silver : of.iron),
        },
      );
  }
  if (kind === 'board') {
    // The deck's top is at 6 + 3 = 9, the height of the `board` socket.
    tube([0, -base, 6], [0, base, 6], 3, body, 1);
    tube([0, base - 1, 7], [0, ahead, bars], 1.6, trim, 2);
  } else if (kind === 'scooter') {
    /** A cover over the engine, a footboard and a leg shield. */
    tube([0, -base - 3, wheel + 11], [0, -base * 0.4, wheel + 9], 5.4, body, 1, 7.4);
    // Starts where the last tube ended, with the same radius of 7.4, so the cover has no step.
    tube([0, -base * 0.4, wheel + 9], [0, 0, wheel + 4], 7.4, body, 1, 5.4);
    for (const side of [-2.6, 2.6]) tube([side, -2, wheel - 0.6], [side, 17, wheel - 0.6], 3, of.iron, 2);
    tube([0, 17, wheel], [0, ahead + 1, bars - 9], 6.6, body, 5, 5);
    tube([0, 19.6, wheel + 4], [0, ahead + 4, bars - 13], 2, trim, 6);
    tube([0, -base + 1, seat - 1], [0, -1, seat - 2], 4.6, of.coal, 3, 4);
    tube([0, -base - 2, seat], [0, -base + 4, seat + 1], 3.6, of.umber, 4);
    tube([0, ahead, bars - 9], [0, ahead, bars - 1], 2.2, trim, 7);
    stage.ball(at(0, base, wheel + 1), axes(3.8 * s, 0, 0), axes(0, (wheel + 2.4) * s, 0), [0, 0, (wheel + 2) * s], {
      ramp: body,
      part: 711,
      // Keeps the upper part of the ball as a mudguard. The edge slants: it lies at 0.06 at the
      // very front and at 0.66 at the back.
      paint: (_, front, up) => (up > 0.36 - front * 0.3 ? body : undefined),
    });
    for (const side of [-1, 1]) {
      tube([side * 8, ahead - 1, bars], [side * 11, ahead - 2, bars + 9], 0.7, of.iron, 12);
      stage.ball(at(side * 12, ahead - 2, bars + 10), axes(2.8 * s, 0, 0), axes(0, 1.2 * s, 0), [0, 0, 2.4 * s], {
        ramp: of.silver,
        part: 713,
      });
    }
    lamps(at, axes, stage, s, [0, ahead + 3.4, bars - 2], [0, -base - 8, wheel + 12]);
  } else {
    tube([0, -base + 2, wheel + 6], [0, base * 0.4, wheel + 3], 4.6, body, 1);
    tube([0, -base, seat - 5], [0, 3, seat - 4], 4, body, 1);
    tube([0, -base + 3, seat - 1], [0, 4, seat - 2], 3.6, of.coal, 3);
    stage.ball(at(0, 9, seat - 1), axes(5 * s, 0, 0), axes(0, 7 * s, 0), [0, 0, 5 * s], { ramp: body, part: 704 });
    // The fork runs from the front hub up to just below the handlebar, for a bike from 28 ahead
    // and 11 up to 21 ahead and 45 up.
    tube([0, base, wheel], [0, ahead, bars - 2], 1.8, of.silver, 6);
    tube([0, base, wheel * 2 - 1], [0, base - 4, wheel * 2], 3, body, 7);
    lamps(at, axes, stage, s, [0, ahead + 4, bars - 5], [0, -base - 5, seat - 5]);
  }
  // It ends at 10 on each side, so the grips at 9 lie just inside its ends. Both use `ahead - 2`
  // and `bars` and must stay equal.
  tube([-10, ahead - 2, bars], [10, ahead - 2, bars], 1.3, of.coal, 10);
}

/**
 * `front` and `rear` are unscaled, since `at` scales them; `axes` is needed besides for the radii.
 */
function lamps(at: Axes, axes: Axes, stage: Stage, s: number, front: Vec, rear: Vec): void {
  stage.ball(at(...front), axes(3.2 * s, 0, 0), axes(0, 3 * s, 0), [0, 0, 3.2 * s], { ramp: light.lamp, part: 708 });
  stage.ball(at(...rear), axes(2.6 * s, 0, 0), axes(0, 1.8 * s, 0), [0, 0, 1.8 * s], {
    ramp: glow(0xd9453f),
    part: 709,
  });
}
