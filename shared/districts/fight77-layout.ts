/*
 * Lays out an arena as data: walls, fences and furniture. Walls and fences are pictures stretched
 * between two points, and only furniture carries a collision box here. The walls run 20 tiles
 * along each of two sides, in pieces of five.
 */
import type { Point, Rect } from '../types/world.ts';

/** A picture stretched along the ground from one point to the other. */
export interface ArenaSegment {
  art: string;
  a: readonly [x: number, y: number];
  b: readonly [x: number, y: number];
}

/**
 * The point places the picture, while `collision` is given separately in map coordinates. Moving a
 * piece means changing both.
 */
export interface ArenaFurniture extends Point {
  id: string;
  art: string;
  /** Drawn pixels at zoom 1. */
  width: number;
  collision: Rect;
}

const segment = (art: string, ax: number, ay: number, bx: number, by: number): ArenaSegment => ({
  art,
  a: [ax, ay],
  b: [bx, by],
});

/** The south and east sides have no walls, so that players see inside. */
export const FIGHT77_WALLS = Object.freeze<readonly ArenaSegment[]>([
  ...[0, 5, 10, 15].map((x) => segment('wall-down', x, 0, x + 5, 0)),
  ...[0, 5, 10, 15].map((y) => segment('wall-up', 0, y + 5, 0, y)),
]);

/**
 * The pieces close a rectangle from (5, 5) to (15, 14). Those along y start at the greater y, as
 * the walls do; the one from x 9 to 11 fills the middle of the south side.
 */
export const FIGHT77_FENCES = Object.freeze<readonly ArenaSegment[]>([
  segment('fence-down', 5, 5, 10, 5),
  segment('fence-down', 10, 5, 15, 5),
  segment('fence-up', 5, 9.5, 5, 5),
  segment('fence-up', 5, 14, 5, 9.5),
  segment('fence-up', 15, 9.5, 15, 5),
  segment('fence-up', 15, 14, 15, 9.5),
  segment('fence-down', 5, 14, 9, 14),
  segment('fence-down', 11, 14, 15, 14),
  segment('fence-down', 9, 14, 11, 14),
]);

const furniture = (
  id: string,
  art: string,
  x: number,
  y: number,
  width: number,
  [cx, cy, w, h]: readonly [number, number, number, number],
): ArenaFurniture => ({ id, art, x, y, width, collision: { x: cx, y: cy, w, h } });

/**
 * The last four numbers are the collision box: the western stand covers x 1.2 to 2.7 and y 4 to 7.
 */
export const FIGHT77_FURNITURE = Object.freeze<readonly ArenaFurniture[]>([
  furniture('spectator-west', 'bleachers', 2, 6.5, 125, [1.2, 4, 1.5, 3]),
  furniture('spectator-east', 'bleachers', 17.4, 7.5, 145, [16.5, 5, 1.6, 3]),
  furniture('registration', 'registration', 4.5, 18.3, 135, [3.3, 18, 2.4, 0.6]),
  furniture('medical', 'medical', 16.5, 18.2, 125, [15.5, 17.9, 2, 0.8]),
  furniture('training', 'training', 2.3, 14.2, 105, [1.6, 13.5, 1.3, 1]),
]);
