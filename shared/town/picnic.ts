import type { Point } from '../types/world.ts';

/** The tables before the town's restaurant, where people eat. */
export const PICNIC_TABLES: readonly Point[] = Object.freeze([14.5, 16, 17.5, 19].map((x) => ({ x, y: 18.7 })));
