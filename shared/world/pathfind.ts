import { stepLength } from '../kit/distance.ts';
import { CITY_BUILDER } from '../progress/city-construction.ts';
import { CAMP } from '../town/khlongtoei-camp.ts';
import type { Point } from '../types/world.ts';
import { type Bounds, boundsOf, closedAt, type Collision, portalClearance, within } from './collision.ts';

/** Somebody who walks. With a kind other than NPC it is an enemy. */
export interface Mover extends Point {
  mapId?: string;
  kind?: string;
  npc?: boolean;
}

export interface Goal extends Point {
  mapId?: string;
  id?: string;
}

export interface RouteOptions {
  /** Tries the straight line first, and shortens a longer route. */
  smooth?: boolean;
  /** Tries the straight line first. */
  direct?: boolean;
  /** Returns the straight line or no route. */
  directOnly?: boolean;
  /** Distance to keep from buildings, at most a quarter of a tile. */
  clearance?: number;
}

/** The order decides between equally short routes: straight steps first. */
const NEIGHBOURS = [
  [1, 0],
  [-1, 0],
  [0, 1],
  [0, -1],
  [1, 1],
  [1, -1],
  [-1, 1],
  [-1, -1],
] as const;

const SAMPLE = 0.1;
const IN_REACH = 1.5;
/** A search that comes no farther than to so many tiles began in a gap beside a wall. */
const GAP_TILES = 9;

/** Finds routes on a map, by the world's collision rules. */
export const pathfinderOn =
  ({ groundOf, blocked, nearestOpen }: Collision) =>
  (from: Mover, to: Goal, options: RouteOptions = {}): Point[] => {
    const mapId = from.mapId ?? 'shelter';
    const open = (point: Goal, on: string): Point => nearestOpen({ x: point.x, y: point.y, mapId: on }) ?? point;
    // The builder blocks his own position: players who want to talk to him walk to the nearest free point.
    const goal =
      to.id === CITY_BUILDER.id && blocked(to.x, to.y, to.mapId)
        ? open(to, to.mapId ?? 'shelter')
        : { x: to.x, y: to.y };
    if ((to.mapId ?? mapId) !== mapId || blocked(goal.x, goal.y, mapId)) return [];
    const start = blocked(from.x, from.y, mapId) ? open(from, mapId) : { x: from.x, y: from.y };
    const enemy = Boolean(from.kind) && from.npc !== true;
    const land = terrain(groundOf(mapId), start, options.clearance ?? 0, enemy && mapId === CAMP.mapId);

    const straight = options.smooth || options.direct || options.directOnly;
    if (straight && land.clear(start.x, start.y, goal.x, goal.y)) return [goal];
    if (options.directOnly) return [];
    const route = search(land, start, goal) ?? searchFromGap(land, start, goal);
    return options.smooth ? cutCorners(land, start, route) : route;
  };

/** A map as one search sees it. */
interface Terrain {
  width: number;
  height: number;
  closed: (x: number, y: number) => boolean;
  /** Whether the straight line between two points is free. */
  clear: (ax: number, ay: number, bx: number, by: number) => boolean;
}

function terrain(
  ground: ReturnType<Collision['groundOf']>,
  start: Point,
  clearance: number,
  keepOut: boolean,
): Terrain {
  const { map, truck, pond, water } = ground;
  const margin = Number.isFinite(clearance) ? Math.min(0.25, Math.max(0, clearance)) : 0;
  const buildings = margin ? ground.buildings.map((bounds) => widened(bounds, margin, start)) : ground.buildings;
  const camp = keepOut ? boundsOf(CAMP) : undefined;
  const solid = [...buildings, truck, pond].filter((bounds) => bounds !== undefined);
  /** Everything that may block a line whose end point is free. */
  const hazards = [...solid, camp, water].filter((bounds) => bounds !== undefined);

  const closed = (x: number, y: number): boolean =>
    closedAt(ground, x, y, buildings) || (camp !== undefined && within(camp, x, y));

  function clear(ax: number, ay: number, bx: number, by: number): boolean {
    if (closed(bx, by)) return false;
    if (!ground.builder && !hazards.some((bounds) => near(bounds, ax, ay, bx, by))) return true;
    for (const bounds of solid) {
      const middle = crossing(bounds, ax, ay, bx, by);
      if (middle >= 0 && !portalClearance(ground, ax + (bx - ax) * middle, ay + (by - ay) * middle)) return false;
    }
    const samples = Math.ceil(stepLength(bx - ax, by - ay) / SAMPLE);
    for (let i = 1; i < samples; i++)
      if (closed(ax + ((bx - ax) * i) / samples, ay + ((by - ay) * i) / samples)) return false;
    return true;
  }

  return { width: Math.ceil(map.width), height: Math.ceil(map.height), closed, clear };
}

/** Widens an obstacle by a margin, unless the walker already stands in it and could not leave. */
function widened({ left, right, top, bottom }: Bounds, margin: number, { x, y }: Point): Bounds {
  const grown = { left: left - margin, right: right + margin, top: top - margin, bottom: bottom + margin };
  const beside = x >= grown.left && x <= grown.right && y >= grown.top && y <= grown.bottom;
  return beside ? { left, right, top, bottom } : grown;
}

