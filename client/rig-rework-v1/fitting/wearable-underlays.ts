import { clearBox, copyOf, FRAME, lay, type Layer } from '../../pixels/layer.ts';

const ANKLES = 175;
const NECK = 53;

/** Trousers are drawn over shoes: who wears none shows their own feet. */
export function restoreBareFeet(target: Layer, body: Layer): Layer {
  target.pixels.set(body.pixels.subarray(ANKLES * FRAME), ANKLES * FRAME);
  return target;
}

/** The figure with the head that was fitted for it. */
export const registerNativeHead = (figure: Layer, head: Layer): Layer =>
  lay(clearBox(copyOf(figure), [0, 0, FRAME, NECK]), head);
