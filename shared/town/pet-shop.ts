import { type Box, rect } from '../districts/footprint.ts';
import type { MapBuilding, MapRecord } from '../types/world.ts';

/** Furniture of the pet shop: the picture, how wide it is drawn, and the ground that it covers. */
const PET_SHOP_FURNITURE: readonly (readonly [sprite: string, displayWidth: number, footprint: Box])[] = [
  ['shelf', 130, [0.6, 0.6, 2.5, 0.8]],
  ['aquarium', 92, [3.6, 0.6, 1.5, 0.8]],
  ['birdcage', 64, [7.3, 0.6, 0.8, 0.8]],
  ['shelf', 130, [8.7, 0.6, 2.5, 0.8]],
  ['counter', 104, [7, 3, 1.8, 0.8]],
  ['kennel', 122, [0.6, 3.6, 1.6, 1.6]],
  ['cat-tree', 90, [9.9, 5, 1.2, 1.2]],
  ['feed-sacks', 94, [0.6, 7.8, 1.4, 1.1]],
  ['basket', 84, [9.9, 8.2, 1.2, 1]],
];

const piece = ([petShopSprite, displayWidth, footprint]: (typeof PET_SHOP_FURNITURE)[number]): MapBuilding => ({
  ...rect(footprint),
  style: 'furniture',
  label: '',
  petShopSprite,
  displayWidth,
});

/** Gives the pet shop its own room. The cooperative keeps its plain one: the headquarters is built after it. */
export function renovateShops(maps: Record<string, MapRecord>): void {
  Object.assign(maps['petShop-inside']!, {
    buildings: PET_SHOP_FURNITURE.map(piece),
    shopRenovation: true,
  } satisfies Partial<MapRecord>);
}
