import type { Point } from '../types/world.ts';

/** Along the road before the restaurant, and where the garage hides nobody. */
const ROWS = [
  { y: 18.7, xs: [14.5, 16, 17.5, 19, 20.5, 22] },
  { y: 20.4, xs: [19, 20.5] },
];

/** The tables before the town's restaurant, where people eat, one at each. */
export const PICNIC_TABLES: readonly Point[] = Object.freeze(ROWS.flatMap(({ y, xs }) => xs.map((x) => ({ x, y }))));
