import type { Bench } from '../bench.ts';
import { type SecondVisit, secondVisit } from './kit/second-visit.ts';

let visit: Promise<SecondVisit> | undefined;

/** Several rows use the result of one run. */
export const onPhone = (): Promise<SecondVisit> => (visit ??= secondVisit([390, 844], 4));

export default {
  what: 'from /play to the first drawn frame on a phone, second visit, its processor slowed four times',
  unit: 's',
  budget: 3,
  measure: async () => (await onPhone()).first,
} satisfies Bench;
