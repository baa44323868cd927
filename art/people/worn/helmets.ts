import { glow, type Ramp } from '../../kit/color.ts';
import { light, of } from '../../kit/palette.ts';
import type { Paint, Stage } from '../../kit/solid.ts';
import type { Ball, Frame } from '../heads/head.ts';
import type { HelmetKind } from '../look.ts';

/** Helmets of the outer districts, which leave the face free. */

const VISOR = glow(0x8fd0e8, 0x2b4a63);

export interface Helmet {
  stage: Stage;
  at: Frame;
  ball: Ball;
  main: Ramp;
  trim: Ramp;
  /** Scale of the skull. */
  size: number;
}

/** Covers the head except for the face; at the sides and the nape it reaches down to `low`. */
const shell =
  (ramp: Ramp, low: number, open = 0.3, brow = 0.24): Paint =>
  (_side, front, up) =>
    up < low || (front > open && up < brow) ? undefined : ramp;

/** An upright arc over the head from the brow to the nape. */
function crest({ stage, at, size }: Helmet, ramp: Ramp, thick: number, high: number): void {
  for (let i = 0; i < 12; i++) {
    const [a, b] = [i, i + 1].map((step) => 0.5 + (step / 12) * 2.3);
    const spot = (turn: number) => at(0, Math.cos(turn) * (high - 1), 11.4 + Math.sin(turn) * high);
    stage.limb(spot(a!), spot(b!), thick * size, thick * size, { ramp, part: 42 });
  }
}

export const HELMETS: Readonly<Record<HelmetKind, (helmet: Helmet) => void>> = {
  /** A docker's hard hat with a lamp, and a cloth against the sun. */
  docker(helmet) {
    const { ball, main, trim, stage, at } = helmet;
    ball([0, -1.6, 9], 9.6, 9, 9.4, { ramp: trim, part: 41, paint: shell(trim, -0.95, -0.1) });
    ball([0, 0.2, 13], 10.6, 10.8, 10.4, {
      ramp: main,
      part: 42,
      paint: (_s, _f, up) => (up < 0.16 ? undefined : main),
    });
    crest(helmet, main, 1.7, 11.6);
    ball([0, 1.4, 14.8], 12.6, 13.4, 1.3, { ramp: main, part: 42 });
    ball([0, 10.6, 18.4], 2.9, 1.6, 2.8, { ramp: of.coal, part: 43 });
    stage.dab(at(0, 12, 18.6), light.lamp, 3, 3, 5);
  },
  /** A sports helmet with a bar in front of the chin. */
  player(helmet) {
    const { ball, main, trim, stage, at, size } = helmet;
    ball([0, -0.2, 11.4], 11.2, 11.4, 11.6, {
      ramp: main,
      part: 42,
      paint: (side, front, up) =>
        up < -0.82 || (front > 0.34 && up < 0.3 && Math.abs(side) < 0.86)
          ? undefined
          : Math.abs(side) < 0.2 && up > 0
            ? trim
            : main,
    });
    for (let i = 0; i < 10; i++) {
      const [a, b] = [i, i + 1].map((step) => -1.25 + (step / 10) * 2.5);
      const spot = (turn: number) => at(Math.sin(turn) * 10.8, 1 + Math.cos(turn) * 11.4, 3.4);
      stage.limb(spot(a!), spot(b!), 1.3 * size, 1.3 * size, { ramp: trim, part: 43 });
    }
  },
  /** A pilot's cap with goggles pushed up, and cups over the ears. */
  pilot({ ball, main, trim }) {
    ball([0, 0, 11.8], 10, 10, 10.4, { ramp: main, part: 42, paint: shell(main, -0.7, 0.2, 0.34) });
    ball([0, 0.4, 17], 9.9, 10.4, 1.7, { ramp: of.navy, part: 43 });
    for (const side of [-1, 1]) {
      ball([side * 4.3, 8.2, 17.4], 4.4, 2.4, 3.5, { ramp: trim, part: 44 });
      ball([side * 4.3, 9.6, 17.4], 3, 1.9, 2.2, { ramp: of.coal, part: 45 });
      ball([side * 10, 0.4, 9], 2.6, 4.6, 5, { ramp: trim, part: 46 });
    }
  },
  /** A guard's helmet with a wide visor pushed up. */
  guard({ ball, main, trim }) {
    ball([0, -0.4, 11.6], 10.8, 10.8, 11, { ramp: main, part: 42, paint: shell(main, -0.76, 0.16, 0.3) });
    ball([0, -1.6, 4.4], 11.4, 10.6, 2.4, {
      ramp: trim,
      part: 42,
      paint: (_s, front) => (front > 0.1 ? undefined : trim),
    });
    ball([0, 3.4, 15.4], 12, 11.2, 3.6, {
      ramp: VISOR,
      part: 43,
      paint: (_s, front, up) =>
        front < 0.12 || Math.abs(up) > 0.86 ? undefined : up > 0.5 || up < -0.5 ? trim : VISOR,
    });
  },
};
