import type { MapBuilding, MapProp, MapRecord, Point } from '../../../shared/types/world.ts';
import type { Box, FrameRecord } from '../../renderer/art-formats.ts';
import { UNDRAWN } from '../../renderer/scene/buildings.ts';
import type { Gallery, Picture } from '../../renderer/surface.ts';
import { assignedBuildingSprite, buildingSpriteKey, townBuildingSprite } from '../districts/building-variants.ts';
import { houseKey } from '../districts/expansion-scene-art.ts';
import { buildingKey, expansionBuildingDimensions, expansionPropDimensions } from '../districts/expansion-sizes.ts';

/** A building, or a roadside thing with a picture. */
export type SceneryItem = MapBuilding & { neighborProp?: MapProp };

/** Styles that aren't drawn here: fences need posts, and the van isn't a building. */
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

/** The picture of an item, even if it isn't loaded yet, so that it can be requested. */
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

/** The position of an item in isometric pixels. */
export interface Standing {
  item: SceneryItem;
  key?: string;
  image?: Picture;
  crop?: Box;
  /** The point below the middle of the picture's lower edge, in tiles. */
  at: Point;
  width: number;
  height: number;
  /** How far the picture's lower edge is below that point. */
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
