import { ITEMS } from '../items/rules.ts';
import { own } from '../kit/own.ts';
import type { ItemUnit } from '../types/item.ts';
import { ENERGY_DRINKS } from './energy-drinks.ts';

export type QuickSlot = 'energy' | 'serum' | 'medicine';

/** The quick-use button that a consumable belongs to. Whatever heals is a medicine, even if it lowers infection too. */
export function quickConsumableSlot(type: string): QuickSlot | undefined {
  if (Object.hasOwn(ENERGY_DRINKS, type)) return 'energy';
  const { heal, infection } = own(ITEMS, type) ?? {};
  if (heal) return 'medicine';
  return infection ? 'serum' : undefined;
}

/** Drinks that wake one up are no substitute for those that let one walk further. */
const kindOf = (type: string): string | undefined =>
  ENERGY_DRINKS[type]?.reduction ? 'endurance' : quickConsumableSlot(type);

/** What quick use takes out of the bag: the chosen type or, when that is used up, the next one of its kind. */
export function quickUnit(inventory: readonly ItemUnit[], chosen: string): ItemUnit | undefined {
  const there = inventory.filter(({ type, quantity = 1 }) => quantity > 0 && kindOf(type) === kindOf(chosen));
  return there.find(({ type }) => type === chosen) ?? there[0];
}
