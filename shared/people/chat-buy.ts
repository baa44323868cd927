/*
 * Narrows a request of unknown values to a typed item, or to undefined if any part doesn't fit.
 * The list of types and the check of a request share one tradability test, so both agree on what
 * can be asked for.
 */
import { tradableItem } from '../economy/trade.ts';
import { isCityEquipment } from '../items/cosmic-progression.ts';
import { RARITIES, isGradedEquipment } from '../items/item-progression.ts';
import { ITEMS } from '../items/rules.ts';
import { own } from '../kit/own.ts';
import type { Grade } from '../types/item.ts';

/** An item that a player looks for in the sales chat; only equipment has rarity and enhancement. */
export interface ChatBuyRequest {
  itemType?: unknown;
  rarity?: unknown;
  enhancement?: unknown;
}

export interface ChatBuyItem {
  type: string;
  rarity?: Grade;
  enhancement?: number;
}

const canBeAskedFor = (type: string): boolean => tradableItem({ type }, null, ITEMS);

export const chatBuyTypes = (): string[] => Object.keys(ITEMS).filter(canBeAskedFor);

export function chatBuyItem(request?: ChatBuyRequest | null): ChatBuyItem | undefined {
  const { itemType: type, rarity, enhancement } = request ?? {};
  const definition = own(ITEMS, type);
  if (!definition || typeof type !== 'string' || !canBeAskedFor(type)) return undefined;
  // Other items must name neither property. Only null and undefined count as absent, so scrap with
  // enhancement 0 is refused.
  if (!isGradedEquipment(definition)) return rarity == null && enhancement == null ? { type } : undefined;

  const highest = isCityEquipment(definition) ? 20 : 10;
  // The rarity must be an own key of RARITIES, which the cast to Grade below relies on.
  if (typeof rarity !== 'string' || !own(RARITIES, rarity)) return undefined;
  if (!Number.isInteger(enhancement)) return undefined;
  const level = enhancement as number;
  return level >= 0 && level <= highest ? { type, rarity: rarity as Grade, enhancement: level } : undefined;
}
