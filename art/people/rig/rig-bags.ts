import { mix, type Ramp } from '../../kit/color.ts';
import { of, type Tone } from '../../kit/palette.ts';
import { bounds, crop, mirror, put, type Raster } from '../../kit/raster.ts';
import { run, smoothed, stitched } from '../../kit/stitches.ts';
import { POUCHES, pouchOnBack } from '../../icons/pouches.ts';
import type { Stage, Vec } from '../../kit/solid.ts';
import { block } from '../doings/carried.ts';
import { part, type RigView } from './rig-cells.ts';
import type { Wear } from './rig-pieces.ts';
import type { Axes, Direction } from '../skeleton.ts';

/** Bags for the rig. The page stretches each of them to the same area on the back. */

type Box = (
  middle: readonly [side: number, front: number, up: number],
  half: readonly [wide: number, deep: number, high: number],
  tone: Tone,
  part?: number,
) => void;

type Kind = NonNullable<Wear['back']>[0];
type Draw = (box: Box, main: Tone, trim: Tone, stage: Stage, at: Axes) => void;

/** Two crossed boxes, which look like one with rounded corners. */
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
  },
  tank(box, main, trim, stage, at) {
    for (const side of [-3.6, 3.6])
      stage.limb(at(side, 0, -7), at(side, 0, 7), 3.4, 3.4, { ramp: cloth(main), part: side < 0 ? 1 : 2 });
    box([0, -3, 0], [7, 1, 1], trim, 3);
  },
  sack(box, main, trim, stage, at) {
    stage.ball(at(0, 0, -2), at(7.4, 0, 0), at(0, 4.6, 0), at(0, 0, 8.4), { ramp: cloth(main), part: 1 });
    stage.limb(at(0, 0, 5), at(0, 0, 9), 3.2, 4.4, { ramp: cloth(main), part: 1 });
    box([0, 0, 5.4], [3.8, 3.6, 0.8], trim, 2);
  },
  /** A bare frame with two rolls on it. */
  frame(box, main, trim, stage, at) {
    const bar = (a: Vec, b: Vec, thick: number, tone: Tone, of: number): void =>
      stage.limb(a, b, thick, thick, { ramp: cloth(tone), part: of });
    for (const side of [-6.4, 6.4]) bar(at(side, 1.6, -9), at(side, 1.6, 9), 1.1, main, 1);
    bar(at(-6.4, 1.6, -7), at(6.4, 1.6, -7), 1, main, 1);
    bar(at(-5.6, -1.2, -1.6), at(5.6, -1.2, -1.6), 3.8, 'navy', 3);
    bar(at(-5.6, -1.2, 5.4), at(5.6, -1.2, 5.4), 3.2, trim, 2);
  },
  quiver(box, main, trim, stage, at) {
    stage.ball(at(0, 0, -1), at(5.6, 0, 0), at(0, 3.6, 0), at(0, 0, 5.4), { ramp: cloth(main), part: 1 });
    box([0, 0, 4.4], [3, 3, 1.8], trim, 2);
  },
};

function purse(id: string, view: RigView): Raster {
  const whole = pouchOnBack(id, view);
  return crop(whole, bounds(whole));
}

/** Bags with a lid, as text for each direction: `x` `y` `z` are the lid's tones, `e` an emblem. */
type Views = Readonly<Record<RigView, readonly string[]>>;

