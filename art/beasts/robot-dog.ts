/*
 * Assembles a robot dog from boxes, tubes and balls. The height `back` carries hips, body, crate,
 * neck, aerial and head, so a hop lifts them together, while the feet are placed from the ground
 * and the legs stretch between. Without a `step` the legs stand still and only breath moves the
 * body.
 */
import { glow } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import { past, type Spot } from '../people/clay.ts';
import { wave, type Beast } from './beast.ts';

/** Plates and joints in place of fur: a box on four folded legs, with one lit visor and a crate on its back. */
export const robotDog: Beast = (clay, { step, breath = 0, glance = 0 }) => {
  // Walking uses the absolute value, so the back never sinks below 15; breathing moves it both
  // ways.
  const hop = step === undefined ? wave(breath) * 0.4 : Math.abs(wave(step));
  const back = 15 + hop;
  for (const side of [-1, 1])
    for (const fore of [1, -1]) {
      // Legs where `fore` equals `side` are diagonal to each other and share a phase; the other
      // two run half a cycle later, which makes a trot.
      const swing = step === undefined ? 0 : wave(step + (fore === side ? 0 : 0.5)) * 4.5;
      // At step 0 one diagonal pair gets 2.4 and the other, at cosine −1, is held at 0, so it
      // stays on the ground instead of going through it.
      const lift =
        step === undefined ? 0 : Math.max(0, Math.cos((step + (fore === side ? 0 : 0.5)) * Math.PI * 2)) * 2.4;
      const hip: Spot = [side * 6.4, fore * 7.6, back];
      // The knee follows the foot only in part: a lift of 2.4 takes the foot from 1.6 to 4 and the
      // knee from 8 to 9.44.
      const knee: Spot = [side * 7, fore * 7.6 - 4.4 + swing * 0.4, 8 + lift * 0.6];
      const foot: Spot = [side * 7, fore * 7.6 + swing, 1.6 + lift];
      clay.ball(hip, [2.2, 3.4, 3.4], of.iron, 1 + fore, (_, a, b) => (Math.hypot(a, b) < 0.5 ? light.jade : of.iron));
      clay.tube(
        [
          [hip, 2],
          [knee, 1.9],
        ],
        of.silver,
        4 + side,
      );
      clay.tube(
        [
          [knee, 1.4],
          [foot, 1.2],
        ],
        of.iron,
        6 + side,
      );
      clay.ball(foot, [1.9, 2.2, 1.5], of.coal, 8);
    }
  clay.box([0, 0, back + 1], [5.4, 11.6, 3.6], of.silver, 10);
  clay.box([0, 0, back - 2.4], [5.6, 8, 1.2], of.sky, 11);
  clay.box([0, -2.4, back + 7.6], [5, 6.4, 3.4], of.amber, 12);
  // Slightly wider and taller than the crate, so that the band shows around it.
  clay.box([0, -2.4, back + 8], [5.2, 1, 3.6], of.coal, 13);
  clay.tube(
    [
      [[0, 10, back + 2], 2],
      [[0, 14, back + 7], 1.9],
    ],
    of.iron,
    14,
  );
  clay.tube(
    [
      [[0, -11, back + 3], 0.8],
      [[0, -14, back + 12], 0.6],
    ],
    of.iron,
    15,
  );
  clay.ball([0, -14, back + 12.6], [1.2, 1.2, 1.2], light.coral, 16);
  const crown: Spot = [0, 15.6, back + 9];
  const gaze = clay.from(crown, glance);
  gaze.box([0, 0, 0], [5, 4.6, 4.2], of.silver, 17);
  gaze.box([0, 5.6, -1.8], [3.2, 2.6, 2.2], of.steel, 18);
  gaze.box([0, 4.4, 1.4], [4.4, 0.6, 1.5], glow(0x12202a), 19);
  for (const side of [-1, 1]) {
    gaze.box([side * 4.2, -1, 6], [1.1, 1.6, 2.6], of.sky, 20);
    gaze.dab(past([0, 0, 0], [side * 2.1, 5.2, 1.4]), light.jade, 1.9, 1.6, 3);
  }
};
