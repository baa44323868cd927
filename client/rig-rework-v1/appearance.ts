import type { Appearance } from '../../shared/types/appearance.ts';
import { validRigHair } from '../../shared/town/rig-appearance.ts';
import { colorSignature, recolorPixels } from '../characters/appearance-colors.ts';
import { copyOf, type Layer } from '../pixels/layer.ts';

/** Names the colours and the hair of a look: two looks with one key are drawn alike. */
export function rigAppearanceKey(look?: Appearance): string {
  const colors = colorSignature(look);
  const { gender, rigHairId } = look ?? {};
  return validRigHair(gender, rigHairId) ? JSON.stringify([colors, rigHairId]) : colors;
}

const UNCHANGED = colorSignature();

/** The bare body in the colours that somebody chose. What is worn over it later keeps its own. */
export function colourRigBody(source: Layer, look?: Appearance): Layer {
  if (colorSignature(look) === UNCHANGED) return source;
  const coloured = copyOf(source);
  recolorPixels(new Uint8ClampedArray(coloured.pixels.buffer as ArrayBuffer), source.width, source.height, look);
  return coloured;
}
