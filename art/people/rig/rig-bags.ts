import { of, type Tone } from '../../kit/palette.ts';
import { bounds, crop, mirror, put, type Raster } from '../../kit/raster.ts';
import { run, smoothed, stitched } from '../../kit/stitches.ts';
import { POUCHES, pouchOnBack } from '../../icons/pouches.ts';
import type { Stage, Vec } from '../../kit/solid.ts';
import { block } from '../doings/carried.ts';
import { part, type RigView } from './rig-cells.ts';
import type { Wear } from './rig-pieces.ts';
import type { Axes, Direction } from '../skeleton.ts';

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
  box([0, 0, up], [wide, deep, high - 1.2], tone);
  box([0, 0, up], [wide - 1.2, deep, high], tone);
};

const pack: Draw = (box, main, trim) => {
  soft(box, [6.8, 3.6, 9.4], main);
  box([0, -0.4, 6.4], [7.2, 4, 2.2], trim, 2);
  box([0, -4.2, -4], [4.6, 1.2, 3.2], main, 3);
};

const BAGS: Partial<Record<Kind, Draw>> = {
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

/** The page turns about what it shows from the side. */
function purse(id: string, view: RigView): Raster {
  const whole = pouchOnBack(id, view);
  const shown = crop(whole, bounds(whole));
  return view.includes('east') ? mirror(shown) : shown;
}

/** The flag that stands over a samurai's pack. */
const BANNER = [
  '..kkkkkkkkkkkk',
  '.kpppppppppppk',
  '..cccccccccckz',
  ...run(5, '..cbbbbbbbbbkz'),
  '..cbbbwwbbbbkz',
  '..cbwwwwwwbbkz',
  '..cbwwyywwbbkz',
  '..cbwwyywwbbkz',
  '..cbwwwwwwbbkz',
  '..cbbbwwbbbbkz',
  ...run(6, '..cbbbbbbbbbkz'),
  '..nnnnnnnnnnkz',
  '..nnnnnnnnnnkz',
  '..abbbbbbbbakz',
  '..aa.bbbb.aakz',
  ...run(16, '............kz'),
];

/** It waves away from the face, and is seen on the other side from behind. */
export function banner(view: RigView): Raster {
  const [, a, b, c] = of.rose;
  const [k, , z] = of.umber;
  const flag = smoothed(stitched(BANNER, { a, b, c, k, z, p: z!, n: of.navy[2], w: of.bone[3], y: of.amber[2] }));
  return view === 'north' ? mirror(flag) : flag;
}

/** A bag alone, stretched to the sides, to the back and upwards. */
export const bagAlone = (
  view: Direction,
  [kind, main, trim = main]: NonNullable<Wear['back']>,
  [wide, deep, high]: Vec = [1, 1, 1],
): Raster =>
  part(view, (stage, axes) => {
    const at: Axes = (side, front, up) => axes(side * wide, front * deep, up * high);
    const box: Box = ([side, front, up], [halfWide, halfDeep, halfHigh], tone, partOf = 1) =>
      block(stage, at(side, front, up), at(halfWide, 0, 0), at(0, halfDeep, 0), at(0, 0, halfHigh), {
        ramp: of[tone],
        part: partOf,
      });
    (BAGS[kind === 'banner' ? 'case' : kind] ?? pack)(box, main, trim, stage, at);
  });

/**
 * From the front a bag is seen from the side that lies on the back. Its straps are there, and the page cuts from them what
 * lies over the shoulders.
 */
export function carriedBag(id: string, view: RigView, { back }: Wear): Raster {
  const [, main, trim = main] = back!;
  const picture = POUCHES[id] ? purse(id, view) : bagAlone(view, back!);
  if (view !== 'south') return picture;
  const [, dark, mid] = of[trim];
  for (const share of [0.23, 0.67])
    for (let y = Math.floor(0.15 * picture.height); y < 0.9 * picture.height; y++) {
      const left = Math.floor(share * picture.width);
      for (let x = left; x < left + 2; x++) put(picture, x, y, x === left ? mid : dark);
    }
  return picture;
}
