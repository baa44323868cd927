import type { NpcSkin } from '../characters/npc-avatar.ts';
import { ART_PROVIDER } from '../renderer/art-formats.ts';
import type { Painter } from '../renderer/painters.ts';
import { readSceneResource } from '../renderer/scene-catalog.ts';
import type { ArtSlots, Stage } from '../renderer/surface.ts';

/** Keepers with special art, which is loaded when their map is entered. */

export interface KeeperCatalog {
  productionApproved: boolean;
  driver?: NpcSkin;
  mechanic?: NpcSkin;
  merchant?: NpcSkin;
}

interface Keeper<Catalog> {
  path: string;
  field: 'driver' | 'mechanic' | 'merchant';
  /** The key under which the skin is stored, by default its own. */
  skinId?: string;
  /** Required number of frames of the working animation. */
  gestures?: number;
  missing: string;
  refused: string;
  fits?(skin: NpcSkin): boolean;
  /** Loads other art of the catalogue at the same time. */
  alongside?(catalog: Catalog): Promise<unknown>;
}

/** Loads a keeper's skin. Art that wasn't reviewed is refused. */
export async function loadKeeper<Catalog extends KeeperCatalog>(
  stage: Stage,
  keeper: Keeper<Catalog>,
): Promise<Catalog> {
  const { path, field, gestures, missing, refused, fits = () => true } = keeper;
  const catalog = await readSceneResource<Catalog>(path, missing);
  const skin = catalog[field];
  const whole =
    catalog.productionApproved === true &&
    skin?.provider === ART_PROVIDER &&
    skin.sourceReviewed === true &&
    (gestures === undefined || skin.gesture?.['south-east']?.length === gestures) &&
    fits(skin);
  if (!whole) throw new Error(refused);
  const skinId = keeper.skinId ?? skin.id!;
  stage.npcAvatar!.catalog.skins[skinId] = skin;
  await Promise.all([stage.npcAvatar!.prepare([{ skinId }]), keeper.alongside?.(catalog)]);
  return catalog;
}

/** The art is optional: without it the keeper is drawn with the usual one. */
export const keeperOn = (mapId: string, slot: keyof ArtSlots, load: (stage: Stage) => Promise<unknown>): Painter => ({
  art: [{ slot, when: (map, stage) => map.id === mapId && stage.npcAvatar, load, optional: true }],
});
