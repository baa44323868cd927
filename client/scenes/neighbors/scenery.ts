import type { MapBuilding, MapProp, MapRecord, Point } from '../../../shared/types/world.ts';
import type { Box, FrameRecord } from '../../renderer/art-formats.ts';
import { UNDRAWN } from '../../renderer/scene/buildings.ts';
import type { Gallery, Picture } from '../../renderer/surface.ts';
import { assignedBuildingSprite, buildingSpriteKey, townBuildingSprite } from '../districts/building-variants.ts';
import { houseKey } from '../districts/expansion-scene-art.ts';
import { buildingKey, expansionBuildingDimensions, expansionPropDimensions } from '../districts/expansion-sizes.ts';

/** A house, or a thing at the roadside that has a picture. */
export type SceneryItem = MapBuilding & { neighborProp?: MapProp };

/** Fences need posts to run between; the van has no picture among those of houses. */
const UNSEEN = new Set([...UNDRAWN, 'news-van', 'camp-fence']);

export const neighborScenery = ({ buildings, props }: MapRecord): SceneryItem[] => [
  ...buildings.filter(({ style }) => !UNSEEN.has(style)),
  ...props
    .filter(({ artKey }) => artKey)
    .map((prop): SceneryItem => ({
      ...{ w: 1, h: 1, style: '', label: '' },
      ...prop,
      sprite: buildingKey(prop.artKey!),
      neighborProp: prop,
    })),
];

interface SpriteRecord {
  key?: string;
  image?: Picture;
  meta?: FrameRecord;
}

/** The picture that is wanted; one that has not come yet is named all the same, so that it can be fetched. */
export function neighborSpriteRecord({ images, manifest }: Gallery, world: MapRecord, item: SceneryItem): SpriteRecord {
  const plain = world.expansion || world.indoor;
  const wanted = plain
    ? item.neighborProp
      ? item.sprite
      : houseKey(item)
    : (townBuildingSprite(world, item) ?? assignedBuildingSprite(world, item) ?? item.sprite);
  const key = plain || (wanted && !images[wanted]) ? wanted : buildingSpriteKey(world, item, images);
  if (!key) return {};
  return { key, image: images[key], meta: manifest.images[key] };
}

/** How an item stands in isometric pixels. */
export interface Standing {
  item: SceneryItem;
  key?: string;
  image?: Picture;
  crop?: Box;
  /** The tile point under the middle of the foot. */
  at: Point;
  width: number;
  height: number;
  /** How far the foot lies below that point. */
  sink: number;
}

const PLAIN_HEIGHT = 28;

export function standing(gallery: Gallery, world: MapRecord, item: SceneryItem): Standing {
  const { key, image, meta } = neighborSpriteRecord(gallery, world, item);
  const { x, y, w, h, neighborProp } = item;
  const crop = meta?.crop ?? (image && [0, 0, image.width, image.height]);
  const size = world.expansion
    ? neighborProp
      ? expansionPropDimensions(neighborProp)
      : expansionBuildingDimensions(item)
    : undefined;
  const width = size?.width ?? (w + h) * 36;
  const height = size?.height ?? (image && crop ? (width * crop[3]) / crop[2] : PLAIN_HEIGHT);
  const at = neighborProp ? { x, y } : { x: x + w / 2, y: y + h / 2 };
  return { item, key, image, crop, at, width, height, sink: size ? 0 : (w + h) * 8 };
}
