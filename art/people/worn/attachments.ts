import { WORN_THINGS } from '../../../shared/items/worn-things.ts';
import type { CommonCutOf } from '../../../shared/items/worn-things.ts';
import { own } from '../../../shared/kit/own.ts';
import type { Direction } from '../skeleton.ts';
import { of, type Tone } from '../../kit/palette.ts';
import { blit, outline, raster, type Raster } from '../../kit/raster.ts';
import { run, stitched, type Thread } from '../../kit/stitches.ts';
import { bagAlone } from '../rig/rig-bags.ts';
import type { Wear } from '../rig/rig-pieces.ts';
import { WARDROBE } from '../rig/rig-wardrobe.ts';

/**
 * Items that hang on people, drawn by themselves in the size of their place on a body, for figures in other poses than
 * the sprites'. All items of a kind share one drawing.
 */

/** The part on the body, and the part that shows behind it. */
export interface Attachment {
  on?: Raster;
  past?: Raster;
}

/** `a` to `c` are the dark, middle and light tone of the first material, `x` to `z` of the second, `k` is the line. */
const threadOf = (main: Tone, trim: Tone): Thread => {
  const [[k, a, b, c], [, x, y, z]] = [of[main], of[trim]];
  return { k, a, b, c, x, y, z };
};

/** Swaps light and dark tones, so that a mirrored drawing keeps its light on the same side. */
const OTHER_SIDE: Readonly<Record<string, string>> = { a: 'c', c: 'a', x: 'z', z: 'x' };
const turned = (rows: readonly string[]): string[] =>
  rows.map((row) =>
    [...row]
      .reverse()
      .map((letter) => OTHER_SIDE[letter] ?? letter)
      .join(''),
  );

const isRear = (direction: Direction): boolean => direction.startsWith('north');
const isWest = (direction: Direction): boolean => direction.endsWith('west');
const isSide = (direction: Direction): boolean => direction === 'east' || direction === 'west';

/** Straps over the shoulders and under the arms. */
const STRAPS = {
  south: [
    ...run(4, '...zyx...zyx...'),
    ...run(8, '..zyx.....zyx..'),
    ...run(6, '.zyx.......zyx.'),
    ...run(4, 'zyx.........zyx'),
  ],
  'south-east': [
    ...run(4, '....zyx...zyx..'),
    ...run(8, '...zyx.....zyx.'),
    ...run(6, '..zyx.......zyx'),
    ...run(4, 'zzyx........zyx'),
  ],
};

/** Size of a bag without its outline, in pixels. */
const BAG = { wide: 14, deep: 9, high: 20 };
/** Bags are drawn deeper than for the rig, so that pockets keep their outline when seen at an angle. */
const DEPTH = 1.5;

function bagTo(measure: number, direction: Direction, back: NonNullable<Wear['back']>): Raster {
  let [wide, high] = [1, 1];
  const draw = (): Raster => bagAlone(direction, back, [wide, DEPTH * wide, high]);
  let drawn = draw();
  for (let i = 0; i < 4 && (drawn.width !== measure || drawn.height !== BAG.high); i++) {
    [wide, high] = [(wide * measure) / drawn.width, (high * BAG.high) / drawn.height];
    drawn = draw();
  }
  const lined = raster(drawn.width + 2, drawn.height + 2);
  blit(lined, drawn, 1, 1);
  return outline(lined, of[back[1]][0]);
}

function bag(back: NonNullable<Wear['back']>, direction: Direction): Attachment {
  const [kind, main, trim = main] = back;
  const leather = threadOf(main, kind === 'case' ? main : trim);
  if (direction === 'south') return { on: stitched(STRAPS.south, leather) };
  if (isSide(direction)) return { past: bagTo(BAG.deep, direction, back) };
  const whole = bagTo(BAG.wide, direction, back);
  if (isRear(direction)) return { on: whole };
  const straps = STRAPS['south-east'];
  return { on: stitched(isWest(direction) ? turned(straps) : straps, leather), past: whole };
}

/** Length of the belt and position of its buckle, by direction. */
const BELTS: Record<Direction, readonly [length: number, buckle?: number]> = {
  south: [19, 8],
  'south-east': [17, 11],
  east: [13, 10],
  'north-east': [17],
  north: [19],
  'north-west': [17],
  west: [13, 0],
  'south-west': [17, 3],
};

