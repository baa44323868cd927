/*
 * Hands one keeper's catalogue path, field, skin id and error texts to the shared keeper loader,
 * and builds a painter from that loader, the key 'headquarters-inside' and the stage slot typed
 * for its catalogue.
 */
import type { Painter } from '../../renderer/painters.ts';
import type { Stage } from '../../renderer/surface.ts';
import { type KeeperCatalog, keeperOn, loadKeeper } from '../keeper-skin.ts';

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    dukeMerchant?: KeeperCatalog;
  }
}

export const loadDukeMerchant = (stage: Stage): Promise<KeeperCatalog> =>
  loadKeeper(stage, {
    path: '/assets/duke-merchant-v1/catalog.json',
    field: 'merchant',
    skinId: 'duke-merchant-v1',
    missing: 'โหลดพ่อค้าเดอะดูกไม่สำเร็จ',
    refused: 'ภาพพ่อค้าเดอะดูกยังไม่ผ่านตรวจ',
  });

export const DUKE_MERCHANT: Painter = keeperOn('headquarters-inside', 'dukeMerchant', loadDukeMerchant);
