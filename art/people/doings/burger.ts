/*
 * Builds the car from balls, bars and dabs placed relative to `foot`. Patty, salad, bun and lamps
 * add `bounce` to their height, while wheels and bumpers ignore it, so the body rocks on wheels
 * that stay on the ground. `roll` turns just the pattern painted on the hubcaps.
 */
import { glow, ramp } from '../../kit/color.ts';
import { light, of } from '../../kit/palette.ts';
import { add, type Stage, type Vec } from '../../kit/solid.ts';
import type { Axes } from '../skeleton.ts';

const BUN = ramp(0xd08b42);
const CRUST = ramp(0xb8702f);
const SEED = glow(0xf5e3b5);

/** A small car in the shape of a burger: patty and salad on wheels under a sesame bun. */
export function drawBurger(stage: Stage, axes: Axes, foot: Vec, roll = 0, bounce = 0): void {
  const at = (side: number, front: number, up: number): Vec => add(foot, axes(side, front, up));
  const layer = (
    up: number,
    wide: number,
    long: number,
    high: number,
    tone: typeof BUN,
    part: number,
    wavy = 0,
  ): void =>
    stage.ball(at(0, 0, up + bounce), axes(wide, 0, 0), axes(0, long, 0), [0, 0, high], {
      ramp: tone,
      part: 800 + part,
      ...(wavy ? { paint: (a, b, c) => (c < -0.1 && Math.sin(Math.atan2(b, a) * 14) > 0.2 ? undefined : tone) } : {}),
    });
  for (const side of [-1, 1])
    for (const front of [-22, 23]) {
      // The height equals the wheel's radius of 8.6, so the tyre touches the level of `foot`.
      const hub = at(side * 25, front, 8.6);
      stage.ball(hub, axes(4, 0, 0), axes(0, 8.6, 0), [0, 0, 8.6], { ramp: of.coal, part: 810 });
      stage.ball(at(side * 28, front, 8.6), axes(1.8, 0, 0), axes(0, 4.4, 0), [0, 0, 4.4], {
        ramp: of.silver,
        part: 811,
        // Adding `roll` to the angle turns the pattern. A full circle times 1.6 gives about ten
        // sectors, alternately silver and steel.
        paint: (_, b, c) => (Math.floor((Math.atan2(c, b) + roll) * 1.6) % 2 ? of.silver : of.steel),
      });
    }
  layer(14, 28, 38, 8, CRUST, 1);
  layer(21, 30, 41, 4.6, of.umber, 2);
  layer(25, 32, 43, 3.4, of.leaf, 3, 1);
  layer(28, 30, 41, 3, of.coral, 4);
  layer(30.4, 31, 42, 2.4, of.amber, 5, 1);
  stage.ball(at(0, -1, 31 + bounce), axes(29, 0, 0), axes(0, 40, 0), [0, 0, 32], {
    ramp: BUN,
    part: 806,
    paint: (_a, _b, c) => (c < -0.05 ? undefined : c > 0.35 ? [BUN, 0] : CRUST),
  });
  for (let i = 0; i < 26; i++) {
    // The golden angle spreads the seeds, and `r` keeps them on the dome, whose radii 29, 40 and
    // 32 are repeated below and have to change with it. The first seed has `high` = 0.55 and `r` ≈
    // 0.835, so it sits 17.6 above the bun's centre.
    const [turn, high] = [i * 2.39996, 0.55 + (i / 26) * 0.42];
    const r = Math.sqrt(1 - high * high);
    stage.dab(at(Math.cos(turn) * r * 29, Math.sin(turn) * r * 40 - 1, 31 + bounce + high * 32), SEED, 2, 1, 3);
  }
  for (const side of [-1, 1]) {
    stage.ball(at(side * 17, 37, 17 + bounce), axes(4, 0, 0), axes(0, 2.6, 0), [0, 0, 4], {
      ramp: light.lamp,
      part: 812,
    });
    stage.ball(at(side * 17, -37, 17 + bounce), axes(3.4, 0, 0), axes(0, 2, 0), [0, 0, 3], {
      ramp: light.coral,
      part: 813,
    });
  }
  stage.limb(at(-18, 39, 9), at(18, 39, 9), 2, 2, { ramp: of.silver, part: 814 });
  stage.limb(at(-18, -39, 9), at(18, -39, 9), 2, 2, { ramp: of.silver, part: 815 });
}
