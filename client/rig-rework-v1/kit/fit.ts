import {
  blank,
  blueOf,
  type Box,
  bounds,
  clearBox,
  greenOf,
  type Layer,
  redOf,
  repaint,
  stretch,
  colorOf,
  alphaOf,
} from '../pixels/layer.ts';

/** Puts whatever a box of a picture holds into a box of a part. An empty box leaves the part as it was. */
export function fit(part: Layer, source: Layer, box: Box | undefined, target: Box): boolean {
  const found = bounds(source, box);
  if (!found) return false;
  stretch(clearBox(part), source, found, target);
  return true;
}

export const fitted = (source: Layer, target: Box): Layer | undefined => {
  const part = blank();
  return fit(part, source, undefined, target) ? part : undefined;
};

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
