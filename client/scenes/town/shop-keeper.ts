/*
 * Adds a south-eastern gesture to an NPC skin that is already in the avatar catalogue, and ties
 * this loader to the map 'shop-inside'. The stage's NPC avatar must exist before loading, because
 * its catalogue and image map are changed in place.
 */
import type { FrameRecord } from '../../renderer/art-formats.ts';
import type { Painter } from '../../renderer/painters.ts';
import { readSceneResource } from '../../renderer/scene-catalog.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { Stage } from '../../renderer/surface.ts';
import { keeperOn } from '../keeper-skin.ts';

/** He has a common NPC skin with an additional gesture. */
const SKIN = 'npc-31';

interface ShopKeeperArt {
  productionApproved: boolean;
  skinId: string;
  frames: FrameRecord[];
}

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    shopKeeper?: ShopKeeperArt;
  }
}

export async function loadShopKeeper(stage: Stage): Promise<ShopKeeperArt> {
  const art = await readSceneResource<ShopKeeperArt>('/assets/shop-keeper-v1/catalog.json', 'โหลดแอนิเมชันลุงชัยไม่สำเร็จ');
  const { productionApproved, skinId, frames } = art;
  if (productionApproved !== true || skinId !== SKIN || frames?.length !== 8) throw new Error('แอนิเมชันลุงชัยยังไม่ผ่านตรวจ');
  const { catalog, images } = stage.npcAvatar!;
  // The pictures are stored under their paths before the gesture refers to them, so a failed
  // picture leaves the skin as it was.
  await Promise.all(frames.map(async (frame) => images?.set(frame.path, await loadSprite(frame))));
  const skin = catalog.skins[SKIN];
  if (!skin) throw new Error(`Unassigned NPC: ${SKIN}`);
  // Gestures for other directions are kept; an earlier south-eastern one is replaced.
  skin.gesture = { ...skin.gesture, 'south-east': frames };
  return art;
}

export const SHOP_KEEPER: Painter = keeperOn('shop-inside', 'shopKeeper', loadShopKeeper);
