import type { MapBuilding } from '../../../shared/types/world.ts';
import { ART_PROVIDER, type FrameRecord } from '../../renderer/art-formats.ts';
import { readSceneResource } from '../../renderer/scene-catalog.ts';
import type { Gallery, Stage } from '../../renderer/surface.ts';
import { hangPictures } from '../pictures.ts';

/** Shared parts of workshop and clinic: tiled floor, plain walls and furniture. */

export interface RoomCatalog {
  images: Record<string, FrameRecord>;
}

interface RoomArt {
  folder: string;
  prefix: string;
  missing: string;
  refused: string;
}

export async function loadRoom(gallery: Gallery, { folder, prefix, missing, refused }: RoomArt): Promise<RoomCatalog> {
  const catalog = await readSceneResource<RoomCatalog>(`/assets/${folder}/catalog.json`, missing);
  const fits = ({ provider, reviewed, crop }: FrameRecord): unknown => provider === ART_PROVIDER && reviewed && crop;
  if (!Object.values(catalog.images).every(fits)) throw new Error(refused);
  await hangPictures(gallery, catalog.images, prefix);
  return catalog;
}

/** `width` is the usual width of a piece, `sink` how far its foot is below its centre, in world pixels. */
export function drawRoomFurniture(
  stage: Stage,
  { x, y, w, h, displayWidth }: MapBuilding,
  key: string,
  width: number,
  sink: number,
): true {
  const { zoom } = stage;
  const p = stage.project(x + w / 2, y + h / 2);
  stage.sprite(key, p.x, p.y + sink * zoom, (displayWidth ?? width) * zoom);
  return true;
}
