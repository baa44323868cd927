import { isColor } from '../../../shared/items/customization.ts';
import type { Picture } from '../../renderer/surface.ts';
import { GEAR_BRIGHTNESS, tint } from '../tint.ts';
import { pixelsOf, repainted } from './pixels.ts';

/** A layer in the colour that its wearer chose, or unchanged if there is nothing to dye. */
export function dyed(
  layer: Picture,
  mask: Picture | undefined,
  { color, baseColor }: { color?: string; baseColor?: string },
  [width, height]: readonly [number, number],
): Picture {
  if (!mask || !isColor(color) || color.toLowerCase() === baseColor?.toLowerCase()) return layer;
  const under = pixelsOf(mask, width, height);
  return repainted(layer, (pixels) => tint(pixels, color, GEAR_BRIGHTNESS, under), width, height);
}
