import { makeDrawing } from '../../renderer/images/canvas.ts';

/**
 * The glow around a shape, without the shape itself, as a square picture. It is painted once, because a canvas blurs
 * shadows anew in every frame: slow for rotated pictures, and with a blend mode it blurs the whole view.
 */
export function paintGlow(
  side: number,
  colour: string,
  blur: number,
  shape: (ctx: CanvasRenderingContext2D) => void,
): HTMLCanvasElement {
  const { canvas, ctx } = makeDrawing(side, side);
  ctx.shadowColor = colour;
  ctx.shadowBlur = blur;
  // Only the shadow is wanted, so the shape is drawn beside the canvas. Shadow offsets ignore the transform.
  ctx.shadowOffsetX = side;
  ctx.translate(-side / 2, side / 2);
  shape(ctx);
  return canvas;
}
