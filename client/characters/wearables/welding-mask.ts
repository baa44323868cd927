import type { Picture } from '../../renderer/surface.ts';
import { type Edges, edgesOf, nearest, pixelsOf, sketch, within } from './pixels.ts';

/** Fits the welding mask to the head of each frame. From behind only its strap is visible. */

export const WELDING_MASK = 'weldingMask';

const FROM_BEHIND = ['north', 'north-east', 'north-west'];
const STRAP = { at: 0.8, high: 2 };
/** The head's share of the body's height, for frames without a cap to measure. */
const HEAD_SHARE = 0.15;

/** The strap: two rows of the mask, as far as they lie on the head. */
export function strapOf(layer: Picture, body: Picture): HTMLCanvasElement | undefined {
  const { width, height } = layer;
  const edges = edgesOf(pixelsOf(layer), width);
  if (!edges) return undefined;
  const row = Math.floor(edges.top + (edges.bottom - edges.top) * STRAP.at);
  const { canvas, ctx } = sketch(width, height);
  ctx.drawImage(layer, 0, row, width, STRAP.high, 0, row, width, STRAP.high);
  return within(canvas, body);
}

interface Head {
  left: number;
  right: number;
  top: number;
  height: number;
}

/** Measures the head by the frame's cap, or estimates it from the bare body. */
export function headIn(anchor: Picture | undefined, body: Picture): Head | undefined {
  const seen = anchor ?? body;
  const pixels = pixelsOf(seen);
  const whole = edgesOf(pixels, seen.width);
  if (!whole) return undefined;
  const { top, bottom } = whole;
  const height = Math.max(1, anchor ? bottom - top + 7 : nearest((bottom - top + 1) * HEAD_SHARE));
  const skull = anchor ? whole : edgesOf(pixels, seen.width, top, top + nearest(height * 0.8));
  return skull && { left: skull.left, right: skull.right, top, height };
}

/** Position and size of the mask on a head. */
export function visorBox(head: Head, direction: string): [x: number, y: number, width: number, height: number] {
  const side = direction === 'east' ? 2 : direction === 'west' ? -2 : 0;
  const width = head.right - head.left + 3;
  return [nearest((head.left + head.right + 1 - width) / 2) + side, head.top + (side ? 6 : 2), width, head.height];
}

function fit(ctx: CanvasRenderingContext2D, layer: Picture, mask: Edges, head: Head, direction: string): void {
  const [x, y, width, height] = visorBox(head, direction);
  const [wide, high] = [mask.right - mask.left + 1, mask.bottom - mask.top + 1];
  ctx.save();
  ctx.translate(x, y);
  // In both side views the art shows the pane on the far side.
  if (direction === 'east' || direction === 'west') ctx.transform(-1, 0, 0, 1, width, 0);
  ctx.drawImage(layer, mask.left, mask.top, wide, high, 0, 0, width, height);
  ctx.restore();
}

export function drawWeldingMask(
  ctx: CanvasRenderingContext2D,
  layer: Picture,
  direction: string,
  body: Picture,
  anchor: Picture | undefined,
): void {
  if (FROM_BEHIND.includes(direction)) {
    const strap = strapOf(layer, body);
    if (strap) ctx.drawImage(strap, 0, 0);
    return;
  }
  const mask = edgesOf(pixelsOf(layer), layer.width);
  const head = headIn(anchor, body);
  if (mask && head) fit(ctx, layer, mask, head, direction);
}
