/*
 * Builds a bird in one of two poses: a motion with a `step` makes it fly, and one without makes it
 * stand. The pose sets the height `up` and the tilt `slope`, and trunk, tail, wings and neck are
 * placed from these, so the body rises and leans as one. Head, bill and eyes are placed in a frame
 * of their own at the crown, which receives the glance.
 */
import type { Ramp } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import { past, type Spot } from '../people/clay.ts';
import { wave, type Beast } from './beast.ts';

/** A crow that stands upright, with a heavy bill and a tail like a wedge; when it travels it flies. */
export const raven =
  (coat: Ramp, sheen: Ramp): Beast =>
  (clay, { step, breath = 0, glance = 0 }) => {
    const flying = step !== undefined;
    const beat = flying ? wave(step) : 0;
    // In flight the body rides the wing beat between 24.4 and 27.6 as `beat` goes from −1 to 1;
    // standing, it stays at 11.
    const up = flying ? 26 + beat * 1.6 : 11;
    const slope = flying ? 0.1 : 0.62;
    // Gives a spot `far` along a spine that is tilted by `slope` radians and passes through height
    // `up`. Standing, along(6) is about [0, 4.9, 14.5]; in flight at beat 0 it is about [0, 6,
    // 26.6]. `high` is added straight up, not at a right angle to the spine.
    const along = (far: number, high = 0): Spot => [0, far * Math.cos(slope), up + far * Math.sin(slope) + high];
    const feathers = (share: number, _: number, __: number, high: number): Ramp =>
      high > 0.35 && share < 0.8 ? sheen : coat;
    clay.tube(
      [
        [along(-6), 3.4],
        [along(0), 5.4],
        [along(6), 4.4],
      ],
      coat,
      1,
      feathers,
    );
    clay.tube(
      [
        [along(-6), 2.8],
        [along(-17, flying ? 0 : 1), 1.6],
      ],
      coat,
      2,
    );
    for (const side of [-1, 1]) {
      clay.tube(
        [
          [past(along(-7), [side * 1.4, 0, 0]), 2],
          [past(along(-16, flying ? 0 : 1), [side * 2.4, 0, 0]), 1.1],
        ],
        coat,
        2,
      );
      // Legs and toes belong to the standing branch alone, so none are drawn in flight.
      if (flying) {
        // The elbow moves by 6 for a full beat and the wing tip by 13, so the tip swings more than
        // twice as far. The trailing feathers start from this spot and follow it.
        const elbow: Spot = [side * 11, 2, up + 3 + beat * 6];
        clay.tube(
          [
            [[side * 4, 2, up + 2], 3],
            [elbow, 2.6],
            [[side * 22, -4, up + 2 + beat * 13], 1],
          ],
          coat,
          4 + side,
          (_, __, ___, high) => (high > 0.4 ? sheen : coat),
        );
        for (const back of [3, 7])
          clay.tube(
            [
              [past(elbow, [side * back * 0.6, -1, 0]), 2],
              [past(elbow, [side * (back + 1), -9, beat * 3]), 0.9],
            ],
            coat,
            4 + side,
          );
      } else {
        // The folded wing is barred by sevenths of its length: share 0.2 gives 1, which is odd and
        // takes the sheen, while 0.3 gives 2 and keeps the coat.
        clay.tube(
          [
            [past(along(4), [side * 4.2, 0, 0]), 3.2],
            [past(along(-4), [side * 4.8, 0, -0.6]), 3],
            [past(along(-12), [side * 2.6, 0, 0.8]), 1],
          ],
          coat,
          4 + side,
          (share, _, __, high) => (Math.floor(share * 7) % 2 && high < 0.5 ? sheen : coat),
        );
        clay.tube(
          [
            [[side * 2.2, 0, up - 3], 1.4],
            [[side * 2.4, 1, 1], 0.8],
          ],
          of.iron,
          7,
        );
        for (const toe of [-1.6, 0, 1.6])
          clay.tube(
            [
              [[side * 2.4, 1, 0.8], 0.7],
              [[side * 2.4 + toe, 4, 0.5], 0.5],
            ],
            of.iron,
            7,
          );
      }
    }
    // Neck and head both use this spot, so breathing lifts them together and no gap opens.
    const crown = past(along(9), [0, 1, 3.4 + wave(breath) * 0.4]);
    clay.tube(
      [
        [along(5), 4.2],
        [crown, 3.8],
      ],
      coat,
      1,
    );
    const gaze = clay.from(crown, glance);
    gaze.ball([0, 0, 0.4], [4.2, 4.4, 4], coat, 9, (_, __, high) => (high > 0.5 ? sheen : coat));
    gaze.tube(
      [
        [[0, 3, 0], 2.2],
        [[0, 7, -0.4], 1.6],
        [[0, 10, -2], 0.5],
      ],
      of.iron,
      10,
      (_, __, ___, high) => (high > 0.1 ? of.steel : of.iron),
    );
    for (const side of [-1, 1]) {
      gaze.dab([side * 3, 2.6, 1.4], light.warm, 1.7, 1.7, 3);
      gaze.dab([side * 3, 2.8, 1.4], of.coal, 0.8, 0.8, 3);
    }
  };
