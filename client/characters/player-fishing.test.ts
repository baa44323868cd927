/*
 * Checks which frame of the fishing gesture belongs to a state and time, with -1 for no gesture,
 * and that `cleanCell` finds the rod's end while erasing the line below it.
 */
import { expect, test } from 'vitest';
import type { CharacterView } from '../renderer/surface.ts';
import { fishingFrame } from './fishing-line.ts';
import { cleanCell } from './player-fishing.ts';

const reel = { auto: true, phase: 'reeling', speed: 1, updatedAt: 5000, lastPull: 5000 };

test.each<[string, object, number, number]>([
  ['waits from the start again after thirty frames', { fishing: { auto: true, phase: 'waiting' } }, 3750, 0],
  ['reels, half a pull further', { fishing: { ...reel, progress: 55 } }, 5325, 35],
  ['ends the reel at the last frame', { fishing: { ...reel, progress: 100 } }, 5650, 39],
  ['holds up the catch', { fishing: { auto: true, phase: 'done' } }, 0, 39],
  ['fishes by hand', { fishing: { phase: 'waiting' } }, 0, -1],
  ['is dead', { dead: true, fishing: reel }, 0, -1],
])('the frame of somebody who %s', (_, who, now, frame) => {
  expect(fishingFrame(who as Partial<CharacterView>, now, now)).toBe(frame);
});

test('the painted line goes, the rod and its end stay', () => {
  const [width, height] = [200, 130];
  const cell = { width, height, data: new Uint8ClampedArray(width * height * 4) };
  const dot = (x: number, y: number, colour: number[]) => cell.data.set(colour, (y * width + x) * 4);
  const shown = (x: number, y: number) => cell.data[(y * width + x) * 4 + 3] === 255;
  // A level rod in brown, which `isRod` accepts: 180 exceeds 1.1 × 110 = 121, and 110 exceeds 1.4
  // × 50 = 70.
  for (let x = 141; x <= 180; x++) dot(x, 60, [180, 110, 50, 255]);
  // The hanging line is too grey to count as rod, since 200 is less than 1.1 × 210 = 231.
  for (let y = 61; y <= 120; y++) dot(180, y, [200, 210, 200, 255]);

  expect(cleanCell(cell)).toEqual({ x: 180, y: 60 });
  // Column 180 starts at row 60, so its rows from 64 on are cleared.
  expect([shown(180, 60), shown(180, 64), shown(180, 120)]).toEqual([true, false, false]);
  expect(cleanCell({ ...cell, data: new Uint8ClampedArray(width * height * 4) })).toBeUndefined();
});
