import { emptied, makeDrawing } from './canvas.ts';

/** A context that draws in CSS pixels, and the number of device pixels in each. */
export interface Screen {
  ctx: CanvasRenderingContext2D;
  dpr: number;
}

/** From this pixel ratio on, the small details of Thai letters are drawn well. */
const FINE = 2;

/** Paints a picture of a size in CSS pixels. For low pixel ratios it is painted larger and scaled down once. */
export function paintForScreen(
  width: number,
  height: number,
  dpr: number,
  paint: (ctx: CanvasRenderingContext2D) => void,
): HTMLCanvasElement {
  const finer = dpr < FINE ? 2 : 1;
  const [w, h] = [Math.ceil(width * dpr), Math.ceil(height * dpr)];
  const { canvas, ctx } = makeDrawing(w * finer, h * finer);
  ctx.scale(dpr * finer, dpr * finer);
  paint(ctx);
  if (finer === 1) return canvas;
  const picture = makeDrawing(w, h);
  picture.ctx.imageSmoothingEnabled = true;
  picture.ctx.drawImage(canvas, 0, 0, w, h);
  emptied(canvas);
  return picture.canvas;
}

/** Draws such a picture aligned to device pixels, so that it isn't scaled in every frame. */
export function layForScreen({ ctx, dpr }: Screen, picture: HTMLCanvasElement, x: number, y: number): void {
  const [left, top] = [Math.round(x * dpr) / dpr, Math.round(y * dpr) / dpr];
  ctx.drawImage(picture, left, top, picture.width / dpr, picture.height / dpr);
}
