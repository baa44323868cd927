import { emptied, makeDrawing } from './canvas.ts';

/** A context that draws in CSS pixels, and how many pixels of the screen each of them has. */
export interface Screen {
  ctx: CanvasRenderingContext2D;
  dpr: number;
}

/** From here on, a screen is fine enough for the small loops and marks of Thai letters. */
const FINE = 2;

/** Paints a picture of so many CSS pixels for one screen. For a coarse one it is painted finer and scaled down, once. */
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

/** Lays such a picture on whole pixels of its screen: no frame has to scale it. */
export function layForScreen({ ctx, dpr }: Screen, picture: HTMLCanvasElement, x: number, y: number): void {
  const [left, top] = [Math.round(x * dpr) / dpr, Math.round(y * dpr) / dpr];
  ctx.drawImage(picture, left, top, picture.width / dpr, picture.height / dpr);
}
