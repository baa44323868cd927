import { blueOf, bounds, copyOf, greenOf, type Layer, redOf } from './layer.ts';

/** Removes outlines from pictures. Posed figures get theirs when all parts are combined. */

const DARK = 54;
/** Width of the outline in pixels. */
const LINE = 2;

const isDark = (color: number): boolean => redOf(color) + greenOf(color) + blueOf(color) < DARK;

export const withoutLine = (image: Layer): Layer => peel(copyOf(image));

/** Removes the outline, modifying the picture. */
export function peel(image: Layer): Layer {
  const { width, height, pixels } = image;
  const box = bounds(image);
  if (!box) return image;
  const line: number[] = [];
  const [x0, y0, w, h] = box;
  const isOpen = (x: number, y: number): boolean =>
    x < 0 || y < 0 || x >= width || y >= height || !pixels[y * width + x];
  for (let y = y0; y < y0 + h; y++)
    for (let x = x0; x < x0 + w; x++) {
      const i = y * width + x;
      if (!pixels[i] || !isDark(pixels[i])) continue;
      if (isOpen(x - LINE, y) || isOpen(x + LINE, y) || isOpen(x, y - LINE) || isOpen(x, y + LINE)) line.push(i);
    }
  for (const i of line) pixels[i] = 0;
  return image;
}
