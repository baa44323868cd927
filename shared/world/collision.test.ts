/*
 * Checks collision against the real world tables: single points, painted doorways, rescue from
 * obstacles, and moves. Coordinates are written out, so shifting a building, the pond or a bridge
 * can break cases; the sliding cases bring their own wall.
 */
import { describe, expect, test } from 'vitest';
import { blocked, MAPS, moveWithCollision, nearestOpen, OBJECTS } from './world.ts';

test.each([
  ['west edge', 'street', 0.29, 5, true],
  ['inside the west edge', 'street', 0.3, 5, false],
  ['east edge', 'street', 31.7, 5, true],
  ['no number', 'street', NaN, 5, true],
  ['left bound of a padded wall', 'street', 1.88, 3, true],
  ['right bound of a padded wall', 'street', 7.12, 3, false],
  ['beside a bed', 'inn-inside', 3.4, 2, true],
  ['as far from a desk', 'inn-inside', 7.2, 2, false],
  ['within the kitchen, off its counter', 'shelter', 14, 14, false],
  ['the kitchen counter', 'shelter', 15, 16, true],
  ['the pond', 'shelter', 23, 20, true],
  ['the bank', 'shelter', 22.99, 20, false],
  ['the supply truck', 'shelter', 21, 2, true],
  ['the canal', 'canal77', 5, 19, true],
  ['the bridge', 'canal77', 12, 19, false],
  ['the spot of a builder who has gone', 'shelter', 9.5, 14.5, false],
])('%s', (_, mapId, x, y, closed) => expect(blocked(x, y, mapId)).toBe(closed));

test('a painted door can be walked to, and the wall beside it not', () => {
  const doors = OBJECTS.filter(({ factoryDoorway }) => factoryDoorway);
  expect(doors).toHaveLength(5);
  for (const { x, y, mapId, factoryDoorway } of doors) {
    const { from, halfWidth } = factoryDoorway!;
    // Five points from the door to the ground before it, each also tried just inside both sides of
    // the passage.
    for (const part of [0, 0.25, 0.5, 0.75, 1])
      for (const side of [-0.99, 0, 0.99])
        expect(blocked(x + side * halfWidth, y + (from.y - y) * part, mapId)).toBe(false);
    expect(blocked(x + 1.2, y, mapId)).toBe(true);
  }
});

test('who stands in an obstacle is freed to the nearest open tile, the upper left one of equals', () => {
  expect(nearestOpen({ mapId: 'street', x: 8, y: 8.2 })).toEqual({ mapId: 'street', x: 8, y: 8.2 });
  const { x, y, w, h } = MAPS.street!.buildings[0]!;
  expect(nearestOpen({ mapId: 'street', x: x + w / 2, y: y + h / 2 })).toEqual({ mapId: 'street', x: 4.5, y: 1.5 });
  expect(nearestOpen({ mapId: 'nowhere', x: 25, y: 22 })?.mapId).toBe('shelter');
  // No distance from NaN counts as smaller, so the first open tile centre found is kept.
  expect(nearestOpen({ mapId: 'street', x: NaN, y: 3 })).toBeDefined();
});

describe('a move', () => {
  const wall = (x: number) => x >= 5;
  const walk = (dx: number, dy: number) => {
    const walker = { mapId: 'street', x: 4.9, y: 7 };
    moveWithCollision(walker, dx, dy, wall);
    return [walker.x, walker.y];
  };

  test('slides along a wall', () => {
    // A length of 3.16 in steps of at most 0.15 makes 22 steps. An x step of 0.136 from 4.9 would
    // pass 5 and is refused each time, while y gains its full 1.
    const [x, y] = walk(3, 1);
    expect(x).toBeLessThan(5);
    expect(y).toBeCloseTo(8);
  });

  // The step count is infinite or NaN here, so the move returns before its loop.
  test.each([Infinity, -Infinity, NaN])('of %d tiles ends at once', (far) => expect(walk(far, 0)).toEqual([4.9, 7]));

  test('begins on open ground', () => {
    const walker = { mapId: 'shelter', x: 28, y: 24 };
    // Even a move of zero first frees a walker who stands in an obstacle.
    moveWithCollision(walker, 0, 0);
    expect(blocked(walker.x, walker.y)).toBe(false);
  });
});
