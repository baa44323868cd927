import { light, of } from '../kit/palette.ts';
import type { Clay, Spot } from '../people/clay.ts';
import { wave, type Beast } from './beast.ts';
import { drawFace, fourLegs, type FourLegs } from './four-legs.ts';

/** What a cat does and wears while it sits. `wag` goes back and forth between −1 and 1. */
type Habit = (clay: Clay, gaze: Clay, look: FourLegs, wag: number) => void;

const CROWN: Spot = [0, 2.6, 24.6];
const PART = { trunk: 10, habit: 20 };

/** A cat that sits upright, and is on four legs only while it walks or bites. */
export const sittingCat = (look: FourLegs, habit: Habit): Beast => {
  const walking = fourLegs(look);
  const { coat, pale, mark, marks } = look;
  return (clay, motion) => {
    if (motion.step !== undefined || motion.bite !== undefined) return walking(clay, motion);
    clay.tube(
      [
        [[0, -4, 5], 6.4],
        [[0, -1, 12], 5.4],
        [[0, 1.4, 18], 4],
      ],
      coat,
      PART.trunk,
      (along) => (marks?.(along, 0.4) ? mark : coat),
    );
    for (const side of [-1, 1]) {
      clay.ball([side * 4.6, -1, 4], [3.4, 5.4, 4.2], side > 0 ? coat : mark, 1 + side);
      clay.ball([side * 4.4, 5, 1.5], [2, 3, 1.5], pale, 1 + side);
    }
    clay.tube(
      [
        [[0, -9, 3], 2],
        [[-8, -8, 2.4], 2],
        [[-11, -2, 2.6], 1.8],
      ],
      mark,
      6,
    );
    foreleg(clay, look, -1);
    const gaze = clay.from(CROWN, motion.glance ?? 0);
    drawFace(gaze, look, 0);
    habit(clay, gaze, look, wave(motion.breath ?? 0));
  };
};

function foreleg(clay: Clay, { pale }: FourLegs, side: number): void {
  clay.tube(
    [
      [[side * 2.4, 3, 13], 2.1],
      [[side * 2.2, 5.4, 2.4], 1.8],
    ],
    pale,
    4 + side,
  );
  clay.ball([side * 2.2, 6.4, 1.5], [2.1, 2.4, 1.5], pale, 4 + side);
}

/** One paw up for luck, and a coin on the chest. */
export const beckons: Habit = (clay, _, { pale }, wag) => {
  /** Beside the ear and a little behind it, so that it never hides the face. */
  const paw: Spot = [9.2 + wag * 0.4, -2.6 + wag * 0.6, 27 + wag];
  clay.tube(
    [
      [[3.6, 1, 14.4], 2.3],
      [[9, -1.4, 18], 2],
      [paw, 2.1],
    ],
    pale,
    PART.habit,
  );
  clay.ball([paw[0] - 0.4, paw[1] + 1, paw[2] + 0.8], [2.4, 2, 2.2], pale, PART.habit);
  clay.ball([0, 2.4, 19.6], [4.8, 4.6, 1.5], of.coral, PART.habit + 1);
  clay.ball([0, 7, 16.4], [2.6, 0.9, 3], light.warm, PART.habit + 2);
  clay.dab([0, 8, 16.4], of.ochre, 0.8, 2.6, 3);
};

/** A nurse's cap, a bib, and a medicine chest as large as itself. */
export const nurses: Habit = (clay, gaze, look) => {
  foreleg(clay, look, 1);
  clay.ball([0, 2.4, 16], [4.9, 4.9, 4.4], of.jade, PART.habit);
  gaze.box([0, -0.4, 5.6], [3.6, 2, 2.4], of.jade, PART.habit + 1);
  gaze.dab([0, 1.8, 5.8], light.paper, 3, 1, 3);
  gaze.dab([0, 1.8, 5.8], light.paper, 1, 3, 3);
  const chest = clay.from([10, 3, 4.6], 0.2);
  chest.box([0, 0, 0], [4.4, 3.4, 4.2], of.paper, PART.habit + 2);
  chest.box([0, 0, 4.6], [4.8, 3.8, 0.9], of.coral, PART.habit + 3);
  chest.tube(
    [
      [[-2, 0, 5.4], 0.6],
      [[-1.4, 0, 7.4], 0.6],
      [[1.4, 0, 7.4], 0.6],
      [[2, 0, 5.4], 0.6],
    ],
    of.coal,
    PART.habit + 4,
  );
  chest.dab([0, 3.6, 0], light.coral, 4.4, 1.5, 3);
  chest.dab([0, 3.6, 0], light.coral, 1.5, 4.4, 3);
};
