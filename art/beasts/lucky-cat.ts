/*
 * Models a seated cat with one paw raised. The look is turned into a four-legged beast once, and
 * the returned function chooses on each call: a motion with a step or a bite goes to that beast,
 * any other gets the sitting pose. That pose takes its body colours from the palette, so `look`
 * reaches only the face. Breath moves the raised paw, and glance goes to the head alone.
 */
import { light, of } from '../kit/palette.ts';
import { type Spot } from '../people/clay.ts';
import { wave, type Beast } from './beast.ts';
import { collar } from './gear.ts';
import { drawFace, fourLegs, patches, type FourLegs } from './four-legs.ts';

const { paper: white, amber: gold } = of;

/** It sits up and beckons where its owner stands, with a coin on the chest; only to walk it gets onto four legs. */
export const luckyCat = (look: FourLegs): Beast => {
  const walking = fourLegs({ ...look, wears: [collar(of.coral)] });
  return (clay, motion) => {
    // Compared with undefined because 0 is a valid step or bite; a plain truth test would make the
    // cat sit down at step 0.
    if (motion.step !== undefined || motion.bite !== undefined) return walking(clay, motion);
    const wag = wave(motion.breath ?? 0);
    const calico = (along: number, _: number, __: number, up: number) => (patches(along, up) ? gold : white);
    clay.tube(
      [
        [[0, -4, 5], 6.4],
        [[0, -1, 12], 5.4],
        [[0, 1.4, 18], 4],
      ],
      white,
      10,
      calico,
    );
    for (const side of [-1, 1]) {
      clay.ball([side * 4.6, -1, 4], [3.4, 5.4, 4.2], side > 0 ? white : gold, 1 + side);
      clay.ball([side * 4.4, 5, 1.5], [2, 3, 1.5], white, 1 + side);
    }
    clay.tube(
      [
        [[-2.4, 3, 13], 2.1],
        [[-2.2, 5.4, 2.4], 1.8],
      ],
      white,
      4,
    );
    clay.ball([-2.2, 6.4, 1.5], [2.1, 2.4, 1.5], white, 4);
    // The forearm's end and the ball of the paw both use this spot, so they move together: wag 1
    // gives [8.9, 4.8, 27], wag −1 gives [7.9, 3.2, 25].
    const paw: Spot = [8.4 + wag * 0.5, 4 + wag * 0.8, 26 + wag];
    clay.tube(
      [
        [[3.6, 2.4, 15], 2.3],
        [[8, 3, 18.6], 2],
        [paw, 2.1],
      ],
      white,
      5,
    );
    clay.ball([paw[0] - 0.4, paw[1] + 1, paw[2] + 0.8], [2.4, 2, 2.2], white, 5);
    clay.tube(
      [
        [[0, -9, 3], 2],
        [[-8, -8, 2.4], 2],
        [[-11, -2, 2.6], 1.8],
      ],
      gold,
      6,
    );
    const crown: Spot = [0, 2.6, 24.6];
    clay.ball([0, 2.4, 19.6], [4.8, 4.6, 1.5], of.coral, 7);
    clay.ball([0, 7, 16.4], [2.6, 0.9, 3], light.warm, 8);
    clay.dab([0, 8, 16.4], of.ochre, 0.8, 2.6, 3);
    drawFace(clay.from(crown, motion.glance ?? 0), look, 0);
  };
};
