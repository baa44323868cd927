import { isColor } from '../../shared/items/customization.ts';
import { ORIGINAL_COLORS, ORIGINAL_SKIN } from './appearance-colors.ts';

/** Recolours hair, clothes and skin by masks where colours alone would mislead: rice is as pale as a shirt. */
export type Region = 'hairColor' | 'shirt' | 'pants' | 'skin';

const ORIGINAL: Record<Region, string> = { ...ORIGINAL_COLORS, skin: ORIGINAL_SKIN };
export const REGIONS = Object.keys(ORIGINAL) as Region[];

/** Pixels of this brightness (skin: of this colour) get exactly the chosen colour. */
const REFERENCE: Record<Region, readonly [r: number, g: number, b: number]> = {
  hairColor: [65, 65, 65],
  shirt: [216, 216, 216],
  pants: [65, 65, 65],
  skin: [199, 140, 98],
};

/** Gives one region of a picture its chosen colour; the shading stays. */
export function dyeRegion(pixels: Uint8ClampedArray, mask: Uint8ClampedArray, region: Region, chosen: unknown): void {
  if (!isColor(chosen) || chosen.toLowerCase() === ORIGINAL[region]) return;
  const target = [1, 3, 5].map((at) => parseInt(chosen.slice(at, at + 2), 16));
  for (let i = 0; i < pixels.length; i += 4) {
    if (!pixels[i + 3] || !mask[i + 3]) continue;
    const light = (pixels[i]! + pixels[i + 1]! + pixels[i + 2]!) / 3;
    for (let k = 0; k < 3; k++) {
      const shade = region === 'skin' ? pixels[i + k]! : light;
      pixels[i + k] = Math.round((target[k]! * shade) / REFERENCE[region][k]!);
    }
  }
}
