import type { Point, Position } from '../../../shared/types/world.ts';
import { headingOf } from '../../../shared/world/collision.ts';

/** The predicted state of the player's character. */
export interface MotionModel extends Position {
  id: string;
  path: Point[];
  keys?: HeldKeys;
  walking: boolean;
  facing: number;
}

/** A held direction, not normalised, and the local time at which it expires. */
export interface HeldKeys extends Point {
  until: number;
}

/** The rules for walking. An attacked enemy is approached only up to the weapon's range. */
export interface Ground {
  speed: number;
  move(body: Position, dx: number, dy: number): void;
  /** Tiles that may still be walked towards a visible enemy; unlimited without one. */
  approach?(body: Position): number;
}

const SLICE_MS = 50;
const PATH_STEP_MS = 100;
export const REACHED = 0.05;
const STUCK = 0.001;
const STILL = 0.00001;

/** Called very often, and `Math.hypot` is slow. */
export const length = (dx: number, dy: number): number => Math.sqrt(dx * dx + dy * dy);

export const distance = (a: Point, b: Point): number => length(b.x - a.x, b.y - a.y);

/** Moves the model between two local times, by held keys or along its path. */
export function advance(model: MotionModel, from: number, to: number, ground: Ground): void {
  if (to <= from) return;
  const { x, y } = model;
  if (model.keys) walkByKeys(model, model.keys, Math.max(0, Math.min(to, model.keys.until) - from), ground);
  else walkPath(model, Math.min(to - from, PATH_STEP_MS), ground);
  model.walking = Math.hypot(model.x - x, model.y - y) > STILL;
  if (!model.walking) return;
  model.facing = model.keys ? headingOf(model, model.keys, ground.move) : Math.atan2(model.y - y, model.x - x);
}

/** Recomputes a longer time in the same steps as the server. */
export function run(model: MotionModel, from: number, to: number, ground: Ground): void {
  for (let at = from; at < to; at += SLICE_MS) advance(model, at, Math.min(to, at + SLICE_MS), ground);
}

function walkByKeys(model: MotionModel, keys: Point, ms: number, ground: Ground): void {
  const length = Math.hypot(keys.x, keys.y);
  if (!length || !ms) return;
  const step = (ground.speed * ms) / 1000 / length;
  ground.move(model, keys.x * step, keys.y * step);
}

function walkPath(model: MotionModel, ms: number, ground: Ground): void {
  let budget = (ground.speed * ms) / 1000;
  while (budget > STILL && model.path.length) {
    const next = model.path[0]!;
    const way = distance(model, next);
    if (way < REACHED) {
      model.path.shift();
      continue;
    }
    const reach = ground.approach?.(model) ?? Infinity;
    if (reach <= STILL) return endPath(model);
    const step = Math.min(budget, way, reach);
    const { x, y } = model;
    ground.move(model, ((next.x - x) / way) * step, ((next.y - y) / way) * step);
    // Hardly any movement means that there is a wall.
    if (Math.hypot(model.x - x, model.y - y) < Math.min(STUCK, step / 2)) return endPath(model);
    budget -= step;
  }
}

const endPath = (model: MotionModel): void => {
  model.path = [];
};

/** Cuts a route to a thing where the thing is in reach. */
export function untilWithin(start: Point, route: readonly Point[], target: Point, reach: number): Point[] {
  const way: Point[] = [];
  let from = start;
  for (const to of route) {
    const entry = entryPoint(from, to, target, reach);
    if (entry) return [...way, entry];
    way.push({ x: to.x, y: to.y });
    from = to;
  }
  return way;
}

/** Where the segment first touches the circle from outside. */
function entryPoint(from: Point, to: Point, centre: Point, radius: number): Point | undefined {
  const [near] = circleCrossings(from, to, centre, radius);
  return near >= 0 && near <= 1 ? along(from, to, near) : undefined;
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
