import { distance } from '../kit/distance.ts';
import type { Point, Position } from '../types/world.ts';

/** How long a held direction lasts unless the page repeats it. */
export const KEY_LEASE_MS = 1500;

export const REACHED = 0.05;
const STUCK = 0.001;
/** Smaller steps are only rounding. */
export const STILL = 0.00001;

type Move = (walker: Position, dx: number, dy: number) => void;

/** Moves somebody along a route by so many tiles; returns the rest of the route, empty if a wall stops them. */
export function walkAlong(walker: Position, route: readonly Point[], tiles: number, move: Move): Point[] {
  let reached = 0;
  while (tiles > STILL && reached < route.length) {
    const next = route[reached]!;
    const away = distance(walker, next);
    if (away < REACHED) {
      reached += 1;
      continue;
    }
    const step = Math.min(tiles, away);
    const { x, y } = walker;
    move(walker, ((next.x - x) / away) * step, ((next.y - y) / away) * step);
    if (distance(walker, { x, y }) < Math.min(STUCK, step / 2)) return [];
    tiles -= step;
  }
  return route.slice(reached);
}

/** Cuts a route to a target where it comes within reach; nothing is left if it already is. */
export function untilWithin(start: Point, route: readonly Point[], target: Point, reach: number): Point[] {
  if (distance(start, target) <= reach) return [];
  const way: Point[] = [];
  let from = start;
  for (const to of route) {
    const [near] = circleCrossings(from, to, target, reach);
    if (near >= 0 && near <= 1) return [...way, along(from, to, near)];
    way.push(to);
    from = to;
  }
  return way;
}

/** Fractions of the segment at which its line crosses the circle; NaN if it doesn't. */
export function circleCrossings(from: Point, to: Point, centre: Point, radius: number): [near: number, far: number] {
  const dx = to.x - from.x;
  const dy = to.y - from.y;
  const fx = from.x - centre.x;
  const fy = from.y - centre.y;
  const a = dx * dx + dy * dy;
  const b = fx * dx + fy * dy;
  const root = Math.sqrt(b * b - a * (fx * fx + fy * fy - radius * radius));
  return [(-b - root) / a, (-b + root) / a];
}

export const along = (from: Point, to: Point, share: number): Point => ({
  x: from.x + (to.x - from.x) * share,
  y: from.y + (to.y - from.y) * share,
});
