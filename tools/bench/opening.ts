import type { OpeningCost } from '../../client/renderer/bench/crowded-opening.ts';
import type { Bench } from '../bench.ts';
import { inPage } from './kit/in-page.ts';

let cost: Promise<OpeningCost> | undefined;

/** Several rows use the result of one run. */
export const openingCost = (): Promise<OpeningCost> => (cost ??= inPage('crowded-opening.ts', 'measureOpening'));

/** What the times are compared with: a tenth of a second on an ordinary desk. */
export const SHADING = '× shading 25 megapixels';

export default {
  what: 'opening the town with that crowd in it',
  unit: SHADING,
  budget: 3,
  measure: async () => (await openingCost()).open,
} satisfies Bench;
