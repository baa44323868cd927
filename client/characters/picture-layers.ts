import { FRAME, type Layer } from '../pixels/layer.ts';
import { makeCanvas } from '../renderer/images/canvas.ts';
import type { Picture } from '../renderer/surface.ts';
import { pixelsOf, type Rgba } from './wearables/pixels.ts';

/** Converts decoded pictures to layers of pixels, on which gear is fitted, and back. */

export const layerOf = (picture: Picture, width = FRAME, height = FRAME): Layer => ({
  width,
  height,
  pixels: new Uint32Array(pixelsOf(picture, width, height).buffer),
});

/** The same pixels as bytes for red, green, blue and alpha. */
export const rgbaOf = ({ pixels }: Layer): Rgba =>
  new Uint8ClampedArray(pixels.buffer, pixels.byteOffset, pixels.byteLength);

const imageData = (layer: Layer): ImageData =>
  new ImageData(rgbaOf(layer) as ImageDataArray, layer.width, layer.height);

export function canvasOf(layer: Layer): HTMLCanvasElement {
  const { width, height } = layer;
  const canvas = makeCanvas(width, height);
  canvas.getContext('2d')!.putImageData(imageData(layer), 0, 0);
  return canvas;
}

let press: OffscreenCanvasRenderingContext2D | undefined;

/** For pictures that aren't drawn on later: takes a third of the time of a canvas, where browsers support it. */
export function bitmapOf(layer: Layer): Picture {
  if (typeof OffscreenCanvas === 'undefined') return canvasOf(layer);
  press ??= new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true })!;
  const { canvas } = press;
  canvas.width = layer.width;
  canvas.height = layer.height;
  press.putImageData(imageData(layer), 0, 0);
  return canvas.transferToImageBitmap();
}
