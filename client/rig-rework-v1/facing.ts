import type { Direction } from '../renderer/directions.ts';
import { RIG_DIRECTIONS } from './cells.ts';

export type Side = 'l' | 'r';
export const SIDES: readonly Side[] = ['l', 'r'];

/** How far a body is turned: `forward` to the right of the picture, `depth` towards the viewer. */
export interface Facing {
  forward: number;
  depth: number;
  profile: boolean;
  rear: boolean;
  diagonal: boolean;
}

const facingOf = (direction: Direction): Facing => {
  const yaw = (RIG_DIRECTIONS.indexOf(direction) * Math.PI) / 4;
  const [forward, depth] = [Math.sin(yaw), Math.cos(yaw)].map((part) => (Math.abs(part) < 1e-9 ? 0 : part));
  return {
    forward: forward!,
    depth: depth!,
    profile: direction === 'east' || direction === 'west',
    rear: direction.startsWith('north'),
    diagonal: direction.includes('-'),
  };
};

export const FACINGS = Object.fromEntries(
  RIG_DIRECTIONS.map((direction) => [direction, facingOf(direction)]),
) as Record<Direction, Facing>;

/** Which arm is nearer to the viewer. "l" is the arm on the left of the picture of somebody who faces the viewer. */
export const nearSide = (direction: Direction): Side =>
  direction === 'north-west' || direction === 'west' || direction === 'south-west' ? 'r' : 'l';

/** To which side an elbow bends. */
export function armBend(direction: Direction, side: Side, anatomicalRear = false): 1 | -1 {
  const { forward, depth, rear } = FACINGS[direction];
  if (anatomicalRear && rear) return side === 'l' ? -1 : 1;
  if (Math.abs(forward) > 0.5) return forward > 0 ? 1 : -1;
  return (side === 'l') === depth >= 0 ? 1 : -1;
}
