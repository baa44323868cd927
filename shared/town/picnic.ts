import type { Point } from '../types/world.ts';

/** Rows of tables along the road in front of the restaurant, where the garage doesn't cover them. */
const ROWS = [
  { y: 18.7, xs: [14.5, 16, 17.5, 19, 20.5, 22] },
  { y: 20.4, xs: [19, 20.5] },
];

/** Tables in front of the town's restaurant; one player eats at each. */
export const PICNIC_TABLES: readonly Point[] = Object.freeze(ROWS.flatMap(({ y, xs }) => xs.map((x) => ({ x, y }))));
