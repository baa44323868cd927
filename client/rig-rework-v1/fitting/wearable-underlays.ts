import { clearBox, copyOf, FRAME, lay, type Layer } from '../../pixels/layer.ts';

const ANKLES = 175;
const NECK = 53;

/** Trousers are drawn over the feet, which must be visible again if no shoes are worn. */
export function restoreBareFeet(target: Layer, body: Layer): Layer {
  target.pixels.set(body.pixels.subarray(ANKLES * FRAME), ANKLES * FRAME);
  return target;
}

/** Replaces a figure's head by one that was fitted separately. */
export const registerNativeHead = (figure: Layer, head: Layer): Layer =>
  lay(clearBox(copyOf(figure), [0, 0, FRAME, NECK]), head);
