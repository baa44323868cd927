import { ITEMS } from '../../items/rules.ts';
import { own } from '../../kit/own.ts';
import type { ItemDefinition } from '../../types/item.ts';

/** An item that another table names. One that doesn't exist stops the encyclopedia: it would tell its readers wrong. */
export function itemNamed(type: string): ItemDefinition {
  const item = own(ITEMS, type);
  if (!item) throw new Error(`Encyclopedia: unknown item ${type}`);
  return item;
}
