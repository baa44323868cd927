import type { Point } from '../types/world.ts';

/** Length of a step. `Math.hypot` rounds differently in each engine, but page and server must agree. */
export const stepLength = (dx: number, dy: number): number => Math.sqrt(dx * dx + dy * dy);

export const distance = (a: Point, b: Point): number => stepLength(a.x - b.x, a.y - b.y);
