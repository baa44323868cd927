/*
 * Places furniture sprites by their northern corner. A room's plan gives the pieces and positions,
 * and the catalogue behind the `furnishings` slot gives the pictures. Loading hangs each picture
 * in the shared gallery under a prefixed key; drawing finds it by the same key, so loader and
 * painter must agree on the prefix.
 */
import type { Point } from '../../../shared/types/world.ts';
import type { FrameRecord } from '../../renderer/art-formats.ts';
import type { Painter } from '../../renderer/painters.ts';
import { readSceneResource } from '../../renderer/scene-catalog.ts';
import type { Gallery, Stage } from '../../renderer/surface.ts';
import { furnishingsOf } from './furnishing-plan.ts';
import { hangPictures } from '../pictures.ts';

/** Draws furniture along the back walls of large rooms, and the boats of the canal. */

interface FurnishingsCatalog {
  reviewed: boolean;
  images: Record<string, FrameRecord>;
}

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    furnishings?: FurnishingsCatalog;
  }
}

export const PREFIX = 'furnishing.';
const COOPERATIVE = 'shop-inside';

export async function loadFurnishings(gallery: Gallery): Promise<FurnishingsCatalog> {
  const path = '/assets/furnishings-v1/catalog.json';
  const catalog = await readSceneResource<FurnishingsCatalog>(path, 'โหลดเครื่องเรือนไม่สำเร็จ');
  if (catalog.reviewed !== true) throw new Error('ภาพเครื่องเรือนยังไม่ผ่านการตรวจ');
  await hangPictures(gallery, catalog.images, PREFIX);
  return catalog;
}

/** Draws a piece with its northern corner at a point of the map. */
export function drawPiece({ ctx, zoom, images, manifest, project }: Stage, key: string, { x, y }: Point): void {
  const image = images[key];
  const pivot = manifest.images[key]?.pivot;
  // The art is optional, so a piece without picture or pivot is skipped.
  if (!image || !pivot) return;
  const p = project(x, y);
  // The pivot is in picture pixels and scales with the picture: at zoom 2, a pivot of [10, 30]
  // moves it 20 left and 60 up.
  ctx.drawImage(image, p.x - pivot[0] * zoom, p.y - pivot[1] * zoom, image.width * zoom, image.height * zoom);
}

export const FURNISHED_ROOMS: Painter = {
  art: [{ slot: 'furnishings', when: ({ id }) => furnishingsOf(id).length, load: loadFurnishings, optional: true }],
  texture: ({ id }) => (id === COOPERATIVE ? `${PREFIX}tiles` : undefined),
  standing: (stage, { id }) =>
    furnishingsOf(id).map(({ piece, ...at }) => ({
      depth: at.x + at.y,
      draw: () => drawPiece(stage, PREFIX + piece, at),
    })),
  building(stage, building) {
    const { sprite } = building;
    if (!sprite?.startsWith(PREFIX)) return false;
    drawPiece(stage, sprite, building);
    // True even if the picture is missing, because the prefix alone decides whose building it is.
    return true;
  },
};
