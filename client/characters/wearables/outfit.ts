import type { Appearance, EquipmentVisuals } from '../../../shared/types/appearance.ts';
import { colorSignature } from '../appearance-colors.ts';
import type { FoundFrame, Selections, Wearer } from './catalog.ts';
import { rigIdentity, rigPose, selectionsFor } from './first-three-equipment.ts';

/** All that the pictures of a player depend on, apart from the frame. */
export interface Outfit {
  skin: string;
  pose: string;
  parts: Selections;
  appearance: Appearance;
  /** A key for the worn art; `signature` adds the colours of the body. */
  worn: string;
  signature: string;
}

const outfits = new WeakMap<EquipmentVisuals, Outfit>();
const NOBODY: Appearance = {};

/** Called in every frame, so the result is kept until gear or look is another record. */
export function outfitOf(entity: Wearer): Outfit {
  const { equipmentVisuals, appearance = NOBODY } = entity;
  const skin = rigIdentity(entity) ?? '';
  const known = equipmentVisuals && outfits.get(equipmentVisuals);
  if (known && known.appearance === appearance && known.skin === skin) return known;
  const [pose, parts] = [rigPose(entity), selectionsFor(entity)];
  const worn = JSON.stringify([skin, pose, parts]);
  const outfit = { skin, pose, parts, appearance, worn, signature: `${worn}|${lookOf(appearance)}` };
  if (equipmentVisuals) outfits.set(equipmentVisuals, outfit);
  return outfit;
}

const lookOf = (appearance: Appearance): string =>
  `${colorSignature(appearance)}|${!!appearance.samuraiLoose}|${!!appearance.samuraiBattle}`;

/** A key for a composed picture. Looks with the same result share it. */
export const frameSignature = ({ source, layers }: FoundFrame, appearance: Appearance): string =>
  JSON.stringify([
    source.id,
    ...layers.map((layer) => [
      layer.path,
      layer.mask,
      layer.dyeMask,
      layer.color,
      layer.z,
      layer.variant,
      layer.materialId,
    ]),
    lookOf(appearance),
  ]);
