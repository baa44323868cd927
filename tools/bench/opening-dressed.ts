import type { Bench } from '../bench.ts';
import { openingCost, SHADING } from './opening.ts';

export default {
  what: 'until everybody of that crowd is dressed',
  unit: SHADING,
  budget: 15,
  measure: async () => (await openingCost()).dressed,
} satisfies Bench;
