import type { Point } from '../../../shared/types/world.ts';
import { makeDrawing } from '../../renderer/images/canvas.ts';
import type { Picture, Stage } from '../../renderer/surface.ts';

interface PaintOptions {
  /** In world pixels. Only one of width and height is needed. */
  width?: number;
  height?: number;
  alpha?: number;
  /** Moves the foot down, in world pixels. */
  offsetY?: number;
  /** The point of the picture that touches the ground, as fractions of its size. */
  groundPivot?: readonly [x: number, y: number];
}

/** Where a picture was drawn, in screen pixels. */
export interface Painted {
  p: Point;
  width: number;
  height: number;
  centerX: number;
  footY: number;
}

const FOOT = [0.5, 1] as const;

/** Draws a picture with its foot or ground point at a position. */
export function paint(stage: Stage, key: string, at: Point, options: PaintOptions): Painted {
  const { zoom, manifest, images } = stage;
  const { width, height = 0, alpha = 1, offsetY = 0, groundPivot = FOOT } = options;
  const crop = manifest.images[key]?.crop;
  if (!crop || !images[key]) throw new Error(`ภาพพื้นที่ยังไม่พร้อม: ${key}`);
  const [, , cropWidth, cropHeight] = crop;
  const p = stage.project(at.x, at.y);
  const size = (width ?? (height * cropWidth) / cropHeight) * zoom;
  const tall = (size * cropHeight) / cropWidth;
  const centerX = p.x + (0.5 - groundPivot[0]) * size;
  const footY = p.y + offsetY * zoom + (1 - groundPivot[1]) * tall;
  stage.sprite(key, centerX, footY, size, alpha);
  return { p, width: size, height: tall, centerX, footY };
}

/** A greyed copy of a picture. It is made by blending, as not every browser supports canvas filters. */
export function muted(picture: Picture): Picture {
  const { canvas, ctx } = makeDrawing(picture.width, picture.height);
  ctx.drawImage(picture, 0, 0);
  ctx.globalCompositeOperation = 'saturation';
  ctx.fillStyle = 'rgb(128 128 128 / 0.6)';
  ctx.fillRect(0, 0, canvas.width, canvas.height);
  // Restore the transparent pixels.
  ctx.globalCompositeOperation = 'destination-in';
  ctx.drawImage(picture, 0, 0);
  return canvas;
}

/** Makes a picture clickable for an object; `reach` is half the width of the area, relative to the picture's. */
export function offer(
  { hitAreas }: Pick<Stage, 'hitAreas'>,
  id: string,
  { x, foot, width, height }: { x: number; foot: number; width: number; height: number },
  reach: number,
): void {
  hitAreas.push({ type: 'object', id, shape: 'body', x, top: foot - height, bottom: foot, halfWidth: reach * width });
}
