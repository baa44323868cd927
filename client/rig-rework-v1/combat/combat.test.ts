import { expect, test } from 'vitest';
import { bladePoints } from './blade.ts';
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

test('a blade lies where the held weapon is drawn', () => {
  const held = {
    sourceHeight: 100,
    weaponGrip: [50, 150],
    weaponTipSource: [50, 50],
    propAngle: Math.PI / 2,
    propProjection: { grip: [96, 84], a: 0.5, b: 0 },
  } as const;
  const [base, tip] = bladePoints({ ...held, groundContacts: [] }, { x: 10, y: 300 }, 200)!;
  expect([base, tip].map(({ x, y }) => [Math.round(x), Math.round(y)])).toEqual([
    [34, 100],
    [110, 100],
  ]);
  expect(bladePoints({ groundContacts: [], sourceHeight: 100 }, { x: 0, y: 0 }, 200)).toBeUndefined();
});
