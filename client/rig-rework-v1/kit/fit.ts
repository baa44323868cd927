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

/** The content of a box, stretched to fill another one. Nothing if the box is empty. */
export function fitted(source: Layer, box: Box | undefined, target: Box): Layer | undefined {
  const found = bounds(source, box);
  return found && stretch(blank(), source, found, target);
}

/** Colours a pack like red lacquer, with the light and shadow of its own cloth. */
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
