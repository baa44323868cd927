/*
 * Checks how the market wall is cut into panels around gaps, and that a drawn panel meets the
 * ground at the right points. The first test compares panel lengths as text; the second records
 * canvas matrices and follows picture points through them.
 */
import { expect, test, vi } from 'vitest';
import type { MapRecord } from '../../../shared/types/world.ts';
import { MAPS } from '../../../shared/world/world.ts';
import { picture } from '../../characters/art.fixture.ts';
import type { Vec2 } from '../../pixels/curve.ts';
import type { Affine } from '../../pixels/layer.ts';
import { drawMarketWall, marketWalls } from './market-scene.ts';

const town = (wallOpenings: MapRecord['wallOpenings']): MapRecord =>
  ({ id: 'shelter', width: 34, height: 28, wallOpenings }) as MapRecord;

const lengths = (map: MapRecord, side: string): string =>
  marketWalls(map)
    .filter((panel) => panel.side === side)
    .map(({ length }) => length.toFixed(2))
    .join(' ');

test('the wall leaves gateways and openings free', () => {
  expect(marketWalls(MAPS.shelter!)).toHaveLength(29);
  expect(marketWalls(MAPS.street!)).toEqual([]);
  // The opening leaves 10 tiles before it and 20 after it, which become three panels of 3.33 and
  // five of 4.00.
  expect(lengths(town({ south: [[10, 14]] }), 'south')).toBe('3.33 3.33 3.33 4.00 4.00 4.00 4.00 4.00');
  expect(lengths(town({}), 'east')).toBe('5.50 3.70 3.70 3.70 3.70 3.70');
  // The first opening leaves 4 tiles and then 17, split into four of 4.25. The second lies beyond
  // the height of 28 and changes nothing.
  expect(
    lengths(
      town({
        east: [
          [4, 11],
          [40, 50],
        ],
      }),
      'east',
    ),
  ).toBe('4.00 4.25 4.25 4.25 4.25');
  expect(lengths(town({ east: [[0, 6]] }), 'east')).toBe('3.70 3.70 3.70 3.70 3.70');
});

test('a panel touches the ground where its stretch begins and ends', () => {
  const matrices: Affine[] = [];
  const ctx = {
    save() {},
    restore() {},
    drawImage() {},
    transform: (...matrix: Affine) => void matrices.push(matrix),
  };
  // Canvases created while drawing share this context, so their matrices join the same list in
  // call order.
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => ctx }) });
  const project = (x: number, y: number) => ({ x: (x - y) * 36, y: (x + y) * 18 });
  const images = { 'market.wall-west': picture('west'), 'market.wall-north': picture('north') };
  const stage = { ctx: ctx as unknown as CanvasRenderingContext2D, zoom: 1, project, images, marketArt: {} };
  const at = (u: number, v: number) => {
    const through = ([x, y]: Vec2, [a, b, c, d, e, f]: Affine): Vec2 => [a * x + c * y + e, b * x + d * y + f];
    // Applying the matrices in the order recorded carries a picture point through to the screen.
    const [x, y] = matrices.reduce(through, [u, v]);
    return { x, y };
  };
  // The x of a panel is its middle, so a length of 4 around 6 must reach from 4 to 8.
  drawMarketWall(stage, { x: 6, y: 0, length: 4, side: 'north', depth: 6 });
  for (const [point, end] of [
    [at(28, 113), project(4, 0)],
    [at(228, 225), project(8, 0)],
  ] as const) {
    expect(point.x).toBeCloseTo(end.x);
    expect(point.y).toBeCloseTo(end.y);
  }
});
