import type { Direction } from '../../renderer/directions.ts';
import { armLayout } from '../native/arm-view.ts';
import { FACINGS } from '../facing.ts';
import { blank, clearBox, copyOf, FRAME, type Layer, lay, rowsOf, stretch } from '../pixels/layer.ts';
import type { LegKey } from './anatomy.ts';
import { shaded } from './rows.ts';

/** Clothes that were drawn for this body, from the five sides that are drawn; for the west they are turned about. */

export type WardrobeView = 'south' | 'south-east' | 'east' | 'north-east' | 'north';

export interface WardrobeArt {
  path: string;
  /** What of the picture shows the thing; right and bottom lie outside. */
  bounds?: readonly [left: number, top: number, right: number, bottom: number];
}

export type WardrobeViews = Readonly<Record<WardrobeView, WardrobeArt>>;

/** `/assets/rig-wardrobe-v24/catalog.json`: what is worn in each slot, by item. */
export type WardrobeCatalog = Readonly<
  Record<'pants' | 'armor' | 'head' | 'feet' | 'bags', Readonly<Record<string, WardrobeViews>>>
>;

export const WARDROBE = '/assets/rig-wardrobe-v24/catalog.json';

export interface WardrobeAssets {
  json<T>(path: string): Promise<T>;
  sheet(path: string): Promise<Layer>;
}

export const viewOf = (direction: Direction): WardrobeView => direction.replace('west', 'east') as WardrobeView;

/** The picture of a thing from one side, cut to what it shows. */
export async function wardrobeArt(assets: WardrobeAssets, { path, bounds }: WardrobeArt): Promise<Layer> {
  const image = await assets.sheet(path);
  if (!bounds) return image;
  const [left, top, right, bottom] = bounds;
  const [width, height] = [right - left, bottom - top];
  return stretch(blank(width, height), image, [left, top, width, height], [0, 0, width, height]);
}

/** What is new on the far leg lies in the body's shadow, unless both legs are as near. */
export function withFarLegShaded(leg: Layer, key: LegKey, direction: Direction, top: number, end: number): Layer {
  const { profile, diagonal } = FACINGS[direction];
  if ((!profile && !diagonal) || key !== `${armLayout(direction).far}l`) return leg;
  return lay(clearBox(copyOf(leg), [0, top, FRAME, end - top]), shaded(rowsOf(leg, top, end)));
}
