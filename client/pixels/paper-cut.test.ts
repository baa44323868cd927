/*
 * Checks that cutFromPaper flattens a small house in place, by comparing the returned colours and
 * whole pixel columns.
 */
import { expect, test } from 'vitest';
import { colorOf, type Layer } from './layer.ts';
import { cutFromPaper } from './paper-cut.ts';

test('a wall keeps its edges and its colour, and loses its small windows', () => {
  const [wall, roof, glass] = [colorOf(160, 60, 50), colorOf(60, 130, 140), colorOf(230, 220, 200)];
  const [width, height] = [24, 20];
  const pixels = Uint32Array.from({ length: width * height }, (_, i) => {
    const [x, y] = [i % width, Math.floor(i / width)];
    if (x < 2 || x > 21 || y < 2) return 0;
    if (x === 10 && y === 14) return glass;
    return y < 9 ? roof : wall;
  });
  const house: Layer = { width, height, pixels };
  // Colours are counted before smoothing, most frequent first: 219 wall pixels, 140 roof pixels
  // and one of glass. So glass is still returned, although column 10 no longer shows it.
  expect(cutFromPaper(house)).toEqual([wall, roof, glass]);
  const column = (x: number): number[] => Array.from({ length: height }, (_, y) => pixels[y * width + x]!);
  const flat = [...Array(2).fill(0), ...Array(7).fill(roof), ...Array(11).fill(wall)];
  expect([column(1), column(2), column(10), column(21)]).toEqual([Array(height).fill(0), flat, flat, flat]);
});
