import {
  blank,
  blueOf,
  type Box,
  bounds,
  greenOf,
  type Layer,
  redOf,
  repaint,
  stretch,
  colorOf,
  alphaOf,
} from '../../pixels/layer.ts';

/** Whatever a box of a picture holds, in a box of a part; nothing for an empty box. */
export function fitted(source: Layer, box: Box | undefined, target: Box): Layer | undefined {
  const found = bounds(source, box);
  return found && stretch(blank(), source, found, target);
}

/** Red lacquer in the light and shade of the pack's own cloth. */
export const redPack = (pack: Layer): Layer =>
  repaint(pack, (color) => {
    const light = 0.21 * redOf(color) + 0.71 * greenOf(color) + 0.08 * blueOf(color);
    return colorOf(
      Math.round(0.62 * light + 18),
      Math.round(0.19 * light + 5),
      Math.round(0.22 * light + 7),
      alphaOf(color),
    );
  });
