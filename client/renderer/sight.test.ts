/*
 * Checks how visible a point is by angle and distance, and how that value eases over time. The
 * focus stands at 0, 0, so `at` gives positions relative to it.
 */
import { expect, test } from 'vitest';
import { DirectionalVisibility, directionalTarget, smoothstep } from './sight.ts';

const focus = { x: 0, y: 0, facing: 0 };
const at = (degrees: number, distance: number) => ({
  x: Math.cos((degrees * Math.PI) / 180) * distance,
  y: Math.sin((degrees * Math.PI) / 180) * distance,
});

test.each([
  ['near, behind', 180, 3, 1],
  ['a little farther, behind', 180, 4, 0.5],
  ['behind', 180, 5, 0],
  ['far ahead', 0, 13, 1],
  ['to the side', 110, 10, 1 - smoothstep(10 / 35)],
  ['at the rim', 0, 14, 0.5],
  ['out of sight', 0, 15, 0],
])('%s', (_name, degrees, distance, seen) => {
  expect(directionalTarget(focus, at(degrees, distance), 15)).toBeCloseTo(seen, 6);
});

test('things come into view within 180 ms and leave it over 650 ms', () => {
  const sight = new DirectionalVisibility();
  const after = (facing: number, from: number, ms: number): number => {
    let alpha = 0;
    // Steps of 10 ms stay below the 100 ms that a single call may count.
    for (let time = from; time <= from + ms; time += 10) {
      sight.begin({ ...focus, facing }, 'street', time, 15);
      alpha = sight.alpha('z', at(0, 8));
    }
    return alpha;
  };
  expect(after(Math.PI, 0, 0)).toBe(0);
  // The entry was last seen at 0, so by 90 it has risen 90 / 180, which is 0.5.
  expect([after(0, 10, 80), after(0, 100, 90)]).toEqual([expect.closeTo(0.5, 1), 1]);
  expect(after(Math.PI, 200, 325)).toBeCloseTo(0.5, 1);
  // Without a focus everything is fully visible, even what was half faded.
  sight.begin(undefined, 'street', 600);
  expect(sight.alpha('z', at(0, 8))).toBe(1);
});
