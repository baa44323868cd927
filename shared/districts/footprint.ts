import type { Rect } from '../types/world.ts';

/** x, y, width and height in tiles, as layouts write them. */
export type Box = readonly [number, number, number, number];

export const rect = ([x, y, w, h]: Box): Rect => ({ x, y, w, h });

/** Whether a point lies in a rectangle, not counting its right and lower edge. */
export const holds = ({ x, y, w, h }: Rect, px: number, py: number): boolean =>
  px >= x && px < x + w && py >= y && py < y + h;

/** A building with a picture of its own; the registry adds how it is drawn. */
export interface ArtBuilding extends Rect {
  artKey: string;
  label: string;
  /** The part of the footprint that blocks walkers; all of it if missing. */
  collision?: Rect;
}
