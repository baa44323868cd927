/*
 * Checks where seven pairs of slot and direction end up once boxFor has chosen a box and fitInto
 * has scaled an item into it.
 */
import { expect, test } from 'vitest';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import { blank, type Box, bounds, colorOf, type Layer } from '../../pixels/layer.ts';
import { boxFor, fitInto } from './attachments.ts';
import type { FrameAnatomy } from './frame-anatomy.ts';

const body = { torsoCenter: 97, shoulder: 51, waist: 106, hipCenter: 97, hipWidth: 34 } as FrameAnatomy;

function thing(width: number, height: number): Layer {
  const layer = blank();
  for (let y = 20; y < 20 + height; y++) layer.pixels.fill(colorOf(200, 90, 40), y * 192 + 30, y * 192 + 30 + width);
  return layer;
}

// For the tool facing south, the box starts at 97 - 17 - 3 = 77 and 106 + 1 = 107, and rounding to
// whole pixels of the art moves it to 76, 106.
test.each<[slot: EquipmentKind, direction: string, size: [number, number], Box]>([
  ['bag', 'south', [64, 64], [80, 56, 32, 32]],
  ['bag', 'north', [32, 44], [80, 56, 32, 44]],
  ['bag', 'north-west', [32, 44], [88, 56, 32, 44]],
  ['charm', 'south', [2, 2], [110, 100, 6, 6]],
  ['tool', 'south', [10, 14], [76, 106, 10, 14]],
  ['tool', 'north', [10, 14], [106, 106, 10, 14]],
  ['book', 'north', [10, 14], [74, 108, 10, 14]],
])('a %s of somebody who faces %s fits into its place', (slot, direction, size, place) => {
  expect(bounds(fitInto(boxFor(slot, direction, body), thing(...size)))).toEqual(place);
});
