/*
 * Draws a lamp-coloured rim around a lift by stamping a flat silhouette of its picture three
 * times, shifted left, right and up. The silhouette is made on first use and kept for the picture,
 * so later frames only copy it.
 */
import { makeDrawing } from '../../renderer/images/canvas.ts';
import type { Picture, Stage } from '../../renderer/surface.ts';

/** A bright outline that makes lifts visible in walls of the same colour. */

const LAMP = '#edb35c';
const RIM = 2;
const SIDES = [
  [-1, 0],
  [1, 0],
  [0, -1],
] as const;

const silhouettes = new WeakMap<Picture, HTMLCanvasElement>();

function silhouetteOf(image: Picture, [left, top, width, height]: readonly number[]): HTMLCanvasElement {
  // The picture alone is the key, so it must come with the same crop each time.
  let canvas = silhouettes.get(image);
  if (canvas) return canvas;
  const drawing = makeDrawing(width!, height!);
  canvas = drawing.canvas;
  drawing.ctx.drawImage(image, -left!, -top!);
  // From here on, paint lands only where the picture is opaque, so the rectangle takes the lift's
  // shape.
  drawing.ctx.globalCompositeOperation = 'source-in';
  drawing.ctx.fillStyle = LAMP;
  drawing.ctx.fillRect(0, 0, width!, height!);
  silhouettes.set(image, canvas);
  return canvas;
}

/** Drawn before the lift's picture, which covers all but the outline. */
export function drawLiftOutline(
  { ctx, zoom, manifest, images }: Pick<Stage, 'ctx' | 'zoom' | 'manifest' | 'images'>,
  key: string,
  x: number,
  footY: number,
  width: number,
): void {
  const image = images[key];
  const crop = manifest.images[key]?.crop;
  if (!image || !crop) return;
  const height = (width * crop[3]) / crop[2];
  const rim = RIM * zoom;
  const silhouette = silhouetteOf(image, crop);
  const alpha = ctx.globalAlpha;
  // Multiplying keeps a fade that the caller has set.
  ctx.globalAlpha = alpha * 0.7;
  for (const [dx, dy] of SIDES)
    ctx.drawImage(silhouette, x - width / 2 + dx * rim, footY - height + dy * rim, width, height);
  ctx.globalAlpha = alpha;
}
