import type { Picture, Point } from '../renderer/surface.ts';
import { drawSheared } from './sheared.ts';

/** Where a picture of a wall or a fence touches the ground, in its own pixels: its left end and its right end. */
export type GroundLine = readonly [left: readonly [x: number, y: number], right: readonly [x: number, y: number]];

/** Stretches and shears a picture so that its ends stand on two points of the screen. Its height stays the same. */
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
