import type { Raster } from '../kit/raster.ts';
import { DIRECTIONS, type Direction } from '../people/skeleton.ts';
import { draw } from './draw.ts';
import type { Make } from './items.ts';

/** Purses for gold: the same one lies in the bag, stands on the counter and hangs on a back. */
export const POUCHES: Record<string, Make> = {
  goldPouch5: ['purse', 'wood', 'amber'],
  goldPouch10: ['safePack', 'plum', 'amber'],
};

/** As it stands when it looks into that direction. */
export const pouch = (id: string, direction: Direction): Raster =>
  draw(POUCHES[id]!, (DIRECTIONS.indexOf(direction) * Math.PI) / 4);

/** What of it is seen on the back of somebody who looks into that direction. */
export const pouchOnBack = (id: string, direction: Direction): Raster =>
  pouch(id, DIRECTIONS[(DIRECTIONS.indexOf(direction) + 4) % 8]!);
