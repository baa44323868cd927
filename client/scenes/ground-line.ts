import type { Picture, Point } from '../renderer/surface.ts';
import { drawSheared } from './sheared.ts';

/** The points where a wall's picture touches the ground, in its own pixels: left and right end. */
export type GroundLine = readonly [left: readonly [x: number, y: number], right: readonly [x: number, y: number]];

/** Draws a picture sheared so that its ends are at two points of the screen. Its height doesn't change. */
export function drawAlong(
  ctx: CanvasRenderingContext2D,
  image: Picture,
  [left, right]: GroundLine,
  a: Point,
  b: Point,
  scaleY: number,
): void {
  const length = right[0] - left[0];
  const scaleX = (b.x - a.x) / length;
  const shear = (b.y - a.y - scaleY * (right[1] - left[1])) / length;
  const corner = [a.x - scaleX * left[0], a.y - shear * left[0] - scaleY * left[1]] as const;
  drawSheared(ctx, image, [scaleX, shear, 0, scaleY, ...corner]);
}
