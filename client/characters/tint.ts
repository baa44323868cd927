import type { Rgba } from './wearables/pixels.ts';

/**
 * Gives a picture, or what of it lies under a mask, one colour in its own shades; `reference` is the brightness that
 * becomes the colour itself.
 */
export function tint(pixels: Rgba, color: string, reference: number, mask = pixels): void {
  const target = [1, 3, 5].map((at) => parseInt(color.slice(at, at + 2), 16));
  for (let i = 0; i < pixels.length; i += 4) {
    if (!pixels[i + 3] || !mask[i + 3]) continue;
    const shade = (pixels[i]! + pixels[i + 1]! + pixels[i + 2]!) / 3 / reference;
    for (let k = 0; k < 3; k++) pixels[i + k] = Math.min(255, Math.round(target[k]! * shade));
  }
}

/** The brightness in which gear that can be dyed was drawn. */
export const GEAR_BRIGHTNESS = 150;
