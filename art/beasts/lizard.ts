/*
 * Models a low, long lizard in fixed pixel sizes, where just the colours can be chosen. A spine
 * function places hip and shoulder; legs, trunk, neck and tail start from them, and the head is
 * built on clay of its own that turns with the glance. Walking drives the sway and the strides,
 * breath the tongue, and a bite pushes the body forwards.
 */
import type { Ramp } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import { past, type Spot } from '../people/clay.ts';
import { wave, type Beast } from './beast.ts';

/**
 * All four legs share one number. The tongue takes 14 and the eyes 15.
 */
const PART = { leg: 1, trunk: 10, head: 13 };

/** A water monitor: long, flat and close to the ground, with bands of spots, and a tail as long as itself. */
export const lizard =
  (coat: Ramp, pale: Ramp, mark: Ramp): Beast =>
  (clay, { step, bite = 0, breath = 0, glance = 0 }) => {
    const sway = wave(step ?? breath) * (step === undefined ? 0.5 : 2.2);
    const lunge = Math.sin(bite * Math.PI) * 4;
    // From -1 to 1 along the trunk. The hip at -0.75 lies 9.75 pixels behind the middle, the
    // shoulder as far ahead, and the sine bends them to opposite sides.
    const spine = (share: number, up: number): Spot => [Math.sin(share * 4) * sway, share * 13 + lunge, up];
    // Of six bands the odd ones are marked, on the upper half alone: 0.25 falls in band 1 and is
    // marked, 0.4 in band 2 and is not.
    const banded = (along: number, _: number, __: number, up: number): Ramp =>
      up < -0.4 ? pale : up > 0 && Math.floor(along * 6) % 2 === 1 ? mark : coat;
    const hip = spine(-0.75, 6);
    const shoulder = spine(0.75, 7);

    for (const side of [-1, 1])
      for (const joint of [hip, shoulder]) {
        // Diagonal legs share a phase. `joint === hip` compares the very object, so the loop must
        // run over these two spots and not over copies.
        const stride = step === undefined ? side * 1.4 : wave(step + (side > 0 === (joint === hip) ? 0 : 0.5)) * 4;
        const knee = past(joint, [side * 7, stride * 0.5, -1.4]);
        // Far out to the side and at a fixed height, which gives the sprawling walk: feet slide
        // and are not lifted.
        const foot: Spot = [joint[0] + side * 9.4, joint[1] + stride + 2, 1.2];
        clay.tube(
          [
            [past(joint, [side * 2.4, 0, -0.6]), 2.3],
            [knee, 1.8],
            [foot, 1.3],
          ],
          coat,
          PART.leg,
        );
        for (const toe of [-1.6, 0, 1.6])
          clay.tube(
            [
              [foot, 0.9],
              [past(foot, [side * 1.4 + toe * 0.4, 2.4, -0.4]), 0.6],
            ],
            mark,
            PART.leg,
          );
      }
    clay.tube(
      [
        [past(hip, [0, -1, 0]), 4.6],
        [spine(0, 6.4), 5.6],
        [shoulder, 4.4],
      ],
      coat,
      PART.trunk,
      banded,
    );
    // Its root follows the hip, but the other points are fixed apart from the sway, so a lunge
    // stretches the tail. It sinks towards the ground and its end curls forwards.
    clay.tube(
      [
        [past(hip, [0, -2, -0.4]), 4],
        [[-sway * 1.2, -18, 3.6], 3.2],
        [[-7 - sway, -23, 2.8], 2.5],
        [[-15 - sway, -20, 2], 1.7],
        [[-18 - sway, -12, 1.4], 0.8],
      ],
      coat,
      PART.trunk,
      banded,
    );
    const crown = past(shoulder, [0, 10, 5.4]);
    clay.tube(
      [
        [shoulder, 3.8],
        [past(crown, [0, -1.6, -0.8]), 3],
      ],
      coat,
      PART.trunk,
      (_, __, front, up) => (front > 0 && up < 0.5 ? pale : coat),
    );
    /** A flat wedge, widest at the jaws, with the eyes on top of its edges. */
    const gaze = clay.from(crown, glance);
    // Pale below, with a dark stripe along the sides of the head.
    const skull = (side: number, _: number, up: number): Ramp =>
      up < -0.16 ? pale : Math.abs(side) > 0.5 && up < 0.2 ? mark : coat;
    // Three balls, smaller towards the front, merge into the wedge. They share one colour rule.
    gaze.ball([0, 0, 0], [7, 6, 3.1], coat, PART.head, skull);
    gaze.ball([0, 5, -0.5], [4.8, 5.4, 2.7], coat, PART.head, skull);
    gaze.ball([0, 9, -0.9], [3.2, 3.4, 2], coat, PART.head, skull);
    // Stretches the tongue by up to a fifth either way. The fork uses the same factor and so stays
    // attached to its end.
    const flick = 1 + wave(breath) * 0.2;
    gaze.tube(
      [
        [[0, 11, -1.6], 0.8],
        [[0, 14 * flick, -3.6], 0.7],
      ],
      of.coral,
      PART.head + 1,
    );
    for (const side of [-1, 1]) {
      gaze.tube(
        [
          [[0, 14 * flick, -3.6], 0.7],
          [[side * 2.2, 15.6 * flick, -5.4], 0.6],
        ],
        of.coral,
        PART.head + 1,
      );
      gaze.ball([side * 4.4, 3.4, 1.9], [1.6, 1.9, 1.5], light.paper, PART.head + 2);
      gaze.dab([side * 4.8, 4.6, 2], of.coal, 1.6, 1.6, 3);
      gaze.dab([side * 1.3, 11.6, 0], of.coal, 0.8, 0.8, 3);
    }
  };
