import { RULES } from '../items/rules.ts';
import type { Point, Position } from '../types/world.ts';
import { distance, objectsOn, pathfind } from './world.ts';

/** Reach for being served: a little more than for starting a talk, as counters are wide and people walk on. */
export const COUNTER_REACH = RULES.interactionRange + 1;

/** Tiles between two people who talk: enough to be told apart, and near enough to be served. */
const NEAREST = 0.9;
const FARTHEST = 1.7;

export function standsBeside(at: Point, person: Point): boolean {
  const away = distance(at, person);
  return away >= NEAREST && away <= FARTHEST;
}

const STEPS = [-2, -1.5, -1, -0.5, 0, 0.5, 1, 1.5, 2];
const AROUND: readonly Point[] = STEPS.flatMap((x) => STEPS.map((y) => ({ x, y })));

/**
 * Where whoever is led to somebody ends: beside them without a wall between, and rather at their left or right on the
 * screen, where neither hides the other. Whole numbers read best; half ones are for narrow corners.
 */
export function placeBeside({ mapId, x, y }: Position): Point {
  const person = { mapId, x, y };
  const isWhole = (at: Point): boolean => Number.isInteger(at.x) && Number.isInteger(at.y);
  // "Interact" means the nearest thing, and that should be the person.
  const isNearest = (at: Point): boolean =>
    !objectsOn(mapId).some((thing) => distance(thing, at) < distance(person, at) && distance(thing, person) > 0);
  const rank = (at: Point): number =>
    (isWhole(at) ? 10 : 0) + (isNearest(at) ? 5 : 0) + Math.abs(at.x - x - (at.y - y));
  const places = AROUND.map((step) => ({ x: Math.round(x) + step.x, y: Math.round(y) + step.y }))
    .filter((at) => standsBeside(at, person))
    .map((at) => ({ at, rank: rank(at) }))
    .sort((a, b) => b.rank - a.rank);
  return places.find(({ at }) => pathfind(person, at, { directOnly: true }).length)?.at ?? { x, y };
}
