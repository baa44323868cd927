/*
 * Gives the workshop its keeper: the loader names the catalogue, the skin and the messages for
 * failure, and keeperOn makes a painter from it.
 */
import type { Painter } from '../../renderer/painters.ts';
import type { Stage } from '../../renderer/surface.ts';
import { type KeeperCatalog, keeperOn, loadKeeper } from '../keeper-skin.ts';

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    workshopSupplier?: KeeperCatalog;
  }
}

export const loadWorkshopSupplier = (stage: Stage): Promise<KeeperCatalog> =>
  loadKeeper(stage, {
    path: '/assets/workshop-supplier-v1/catalog.json',
    field: 'merchant',
    skinId: 'workshop-supplier-v1',
    gestures: 8,
    missing: 'โหลดช่างนนท์ไม่สำเร็จ',
    refused: 'ภาพช่างนนท์ยังไม่ผ่านตรวจ',
  });

/**
 * The slot name must match the field declared in ArtSlots above.
 */
export const WORKSHOP_SUPPLIER: Painter = keeperOn('workshop-inside', 'workshopSupplier', loadWorkshopSupplier);