const HIDDEN = [
  '..zzzzzzzzz..',
  '.zyyyyyyxxxx.',
  ...run(3, 'zyyyyyyxxxxxx'),
  'xxxxxxxxxxxxx',
  ...run(12, 'cbbbbbbaaaaaa'),
  '.bbbbbbaaaaa.',
  '..aaaaaaaaa..',
];
const POCKET = [
  '...zzzzzzzzz...',
  '..zyyyyyyyyyx..',
  ...run(3, '.zyyyyyyyyyyyx.'),
  '.xxxxxxkxxxxxx.',
  ...run(2, '.cbbbbbkbbbbba.'),
  ...run(2, '.cbbbbbbbbbbba.'),
  'ccbaaaaaaaaabaa',
  'ccbcccccccccbaa',
  ...run(4, 'ccbcbbbbbbbabaa'),
  'ccbbaaaaaaabbaa',
  '.cbbbbbbbbbbba.',
  '.bbbbbbbbbbbaa.',
  '..aaaaaaaaaaa..',
];
const EMBLEM = [
  '..zzzzzzzzzzz..',
  ...run(4, '.zyyyyyyyyyyyx.'),
  '.xxxxxwwwxxxxx.',
  'cbbbbbwkwbbbbba',
  'cbbbbbbbbbbbbaa',
  ...run(3, 'cbbbbbeeebbbbaa'),
  ...run(3, 'cbbeeeeeeeeebaa'),
  ...run(3, 'cbbbbbeeebbbbaa'),
  'cbbbbbbbbbbbbaa',
  '.bbbbbbbbbbbba.',
  '..aaaaaaaaaaa..',
];
const LIDDED: Partial<Record<Kind, Views>> = {
  pack: {
    south: POCKET,
    'south-east': HIDDEN,
    east: [
      '..zzzzzz.',
      ...run(4, '.zyyyyyyx'),
      '.xxxxxxxx',
      ...run(4, '.cbbbbbba'),
      'caabbbbba',
      ...run(5, 'cbabbbbba'),
      'aaabbbbba',
      '.cbbbbbba',
      '.bbbbbbaa',
      '..aaaaaa.',
    ],
    'north-east': [
      '..zzzzzzzzy..',
      '.zyyyyyyyxxx.',
      ...run(3, 'zyyyyyyyyxxxx'),
      'xxxxkxxxxxxxx',
      ...run(2, 'cbbbkbbbbaaaa'),
      ...run(2, 'cbbbbbbbbaaaa'),
      'cbaaaaaabaaaa',
      'cbccccccbaaaa',
      ...run(4, 'cbcbbbbabaaaa'),
      'cbbaaaabbaaaa',
      'cbbbbbbbbaaaa',
      '.bbbbbbbbaaa.',
      '..aaaaaaaaa..',
    ],
    north: POCKET,
  },
  case: {
    south: EMBLEM,
    'south-east': HIDDEN,
    east: ['..zzzzzz.', ...run(4, '.zyyyyyyx'), '.xxxxxxxx', ...run(12, '.cbbbbbba'), '.bbbbbbaa', '..aaaaaa.'],
    'north-east': [
      '..zzzzzzzzy..',
      ...run(4, 'zyyyyyyyyxxxx'),
      'xxxwwxxxxxxxx',
      'cbbwkbbbbaaaa',
      ...run(2, 'cbbbbbbbbaaaa'),
      ...run(2, 'cbbbeebbbaaaa'),
      ...run(3, 'cbeeeeeebaaaa'),
      ...run(2, 'cbbbeebbbaaaa'),
      ...run(2, 'cbbbbbbbbaaaa'),
      '.bbbbbbbbaaa.',
      '..aaaaaaaaa..',
    ],
    north: EMBLEM,
  },
};

/** Tones with a brighter shadow, as the little that shows of a bag from the front lies in the shade. */
const cloth = (tone: Tone): Ramp => {
  const [line, , mid, light] = of[tone];
  return [line, mix(mid, line, 0.32), mid, light];
};

/** `plain` leaves out the emblem: the samurai's bag has a flag instead. */
function lidded(views: Views, view: RigView, main: Tone, trim: Tone, plain: boolean): Raster {
  const [k, a, b, c] = cloth(main);
  const [, x, y, z] = cloth(trim);
  return smoothed(stitched(views[view], { k, a, b, c, x, y, z, e: plain ? b : of.jade[2], w: of.silver[2] }));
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

/** The flag points away from the face, so it is mirrored when seen from behind. */
export function banner(view: RigView): Raster {
  const [, a, b, c] = of.rose;
  const [k, , z] = of.umber;
  const flag = smoothed(stitched(BANNER, { a, b, c, k, z, p: z!, n: of.navy[2], w: of.bone[3], y: of.amber[2] }));
  return view === 'north' ? mirror(flag) : flag;
}

/** A bag without its wearer, scaled in width, depth and height. */
export const bagAlone = (
  view: Direction,
  [kind, main, trim = main]: NonNullable<Wear['back']>,
  [wide, deep, high]: Vec = [1, 1, 1],
): Raster =>
  part(view, (stage, axes) => {
    const at: Axes = (side, front, up) => axes(side * wide, front * deep, up * high);
    const box: Box = ([side, front, up], [halfWide, halfDeep, halfHigh], tone, partOf = 1) =>
      block(stage, at(side, front, up), at(halfWide, 0, 0), at(0, halfDeep, 0), at(0, 0, halfHigh), {
        ramp: cloth(tone),
        part: partOf,
      });
    (BAGS[kind === 'banner' ? 'case' : kind] ?? pack)(box, main, trim, stage, at);
  });

/**
 * A bag as the page expects it. From the front its inner side with the straps is drawn, of which the page shows only
 * what lies over the shoulders. Side views are drawn mirrored, as the page mirrors them again.
 */
export function carriedBag(id: string, view: RigView, { back }: Wear): Raster {
  const [kind, main, trim = main] = back!;
  const views = LIDDED[kind === 'banner' ? 'case' : kind];
  const picture = POUCHES[id]
    ? purse(id, view)
    : views
      ? lidded(views, view, main, trim, kind === 'banner')
      : bagAlone(view, back!);
  if (view !== 'south') return view.includes('east') ? mirror(picture) : picture;
  const [, dark, mid] = of[trim];
  for (const share of [0.23, 0.67]) {
    const [left, right] = [Math.floor(share * picture.width), Math.ceil((share + 0.12) * picture.width)];
    for (let y = Math.floor(0.15 * picture.height); y < 0.9 * picture.height; y++)
      for (let x = left; x < right; x++) put(picture, x, y, 2 * x < left + right - 1 ? mid : dark);
  }
  return picture;
}
