/*
 * Gives the factor by which rarity raises the sale price of equipment; anything else stays at the
 * normal price.
 */
import { own } from '../kit/own.ts';
import { isGradedEquipment } from './equipment-kinds.ts';
import type { Grade } from '../types/item.ts';

/** Sale price of equipment by rarity, in basis points of the normal price. */
export const EQUIPMENT_SALE_GRADE_BPS = Object.freeze<Record<Grade, number>>({
  Common: 10_000,
  Uncommon: 13_500,
  Rare: 16_000,
  Epic: 20_000,
  Legendary: 26_000,
  Divine: 34_000,
  Cosmic: 45_000,
});

interface Graded {
  rarity?: Grade | null;
}

export function equipmentSaleGradeBps(def?: (Graded & { kind?: unknown }) | null, item?: Graded | null): number {
  if (!isGradedEquipment(def)) return 10_000;
  // The unit's own rarity goes before its type's: a Rare unit of a Common type gets 16,000, or 1.6
  // times.
  return own(EQUIPMENT_SALE_GRADE_BPS, item?.rarity ?? def?.rarity ?? 'Common') ?? 10_000;
}
