import { WAREHOUSE } from '../../../../shared/economy/warehouse.ts';
import { canReceive, goldRoom, inventoryStacks, inventoryWeight } from '../../../../shared/items/inventory.ts';
import { mayStore } from '../../../../shared/items/parting.ts';
import type { InventoryStack, ItemUnit } from '../../../../shared/types/item.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { WarehouseView } from '../../../../shared/types/snapshot.ts';
import { compactStorageRows } from '../../common/items/storage-list-controls.ts';

/** What lies on either side of the counter, and how much of it can be moved to the other. */

export const SIDES = ['bag', 'stored'] as const;
export type Side = (typeof SIDES)[number];
export const MOVES = { bag: 'deposit', stored: 'withdraw' } as const;

export const unitsOf = (side: Side, self: SelfState, { items }: WarehouseView): readonly ItemUnit[] =>
  side === 'bag' ? self.inventory.filter((unit) => mayStore(self, unit)) : items;

export const rowsOf = (side: Side, self: SelfState, view: WarehouseView): InventoryStack[] =>
  compactStorageRows(inventoryStacks(unitsOf(side, self, view)));

/** The row's id: its last item, which is moved last, so that the same button can be pressed repeatedly. */
export const lastOf = ({ memberIds }: InventoryStack): string => memberIds.at(-1)!;

/** One side as the player looks at it. */
export interface List {
  search: string;
  sort: string;
  rows: readonly InventoryStack[];
  /** The rows that the search leaves, as they are sorted. */
  shown: readonly InventoryStack[];
  /** The row whose details are shown. */
  chosen?: InventoryStack;
}

const isSameRow = ({ memberIds }: InventoryStack, other: InventoryStack | undefined): boolean =>
  !!other && memberIds.some((id) => other.memberIds.includes(id));

/** A chosen row that is used up stays without a piece, or the next press of its button would move something else. */
export function chosenOf({ rows, shown, chosen }: List): InventoryStack | undefined {
  const usedUp = chosen && rows.length && !rows.some((row) => isSameRow(row, chosen));
  return usedUp ? { ...chosen, quantity: 0 } : (shown.find((row) => isSameRow(row, chosen)) ?? shown[0]);
}

/** Whoever looks for something else is no longer shown what is used up. */
export function dropUsedUp(list: List): void {
  list.chosen = list.rows.find((row) => isSameRow(row, list.chosen));
}

/** Whether there is room for these items on the other side. */
export function fits(side: Side, units: readonly ItemUnit[], self: SelfState, view: WarehouseView): boolean {
  const { items, weight = 0, capacity = 0 } = view;
  if (side === 'stored')
    return canReceive(self.inventory, units, self.capacity ?? 0, self.maxWeight ?? 0, self.coins, self.equipment);
  return weight + inventoryWeight(units) <= capacity && items.length + units.length <= WAREHOUSE.maxUnits;
}

const MOST = Number.MAX_SAFE_INTEGER;

export type MoneyMove = 'depositGold' | 'withdrawGold' | 'depositDiamonds' | 'withdrawDiamonds';

/** How much money can be moved. */
export function limitOf(move: MoneyMove, self: SelfState, { coins: gold, diamonds: gems = 0 }: WarehouseView): number {
  const { coins = 0, diamonds = 0, inventory, maxWeight = 0, equipment } = self;
  const limits: Record<MoneyMove, number> = {
    depositGold: Math.min(coins, MOST - gold),
    withdrawGold: Math.min(gold, goldRoom(inventory, maxWeight, coins, equipment)),
    depositDiamonds: Math.min(diamonds, MOST - gems),
    withdrawDiamonds: Math.min(gems, MOST - diamonds),
  };
  return Math.max(0, limits[move]);
}
