import type { Bench } from '../bench.ts';
import { secondVisit } from './kit/second-visit.ts';

export default {
  what: 'the same on a phone, its processor slowed four times',
  unit: 's',
  budget: 3.1,
  measure: () => secondVisit([390, 844], 4),
} satisfies Bench;
