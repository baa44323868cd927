import type { MapRecord, Point } from '../../../shared/types/world.ts';
import { objectsOn } from '../../../shared/world/world.ts';
import { chanceAt, oneOf } from './chance.ts';
import type { Mark } from './plan.ts';
import type { GroundTable } from './table.ts';

const LONG = 2;
/** Free tiles on both sides of a gate. */
const GATE = 2.2;
/** The near side lies beyond the edge: people would stand on its bags, which are part of the ground. */
const BEYOND = 0.12;

/** The fence around a district. */
export function borderMarks({ id, width, height }: MapRecord, { border }: GroundTable): Mark[] {
  if (!border) return [];
  const gates = objectsOn(id).filter(({ kind }) => kind === 'portal');
  const isGate = (x: number, y: number): boolean => gates.some((gate) => Math.hypot(gate.x - x, gate.y - y) < GATE);
  const row = (pictures: readonly string[], from: Point, way: 'x' | 'y', length: number): Mark[] =>
    Array.from({ length: Math.floor(length / LONG) }, (_, i) => ({ ...from, [way]: i * LONG }))
      .filter(({ x, y }) => !isGate(way === 'x' ? x + 1 : x, way === 'y' ? y + 1 : y))
      .map((at) => ({ picture: `${oneOf(pictures, chanceAt(id, at.x, at.y))}-${way}`, ...at }));
  return [
    ...row(border.far, { x: 0, y: 0 }, 'x', width),
    ...row(border.far, { x: 0, y: 0 }, 'y', height),
    ...row(border.near, { x: 0, y: height + BEYOND }, 'x', width),
    ...row(border.near, { x: width + BEYOND, y: 0 }, 'y', height),
  ];
}
