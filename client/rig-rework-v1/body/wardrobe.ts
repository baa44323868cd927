import { cutOf } from '../../../shared/items/worn-things.ts';
import { own } from '../../../shared/kit/own.ts';
import type { Direction } from '../../renderer/directions.ts';
import type { Choices, ExpansionCatalog } from '../equipment-art.ts';
import { EXPANSION_CATALOG } from '../equipment-registry.ts';
import { SET_PIECE } from '../expansion-items.ts';
import { blank, type Layer, stretch } from '../../pixels/layer.ts';
import type { RegisteredBody } from './anatomy.ts';

/** Clothes that were drawn for this body, from five directions. The western ones are mirrored. */

export type WardrobeView = 'south' | 'south-east' | 'east' | 'north-east' | 'north';

export interface WardrobeArt {
  path: string;
  /** The visible part of the picture; `right` and `bottom` are exclusive. */
  bounds?: readonly [left: number, top: number, right: number, bottom: number];
}

export type WardrobeViews = Readonly<Record<WardrobeView, WardrobeArt>>;

export type WardrobeSlot = 'pants' | 'armor' | 'head' | 'feet' | 'bags';

/** `/assets/rig-wardrobe-v24/catalog.json`: what is worn in each slot, by item. */
export type WardrobeCatalog = Readonly<Record<WardrobeSlot, Readonly<Record<string, WardrobeViews>>>>;

export const WARDROBE = '/assets/rig-wardrobe-v24/catalog.json';
const VEST = '/assets/rig-vest-v28/catalog.json';

export interface WardrobeAssets {
  json<T>(path: string): Promise<T>;
  sheet(path: string): Promise<Layer>;
}

/** Puts an item on a body, which stays unchanged if the wardrobe doesn't contain the item. */
export type Dress = (
  base: RegisteredBody,
  assets: WardrobeAssets,
  id: string,
  skinId: string,
  direction: Direction,
) => Promise<RegisteredBody>;

export const viewOf = (direction: Direction): WardrobeView => direction.replace('west', 'east') as WardrobeView;

export async function viewsOf(
  assets: WardrobeAssets,
  slot: WardrobeSlot,
  id: string,
): Promise<WardrobeViews | undefined> {
  const catalog = await assets.json<WardrobeCatalog>(cutOf(id) === 'fieldVest' ? VEST : WARDROBE);
  return own(catalog[slot], id);
}

/** A garment as seen from one direction, or undefined if there is none for this body. */
export async function garment(
  assets: WardrobeAssets,
  slot: 'pants' | 'armor' | 'head',
  id: string,
  direction: Direction,
): Promise<Layer | undefined> {
  const views = await viewsOf(assets, slot, id);
  return views && assets.sheet(views[viewOf(direction)].path);
}

/**
 * Clothes are put on one after the other, but their pictures are requested together. On a busy page each picture takes
 * several frames to load, and a crowd would stay undressed for the sum of them.
 */
export async function fetchWardrobe(
  assets: WardrobeAssets,
  { pants, armor, head, feet, bag }: Choices,
  direction: Direction,
): Promise<void> {
  await Promise.all(
    Object.entries({ pants, armor, head, feet, bags: bag }).map(async ([slot, id]) => {
      const views = id && (await viewsOf(assets, slot as WardrobeSlot, id));
      if (views) await assets.sheet(views[viewOf(direction)].path);
    }),
  );
}

/** The cut-out picture of a pair of shoes or a bag. Those of the outer districts are pieces of equipment sets. */
export async function shoeOrBag(
  assets: WardrobeAssets,
  slot: 'feet' | 'bags',
  id: string,
  direction: Direction,
  skinId: string,
): Promise<Layer | undefined> {
  const view = viewOf(direction);
  const views = await viewsOf(assets, slot, id);
  if (views) return cutOut(assets, views[view]);
  const set = SET_PIECE.exec(id)?.[1];
  if (!set) return undefined;
  const { sets } = await assets.json<ExpansionCatalog>(EXPANSION_CATALOG);
  const piece = sets[set]?.[skinId]?.[view]?.[slot === 'feet' ? 'lp' : 'bag'];
  if (!piece) throw new Error(`Missing ${id} for ${skinId} from the ${view}`);
  return cutOut(assets, piece);
}

async function cutOut(assets: WardrobeAssets, { path, bounds }: WardrobeArt): Promise<Layer> {
  const image = await assets.sheet(path);
  if (!bounds) return image;
  const [left, top, right, bottom] = bounds;
  const [width, height] = [right - left, bottom - top];
  return stretch(blank(width, height), image, [left, top, width, height], [0, 0, width, height]);
}
