import { RULES } from '../../../shared/items/rules.ts';
import type { Point, Position } from '../../../shared/types/world.ts';
import { COUNTER_REACH } from '../../../shared/world/beside.ts';
import { untilWithin, walkAlong } from '../../../shared/world/walking.ts';
import { blocked, distance, isSafePosition, moveWithCollision, pathfind } from '../../../shared/world/world.ts';

const SAMPLE = 0.4;

type Walker = Position & { facing?: number; walking?: boolean };

/** Moves somebody along a route by so many tiles; returns the rest of the route, empty if a wall stops them. */
export const follow = (walker: Position, route: readonly Point[], tiles: number, closed?: ClosedTo): Point[] =>
  walkAlong(walker, route, tiles, (body, dx, dy) => moveWithCollision(body, dx, dy, closed));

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
export const routeWithin = (from: Position, target: Point, reach: number = RULES.interactionRange): Point[] =>
  untilWithin(from, pathfind(from, target, { smooth: true }), target, reach);

export const isBeside = (self: Point, other: Point): boolean => distance(self, other) <= COUNTER_REACH;
