/*
 * Refits the pharmacy as a clinic on maps with `pharmacyRenovation`: a base texture, patches of a
 * second texture that fade out, and furniture. The pictures are loaded with the prefix 'clinic.',
 * which the texture keys used here repeat. Each drawing function checks the map's flag itself, so
 * it does nothing on other maps.
 */
import type { MapBuilding } from '../../../shared/types/world.ts';
import type { Painter } from '../../renderer/painters.ts';
import type { Gallery, Stage } from '../../renderer/surface.ts';
import { paintZone, type Zone, zoneWeight } from './floor-zones.ts';
import { drawRoomFurniture, loadRoom, type RoomCatalog } from './refitted-room.ts';

/** The clinic behind the pharmacy's counter. */

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    pharmacyScene?: RoomCatalog;
  }
}

/**
 * At (8, 4.7) the first area is 2 tiles away: its share is 1 / 1.75 = 0.57, smoothed to 0.61,
 * times 0.8 gives 0.49. The second is out of reach there.
 */
const CARE: readonly Zone[] = [
  [6, 4.7, 1.25, 3, 0.8],
  [9.6, 7.05, 0.9, 2.25, 0.65],
];

export const loadPharmacyScene = (gallery: Gallery): Promise<RoomCatalog> =>
  loadRoom(gallery, {
    folder: 'pharmacy-clinic-v1',
    prefix: 'clinic.',
    missing: 'โหลดภาพคลินิกไม่สำเร็จ',
    refused: 'ภาพคลินิกยังไม่ผ่านการตรวจ',
  });

export const clinicSurfaceWeight = (x: number, y: number): number => zoneWeight(CARE, x, y);

export const drawClinicSurfaceTile: NonNullable<Painter['tile']> = (stage, ctx, x, y, sx, sy) => {
  if (!stage.world.pharmacyRenovation) return;
  // The weight is taken at the tile's centre, so a whole tile has one visibility.
  paintZone(stage, ctx, 'clinic.care-lino', clinicSurfaceWeight(x + 0.5, y + 0.5), x, y, sx, sy);
};

export function drawClinicFurniture(stage: Stage, building: MapBuilding): boolean {
  const { style, sprite } = building;
  if (!stage.world.pharmacyRenovation || style !== 'furniture' || !sprite || !stage.images[sprite]) return false;
  return drawRoomFurniture(stage, building, sprite, 145, 19);
}

export const CLINIC: Painter = {
  art: [{ slot: 'pharmacyScene', when: (map) => map.pharmacyRenovation, load: loadPharmacyScene }],
  texture: (map) => (map.pharmacyRenovation ? 'clinic.clinic-tile' : undefined),
  tile: drawClinicSurfaceTile,
  building: drawClinicFurniture,
};
