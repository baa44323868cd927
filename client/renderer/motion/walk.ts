import type { Point, Position } from '../../../shared/types/world.ts';
import { headingOf } from '../../../shared/world/collision.ts';
import { STILL, walkAlong } from '../../../shared/world/walking.ts';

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
  if (!model.path.length) return;
  const reach = ground.approach?.(model) ?? Infinity;
  const tiles = Math.min(reach, (ground.speed * ms) / 1000);
  model.path = reach > STILL ? walkAlong(model, model.path, tiles, ground.move) : [];
}
