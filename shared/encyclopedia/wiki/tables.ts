/*
 * Builds the wiki's lookup tables once, when the module loads. Maps and items are joined with
 * their encounters, world objects, portal routes, sources and recipes, so each row already carries
 * its related records. The totals are taken from the finished lists and therefore come last.
 */
import { BOSSES } from '../../enemies/bosses.ts';
import { ZOMBIES } from '../../enemies/zombies.ts';
import { SLOT_NAMES } from '../../items/customization.ts';
import { ITEMS } from '../../items/rules.ts';
import { own } from '../../kit/own.ts';
import type { ItemDefinition } from '../../types/item.ts';
import type { MapRecord, WorldObject } from '../../types/world.ts';
import { MAPS, OBJECTS, findPortalRoute } from '../../world/world.ts';
import { encounters, type WikiEncounter } from './encounters.ts';
import { recipeList, type WikiRecipe } from './recipes.ts';
import { sourcesByItem, type ItemSource } from './sources.ts';

export const KIND_NAMES: Readonly<Record<string, string>> = Object.freeze({
  ...SLOT_NAMES,
  consume: 'ของใช้ / อาหาร / ยา',
  material: 'วัสดุ',
  currency: 'เงิน',
  quest: 'ของภารกิจ',
});

export interface WikiMap extends MapRecord {
  encounters: readonly WikiEncounter[];
  objects: readonly WorldObject[];
  /** Portals on the way from the home town. */
  route: readonly WorldObject[];
}

const HOME = 'shelter';

/**
 * Legacy maps are dropped here, so the map totals leave them out too.
 */
export const mapList: readonly WikiMap[] = Object.values(MAPS)
  .filter(({ legacy }) => !legacy)
  .map((map) => ({
    ...map,
    encounters: encounters.filter(({ mapId }) => mapId === map.id),
    objects: OBJECTS.filter(({ mapId }) => mapId === map.id),
    route: findPortalRoute(HOME, map.id),
  }));

export interface WikiItem extends ItemDefinition {
  id: string;
  /** Grams. */
  weight: number;
  /**
   * Label of the item's kind, or the raw kind where no label exists.
   */
  category: string;
  sources: readonly ItemSource[];
  usedIn: readonly WikiRecipe[];
}

const DEFAULT_WEIGHT = 1000;

/**
 * Fields after the spread win over the item's own. An item without a weight gets 1000 grams, while
 * a written weight of 0 is kept.
 */
export const items: readonly WikiItem[] = Object.entries(ITEMS).map(([id, item]) => ({
  id,
  ...item,
  weight: item.weight ?? DEFAULT_WEIGHT,
  category: own(KIND_NAMES, item.kind) ?? item.kind,
  sources: sourcesByItem[id]!,
  usedIn: recipeList.filter(({ materials }) => Object.hasOwn(materials, id)),
}));

/**
 * Spawns count positions, not encounters: a group with three positions adds 3, a boss encounter
 * adds 0.
 */
export const counts = Object.freeze({
  items: items.length,
  maps: mapList.length,
  outdoors: mapList.filter(({ indoor }) => !indoor).length,
  interiors: mapList.filter(({ indoor }) => indoor).length,
  monsters: Object.keys(ZOMBIES).length,
  bosses: Object.keys(BOSSES).length,
  spawns: encounters.reduce((sum, { bossId, positions }) => sum + (bossId ? 0 : positions.length), 0),
  recipes: recipeList.length,
});
