import { expect, test } from 'vitest';
import { crowbarHeadMask } from './contour-aura.ts';
import { impactFrame } from './impact-art.ts';
import { impactProfile } from './impact-shapes.ts';

test.each([
  ['crowbar', 0, { row: 0, column: 0 }],
  ['sakuraKatana', 329, { row: 8, column: 5 }],
  ['sakuraKatana', 330, undefined],
  ['gear-factoryRifle', 60, { row: 6, column: 1 }],
  ['gear-canalCrossbow', 60, undefined],
  [undefined, 60, undefined],
  ['crowbar', NaN, undefined],
])('a blow of %s shows after %s ms: %o', (type, age, frame) => expect(impactFrame(type, age)).toEqual(frame));

test.each([
  ['gear-cargoHook', 'spark'],
  ['weapon-riverGlaive', 'slash'],
  ['gear-canalCrossbow', 'cut'],
  ['unarmed', undefined],
])('without its picture, a blow of %s is a %s', (type, shape) => expect(impactProfile(type)?.shape).toBe(shape));

test('only the head of a crowbar glows', () => {
  const crowbar = { box: [10, 10, 1, 6] as const, pixels: new Uint32Array(6).fill(0xffffffff) };
  const head = crowbarHeadMask(crowbar, [10, 12], [10, 15]);
  expect(Array.from(head.pixels, Boolean)).toEqual([true, true, false, false, false, false]);
});
