/*
 * Turns the art's crops into sizes in world pixels and props into the ground they cover. Heights
 * come from a table in units of a person's scale, and widths follow from each crop, so pictures
 * keep their proportions. Without art the functions return undefined, which the painters take as a
 * sign to leave the thing alone.
 */
import { own } from '../../../shared/kit/own.ts';
import type { MapBuilding, MapProp } from '../../../shared/types/world.ts';
import type { Bounds } from '../../../shared/world/collision.ts';
import { CHARACTER_HEIGHT } from '../../renderer/character-size.ts';
import { EXPANSION_SCENE_ART, houseKey, sceneArt } from './expansion-scene-art.ts';

/** Scale of the western districts' art, whose sizes are relative to a person of 66 units. */
export const SCALE = CHARACTER_HEIGHT / 66;

/** Heights in those units. The story's doors were painted for them, so changes would misplace the doors. */
const HEIGHTS: Readonly<Record<string, number>> = {
  'bangkoknoi-hospital': 235,
  'bangkoknoi-shophouses': 150,
  'bangkoknoi-station': 145,
  'bangkoknoi-haven-rear': 350,
  'bangkoknoi-quay': 72,
  'port-radio-relay': 88,
  'port-container-depot': 142,
  'port-crane-control': 158,
  'port-customs-office': 192,
  'latkrabang-freight-terminal': 145,
  'latkrabang-cargo-office': 190,
  'latkrabang-truck-garage': 104,
  'bangkhen-university': 194,
  'bangkhen-dorm': 230,
  'bangkhen-canteen': 100,
  'donmueang-hangar': 130,
  'donmueang-terminal': 194,
  'donmueang-ground-ops': 145,
  'rangsit-mall': 160,
  'rangsit-bus-station': 140,
  'rangsit-canal-shophouse': 190,
  'pathumthani-factory': 145,
  'pathumthani-industrial-office': 190,
  'pathumthani-river-warehouse': 110,
  'nonthaburi-civic': 235,
  'nonthaburi-metro-station': 125,
  'nonthaburi-court': 185,
  'bangphlat-haven-exterior': 350,
  'port-cargo-pile': 105,
  'latkrabang-cargo-stack': 100,
  'latkrabang-overpass-pier': 135,
  'bangkhen-stadium-bleachers': 85,
  'bangkhen-campus-board': 90,
  'donmueang-runway-beacon': 90,
  'donmueang-baggage-cart': 58,
  'rangsit-canal-footbridge': 85,
  'rangsit-bus-shelter': 95,
  'pathumthani-levee-pump': 90,
  'pathumthani-chemical-tank': 115,
  'nonthaburi-metro-skywalk': 118,
  'nonthaburi-civic-fountain': 72,
  'bangphlat-service-equipmentShop': 112,
  'bangphlat-service-generator': 100,
  'bangphlat-service-enhancement': 110,
};
/**
 * In units, for a prop missing from `HEIGHTS`.
 */
const PROP_HEIGHT = 70;
/**
 * In units. A building missing from `HEIGHTS` gets a fixed width, and its height follows from the
 * crop.
 */
const BUILDING_WIDTH = 98;

/** In world pixels. */
export interface Size {
  width: number;
  height: number;
}

export const buildingKey = (artName: string): string => `building.${artName}`;

export function expansionBuildingDimensions(building: Pick<MapBuilding, 'sprite'>): Size | undefined {
  const { sprite } = building;
  // `houseKey` also reads x and y if the object has them, so pass the whole building: a bare
  // sprite gives the size of the first look, whose crop may differ.
  const art = sceneArt(houseKey(building));
  if (!art) return undefined;
  const [, , width, height] = art.crop;
  // The table is read with the plain sprite name, without its `building.` prefix or a look's
  // suffix, so all looks of a house share one height.
  const units = own(HEIGHTS, sprite!.slice(buildingKey('').length));
  // With 235 units and a crop of 400 by 470, the width is 235 * 400 / 470 = 200 units, and the
  // next line leads back to 235.
  const drawn = (units ? (units * width) / height : BUILDING_WIDTH) * SCALE;
  return { width: drawn, height: (drawn * height) / width };
}

/** The ground that a prop covers. */
export function expansionPropBounds({ artKey, x, y }: MapProp): Bounds | undefined {
  const ground = artKey && own(EXPANSION_SCENE_ART, buildingKey(artKey))?.ground;
  if (!ground) return undefined;
  // Offsets in tiles from the prop: [-2, 1, -1, 0] at (10, 20) covers x from 8 to 11 and y from 19
  // to 20.
  const [left, right, top, bottom] = ground;
  return { left: x + left, right: x + right, top: y + top, bottom: y + bottom };
}

export function expansionPropDimensions({ artKey }: Pick<MapProp, 'artKey'>): Size | undefined {
  const art = artKey && own(EXPANSION_SCENE_ART, buildingKey(artKey));
  if (!art) return undefined;
  const [, , width, height] = art.crop;
  // Here the height is always the starting point: 70 units with a crop of 50 by 100 give a width
  // of 35.
  const drawn = (own(HEIGHTS, artKey) ?? PROP_HEIGHT) * SCALE;
  return { width: (drawn * width) / height, height: drawn };
}
