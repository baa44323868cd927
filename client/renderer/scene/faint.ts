import { blueOf, greenOf, redOf } from '../../pixels/layer.ts';
import { cutFromPaper } from '../../pixels/paper-cut.ts';
import { emptied, makeDrawing } from '../images/canvas.ts';
import type { Gallery, Picture } from '../surface.ts';

/**
 * Buildings in front of the player are drawn transparent, and simplified, as windows and signs over the ground would be
 * confusing.
 */

/** Size of the simplified picture's pixels. */
const COARSE = 2;
/** Brightening, as the colours are drawn at a quarter of their strength. */
const LIGHT = 1.3;
/** Number of pictures to keep; fewer buildings hide a player at once. */
const KEPT = 6;
const recent: string[] = [];

/** The key of a building's simplified picture: flat colours and an outline. It is created on first use. */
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
  small.ctx.scale(1 / COARSE, 1 / COARSE);
  house(small.ctx);
  const picture = small.ctx.getImageData(0, 0, w, h);
  const [main = 0] = cutFromPaper({ width: w, height: h, pixels: new Uint32Array(picture.data.buffer) }, LIGHT);
  small.ctx.putImageData(picture, 0, 0);
  ctx.drawImage(small.canvas, 0, 0, w * COARSE, h * COARSE);
  ctx.globalCompositeOperation = 'destination-in';
  house(ctx);
  ctx.globalCompositeOperation = 'source-over';

  const rim = makeDrawing(width!, height!);
  for (const [x, y] of [
    [1, 0],
    [-1, 0],
    [0, 1],
    [0, -1],
  ] as const) {
    rim.ctx.globalCompositeOperation = 'copy';
    house(rim.ctx);
    rim.ctx.globalCompositeOperation = 'destination-out';
    house(rim.ctx, x, y);
    rim.ctx.globalCompositeOperation = 'source-in';
    rim.ctx.fillStyle = paler(main);
    rim.ctx.fillRect(0, 0, width!, height!);
    ctx.drawImage(rim.canvas, 0, 0);
  }
  emptied(small.canvas);
  emptied(rim.canvas);
  return canvas;
}

const paler = (color: number): string =>
  `rgb(${[redOf(color), greenOf(color), blueOf(color)].map((part) => Math.round((part + 2 * 255) / 3)).join(' ')})`;
