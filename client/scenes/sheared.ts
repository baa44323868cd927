import type { Affine } from '../pixels/layer.ts';
import { makeDrawing } from '../renderer/images/canvas.ts';
import type { Picture } from '../renderer/surface.ts';

/** A sheared picture, and the position of its old corner in it. */
interface Leaning {
  canvas: HTMLCanvasElement;
  left: number;
  above: number;
}

const leaning = new WeakMap<Picture, Map<string, Leaning>>();

/** `across` is the offset of each row from the one above, `down` that of each column from the one beside it. */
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
 * Draws a permanent picture through a transformation. The sheared picture is cached, as shearing it in every frame
 * takes four times as long.
 */
export function drawSheared(ctx: CanvasRenderingContext2D, image: Picture, [a, b, c, d, e, f]: Affine): void {
  const { canvas, left, above } = leaningOf(image, c / a, b / d);
  ctx.save();
  ctx.transform(a, 0, 0, d, e - a * left, f - d * above);
  ctx.drawImage(canvas, 0, 0);
  ctx.restore();
}
