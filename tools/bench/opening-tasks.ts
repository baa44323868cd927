import type { Bench } from '../bench.ts';
import { openingCost } from './opening.ts';

export default {
  what: 'what holds up the page while that crowd is dressed, and for ten seconds after',
  unit: 'tasks over 50 ms',
  budget: 14,
  measure: async () => (await openingCost()).heldUp,
} satisfies Bench;
