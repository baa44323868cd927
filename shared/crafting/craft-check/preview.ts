import { spendableGold } from '../../economy/activity-gold.ts';
import { wornPouchReduction } from '../../items/gold-pouches.ts';
import { goldWeight, itemWeight, stackKey, stackLimit } from '../../items/inventory.ts';
import type { CraftRecipe, ItemUnit } from '../../types/item.ts';
import { asReceived, FULL_BAG, payCraft, type BagStats, type PaidCraft } from './craft.ts';
import { isRefusal, refuse, stockOf, type Crafter, type Payment, type Refusal, type Stock } from './stock.ts';

/** Equal units in the bag, over one or more slots. */
interface Pile {
  count: number;
  limit: number;
}

/** Slots and weight of the bag, so that each recipe only has to count its own changes. */
interface BagSummary {
  held: Map<ItemUnit, { pile?: Pile; grams: number }>;
  piles: Map<string, Pile>;
  slots: number;
  weight: number;
  goldReduction: number;
}

function summarize({ inventory, equipment }: Crafter): BagSummary {
  const held: BagSummary['held'] = new Map();
  const piles: BagSummary['piles'] = new Map();
  let [slots, weight] = [0, 0];
  for (const unit of inventory) {
    const pile = pileOf(piles, unit);
    const grams = itemWeight(unit);
    if (!pile || pile.count++ % pile.limit === 0) slots++;
    held.set(unit, { pile, grams });
    weight += grams;
  }
  return { held, piles, slots, weight, goldReduction: wornPouchReduction(inventory, equipment ?? {}) };
}

/** The pile that a unit is added to; undefined if it takes its own slot. */
function pileOf(piles: Map<string, Pile>, unit: ItemUnit): Pile | undefined {
  const key = stackKey(unit);
  if (key === undefined) return undefined;
  const pile = piles.get(key) ?? { count: 0, limit: stackLimit(unit) };
  piles.set(key, pile);
  return pile;
}

/** Whether the results fit into the bag once materials and fee are gone. */
function hasRoom(bag: BagSummary, { taken, outputs }: PaidCraft, coins: number, stats: BagStats): boolean {
  const [capacity, maxWeight] = [stats.capacity ?? Infinity, stats.maxWeight ?? Infinity];
  const changed = new Map<Pile, number>();
  const countOf = (pile: Pile): number => changed.get(pile) ?? pile.count;
  let { slots, weight } = bag;

  for (const unit of taken) {
    const held = bag.held.get(unit);
    if (!held) continue;
    const { pile, grams } = held;
    const left = pile ? countOf(pile) - 1 : 0;
    if (!pile || left % pile.limit === 0) slots--;
    if (pile) changed.set(pile, left);
    weight -= grams;
  }

  weight += goldWeight(coins, bag.goldReduction);
  for (const unit of asReceived(outputs)) {
    const pile = pileOf(bag.piles, unit);
    const count = pile ? countOf(pile) : 0;
    const opensSlot = !pile || count % pile.limit === 0;
    const grams = itemWeight(unit);
    if ((opensSlot && slots >= capacity) || (grams > 0 && weight + grams > maxWeight)) return false;
    if (opensSlot) slots++;
    if (pile) changed.set(pile, count + 1);
    weight += grams;
  }
  return true;
}

export interface CraftPreview {
  (recipe: CraftRecipe | null | undefined): Payment | Refusal;
  /** Number of usable units by type. */
  counts(): Map<string, number>;
}

/**
 * Tells for each recipe of a menu whether it can be crafted now, with the same result as `planCraft` but faster. Valid
 * for one snapshot only.
 */
export function craftPreviewBatch(player: Crafter, stats: BagStats): CraftPreview {
  const results = new Map<CraftRecipe | null | undefined, Payment | Refusal>();
  let stock: Stock | undefined;
  let bag: BagSummary | undefined;
  const indexed = (): Stock => (stock ??= stockOf(player));

  function check(recipe: CraftRecipe | null | undefined): Payment | Refusal {
    const craft = payCraft(player, recipe, stats, indexed);
    if (isRefusal(craft)) return craft;
    const { carriedGold, warehouseGold } = craft;
    bag ??= summarize(player);
    const roomy = hasRoom(bag, craft, spendableGold(player) - carriedGold, stats);
    return roomy ? { carriedGold, warehouseGold } : refuse(FULL_BAG);
  }

  function preview(recipe: CraftRecipe | null | undefined): Payment | Refusal {
    const result = results.get(recipe) ?? check(recipe);
    results.set(recipe, result);
    return result;
  }
  preview.counts = () => new Map([...indexed()].map(([type, units]): [string, number] => [type, units.length]));
  return preview;
}
