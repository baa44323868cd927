import { ITEMS } from '../../items/rules.ts';
import { own } from '../../kit/own.ts';
import type { ItemDefinition } from '../../types/item.ts';

/** The definition of an item that another table names. A missing one is an error in that table. */
export function itemNamed(type: string): ItemDefinition {
  const item = own(ITEMS, type);
  if (!item) throw new Error(`Encyclopedia: unknown item ${type}`);
  return item;
}
