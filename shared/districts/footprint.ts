import type { Rect } from '../types/world.ts';

/** x, y, width and height in tiles, as layouts write them. */
export type Box = readonly [number, number, number, number];

export const rect = ([x, y, w, h]: Box): Rect => ({ x, y, w, h });

/** Whether a point lies on a rectangle; its right and its lower edge belong to the next one. */
export const holds = ({ x, y, w, h }: Rect, px: number, py: number): boolean =>
  px >= x && px < x + w && py >= y && py < y + h;

/** A building that a reviewed picture stands for; the registry adds how it is drawn. */
export interface ArtBuilding extends Rect {
  artKey: string;
  label: string;
  /** What of the footprint stops a walker; the whole of it when absent. */
  collision?: Rect;
}
