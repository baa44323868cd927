import type { Marks } from './mark.ts';

/** Everything that the ground of the districts around the town is made of. */
export const EAST_MARKS: Marks = {};
