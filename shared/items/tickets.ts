import type { ItemUnit } from '../types/item.ts';

interface Holder {
  id: string;
  inventory: readonly ItemUnit[];
}

/** Tickets of a kind that the player may use: not damaged, and not bound to somebody else. */
export const ticketsOf = ({ id, inventory }: Holder, kind: string): ItemUnit[] =>
  inventory.filter(({ type, broken, boundTo }) => type === kind && !broken && (!boundTo || boundTo === id));
