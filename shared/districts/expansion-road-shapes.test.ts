/*
 * Checks which points count as road, for bars and for elliptical rings, and that callers get road
 * objects of their own.
 */
import { expect, test } from 'vitest';
import { expansionRegionalRoads, expansionRoadContains } from './expansion-road-shapes.ts';

const bar = { x: 2, y: 3, w: 4, h: 2 };
/**
 * The ring is the last of the district's roads. Its centre is (29, 23.5), with half-axes of 13 and
 * 6.5.
 */
const ring = expansionRegionalRoads('bangkhen', []).at(-1)!;

test.each([
  ['the left and top border belong to a road', bar, 2, 3, true],
  ['the right border does not', bar, 6, 3, false],
  ['nor does the bottom one', bar, 2, 5, false],
  ['a ring leaves its middle free', ring, 29, 23.5, false],
  ['its band is road', ring, 16.5, 23.5, true],
  ['the corner of its rectangle is not', ring, 16, 17, false],
  ['no inset means one and a half tiles', { ...ring, inset: 0 }, 17.4, 23.5, true],
])('%s', (_, road, x, y, on) => {
  expect(expansionRoadContains(road, x, y)).toBe(on);
});

// The name `constructor` exists on every plain object, so a bare lookup would find a function
// instead of falling back to `original`.
test('a district without roads of its own gets copies', () => {
  const original = [{ ...bar }];
  const roads = expansionRegionalRoads('constructor', original);
  expect(roads).toEqual(original);
  roads[0]!.x = 9;
  expect(original[0]!.x).toBe(2);
});
