import type { Rgba } from './wearables/pixels.ts';

/**
 * Colours a picture, or the part of it under a mask, and keeps its shading. Pixels with the brightness `reference` get
 * exactly this colour.
 */
export function tint(pixels: Rgba, color: string, reference: number, mask = pixels): void {
  const target = [1, 3, 5].map((at) => parseInt(color.slice(at, at + 2), 16));
  for (let i = 0; i < pixels.length; i += 4) {
    if (!pixels[i + 3] || !mask[i + 3]) continue;
    const shade = (pixels[i]! + pixels[i + 1]! + pixels[i + 2]!) / 3 / reference;
    for (let k = 0; k < 3; k++) pixels[i + k] = Math.min(255, Math.round(target[k]! * shade));
  }
}

/** The average brightness of art for gear that can be dyed, as the `reference` of `tint`. */
export const GEAR_BRIGHTNESS = 150;
