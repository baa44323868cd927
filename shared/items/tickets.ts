import type { ItemUnit } from '../types/item.ts';

interface Holder {
  id: string;
  inventory: readonly ItemUnit[];
}

/** The tickets of one kind that this player may use: whole, and theirs if they are bound. */
export const ticketsOf = ({ id, inventory }: Holder, kind: string): ItemUnit[] =>
  inventory.filter(({ type, broken, boundTo }) => type === kind && !broken && (!boundTo || boundTo === id));
