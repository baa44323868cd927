import type { Bench } from '../bench.ts';
import { openingCost } from './opening.ts';

export default {
  what: 'until everybody of that crowd is dressed',
  unit: '× the opening of the usual town',
  budget: 14,
  measure: async () => (await openingCost()).dressed,
} satisfies Bench;
