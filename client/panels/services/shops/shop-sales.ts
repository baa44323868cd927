/*
 * Turns the single units that bulkItems yields from the bag or warehouse into rows with a quantity
 * and the ids of their members. An unavailable warehouse gives no rows.
 */
import { bulkItems } from '../../../../shared/items/bulk-inventory.ts';
import { stackKey } from '../../../../shared/items/inventory.ts';
import type { InventoryStack, ItemUnit } from '../../../../shared/types/item.ts';
import type { Customer } from '../../common/counter.ts';

export type SaleSource = 'bag' | 'warehouse';

/** The items that merchants buy, with identical ones in one row. */
export function shopSaleRows(customer: Customer, source: SaleSource = 'bag'): InventoryStack[] {
  const { warehouse } = customer;
  if (source === 'warehouse' && !warehouse?.merchantAvailable) return [];
  // bulkItems reads an inventory, so warehouse items are put in its place on a copy and the
  // customer stays unchanged.
  const owner = source === 'warehouse' ? { ...customer, inventory: warehouse!.items } : customer;
  const rows = new Map<string, InventoryStack>();
  for (const unit of bulkItems(owner, true)) {
    const row = rowFor(rows, unit);
    row.quantity += 1;
    row.memberIds.push(unit.id);
  }
  return [...rows.values()];
}

function rowFor(rows: Map<string, InventoryStack>, unit: ItemUnit): InventoryStack {
  // A unit without a stack key falls back on its own id and so gets a row to itself.
  const key = stackKey(unit) ?? unit.id;
  let row = rows.get(key);
  // The first unit lends the row its id and other fields. Quantity starts at 0 because the caller
  // counts this unit too: three alike end with 3 and three memberIds.
  if (!row) rows.set(key, (row = { ...unit, quantity: 0, memberIds: [] }));
  return row;
}
