/*
 * Draws the bag of a Wear as a picture of its own, without the body. carriedBag wraps the stage in
 * a box helper and hands both to the drawer that the kind selects; round shapes go to the stage
 * directly. Positions count from the bag's middle, and negative front points away from the wearer.
 * Straps are painted last, over the finished pixels.
 */
import { of, type Tone } from '../kit/palette.ts';
import { put, type Raster } from '../kit/raster.ts';
import type { Stage } from '../kit/solid.ts';
import { block } from './carried.ts';
import { part, type RigView } from './rig-cells.ts';
import type { Wear } from './rig-pieces.ts';
import type { Axes } from './skeleton.ts';

/** Bags as the page hangs them on a back; it stretches each into the same patch. */

type Box = (
  middle: readonly [side: number, front: number, up: number],
  half: readonly [wide: number, deep: number, high: number],
  tone: Tone,
  part?: number,
) => void;

type Kind = NonNullable<Wear['back']>[0];
type Draw = (box: Box, main: Tone, trim: Tone, stage: Stage, at: Axes) => void;

/** Two boxes in a cross have no sharp corners. */
const soft = (box: Box, [wide, deep, high]: readonly [number, number, number], tone: Tone, up = 0): void => {
  // One box is 1.2 short at top and bottom, the other 1.2 narrow at each side, which leaves
  // notched corners: the pack's 6.8 by 9.4 becomes 6.8 by 8.2 and 5.6 by 9.4.
  box([0, 0, up], [wide, deep, high - 1.2], tone);
  box([0, 0, up], [wide - 1.2, deep, high], tone);
};

const pack: Draw = (box, main, trim) => {
  soft(box, [6.8, 3.6, 9.4], main);
  box([0, -0.4, 6.4], [7.2, 4, 2.2], trim, 2);
  box([0, -4.2, -4], [4.6, 1.2, 3.2], main, 3);
};

const BAGS: Partial<Record<Kind | 'case', Draw>> = {
  pack,
  case(box, main, trim) {
    box([0, 0, 0], [7, 3.2, 8], main);
    box([0, 0, 6], [7.4, 3.6, 2.4], trim, 2);
    box([0, -3.6, 2.8], [1.6, 0.8, 1.4], 'steel', 3);
    for (const side of [-7.2, 7.2]) box([side, 0, -1], [0.4, 3, 5], trim, 2);
  },
  tank(box, main, trim, stage, at) {
    for (const side of [-3.6, 3.6])
      stage.limb(at(side, 0, -7), at(side, 0, 7), 3.4, 3.4, { ramp: of[main], part: side < 0 ? 1 : 2 });
    box([0, -3, 0], [7, 1, 1], trim, 3);
  },
  sack(box, main, trim, stage, at) {
    stage.ball(at(0, 0, -2), at(7.4, 0, 0), at(0, 4.6, 0), at(0, 0, 8.4), { ramp: of[main], part: 1 });
    stage.limb(at(0, 0, 5), at(0, 0, 9), 3.2, 4.4, { ramp: of[main], part: 1 });
    box([0, 0, 5.4], [3.8, 3.6, 0.8], trim, 2);
  },
  quiver(box, main, trim, stage, at) {
    stage.ball(at(0, 0, -1), at(5.6, 0, 0), at(0, 3.6, 0), at(0, 0, 5.4), { ramp: of[main], part: 1 });
    box([0, 0, 4.4], [3, 3, 1.8], trim, 2);
  },
};

/**
 * From the front a bag is seen from the side that lies on the back. Its straps are there, and the page cuts from them what
 * lies over the shoulders.
 */
export function carriedBag(view: RigView, { back }: Wear): Raster {
  // The wear must have a back entry, since destructuring undefined throws; without a trim tone the
  // main one serves for both.
  const [kind, main, trim = main] = back!;
  const picture = part(view, (stage, at) => {
    const box: Box = ([side, front, up], [wide, deep, high], tone, partOf = 1) =>
      block(stage, at(side, front, up), at(wide, 0, 0), at(0, deep, 0), at(0, 0, high), {
        ramp: of[tone],
        part: partOf,
      });
    // A kind with no entry in BAGS, such as the 'frame' of the airport set, is drawn as a pack.
    (BAGS[kind] ?? pack)(box, main, trim, stage, at);
  });
  if (view !== 'south') return picture;
  const [, dark, mid] = of[trim];
  for (const share of [0.23, 0.67])
    for (let y = Math.floor(0.15 * picture.height); y < 0.9 * picture.height; y++) {
      // Each strap is two pixels wide: in a picture 20 wide they start at columns 4 and 13.
      const left = Math.floor(share * picture.width);
      for (let x = left; x < left + 2; x++) put(picture, x, y, x === left ? mid : dark);
    }
  return picture;
}
