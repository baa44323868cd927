import { makeDrawing } from '../renderer/images/canvas.ts';
import type { Picture, Point } from '../renderer/surface.ts';

/** Where a picture of a wall or a fence touches the ground, in its own pixels: its left end and its right end. */
export type GroundLine = readonly [left: readonly [x: number, y: number], right: readonly [x: number, y: number]];

/** A picture whose columns are moved down one after the other, and how far its corner lies above the old one. */
interface Leaning {
  canvas: HTMLCanvasElement;
  above: number;
}

const leaning = new WeakMap<Picture, Map<string, Leaning>>();

/** Sheared once: a picture that a frame has to shear costs four times as much as an upright one. */
function leaningOf(image: Picture, slope: number): Leaning {
  let slopes = leaning.get(image);
  if (!slopes) leaning.set(image, (slopes = new Map()));
  const key = slope.toFixed(3);
  let picture = slopes.get(key);
  if (!picture) {
    const { width, height } = image;
    const above = Math.ceil(Math.max(0, -slope * width));
    const { canvas, ctx } = makeDrawing(width, height + Math.ceil(Math.abs(slope * width)));
    ctx.transform(1, slope, 0, 1, 0, above);
    ctx.drawImage(image, 0, 0);
    slopes.set(key, (picture = { canvas, above }));
  }
  return picture;
}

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
  const slope = ((b.y - a.y) / scaleY - (right[1] - left[1])) / length;
  const { canvas, above } = leaningOf(image, slope);
  const x = a.x - scaleX * left[0];
  const y = a.y - scaleY * (left[1] + slope * left[0] + above);
  ctx.drawImage(canvas, x, y, canvas.width * scaleX, canvas.height * scaleY);
}
