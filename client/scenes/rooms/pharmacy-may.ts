/*
 * Binds one keeper skin to the map 'pharmacy-inside' by giving the shared keeper helpers a
 * catalogue, its conditions and the slot to keep it in.
 */
import type { Painter } from '../../renderer/painters.ts';
import type { Stage } from '../../renderer/surface.ts';
import { type KeeperCatalog, keeperOn, loadKeeper } from '../keeper-skin.ts';

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    pharmacyMay?: KeeperCatalog;
  }
}

export const loadPharmacyMay = (stage: Stage): Promise<KeeperCatalog> =>
  loadKeeper(stage, {
    path: '/assets/pharmacy-may-v1/catalog.json',
    field: 'merchant',
    skinId: 'pharmacy-may-v1',
    gestures: 8,
    missing: 'โหลดภาพเภสัชเมย์ไม่สำเร็จ',
    refused: 'ภาพเภสัชเมย์ยังไม่ผ่านตรวจ',
    // A missing height fails `isFinite`, so the comparison only ever sees a number.
    fits: ({ height }) => Number.isFinite(height) && height! > 0,
  });

export const PHARMACY_MAY: Painter = keeperOn('pharmacy-inside', 'pharmacyMay', loadPharmacyMay);
