/*
 * Heaps up overlapping balls and tubes into a slime, with sizes taken mostly from `thick` and
 * `high`, so that one function serves beasts of different builds. Two values worked out at the
 * start of a call move it: `sway` sideways and `reach` forward for a bite. The puddle takes
 * neither, and the folds take more the higher they lie, so the heap bends over a base that stays
 * put. Highlights are painted on the stage afterwards, and a slime with a `core` also gets a
 * glowing middle and pipes.
 */
import { glow, type Ramp } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import { past, type Clay, type Spot } from '../people/clay.ts';
import { wave, type Beast } from './beast.ts';

/**
 * `thick` scales widths and depths, `high` scales places up the body. Eyes, bubbles and the width
 * of the strings are fixed sizes and don't grow with either.
 */
export interface Slime {
  coat: Ramp;
  deep: Ramp;
  bubbles: Ramp;
  eyes: Ramp;
  thick: number;
  high: number;
  /** What it has swallowed: ribs of pipe around a core that glows. */
  core?: Ramp;
}

const DARK = glow(0x10151b);

/** A heap of sewage, as tall as a person. */
export const slime =
  ({ coat, deep, bubbles, eyes, thick, high, core }: Slime): Beast =>
  (clay, { step, bite = 0, breath = 0 }) => {
    // `??` keeps a step of 0; with `||` the sway would jump to the breath at that moment.
    const sway = wave(step ?? breath) * 2.4;
    // Rises from 0 to 1 at bite 0.5 and falls back to 0 at bite 1, so a lunge starts and ends in
    // the resting pose without a jump.
    const reach = Math.sin(bite * Math.PI);
    const blob = (at: Spot, round: number, up: number, part: number, ramp = coat): void =>
      clay.ball(at, [round, round, up], ramp, part);
    /** A puddle that spreads, a body that sags over it in folds, and strings that run down. */
    blob([0, 0, thick * 0.36], thick * 1.6, thick * 0.5, 1, deep);
    for (const [side, front, round] of [
      [-1.35, 0.5, 0.5],
      [1.4, 0.3, 0.55],
      [0.2, -1.2, 0.5],
      [0.5, 1.3, 0.42],
      [-0.8, -0.9, 0.4],
    ] as const)
      blob([side * thick, front * thick, thick * 0.2], thick * round, thick * 0.3, 1, deep);
    // `share` is both the height of a fold and how far it follows the motion: at full reach the
    // fold at 0.63 goes 6.3 forward, the one at 0.16 only 1.6.
    for (const [share, round, side] of [
      [0.16, 1.24, 0.16],
      [0.32, 1.04, -0.2],
      [0.48, 1, 0.16],
      [0.63, 0.86, -0.12],
    ] as const)
      blob(
        [side * thick + sway * share, reach * 10 * share, high * share],
        thick * round,
        thick * (0.62 + share * 0.2),
        1,
      );
    // The upper end is the middle of the head. Eyes, mouth and the first highlight repeat its sway
    // * 1.6 and 3 + reach * 12, so change them together or the face slides off.
    clay.tube(
      [
        [[sway, reach * 8, high * 0.66], thick * 0.78],
        [[sway * 1.6, 3 + reach * 12, high * 0.9], thick * 0.66],
      ],
      coat,
      2,
    );
    // Each string ends 0.2 of the height below its start, so `from` has to stay above 0.2 to end
    // over the ground; the lowest runs from 0.3 to 0.1.
    for (const [side, front, from] of [
      [-0.9, 0.7, 0.5],
      [0.75, 0.85, 0.42],
      [0.1, 1.05, 0.3],
      [1.05, 0.1, 0.56],
    ] as const)
      clay.tube(
        [
          [[side * thick, front * thick, high * from], 2.6],
          [[side * thick * 1.08, front * thick * 1.12, high * (from - 0.2)], 1.4],
        ],
        deep,
        7,
      );
    for (const side of [-1, 1]) {
      // A full reach brings the elbow from 6 to 22 forward and from 0.44 to 0.68 of the height.
      const elbow: Spot = [side * thick * 1.5 + sway, 6 + reach * 16, high * (0.44 + reach * 0.24)];
      clay.tube(
        [
          [[side * thick * 0.8 + sway, reach * 8, high * 0.66], thick * 0.42],
          [elbow, thick * 0.34],
          [past(elbow, [side * -2, 8 + reach * 8, -high * 0.12]), thick * 0.3],
        ],
        coat,
        3 + side,
      );
      const eye: Spot = [side * thick * 0.34 + sway * 1.6, 3 + reach * 12 + thick * 0.58, high * 0.94];
      clay.dab(eye, DARK, 5, 5, thick);
      clay.dab(eye, eyes, 3, 3, thick);
    }
    const mouth: Spot = [sway * 1.6, 3 + reach * 12 + thick * 0.66, high * 0.82];
    clay.dab(mouth, DARK, 9, 4 + reach * 4, thick);
    clay.dab(past(mouth, [0, 0, 1.6]), of.bone, 5, 1, thick);
    for (const [side, front, up] of [
      [0.5, 0.9, 0.5],
      [-0.7, 0.8, 0.36],
      [0.8, -0.4, 0.6],
      [-0.3, 1.1, 0.66],
    ] as const)
      blob([side * thick, front * thick, up * high], 2.2, 2.2, 8, bubbles);
    // These rows restate the places of head, elbows, lower body and puddle, so a shape that is
    // moved above has to be moved here too. The last number flattens the highlight's height, down
    // to 0.2 on the puddle.
    for (const [at, round, up] of [
      [[sway * 1.6, 3 + reach * 12, high * 0.9], thick * 0.66, 1.36],
      [[thick * 1.5 + sway, 6 + reach * 16, high * (0.44 + reach * 0.24)], thick * 0.36, 1],
      [[-thick * 1.5 + sway, 6 + reach * 16, high * (0.44 + reach * 0.24)], thick * 0.36, 1],
      [[sway * 0.3, reach * 3, high * 0.32], thick * 1.04, 0.4],
      [[0, 0, thick * 0.36], thick * 1.6, 0.2],
    ] as const)
      gloss(clay, at, round, up);
    if (core) heart(clay, core, thick, high);
  };

