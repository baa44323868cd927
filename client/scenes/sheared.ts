import { nextIdleMoment } from '../kit/loading/idle.ts';
import type { Affine } from '../pixels/layer.ts';
import { makeDrawing } from '../renderer/images/canvas.ts';
import type { Picture } from '../renderer/surface.ts';

/** A sheared picture, and the position of its old corner in it. */
interface Leaning {
  canvas: HTMLCanvasElement;
  left: number;
  above: number;
}

/** For each picture its sheared ones; nothing yet for those that are being made. */
const leaning = new WeakMap<Picture, Map<string, Leaning | undefined>>();

let last: Promise<unknown> = Promise.resolve();

/** `across` is the offset of each row from the one above, `down` that of each column from the one beside it. */
function leaningOf(image: Picture, across: number, down: number): Leaning | undefined {
  let known = leaning.get(image);
  if (!known) leaning.set(image, (known = new Map()));
  const key = `${across.toFixed(3)},${down.toFixed(3)}`;
  if (!known.has(key)) {
    known.set(key, undefined);
    // Where there is no memory for it, the picture goes on being drawn through the transformation.
    const make = (): unknown => known.set(key, shear(image, across, down));
    last = last
      .then(nextIdleMoment)
      .then(make)
      .catch(() => {});
  }
  return known.get(key);
}

function shear(image: Picture, across: number, down: number): Leaning {
  const { width, height } = image;
  const [aside, below] = [across * height, down * width];
  const [left, above] = [Math.ceil(Math.max(0, -aside)), Math.ceil(Math.max(0, -below))];
  const { canvas, ctx } = makeDrawing(width + Math.ceil(Math.abs(aside)), height + Math.ceil(Math.abs(below)));
  ctx.transform(1, down, across, 1, left, above);
  ctx.drawImage(image, 0, 0);
  return { canvas, left, above };
}

/**
 * Draws a permanent picture through a transformation. The sheared picture is cached, as shearing it in every frame takes
 * four times as long. No frame waits for that: it is done in idle moments.
 */
export function drawSheared(ctx: CanvasRenderingContext2D, image: Picture, affine: Affine): void {
  const [a, b, c, d, e, f] = affine;
  const sheared = leaningOf(image, c / a, b / d);
  ctx.save();
  if (sheared) {
    const { canvas, left, above } = sheared;
    ctx.transform(a, 0, 0, d, e - a * left, f - d * above);
    ctx.drawImage(canvas, 0, 0);
  } else {
    ctx.transform(...affine);
    ctx.drawImage(image, 0, 0);
  }
  ctx.restore();
}
