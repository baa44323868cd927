// Only while the generated body is switched off.
import { lasting } from '../../pixels/frames.ts';
import { alphaOf, blueOf, copyOf, greenOf, type Layer, redOf, repaint, withAlpha } from '../../pixels/layer.ts';

const CLEAR = 0.32;
const cleared = new WeakMap<Layer, Layer>();

/** Makes the pale glass of a mask see-through. */
export function clearVisor(image: Layer): Layer {
  let clear = cleared.get(image);
  if (!clear) {
    clear = repaint(copyOf(image), (color) => {
      const tones = [redOf(color), greenOf(color), blueOf(color)];
      const isGlass = Math.min(...tones) > 135 && Math.max(...tones) - Math.min(...tones) < 60;
      return isGlass ? withAlpha(color, Math.round(CLEAR * alphaOf(color))) : color;
    });
    cleared.set(image, lasting(clear));
  }
  return clear;
}
