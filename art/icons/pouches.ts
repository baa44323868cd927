import type { Raster } from '../kit/raster.ts';
import { DIRECTIONS, type Direction } from '../people/skeleton.ts';
import { draw } from './draw.ts';
import type { Make } from './items.ts';

/** Purses for gold. The same drawing is used in the bag, on the counter and on people's backs. */
export const POUCHES: Record<string, Make> = {
  goldPouch5: ['purse', 'wood', 'amber'],
  goldPouch10: ['safePack', 'plum', 'amber'],
};

/** The pouch standing, with its front in that direction. */
export const pouch = (id: string, direction: Direction): Raster =>
  draw(POUCHES[id]!, (DIRECTIONS.indexOf(direction) * Math.PI) / 4);

/** The pouch on the back of a person who faces that direction, so its front faces the other way. */
export const pouchOnBack = (id: string, direction: Direction): Raster =>
  pouch(id, DIRECTIONS[(DIRECTIONS.indexOf(direction) + 4) % 8]!);
