import { stackKey } from '../items/inventory.ts';
import type { ItemUnit } from '../types/item.ts';

/** The shared store is limited by slots, not by weight. */
export const GROUP_STORAGE = Object.freeze({
  initialSlots: 3,
  /** Slots that one earned extension adds, and the most that all add together. */
  earnedStep: 2,
  earnedBonusMax: 200,
  /** Extensions for higher group levels are shown but not available yet. */
  releasedLevel: 2,
  paidBonusMax: 10,
  /** Price of one slot in diamonds. */
  paidPrice: 100,
  /** Most units of one kind in a slot. */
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
  /** Earned slots after the extension, without bought ones. */
  slots: number;
  level: number;
  released: boolean;
  available: boolean;
  coins: number;
  scrap: number;
}

/** The next earned extension of a store. */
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
