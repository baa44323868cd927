import type { Appearance } from '../../shared/types/appearance.ts';
import { validRigHair } from '../../shared/town/rig-appearance.ts';
import { colorSignature } from '../characters/appearance-colors.ts';

/** Names the colours and the hair of a look: two looks with one key are drawn alike. */
export function rigAppearanceKey(look?: Appearance): string {
  const colors = colorSignature(look);
  const { gender, rigHairId } = look ?? {};
  return validRigHair(gender, rigHairId) ? JSON.stringify([colors, rigHairId]) : colors;
}