/** Highlights at the upper left of the picture, where the light comes from, whichever way the heap faces. */
function gloss({ at, stage, size }: Clay, middle: Spot, round: number, up: number): void {
  // From here on places are on the stage and no longer in the heap's own measure, which is why
  // lengths are multiplied by `size`.
  const [x, y, z] = at(middle);
  const far = round * size;
  const spot = (left: number, high: number, wide: number, tall: number): void =>
    stage.dab(
      [x - far * left, y + far * 0.4, z + far * high * up],
      light.paper,
      Math.round(wide * size),
      Math.round(tall * size),
      far * 1.4,
    );
  spot(0.42, 0.74, 4, 2);
  spot(0.66, 0.4, 2, 3);
}

const heart = (clay: Clay, core: Ramp, thick: number, high: number): void => {
  // The pale middle sits further forward than the core, or it would be buried: at thick 20 the
  // core reaches 24.4 and the middle 27.
  clay.ball([0, thick * 1.02, high * 0.46], [7, 4, 7.6], core, 9);
  clay.ball([0, thick * 1.2, high * 0.48], [3.4, 3, 3.8], light.paper, 10);
  /** Broken drain pipes stick out of its back. */
  for (const [side, lean, up] of [
    [-0.5, -0.9, 1.16],
    [0.55, -1.1, 1.04],
  ] as const) {
    // `side` is −0.5 or 0.55 here, not ±1, so the sludge's 11 below means 5.5 or about 6 sideways.
    const end: Spot = [side * thick * 2, lean * thick, high * up];
    clay.tube(
      [
        [[side * thick * 0.6, -thick * 0.4, high * 0.66], 4.6],
        [end, 4.6],
      ],
      of.rust,
      12,
    );
    clay.ball(end, [5.6, 5.6, 3], of.iron, 13);
    /** Sludge still comes out of them. */
    clay.tube(
      [
        [past(end, [0, 0, 1]), 4.4],
        [past(end, [side * 11, 3, -2]), 3.2],
        [past(end, [side * 13, 4, -16]), 1.8],
        [past(end, [side * 13, 4, -20]), 3],
      ],
      of.leaf,
      14,
    );
  }
};
