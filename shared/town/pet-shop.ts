/*
 * Furnishes the cooperative and the pet shop from two tables of pictures and blocked ground.
 * `renovateShops` replaces the `buildings` of rooms that must already exist, so earlier furniture
 * goes and a second run doesn't double anything.
 */
import { type Box, rect } from '../districts/footprint.ts';
import type { MapBuilding, MapRecord } from '../types/world.ts';
import { assign } from '../kit/assign.ts';

/** Furniture of the pet shop: picture, drawn width, and the ground that it blocks. */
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

/**
 * The picture's name goes into `petShopSprite`, not into `sprite` as in the cooperative, and only
 * these pieces carry a drawn width. The footprint is separate from that width: the counter is
 * drawn 104 wide but blocks x 7–8.8 and y 3–3.8.
 */
const piece = ([petShopSprite, displayWidth, footprint]: (typeof PET_SHOP_FURNITURE)[number]): MapBuilding => ({
  ...rect(footprint),
  style: 'furniture',
  label: '',
  petShopSprite,
  displayWidth,
});

/** Shelves of the cooperative along two walls. */
const COOPERATIVE_FURNITURE: readonly (readonly [sprite: string, footprint: Box])[] = [
  ['furnishing.shelf-north', [0.5, 0.1, 2.05, 0.6]],
  ['furnishing.shelf-north', [2.7, 0.1, 2.05, 0.6]],
  ['furnishing.fridge-north', [4.9, 0.1, 1.3, 0.7]],
  ['furnishing.fridge-north', [6.3, 0.1, 1.3, 0.7]],
  ['furnishing.produce-north', [8.6, 0.4, 2.05, 0.65]],
  ['furnishing.shelf-west', [0.1, 1.4, 0.6, 2.05]],
  ['furnishing.shelf-west', [0.1, 3.6, 0.6, 2.05]],
  ['furnishing.crates-west', [0.1, 6.1, 0.8, 2.1]],
  ['counter', [4.9, 3.5, 2, 1]],
  ['furnishing.produce-north', [8.6, 4.4, 2.05, 0.65]],
  ['furnishing.produce-north', [8.6, 6.6, 2.05, 0.65]],
];

/** Gives both shops their own rooms. The headquarters starts as a copy of the cooperative, which must get no flags. */
export function renovateShops(maps: Record<string, MapRecord>): void {
  // `installHeadquarters` spreads this record and overrides only the fields that it names, so a
  // flag set here would turn up in the headquarters as well. Furniture and palette can change
  // freely, as it sets its own.
  assign(maps['shop-inside']!, {
    buildings: COOPERATIVE_FURNITURE.map(([sprite, footprint]): MapBuilding => ({
      ...rect(footprint),
      style: 'furniture',
      label: '',
      sprite,
    })),
    palette: { road: '#c5a98a2e', ground: '#e8d3b022', ambient: '#91785a08' },
  } satisfies Partial<MapRecord>);
  // Nothing in the shown headquarters setup copies this room, so it can carry the flag.
  assign(maps['petShop-inside']!, {
    buildings: PET_SHOP_FURNITURE.map(piece),
    shopRenovation: true,
  } satisfies Partial<MapRecord>);
}
