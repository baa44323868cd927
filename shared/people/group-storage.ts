import { stackKey } from '../items/inventory.ts';
import type { ItemUnit } from '../types/item.ts';

/** A group's shared storage counts slots and never weight. */
export const GROUP_STORAGE = Object.freeze({
  initialSlots: 3,
  /** Slots that one earned expansion adds, and the most that all of them add. */
  earnedStep: 2,
  earnedBonusMax: 200,
  /** Expansions for a higher group level are quoted but not on offer yet. */
  releasedLevel: 2,
  paidBonusMax: 10,
  /** Diamonds for one slot. */
  paidPrice: 100,
  /** Units of one kind in a slot. */
  stackLimit: 10,
  maxBatch: 100,
});

export function groupStorageSlots(items: readonly ItemUnit[]): number {
  const counts = new Map<string, number>();
  let slots = 0;
  for (const unit of items) {
    const key = stackKey(unit);
    const count = key === undefined ? 0 : (counts.get(key) ?? 0);
    if (count % GROUP_STORAGE.stackLimit === 0) slots++;
    if (key !== undefined) counts.set(key, count + 1);
  }
  return slots;
}

export interface GroupStorageQuote {
  tier: number;
  /** Earned slots after the expansion, bought ones aside. */
  slots: number;
  level: number;
  released: boolean;
  available: boolean;
  coins: number;
  scrap: number;
}

/** The next earned expansion of a storage with that many earned slots. */
export function groupStorageUpgrade(earnedBonus: number, groupLevel: number): GroupStorageQuote | undefined {
  const { initialSlots, earnedStep, earnedBonusMax, releasedLevel } = GROUP_STORAGE;
  if (!Number.isSafeInteger(earnedBonus) || earnedBonus % earnedStep) return undefined;
  if (earnedBonus < 0 || earnedBonus >= earnedBonusMax) return undefined;
  const tier = earnedBonus / earnedStep + 1;
  const level = 1 + Math.ceil(tier / 2);
  return {
    tier,
    slots: initialSlots + earnedBonus + earnedStep,
    level,
    released: level <= releasedLevel,
    available: level <= Math.min(groupLevel, releasedLevel),
    coins: 50_000 * tier ** 2,
    scrap: Math.min(500, 50 * (tier + 1)),
  };
}
