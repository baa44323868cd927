import type { Bench } from '../bench.ts';
import { pageMemory } from './memory.ts';

export default {
  what: 'the page’s own memory after seven districts',
  unit: 'MB',
  budget: 400,
  measure: async () => (await pageMemory()).districts,
} satisfies Bench;
