/*
 * Places a player around one house and checks whether `hidesPlayer` reports them covered, using a
 * plain isometric projection without a camera.
 */
import { expect, test } from 'vitest';
import type { Stage } from '../surface.ts';
import { hidesPlayer } from './hiding.ts';

const project = (x: number, y: number) => ({ x: (x - y) * 36, y: (x + y) * 18 });
const house = { left: 9.88, right: 14.12, top: 9.88, bottom: 14.12 };
const middle = project(12, 12);
/**
 * The foot is at 432 + 64 = 496 and the roof at 236. A player at (9, 9) is drawn at y = 324,
 * between them; at (12, 9) the skyline of 0.3 lowers the roof to 418, below their 378.
 */
const drawn = { x: middle.x, foot: middle.y + 64, width: 288, height: 260 };

test.each([
  ['behind it', 9, 9, [1], true],
  ['before its right front', 14.5, 11, [1], false],
  ['before its left front', 11, 14.5, [1], false],
  ['beside it', 6, 13, [1], false],
  ['beyond its roof', 2, 2, [1], false],
  ['behind the low end of it', 12, 9, [1, 0.3], false],
])('a house and the player %s', (_where, x, y, skyline, hidden) => {
  // The server is a little ahead of the picture, or far behind.
  const state = { self: { x: 30, y: 30 } } as unknown as Stage['state'];
  const entityPosition = () => ({ x, y }) as ReturnType<Stage['entityPosition']>;
  expect(hidesPlayer({ state, project, entityPosition }, house, { ...drawn, skyline })).toBe(hidden);
});
