import type { Bench } from '../bench.ts';
import { pageMemory } from './memory.ts';

export default {
  what: 'that memory with 40 players in gear about',
  unit: '× the same without them',
  budget: 1.25,
  measure: async () => (await pageMemory()).crowd,
} satisfies Bench;
