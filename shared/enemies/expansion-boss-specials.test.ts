/*
 * Checks which points a boss skill hits, where a leap lands and what happens with unusable
 * actions. The boss stands at the origin and faces along the x axis by default, so x is the
 * distance ahead and y the distance to the side.
 */
import { expect, test } from 'vitest';
import type { BossSpecialShape } from '../types/enemies.ts';
import { bossSpecialContains, bossSpecialVolumes, makeBossSpecial } from './expansion-boss-specials.ts';

const origin = { x: 0, y: 0 };
const use = (shape: BossSpecialShape, target = { x: 1, y: 0 }) => ({
  special: makeBossSpecial({ shape }, origin, target),
});

// The chain rows probe the hole in the ring and its outer edge, which still hits. The rails rows
// show that each pulse strikes one lane, while shield ignores the pulse number.
test.each<[BossSpecialShape, number, number, number, boolean]>([
  ['chain', 1.5, 0, 0, true],
  ['chain', 0.3, 0, 0, false],
  ['chain', 3, 0, 0, true],
  ['chain', 3.1, 0, 0, false],
  ['rails', 1, 0, 1, true],
  ['rails', 1, 0, 0, false],
  ['rails', 1, -0.95, 0, true],
  ['rails', 1, 0, 3, false],
  ['split', 2, 0, 0, false],
  ['split', 2, 0.7, 0, true],
  ['shield', 1, 0.8, 2, true],
  ['slam', 2.65, 1, 0, true],
])('%s at (%d, %d), pulse %i: %s', (shape, x, y, pulse, hit) => {
  expect(bossSpecialContains(use(shape), { x, y }, pulse)).toBe(hit);
});

test('a leap lands on a near target and falls short of a far one', () => {
  // The turn by sine and cosine leaves tiny rounding errors, so exact equality would fail.
  expect(use('landing', { x: 0, y: 1 }).special.landing).toEqual({ x: expect.closeTo(0), y: expect.closeTo(1) });
  expect(use('landing', { x: 0, y: 10 }).special.landing.y).toBeCloseTo(2.15);
});

test('an action without a known special covers nothing', () => {
  for (const action of [
    undefined,
    {},
    { special: null },
    { special: { ...use('slam').special, shape: 'constructor' } },
  ]) {
    expect(bossSpecialVolumes(action)).toEqual([]);
    expect(bossSpecialContains(action, origin)).toBe(false);
  }
});
