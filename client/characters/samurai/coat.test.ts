/*
 * Puts a coat drawn for a person with two hanging arms on a samurai who stretches one arm out, and
 * reads single pixels of the result. Both bodies share the trunk and the arm at column 110, so
 * only the other sleeve has to change its direction.
 */
import { expect, test } from 'vitest';
import { blank, colorOf, type Layer } from '../../pixels/layer.ts';
import type { Run } from '../sakura/native-catalog.ts';
import { eachPlace } from '../sakura/samurai-pixels.ts';
import { coat } from './coat.ts';
import type { FrameAnatomy } from './frame-anatomy.ts';

const [SKIN, SHIRT] = [colorOf(217, 152, 104), colorOf(227, 216, 186)];
const [CLOTH, SLEEVE, CUFF] = [colorOf(60, 120, 60), colorOf(60, 60, 160), colorOf(160, 60, 60)];

const block = (x: number, y: number, width: number, height: number): Run[] =>
  Array.from({ length: height }, (_, row) => [y + row, x, width]);

function painted(...blocks: [color: number, runs: Run[]][]): Layer {
  const picture = blank();
  for (const [color, runs] of blocks) eachPlace(runs, (i) => (picture.pixels[i] = color));
  return picture;
}

const TRUNK = block(86, 52, 20, 56);
const hanging = (x: number, height = 64): Run[] => block(x, 56, 10, height);
const STRETCHED = block(36, 60, 46, 10);

/** The sword arm is stretched out, the other one hangs. */
const anatomy = {
  torsoCenter: 96,
  shoulder: 51,
  waist: 108,
  arms: [...STRETCHED, ...hanging(110)],
  bones: [
    [
      [78, 65],
      [62, 65],
      [47, 65],
    ],
    [
      [115, 60],
      [115, 84],
      [115, 108],
    ],
  ],
} as unknown as FrameAnatomy;
const person = painted([SHIRT, TRUNK], [SKIN, hanging(72)], [SKIN, hanging(110)]);
const samurai = painted([SHIRT, TRUNK], [SKIN, STRETCHED], [SKIN, hanging(110)]);

test.each([
  ['a jacket', [CLOTH, SLEEVE, CUFF, 0, CUFF]],
  ['a vest', [CLOTH, 0, 0, 0, 0]],
])('%s goes along the arms, as far as it has sleeves', (name, expected) => {
  // The cuff is painted first and the sleeve over its upper 40 rows, so the cuff shows only in
  // rows 96 to 107. The arm goes on to row 119, which leaves the hand bare.
  const sleeves = [72, 110].flatMap((x): [number, Run[]][] => [
    [CUFF, hanging(x, 52)],
    [SLEEVE, hanging(x, 40)],
  ]);
  const input = painted([CLOTH, TRUNK], ...(name === 'a jacket' ? sleeves : []));
  const worn = coat({ input, person }, samurai, anatomy, [0, 0]);
  // Column 40 lies beyond the arm's last bone point at 47, so even the jacket must leave the hand
  // empty.
  const places = { chest: [96, 80], sleeve: [70, 65], cuff: [50, 65], hand: [40, 65], 'other cuff': [115, 104] };
  expect(Object.values(places).map(([x, y]) => worn.pixels[y! * worn.width + x!])).toEqual(expected);
});
