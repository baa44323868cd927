import { emptied, makeDrawing } from '../images/canvas.ts';
import type { Gallery, Picture } from '../surface.ts';

/** A house before the player is seen through. All its windows and signs over the ground's own marks would be a tangle. */

/** Pixels of a house that become one. */
const COARSE = 3;
/** More than ever stand before a player at once. */
const KEPT = 6;
const recent: string[] = [];
const LINE = 2;
const CHALK = '#fffbea';
const HAZE = '#f4ecd824';

/** The key of a house's faint picture: its masses without their details, and its outline. Made when first needed. */
export function faintKey({ images, manifest }: Gallery, key: string): string {
  const faint = `${key}|faint`;
  const [image, record] = [images[key], manifest.images[key]];
  if (!image || !record) return key;
  if (!images[faint]) {
    const crop = record.crop ?? ([0, 0, image.width, image.height] as const);
    images[faint] = faintly(image, crop);
    manifest.images[faint] = { path: faint, crop: [0, 0, crop[2], crop[3]] };
    recent.push(faint);
  }
  if (recent.length > KEPT) {
    const oldest = recent.shift()!;
    const drawing = images[oldest] as HTMLCanvasElement | undefined;
    if (drawing) emptied(drawing);
    delete images[oldest];
  }
  return faint;
}

function faintly(image: Picture, [left, top, width, height]: readonly number[]): HTMLCanvasElement {
  const { canvas, ctx } = makeDrawing(width!, height!);
  const house = (brush: CanvasRenderingContext2D, x = 0, y = 0): void =>
    brush.drawImage(image, left!, top!, width!, height!, x, y, width!, height!);
  const [w, h] = [Math.ceil(width! / COARSE), Math.ceil(height! / COARSE)];
  const small = makeDrawing(w, h);
  small.ctx.imageSmoothingEnabled = ctx.imageSmoothingEnabled = true;
  small.ctx.imageSmoothingQuality = 'high';
  small.ctx.drawImage(image, left!, top!, width!, height!, 0, 0, w, h);
  // Over itself, so that its rim is as solid as its middle.
  for (let i = 0; i < 4; i++) ctx.drawImage(small.canvas, 0, 0, width!, height!);
  ctx.globalCompositeOperation = 'destination-in';
  house(ctx);
  // Its light and dark sides are told apart even so.
  ctx.globalCompositeOperation = 'overlay';
  ctx.drawImage(canvas, 0, 0);
  ctx.globalCompositeOperation = 'source-atop';
  ctx.fillStyle = HAZE;
  ctx.fillRect(0, 0, width!, height!);

  const rim = makeDrawing(width!, height!);
  for (const [x, y] of [
    [LINE, 0],
    [-LINE, 0],
    [0, LINE],
    [0, -LINE],
  ] as const) {
    rim.ctx.globalCompositeOperation = 'copy';
    house(rim.ctx);
    rim.ctx.globalCompositeOperation = 'destination-out';
    house(rim.ctx, x, y);
    rim.ctx.globalCompositeOperation = 'source-in';
    rim.ctx.fillStyle = CHALK;
    rim.ctx.fillRect(0, 0, width!, height!);
    ctx.drawImage(rim.canvas, 0, 0);
  }
  emptied(small.canvas);
  emptied(rim.canvas);
  return canvas;
}
