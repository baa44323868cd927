/*
 * Checks single steps of fitting clothes, hair and bags on tiny pictures of flat colour, so that
 * the expected positions and counts can be worked out by hand. The tests paint their own layers
 * and share only two colours and a helper. Colours are numbers with alpha in the highest byte and
 * red in the lowest.
 */
import { expect, test } from 'vitest';
import { blank, type Box, clearBox, FRAME, type Layer } from '../../pixels/layer.ts';
import { meanColumn } from '../../pixels/rows.ts';
import { makeBagRig } from './bag-rig.ts';
import { vestArmhole } from './field-vest-fit.ts';
import { isolate } from './fit-part.ts';
import { baseClothingRegion } from './generated-look-colours.ts';
import { warp } from './generated-outfit.ts';
import { recolourHairPixels } from './hair-head.ts';

const INK = 0xff120b09;
const CLOTH = 0xffa08060;

const filled = (color: number, [x, y, width, height]: Box, layer = blank()): Layer => {
  for (let row = y; row < y + height; row++)
    layer.pixels.fill(color, row * layer.width + x, row * layer.width + x + width);
  return layer;
};

// The numbers are red, green, blue and the row. Rows 150 and 151 pin the last row at which this
// colour on a leg still counts as trousers.
test.each([
  ['the undershirt', [227, 216, 186, 80], 'shirt'],
  ['its hem over the waistband', [227, 216, 186, 102], 'shirt'],
  ['the waistband beside it', [65, 72, 83, 102], 'pants'],
  ['skin', [199, 140, 98, 80], undefined],
  ['a line', [9, 11, 18, 80], undefined],
  ['a head', [65, 72, 83, 50, false, true], undefined],
  ['a trouser leg', [65, 72, 83, 150, true], 'pants'],
  ['a calf', [65, 72, 83, 151, true], undefined],
] as const)('a chosen colour knows %s', (_, pixel, region) => {
  expect(baseClothingRegion(...(pixel as unknown as Parameters<typeof baseClothingRegion>))).toBe(region);
});

test('dye takes to hair alone, and keeps its light', () => {
  const [key, light, skin] = [0xffa66e3c, 0xffc9884c, 0xff628cc7];
  const head: Layer = { width: 3, height: 1, pixels: Uint32Array.of(key, light, skin) };
  const [dyed, shine, face] = recolourHairPixels(head, '#402010').pixels;
  // The first pixel becomes exactly the dye, whose red, 0x40, moves to the lowest byte. The
  // lighter pixel must therefore keep a red above 0x40.
  expect([dyed, face]).toEqual([0xff102040, skin]);
  expect(shine! & 255).toBeGreaterThan(0x40);
});

test('a part is what hangs together in its cell, not what leans in from beside it', () => {
  const sheet = blank(80, 80);
  filled(CLOTH, [10, 10, 12, 20], sheet);
  filled(INK, [26, 8, 2, 2], sheet);
  // The left cell starts at 6, 6 because of the margin, so the block at 10, 10 is found at 4, 4.
  // The four ink pixels lie within the cell but do not touch the block.
  expect(isolate(sheet, 0, 0, 2).box).toEqual([4, 4, 12, 20]);
});

test('a sleeve follows the arm that wears it', () => {
  const sleeve = filled(CLOTH, [70, 55, 11, 72]);
  const straight = [
    [75, 55],
    [75, 83],
    [75, 111],
  ] as const;
  const arm = [
    [80, 58],
    [80, 86],
    [90, 108],
  ] as const;
  const worn = warp(sleeve, straight, arm);
  // Row 97 is halfway down the bent lower part, which runs from column 80 to 90, hence 85.
  expect([60, 97, 107].map((row) => Math.round(meanColumn(worn, row, row + 1)!))).toEqual([80, 85, 90]);
});

test('the opening of a vest is closed with its own cloth', () => {
  const vest = clearBox(filled(CLOTH, [1, 1, 38, 46], blank(40, 48)), [6, 14, 6, 8]);
  const hole = vestArmhole(vest, 'south-east')!;
  // The opening has 6 × 8 pixels. Its centre, 8.5 of 40 columns, is close to the expected 0.23,
  // and the patch takes its cloth from further right.
  expect([hole.group.length, hole.patch.pixels[18 * 40 + 8]]).toEqual([48, CLOTH]);
  expect(vestArmhole(vest, 'south')).toBeUndefined();
});

test('a bag hangs behind the back, with straps of its own before the chest', () => {
  const { rear, front, strapPixels } = makeBagRig([{ z: 1, image: filled(CLOTH, [90, 60, 1, 10]) }]);
  // A bag one column wide still fills the whole pack area and gives two straps of 3 × 44 pixels.
  expect([rear.pixels[60 * FRAME + 90], front.pixels[60 * FRAME + 83], strapPixels]).toEqual([CLOTH, CLOTH, 6 * 44]);
  expect(makeBagRig([]).opaque).toBe(0);
});
