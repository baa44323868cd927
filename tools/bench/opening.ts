import type { OpeningCost } from '../../client/renderer/bench/crowded-opening.ts';
import type { Bench } from '../bench.ts';
import { inPage } from './kit/in-page.ts';

let cost: Promise<OpeningCost> | undefined;

/** Several rows use the result of one run. */
export const openingCost = (): Promise<OpeningCost> => (cost ??= inPage('crowded-opening.ts', 'measureOpening'));

export default {
  what: 'opening the town with that crowd in it',
  unit: '× the usual town',
  // The usual town opens in a tenth of a second, so even a small extra time is a large ratio.
  budget: 2.5,
  measure: async () => (await openingCost()).open,
} satisfies Bench;
