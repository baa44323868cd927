import { RULES } from '../../../shared/items/rules.ts';
import type { Point, Position } from '../../../shared/types/world.ts';
import { COUNTER_REACH } from '../../../shared/world/beside.ts';
import { blocked, distance, isSafePosition, moveWithCollision, pathfind } from '../../../shared/world/world.ts';

const REACHED = 0.05;
const STUCK = 0.001;
/** Smaller steps are only rounding. */
const STILL = 0.00001;
const SAMPLE = 0.4;

type Walker = Position & { facing?: number; walking?: boolean };

/** Moves somebody along a route by so many tiles; returns the rest of the route, empty if a wall stops them. */
export function follow(walker: Position, route: readonly Point[], tiles: number, closed?: ClosedTo): Point[] {
  const left = [...route];
  while (tiles > STILL && left.length) {
    const next = left[0]!;
    const away = distance(walker, next);
    if (away < REACHED) {
      left.shift();
      continue;
    }
    const step = Math.min(tiles, away);
    const before = { x: walker.x, y: walker.y };
    moveWithCollision(walker, ((next.x - walker.x) / away) * step, ((next.y - walker.y) / away) * step, closed);
    if (distance(walker, before) < Math.min(STUCK, step / 2)) return [];
    tiles -= step;
  }
  return left;
}

type ClosedTo = (x: number, y: number) => boolean;

/** Enemies may not enter safe areas. */
export const closedToEnemies =
  (mapId: string): ClosedTo =>
  (x, y) =>
    blocked(x, y, mapId) || isSafePosition({ mapId, x, y });

/** Turns somebody to where their last steps went. */
export function turn(walker: Walker, from: Point): void {
  const [dx, dy] = [walker.x - from.x, walker.y - from.y];
  walker.walking = Math.hypot(dx, dy) > 0.00001;
  if (walker.walking) walker.facing = Math.atan2(dy, dx);
}

export const headingTo = (from: Point, to: Point): number => Math.atan2(to.y - from.y, to.x - from.x);

/** Whether no wall stands between two points of a map. */
export function inSight(mapId: string, a: Point, b: Point): boolean {
  const samples = Math.ceil(distance(a, b) / SAMPLE);
  for (let i = 1; i < samples; i += 1) {
    if (blocked(a.x + ((b.x - a.x) * i) / samples, a.y + ((b.y - a.y) * i) / samples, mapId)) return false;
  }
  return true;
}

/** The route to a target up to where it is within reach; empty if it already is. */
export function routeWithin(from: Position, target: Point, reach: number = RULES.interactionRange): Point[] {
  if (distance(from, target) <= reach) return [];
  const route: Point[] = [];
  let last: Point = from;
  for (const next of pathfind(from, target, { smooth: true })) {
    const entry = enterCircle(last, next, target, reach);
    route.push(entry ?? next);
    if (entry) break;
    last = next;
  }
  return route;
}

/** The point at which a step enters the circle of `reach` around `centre`. */
function enterCircle(from: Point, to: Point, centre: Point, reach: number): Point | undefined {
  const [dx, dy] = [to.x - from.x, to.y - from.y];
  const [fx, fy] = [from.x - centre.x, from.y - centre.y];
  const a = dx * dx + dy * dy;
  const b = fx * dx + fy * dy;
  const root = b * b - a * (fx * fx + fy * fy - reach ** 2);
  const at = root < 0 ? NaN : (-b - Math.sqrt(root)) / a;
  return at >= 0 && at <= 1 ? { x: from.x + dx * at, y: from.y + dy * at } : undefined;
}

export const isBeside = (self: Point, other: Point): boolean => distance(self, other) <= COUNTER_REACH;
