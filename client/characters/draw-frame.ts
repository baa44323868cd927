import type { FrameRecord } from '../renderer/art-formats.ts';
import type { Picture } from '../renderer/surface.ts';

/** Draws the part of a frame inside `bounds`, with its pivot (the feet) at the point. */
export function drawFrame(
  ctx: CanvasRenderingContext2D,
  { bounds, pivot }: FrameRecord,
  image: Picture,
  x: number,
  y: number,
  scale: number,
): void {
  const [left, top, right, bottom] = bounds ?? [0, 0, image.width, image.height];
  const [footX, footY] = pivot ?? [image.width / 2, image.height];
  const width = right - left;
  const height = bottom - top;
  const smooth = ctx.imageSmoothingEnabled;
  ctx.imageSmoothingEnabled = false;
  ctx.drawImage(
    image,
    left,
    top,
    width,
    height,
    x + (left - footX) * scale,
    y + (top - footY) * scale,
    width * scale,
    height * scale,
  );
  ctx.imageSmoothingEnabled = smooth;
}

/** Draws a whole picture with its pivot at the point. */
export function drawWhole(
  ctx: CanvasRenderingContext2D,
  image: Picture,
  [pivotX, pivotY]: readonly [x: number, y: number],
  x: number,
  y: number,
  scale: number,
): void {
  const smooth = ctx.imageSmoothingEnabled;
  ctx.imageSmoothingEnabled = false;
  ctx.drawImage(image, x - pivotX * scale, y - pivotY * scale, image.width * scale, image.height * scale);
  ctx.imageSmoothingEnabled = smooth;
}
