import { type Direction, TURNS } from './directions.ts';
import type { Vec2 } from '../pixels/curve.ts';

/** The eight directions in the order of art. */
export const RIG_DIRECTIONS = TURNS;

/** All directions, starting with the shown one and then its neighbours on both sides. */
export const sidesFrom = (shown: Direction): Direction[] =>
  [0, 1, -1, 2, -2, 3, -3, 4].map((turn) => RIG_DIRECTIONS[(RIG_DIRECTIONS.indexOf(shown) + turn + 8) % 8]!);

export const RIG_DIRECTION_NAMES: Record<Direction, string> = {
  south: 'หน้า',
  'south-east': 'หน้าเฉียงขวา',
  east: 'ขวา',
  'north-east': 'หลังเฉียงขวา',
  north: 'หลัง',
  'north-west': 'หลังเฉียงซ้าย',
  west: 'ซ้าย',
  'south-west': 'หน้าเฉียงซ้าย',
};

export type Side = 'l' | 'r';
export const SIDES: readonly Side[] = ['l', 'r'];

/** The direction of a body as a vector: `forward` to the right of the picture, `depth` towards the viewer. */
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

/** The side to which an elbow bends. */
export function armBend(direction: Direction, side: Side, anatomicalRear = false): 1 | -1 {
  const { forward, depth, rear } = FACINGS[direction];
  if (anatomicalRear && rear) return side === 'l' ? -1 : 1;
  if (Math.abs(forward) > 0.5) return forward > 0 ? 1 : -1;
  return (side === 'l') === depth >= 0 ? 1 : -1;
}

/** Rotates a pose that was made for the front view. */
export interface FacingView {
  index: number;
  /** Cosine and sine of the rotation: 1 and 0 are the front view. */
  co: number;
  si: number;
  back: boolean;
  /** Rotates a point about the body's vertical axis; `depth` is its distance towards the viewer before that. */
  point(at: Vec2, depth?: number): Vec2;
}

/** The camera looks down slightly, so nearer points are lower. */
const TILT = 0.19;

export function rigProjection(direction: Direction): FacingView {
  const index = RIG_DIRECTIONS.indexOf(direction);
  const yaw = (index * Math.PI) / 4;
  const [co, si] = [Math.cos(yaw), Math.sin(yaw)];
  return {
    index,
    co,
    si,
    back: co < -0.1,
    point: ([x, y], depth = 0) => [96 + (x - 96) * co + depth * si, y + (depth * co - (x - 96) * si) * TILT],
  };
}

export const isEastward = (direction: Direction): boolean => direction.includes('east');
export const isWestward = (direction: Direction): boolean => direction.includes('west');
