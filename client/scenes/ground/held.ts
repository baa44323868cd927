/** Tells whether something, in isometric pixels, lies on a canvas: the ground is painted in parts. */
export type IsHeld = (x: number, y: number, width: number, height: number) => boolean;

export function heldBy(ctx: CanvasRenderingContext2D): IsHeld {
  const { a, d, e, f } = ctx.getTransform();
  const [left, top] = [-e / a, -f / d];
  const [right, bottom] = [left + ctx.canvas.width / a, top + ctx.canvas.height / d];
  return (x, y, width, height) => x <= right && y <= bottom && x + width >= left && y + height >= top;
}
