import type { Point } from '../types/world.ts';

/** How far a step goes. Engines round `Math.hypot` each in their own way, and every page must agree with the server. */
export const stepLength = (dx: number, dy: number): number => Math.sqrt(dx * dx + dy * dy);

export const distance = (a: Point, b: Point): number => stepLength(a.x - b.x, a.y - b.y);
