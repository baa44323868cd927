/*
 * Checks the painting order of scenes without drawing anything. A bare record for a person is
 * sorted in with the fixed things of a map, and its place in the order tells who covers whom. Both
 * order tests find things by index, so they rely on staticDraws listing the buildings first and
 * the market walls right after. The last test compares plain sizes of furniture.
 */
import { expect, test } from 'vitest';
import { HQ_FURNITURE } from '../../shared/town/headquarters.ts';
import type { Point } from '../../shared/types/world.ts';
import { blocked, buildingBounds, MAPS } from '../../shared/world/world.ts';
import { addPainters } from '../renderer/painters.ts';
import type { Renderer } from '../renderer/renderer.ts';
import { UNDRAWN } from '../renderer/scene/buildings.ts';
import { staticDraws } from '../renderer/scene/draw-list.ts';
import { orderSceneDraws } from '../renderer/scene/draw-order.ts';
import type { DrawRecord } from '../renderer/surface.ts';
import { INN_HALL, innFurnitureDepth } from './rooms/inn-scene.ts';
import { MARKET, marketWalls } from './town/market-scene.ts';

addPainters(MARKET, INN_HALL);

/** Whether somebody who stands there is painted over the thing. */
function isBefore(things: readonly DrawRecord[], thing: DrawRecord, at: Point): boolean {
  const person: DrawRecord = { depth: at.x + at.y, position: at, draw() {} };
  const order = orderSceneDraws([...things, person]);
  return order.indexOf(person) > order.indexOf(thing);
}

/**
 * Midpoints of half-tile steps: from 2 to 4 gives 2.25, 2.75, 3.25 and 3.75, which keeps clear of
 * the corners.
 */
const along = (from: number, to: number): number[] =>
  Array.from({ length: Math.floor((to - from) / 0.5) }, (_, i) => from + 0.25 + i * 0.5);

test.each(Object.values(MAPS))('$id: nobody jumps out of what they walk along', (map) => {
  const things = staticDraws({} as Renderer, map);
  const wrong = map.buildings.flatMap((building, i) => {
    if (UNDRAWN.has(building.style) || building.style === 'news-van' || innFurnitureDepth(building)) return [];
    const { left, right, top, bottom } = buildingBounds(building);
    // The walk runs 0.05 outside the edges: whoever is at the bottom or right must cover the
    // building, and at the top or left be covered by it.
    const [near, far] = [0.05, -0.05];
    const walk = [
      ...along(left, right).flatMap((x) => [
        { x, y: bottom + near, before: true },
        { x, y: top + far, before: false },
      ]),
      ...along(top, bottom).flatMap((y) => [
        { x: right + near, y, before: true },
        { x: left + far, y, before: false },
      ]),
    ];
    // Places where nobody can stand are left out, as a wrong order there would not be seen.
    return walk
      .filter((at) => !blocked(at.x, at.y, map.id) && isBefore(things, things[i]!, at) !== at.before)
      .map(({ x, y }) => `${building.label || building.style} at ${x.toFixed(2)}, ${y.toFixed(2)}`);
  });
  expect(wrong).toEqual([]);
});

test('in the town far walls lie behind everybody, near ones before them', () => {
  const town = MAPS.shelter!;
  const things = staticDraws({} as Renderer, town);
  const walls = things.slice(town.buildings.length, town.buildings.length + marketWalls(town).length);
  marketWalls(town).forEach(({ side }, i) => {
    const far = side === 'north' || side === 'west';
    for (const at of [
      { x: 0.4, y: 0.4 },
      { x: 33.5, y: 0.4 },
      { x: 0.4, y: 27.5 },
      { x: 33.5, y: 27.5 },
    ])
      expect(isBefore(things, walls[i]!, at)).toBe(far);
  });
});

test('furniture of the command centre blocks as much ground as its picture covers', () => {
  const { tileWidth } = MAPS['headquarters-inside']!;
  const outline = 4;
  // A footprint of w by h tiles is (w + h) / 2 tiles wide on screen: 2 by 1 at a tile width of 64
  // makes 96.
  for (const { key, width, footprint } of HQ_FURNITURE)
    expect(((footprint.w + footprint.h) * tileWidth) / 2, key).toBeGreaterThan(width - outline);
});
