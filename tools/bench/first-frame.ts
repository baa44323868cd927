import type { Bench } from '../bench.ts';
import { secondVisit } from './kit/second-visit.ts';

export default {
  what: 'from /play to the first drawn frame, second visit, on the loopback',
  unit: 's',
  budget: 1.5,
  measure: async () => (await secondVisit([1920, 1080])).first,
} satisfies Bench;
