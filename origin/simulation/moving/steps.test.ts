import { expect, test } from 'vitest';
import { follow } from './steps.ts';

const wall = (x: number): boolean => x >= 11;

test.each([0.0004, 2e-16])('whoever has %d tiles left at a corner goes on round it', (left) => {
  const walker = { mapId: 'street', x: 10, y: 10 };
  const end = { x: 10.2, y: 14 };
  expect(follow(walker, [{ x: 10.2, y: 10 }, end], 10.2 - 10 + left, wall)).toContain(end);
});

test.each([0.25, 0.0004])('a wall ends the way of whoever would go %d tiles into it', (tiles) => {
  const walker = { mapId: 'street', x: 10.9999, y: 10 };
  expect(follow(walker, [{ x: 14, y: 10 }], tiles, wall)).toEqual([]);
});
