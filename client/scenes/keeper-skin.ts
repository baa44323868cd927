import type { NpcSkin } from '../characters/npc-avatar.ts';
import { ART_PROVIDER } from '../renderer/art-formats.ts';
import type { Painter } from '../renderer/painters.ts';
import { readSceneResource } from '../renderer/scene-catalog.ts';
import type { ArtSlots, Stage } from '../renderer/surface.ts';

/** Keepers whose art is better than that of the common cast: brought when their map is entered, a few lines each. */

export interface KeeperCatalog {
  productionApproved: boolean;
  driver?: NpcSkin;
  mechanic?: NpcSkin;
  merchant?: NpcSkin;
}

interface Keeper<Catalog> {
  path: string;
  field: 'driver' | 'mechanic' | 'merchant';
  /** The name under which the keeper wears the skin; the skin's own without one. */
  skinId?: string;
  /** Frames of the work seen from the counter, where their number matters. */
  gestures?: number;
  missing: string;
  refused: string;
  fits?(skin: NpcSkin): boolean;
  /** What else of the catalogue is fetched meanwhile. */
  alongside?(catalog: Catalog): Promise<unknown>;
}

/** Dresses a keeper. Art that nobody has looked at is refused. */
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

/** Without their own art a keeper stands there as well as can be; nobody waits for it. */
export const keeperOn = (mapId: string, slot: keyof ArtSlots, load: (stage: Stage) => Promise<unknown>): Painter => ({
  art: [{ slot, when: (map, stage) => map.id === mapId && stage.npcAvatar, load, optional: true }],
});
