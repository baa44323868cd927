import type { Bench } from '../bench.ts';
import { frameCost } from './frame.ts';

export default {
  what: 'the slowest of twenty frames of that square',
  unit: '× the usual one',
  budget: 2,
  measure: async () => (await frameCost()).tail,
} satisfies Bench;
