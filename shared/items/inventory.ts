/*
 * Measures a bag by weight in grams and by slots, and decides what else fits into it. Units,
 * carried gold and the saving of the worn pouch add up to one weight, while slots come from the
 * stack rules. planPickup checks both limits without changing the lists it is given, and
 * canReceive reuses it to ask whether a whole list fits at once.
 */
import { grouped } from '../kit/numbers.ts';
import { own } from '../kit/own.ts';
import type { Equipment, ItemUnit } from '../types/item.ts';
import { wornPouchReduction } from './gold-pouches.ts';
import { inventorySlots, stackKey, stackLimit } from './inventory/stacks.ts';
import { ITEMS } from './rules.ts';

export * from './inventory/stacks.ts';
export { unitKey } from './inventory/unit-key.ts';

export const GOLD_PER_GRAM = 1;
const MAX_GOLD_REDUCTION = 0.2;
/**
 * A type that the catalogue lacks weighs 1000 g rather than nothing, so it still counts against
 * the weight limit.
 */
const UNKNOWN_WEIGHT = 1000;

export const itemWeight = ({ type }: Pick<ItemUnit, 'type'>): number => own(ITEMS, type)?.weight ?? UNKNOWN_WEIGHT;

export const inventoryWeight = (units: readonly ItemUnit[]): number =>
  units.reduce((sum, unit) => sum + itemWeight(unit), 0);

/** Weight of carried gold in grams, with fractions; `reduction` is the share that the worn pouch saves. */
export const goldWeight = (coins?: number | null, reduction = 0): number =>
  (Math.max(0, coins ?? 0) / GOLD_PER_GRAM) * (1 - Math.min(MAX_GOLD_REDUCTION, Math.max(0, reduction)));

export const carriedWeight = (
  units: readonly ItemUnit[],
  coins?: number | null,
  equipment?: Equipment | null,
): number => inventoryWeight(units) + goldWeight(coins, wornPouchReduction(units, equipment));

/** Coins that can still be carried. */
export function goldRoom(
  units: readonly ItemUnit[],
  maxWeight: number,
  coins?: number | null,
  equipment?: Equipment | null,
): number {
  // The saving in ten-thousandths: 0.2 becomes 2000, so 1000 g left beside the units hold 1000 ×
  // 10,000 / 8000 = 1250 coins.
  const reductionBps = Math.round(wornPouchReduction(units, equipment) * 10_000);
  const most = Math.floor(((maxWeight - inventoryWeight(units)) * 10_000) / (10_000 - reductionBps));
  return Math.max(0, most - (coins ?? 0));
}

export const formatWeight = (grams: number): string => `${grouped(Math.round(grams / 10) / 100)} กก.`;

/** Which of these units fit into the bag. Each is judged on its own, as a later one may be lighter. */
export function planPickup(
  inventory: readonly ItemUnit[],
  incoming: readonly ItemUnit[],
  capacity: number,
  maxWeight?: number | null,
  coins?: number | null,
  equipment?: Equipment | null,
): { taken: ItemUnit[]; remaining: ItemUnit[] } {
  // Without a maximum weight only the slots limit the pickup.
  const limit = maxWeight ?? Infinity;
  let weight = carriedWeight(inventory, coins, equipment);
  let slots = inventorySlots(inventory);
  const counts = new Map<string | undefined, number>();
  for (const unit of inventory) {
    const key = stackKey(unit);
    counts.set(key, (counts.get(key) ?? 0) + 1);
  }

  const taken: ItemUnit[] = [];
  const remaining: ItemUnit[] = [];
  for (const unit of incoming) {
    const key = stackKey(unit);
    const count = counts.get(key) ?? 0;
    // A multiple of the limit means that this key has no stack yet or only full ones: at 25 per
    // stack, units 1 and 26 open a slot.
    const opensSlot = key === undefined || count % stackLimit(unit) === 0;
    const grams = itemWeight(unit);
    // Weightless units always fit, even if the player carries too much.
    if ((opensSlot && slots >= capacity) || (grams > 0 && weight + grams > limit)) {
      // A refused unit leaves weight, slots and counts as they are, so the next one is judged
      // against the true load.
      remaining.push(unit);
      continue;
    }
    taken.push(unit);
    weight += grams;
    if (opensSlot) slots++;
    counts.set(key, count + 1);
  }
  return { taken, remaining };
}

export const canReceive = (
  inventory: readonly ItemUnit[],
  units: readonly ItemUnit[],
  capacity: number,
  maxWeight?: number | null,
  coins?: number | null,
  equipment?: Equipment | null,
): boolean => planPickup(inventory, units, capacity, maxWeight, coins, equipment).remaining.length === 0;
