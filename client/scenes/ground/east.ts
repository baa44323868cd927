import type { GroundTable } from './table.ts';

/** The ground of the eight districts around the town. */
export const EAST: Readonly<Record<string, GroundTable>> = {};
