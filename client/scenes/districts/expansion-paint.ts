import type { Point } from '../../../shared/types/world.ts';
import { makeDrawing } from '../../renderer/images/canvas.ts';
import type { Picture, Stage } from '../../renderer/surface.ts';

interface PaintOptions {
  /** In world pixels; one of the two, the other follows. */
  width?: number;
  height?: number;
  alpha?: number;
  /** Moves the foot down, in world pixels. */
  offsetY?: number;
  /** The point of the picture that stands on the ground, as shares of its width and height. */
  groundPivot?: readonly [x: number, y: number];
}

/** Where a picture went, in screen pixels. */
export interface Painted {
  p: Point;
  width: number;
  height: number;
  centerX: number;
  footY: number;
}

const FOOT = [0.5, 1] as const;

/** Draws a picture of the map with its foot, or its ground point, on a place. */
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

/** Old concrete beside the lit pictures. It loses its colour by blending, for not every browser's canvas has filters. */
export function muted(picture: Picture): Picture {
  const { canvas, ctx } = makeDrawing(picture.width, picture.height);
  ctx.drawImage(picture, 0, 0);
  ctx.globalCompositeOperation = 'saturation';
  ctx.fillStyle = 'rgb(128 128 128 / 0.6)';
  ctx.fillRect(0, 0, canvas.width, canvas.height);
  // What was empty is empty again.
  ctx.globalCompositeOperation = 'destination-in';
  ctx.drawImage(picture, 0, 0);
  return canvas;
}

/** Lets a click on a picture open an object; `reach` is the half width, as a share of the picture's width. */
export function offer(
  { hitAreas }: Pick<Stage, 'hitAreas'>,
  id: string,
  { x, foot, width, height }: { x: number; foot: number; width: number; height: number },
  reach: number,
): void {
  hitAreas.push({ type: 'object', id, shape: 'body', x, top: foot - height, bottom: foot, halfWidth: reach * width });
}
