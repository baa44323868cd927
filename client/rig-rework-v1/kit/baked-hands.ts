import { alphaOf, type Box, copyOf, FRAME, isSkin, type Layer, redOf } from '../../pixels/layer.ts';

const REACH = 12;

/**
 * Removes hands that are painted on the picture of a trunk, and fills their place with the cloth beside them. `source`
 * is the picture whose colours tell skin from cloth.
 */
export function removeBakedHands(trunk: Layer, [left, top, width, height]: Box, source = trunk): Layer {
  const before = copyOf(trunk).pixels;
  const skin = source === trunk ? before : source.pixels;
  const clothBeside = (i: number, step: -1 | 1): number | undefined => {
    const row = Math.floor(i / FRAME);
    for (let away = 1; away <= REACH; away++) {
      const n = i + step * away;
      if (Math.floor(n / FRAME) !== row) return undefined;
      if (alphaOf(before[n]!) > 180 && redOf(before[n]!) > 20 && !isSkin(skin[n]!)) return before[n];
    }
    return undefined;
  };
  for (let y = top; y < top + height; y++)
    for (let x = left; x < left + width; x++) {
      const i = y * FRAME + x;
      if (isSkin(skin[i]!)) trunk.pixels[i] = clothBeside(i, 1) === undefined ? 0 : (clothBeside(i, -1) ?? 0);
    }
  return trunk;
}
