import { unitKey } from '../../../../shared/items/inventory.ts';
import type { InventoryStack, ItemUnit } from '../../../../shared/types/item.ts';

/** Groups identical items into one row, so that the player can choose a quantity. */
export function tradeItemGroups(units: readonly ItemUnit[]): InventoryStack[] {
  const groups = new Map<string, InventoryStack>();
  for (const unit of units) {
    const key = unitKey(unit);
    let group = groups.get(key);
    if (!group) groups.set(key, (group = { ...unit, quantity: 0, memberIds: [] }));
    group.quantity += 1;
    group.memberIds.push(unit.id);
  }
  return [...groups.values()];
}