/** Whether a line may touch an area: a fast test that settles most cases. */
function near({ left, right, top, bottom }: Bounds, ax: number, ay: number, bx: number, by: number): boolean {
  const slack = 1e-6;
  return (
    Math.max(ax, bx) >= left - slack &&
    Math.min(ax, bx) <= right + slack &&
    Math.max(ay, by) >= top - slack &&
    Math.min(ay, by) <= bottom + slack
  );
}

/** Position along the line, from 0 to 1, of the middle of its part within the area; −1 if it misses the area. */
function crossing({ left, right, top, bottom }: Bounds, ax: number, ay: number, bx: number, by: number): number {
  let enter = 0;
  let leave = 1;
  const dx = bx - ax;
  const dy = by - ay;
  if (dx) {
    enter = Math.max(enter, ((dx > 0 ? left : right) - ax) / dx);
    leave = Math.min(leave, ((dx > 0 ? right : left) - ax) / dx);
  } else if (ax < left || ax > right) return -1;
  if (dy) {
    enter = Math.max(enter, ((dy > 0 ? top : bottom) - ay) / dy);
    leave = Math.min(leave, ((dy > 0 ? bottom : top) - ay) / dy);
  } else if (ay < top || ay > bottom) return -1;
  return enter <= leave ? (enter + leave) / 2 : -1;
}

/**
 * Breadth-first search over whole tiles; ends at the first tile with a free line to the goal. Undefined if it hardly
 * leaves the start.
 */
function search({ width, height, closed, clear }: Terrain, start: Point, goal: Point): Point[] | undefined {
  const parents = new Int32Array(width * height).fill(-1);
  const states = new Uint8Array(width * height);
  const closedTile = (x: number, y: number): boolean => {
    if (x < 0 || y < 0 || x >= width || y >= height) return true;
    const tile = y * width + x;
    if (!states[tile]) states[tile] = closed(x + 0.5, y + 0.5) ? 1 : 2;
    return states[tile] === 1;
  };

  const first = Math.floor(start.y) * width + Math.floor(start.x);
  const queue = [first];
  parents[first] = first;
  for (const tile of queue) {
    const column = tile % width;
    const row = (tile - column) / width;
    const x = tile === first ? start.x : column + 0.5;
    const y = tile === first ? start.y : row + 0.5;
    if (stepLength(goal.x - x, goal.y - y) <= IN_REACH && clear(x, y, goal.x, goal.y))
      return [...stepsTo(tile, parents, width), goal];
    for (const [dx, dy] of NEIGHBOURS) {
      const next = tile + dy * width + dx;
      if (closedTile(column + dx, row + dy) || parents[next] !== -1) continue;
      if (dx && dy && (closedTile(column + dx, row) || closedTile(column, row + dy))) continue;
      if (!clear(x, y, column + dx + 0.5, row + dy + 0.5)) continue;
      parents[next] = tile;
      queue.push(next);
    }
  }
  return queue.length > GAP_TILES ? [] : undefined;
}

/** The route from a gap too narrow for whole tiles, as beside a wall. */
function searchFromGap(land: Terrain, start: Point, goal: Point): Point[] {
  const out = wayOut(land, start);
  const on = out.length ? search(land, out.at(-1)!, goal) : undefined;
  return on?.length ? [...out, ...on] : [];
}

/** Small steps to the nearest free centre of a tile. */
function wayOut({ closed, clear }: Terrain, start: Point): Point[] {
  const met = new Set(['0,0']);
  const queue: { i: number; j: number; way: Point[] }[] = [{ i: 0, j: 0, way: [] }];
  for (const { i, j, way } of queue) {
    const { x, y } = way.at(-1) ?? start;
    const centre = { x: Math.floor(x) + 0.5, y: Math.floor(y) + 0.5 };
    if (clear(x, y, centre.x, centre.y)) return [...way, centre];
    for (const [dx, dy] of NEIGHBOURS.slice(0, 4)) {
      const key = `${i + dx},${j + dy}`;
      const next = { x: x + dx * SAMPLE, y: y + dy * SAMPLE };
      if (met.has(key) || closed(next.x, next.y)) continue;
      met.add(key);
      queue.push({ i: i + dx, j: j + dy, way: [...way, next] });
    }
  }
  return [];
}

/** The route as centres of tiles, without the start. */
function stepsTo(last: number, parents: Int32Array, width: number): Point[] {
  const steps: Point[] = [];
  for (let tile = last; parents[tile] !== tile; tile = parents[tile]!)
    steps.push({ x: (tile % width) + 0.5, y: Math.floor(tile / width) + 0.5 });
  return steps.reverse();
}

/** Skips points of the route that a straight line can pass. */
function cutCorners({ clear }: Terrain, start: Point, route: readonly Point[]): Point[] {
  const short: Point[] = [];
  let anchor = start;
  for (let i = 0; i < route.length; i++) {
    let farthest = route.length - 1;
    while (farthest > i && !clear(anchor.x, anchor.y, route[farthest]!.x, route[farthest]!.y)) farthest--;
    i = farthest;
    anchor = route[i]!;
    short.push(anchor);
  }
  return short;
}
