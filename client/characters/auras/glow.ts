import { makeDrawing } from '../../renderer/images/canvas.ts';

/**
 * The light around a shape, without the shape, as a small square picture with the shape's middle at its own. A canvas
 * blurs its shadows anew in every frame: for a turned picture that is dear, and while it blends, it is the whole view.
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
  // The shape itself stays outside; shadows are moved by pixels of the picture.
  ctx.shadowOffsetX = side;
  ctx.translate(-side / 2, side / 2);
  shape(ctx);
  return canvas;
}
