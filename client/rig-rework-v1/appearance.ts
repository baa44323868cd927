import type { Appearance } from '../../shared/types/appearance.ts';
import { validRigHair } from '../../shared/town/rig-appearance.ts';
import { colorSignature, recolorPixels } from '../characters/appearance-colors.ts';
import { copyOf, type Layer } from '../pixels/layer.ts';

/** A key for the colours and hair of a look. Looks with the same key are drawn alike. */
export function rigAppearanceKey(look?: Appearance): string {
  const colors = colorSignature(look);
  const { gender, rigHairId } = look ?? {};
  return validRigHair(gender, rigHairId) ? JSON.stringify([colors, rigHairId]) : colors;
}

const UNCHANGED = colorSignature();

/** Applies a player's colours to the bare body. Clothes are added later and keep their own colours. */
export function colourRigBody(source: Layer, look?: Appearance): Layer {
  if (colorSignature(look) === UNCHANGED) return source;
  const coloured = copyOf(source);
  recolorPixels(new Uint8ClampedArray(coloured.pixels.buffer as ArrayBuffer), source.width, source.height, look);
  return coloured;
}
