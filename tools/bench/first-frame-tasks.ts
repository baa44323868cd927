import type { Bench } from '../bench.ts';
import { onPhone } from './first-frame-slowed.ts';

export default {
  what: 'what holds that phone up in the three seconds behind its first frame',
  unit: 'tasks over 50 ms',
  budget: 8,
  measure: async () => (await onPhone()).heldUp,
} satisfies Bench;
