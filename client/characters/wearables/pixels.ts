import { makeCanvas } from '../../renderer/images/canvas.ts';
import type { Picture } from '../../renderer/surface.ts';

/** Reads and changes the pixels of pictures. */

export type Rgba = Uint8ClampedArray;

export interface Sketch {
  canvas: HTMLCanvasElement;
  ctx: CanvasRenderingContext2D;
}

/** An empty canvas whose pixels are read back often; smoothing is off. */
export function sketch(width: number, height: number): Sketch {
  const canvas = makeCanvas(width, height);
  const ctx = canvas.getContext('2d', { willReadFrequently: true })!;
  ctx.imageSmoothingEnabled = false;
  return { canvas, ctx };
}

/** The picture's pixels in a frame of that size, from its upper left corner. */
export function pixelsOf(picture: Picture, width = picture.width, height = picture.height): Rgba {
  const { ctx } = sketch(width, height);
  ctx.drawImage(picture, 0, 0);
  return ctx.getImageData(0, 0, width, height).data;
}

/** A copy of the picture, whose pixels `change` has edited in place. */
export function repainted(
  picture: Picture,
  change: (pixels: Rgba) => void,
  width = picture.width,
  height = picture.height,
): HTMLCanvasElement {
  const { canvas, ctx } = sketch(width, height);
  ctx.drawImage(picture, 0, 0);
  const pixels = ctx.getImageData(0, 0, width, height);
  change(pixels.data);
  ctx.putImageData(pixels, 0, 0);
  return canvas;
}

/** The part of a picture that lies on the painted part of another. */
export function within(picture: Picture, shape: Picture): HTMLCanvasElement {
  const { canvas, ctx } = sketch(shape.width, shape.height);
  ctx.drawImage(picture, 0, 0);
  ctx.globalCompositeOperation = 'destination-in';
  ctx.drawImage(shape, 0, 0);
  return canvas;
}

/** Clears what is under the painted part of a picture. */
export function clearUnder(ctx: CanvasRenderingContext2D, shape: Picture): void {
  ctx.globalCompositeOperation = 'destination-out';
  ctx.drawImage(shape, 0, 0);
  ctx.globalCompositeOperation = 'source-over';
}

export interface Edges {
  left: number;
  top: number;
  /** Inclusive. */
  right: number;
  bottom: number;
}

/** The smallest box around all painted pixels in these rows; undefined if there are none. */
export function edgesOf(pixels: Rgba, width: number, from = 0, to = pixels.length / 4 / width): Edges | undefined {
  const edges: Edges = { left: width, top: -1, right: -1, bottom: -1 };
  for (let y = from; y < to; y++)
    for (let x = 0; x < width; x++) {
      if (!pixels[(y * width + x) * 4 + 3]) continue;
      if (edges.top < 0) edges.top = y;
      edges.bottom = y;
      edges.left = Math.min(edges.left, x);
      edges.right = Math.max(edges.right, x);
    }
  return edges.top < 0 ? undefined : edges;
}

/** The nearest whole number; halves go up. */
export const nearest = (value: number): number => Math.floor(value + 0.5);

/** The entry of a sorted list that is closest to a row or column; of two equally close ones the first. */
export function nearestRow(rows: readonly number[], wanted: number): number {
  let best = rows[0]!;
  for (const row of rows) if (Math.abs(row - wanted) < Math.abs(best - wanted)) best = row;
  return best;
}
