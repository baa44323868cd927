/*
 * Ties a keeper's art to the map 'workshop-inside': the shared keeper loader gets the catalogue's
 * path, field and skin id with two failure messages, and the painter connects that loader to the
 * slot 'salvageMechanic'.
 */
import type { Painter } from '../../renderer/painters.ts';
import type { Stage } from '../../renderer/surface.ts';
import { type KeeperCatalog, keeperOn, loadKeeper } from '../keeper-skin.ts';

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    salvageMechanic?: KeeperCatalog;
  }
}

export const loadSalvageMechanic = (stage: Stage): Promise<KeeperCatalog> =>
  loadKeeper(stage, {
    path: '/assets/salvage-mechanic-v1/catalog.json',
    field: 'mechanic',
    skinId: 'salvage-mechanic-v1',
    gestures: 40,
    missing: 'โหลดภาพช่างพิมไม่สำเร็จ',
    refused: 'ภาพช่างพิมยังไม่ผ่านตรวจ',
  });

export const SALVAGE_MECHANIC: Painter = keeperOn('workshop-inside', 'salvageMechanic', loadSalvageMechanic);
