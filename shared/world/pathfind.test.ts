import { expect, test } from 'vitest';
import type { RouteOptions } from './pathfind.ts';
import { blocked, buildingBounds, MAPS, OBJECTS, pathfind } from './world.ts';

const ends = (route: { x: number; y: number }[]) => route.at(-1);

interface At {
  x: number;
  y: number;
  mapId?: string;
}

test.each<[string, At, At, RouteOptions, number]>([
  ['in plain view', { x: 2, y: 8 }, { x: 20, y: 8 }, { smooth: true }, 1],
  ['a step away', { x: 2, y: 8 }, { x: 3, y: 8 }, {}, 1],
  ['round a building', { x: 4, y: 1.5 }, { x: 4, y: 6 }, { smooth: true }, 3],
  ['straight through a building', { x: 4, y: 1.5 }, { x: 4, y: 6 }, { directOnly: true }, 0],
  ['into a building', { x: 2, y: 8 }, { x: 4, y: 3 }, {}, 0],
  ['to another map', { x: 2, y: 8 }, { x: 20, y: 8, mapId: 'market' }, {}, 0],
  ['out of a building', { x: 4, y: 4.9 }, { x: 4, y: 7 }, { smooth: true }, 1],
  ['out of a gap beside a wall', { mapId: 'petShop-inside', x: 1.9, y: 0.35 }, { x: 6, y: 9.5 }, { smooth: true }, 3],
])('a way %s', (_, from, to, options, points) => {
  const route = pathfind({ mapId: 'street', ...from }, to, options);
  expect(route).toHaveLength(points);
  if (points) expect(ends(route)).toEqual({ x: to.x, y: to.y });
});

test('the camp lets people through its gate and keeps the infected out', () => {
  const outside = { mapId: 'khlongtoei', x: 42, y: 21 };
  const tent = { x: 45.5, y: 21 };
  expect(ends(pathfind(outside, tent, { smooth: true }))).toEqual(tent);
  expect(pathfind({ ...outside, kind: 'walker' }, tent)).toEqual([]);
  expect(pathfind({ ...outside, kind: 'camp-guard', npc: true }, tent)).not.toEqual([]);
});

test('every story door can be reached on foot', () => {
  for (const { id, x, y, mapId, edge, dojoStoryEntrance } of OBJECTS) {
    if (!dojoStoryEntrance || edge) continue;
    const gate = OBJECTS.find((object) => object.mapId === mapId && object.edge)!;
    expect(ends(pathfind({ mapId, x: gate.x, y: gate.y }, { x, y }, { smooth: true })), id).toEqual({ x, y });
  }
});

test('no leg of a way touches a wall, and clearance keeps it further off', () => {
  const walls = MAPS.nonthaburi!.buildings.map(buildingBounds);
  for (const clearance of [0, 0.25]) {
    const start = { mapId: 'nonthaburi', x: 1.5, y: 1.5 };
    const route = [start, ...pathfind(start, { x: 64.5, y: 52.5 }, { smooth: true, clearance })];
    expect(route.length).toBeGreaterThan(2);
    for (const [i, to] of route.slice(1).entries()) {
      const from = route[i]!;
      for (let part = 0; part <= 1; part += 1 / 512) {
        const x = from.x + (to.x - from.x) * part;
        const y = from.y + (to.y - from.y) * part;
        expect(blocked(x, y, 'nonthaburi')).toBe(false);
        const gap = Math.min(
          ...walls.map((wall) => Math.max(wall.left - x, x - wall.right, wall.top - y, y - wall.bottom)),
        );
        expect(gap).toBeGreaterThanOrEqual(clearance - 1e-9);
      }
    }
  }
});