function belt(direction: Direction, main: Tone, buckles: Tone): Attachment {
  const leather = threadOf(main, buckles);
  const [length, buckle] = BELTS[direction];
  const on = stitched(
    ['c', 'b', 'a', 'k'].map((letter) => letter.repeat(length)),
    leather,
  );
  if (buckle !== undefined) blit(on, stitched(['zzy', 'zky', 'yyx'], leather), buckle, 0);
  return { on };
}

type Rows = readonly string[];

const CASE = ['.kkk.', 'kcbbk', 'kczbk', 'kzzzk', 'kbzak', 'kbaak', '.kkk.'];
const VIALS = ['.k.k.', 'kcbbk', 'kzbzk', 'kybyk', 'kxbxk', 'kbaak', '.kkk.'];
const BAR = ['.ccbk', 'ckkbk', '.kcbk', '.kzyk', '.kyxk', '.kzyk', '.kkkk'];
const BOOK = ['kkkkk', 'kcbbz', 'kbzby', 'kzzzz', 'kbzby', 'kaaay', 'kkkkk'];
const MAP = ['kkkkk', 'kccbk', 'kczbk', 'kbyzk', 'kzbyk', 'kbbak', 'kkkkk'];
const KEYS = ['.kkk.', 'kccbk', 'kckbk', 'kcbak', '.kcbk', '.kbak', '..kbk', '..kkk'];
const AMULET = ['k...k', '.k.k.', '.kzk.', 'kczbk', 'kcyak', '.kbk.', '..k..'];

/** Items on the right hip. Seen from the left, they show behind the body. */
const TOOLS: Readonly<Record<CommonCutOf<'tool'>, Rows>> = { instrumentCase: CASE, vials: VIALS, bar: BAR };
/** Items on the left hip. A cord is tied around a wrist instead. */
const KEEPSAKES: Readonly<Record<Exclude<CommonCutOf<'book' | 'charm'>, 'cord'>, Rows>> = {
  manual: BOOK,
  map: MAP,
  keys: KEYS,
  amulet: AMULET,
};

/** A sling from the left shoulder to the right hip, with an item on the chest. */
const SLING = { wide: 13, high: 15 };
const sling = Array.from({ length: SLING.high }, (_, y) => {
  const left = Math.round(((SLING.high - 1 - y) / (SLING.high - 1)) * (SLING.wide - 3));
  return `${'.'.repeat(left)}cba${'.'.repeat(SLING.wide - 3 - left)}`;
});

const CHEST: Readonly<Record<CommonCutOf<'accessory'>, Rows>> = {
  sling: ['kkkkk', 'kzyxk', 'kzyxk', 'kkkkk', 'kzyxk', '.kyk.', '..k..'],
  rattle: ['.kkkkk.', 'kcccbbk', 'kcxxxbk', 'kbxzxbk', 'kbxxxak', 'kbbaaak', '.kkkkk.'],
  remote: ['.k....', '.k....', 'kkkkkk', 'kcbbbk', 'kczzbk', 'kbzyak', 'kbbaak', 'kbxxak', 'kkkkkk'],
  flask: ['.kkk.', '.kxk.', 'kkkkk', 'kcbbk', 'kcbbk', 'kyyyk', 'kbbak', 'kbaak', 'kkkkk'],
};
/** Left edge of the item on the chest, by direction. */
const ON_CHEST: Partial<Record<Direction, number>> = { south: 4, 'south-east': 6, east: 9, 'south-west': 2, west: -1 };

function accessory(picture: Raster, direction: Direction): Attachment {
  const strap = stitched(isRear(direction) || direction === 'west' ? turned(sling) : sling, threadOf('khaki', 'khaki'));
  const at = ON_CHEST[direction];
  if (at !== undefined) blit(strap, picture, at, 4);
  return { on: strap };
}

/** An item by itself, as seen on somebody who faces that way; undefined if it doesn't hang on a body. */
export function attachment(id: string, direction: Direction): Attachment | undefined {
  const back = WARDROBE[id]?.back;
  if (back) return bag(back, direction);
  const { cut, colours } = WORN_THINGS[id] ?? {};
  const [main, trim] = colours ?? [];
  if (!main || !trim) return undefined;
  if (cut === 'toolBelt') return belt(direction, main, trim);
  const [tool, keepsake, onChest] = [own(TOOLS, cut), own(KEEPSAKES, cut), own(CHEST, cut)];
  const small = (rows: Rows): Raster => stitched(rows, threadOf(main, trim));
  if (tool) return { [direction === 'west' ? 'past' : 'on']: small(tool) };
  if (keepsake) return { [direction === 'east' ? 'past' : 'on']: small(keepsake) };
  return onChest && accessory(small(onChest), direction);
}
