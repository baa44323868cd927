import type { Affine } from '../pixels/layer.ts';
import { makeDrawing } from '../renderer/images/canvas.ts';
import type { Picture } from '../renderer/surface.ts';

/** A picture that leans already, and where its old corner lies in it. */
interface Leaning {
  canvas: HTMLCanvasElement;
  left: number;
  above: number;
}

const leaning = new WeakMap<Picture, Map<string, Leaning>>();

/** `across` is how far each row is moved against the one above it, `down` each column against the one beside it. */
function leaningOf(image: Picture, across: number, down: number): Leaning {
  let known = leaning.get(image);
  if (!known) leaning.set(image, (known = new Map()));
  const key = `${across.toFixed(3)},${down.toFixed(3)}`;
  let picture = known.get(key);
  if (!picture) {
    const { width, height } = image;
    const [aside, below] = [across * height, down * width];
    const [left, above] = [Math.ceil(Math.max(0, -aside)), Math.ceil(Math.max(0, -below))];
    const { canvas, ctx } = makeDrawing(width + Math.ceil(Math.abs(aside)), height + Math.ceil(Math.abs(below)));
    ctx.transform(1, down, across, 1, left, above);
    ctx.drawImage(image, 0, 0);
    known.set(key, (picture = { canvas, left, above }));
  }
  return picture;
}

/**
 * Draws a lasting picture through a map of the plane, which only grows and moves with the view. It is sheared once: done
 * by every frame, that costs four times as much as drawing it.
 */
export function drawSheared(ctx: CanvasRenderingContext2D, image: Picture, [a, b, c, d, e, f]: Affine): void {
  const { canvas, left, above } = leaningOf(image, c / a, b / d);
  ctx.save();
  ctx.transform(a, 0, 0, d, e - a * left, f - d * above);
  ctx.drawImage(canvas, 0, 0);
  ctx.restore();
}
