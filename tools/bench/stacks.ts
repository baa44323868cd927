import { inventoryStacks } from '../../shared/items/inventory.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import type { ItemUnit } from '../../shared/types/item.ts';
import type { Bench } from '../bench.ts';
import { timeOf } from './kit/clock.ts';

const BUDGET_MS = 20;
const types = Object.keys(ITEMS);

/** Units of every type in random order. */
export const hoard = (count: number, name: string): ItemUnit[] =>
  Array.from({ length: count }, (_, i) => ({ id: `${name}-${i}`, type: types[(i * 7) % types.length]! }));

export default {
  what: 'a full warehouse of 10,000 units, sorted into stacks',
  unit: `× ${BUDGET_MS} ms`,
  budget: 1,
  measure() {
    const store = hoard(10_000, 'stored');
    // A new list in each round: a known one would come from the cache.
    return timeOf(() => inventoryStacks([...store]), 50) / BUDGET_MS;
  },
} satisfies Bench;
