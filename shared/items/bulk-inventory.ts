import { activityBound } from '../economy/activity-gold.ts';
import type { ItemUnit } from '../types/item.ts';
import { mayDestroy, maySell, mayStore, type Owner } from './parting.ts';

interface BagOwner extends Owner {
  inventory: ItemUnit[];
}

/** Units that a player may sell or destroy in bulk. */
export function bulkItems(player: BagOwner, sell = false, destroyActivity = false): ItemUnit[] {
  const may = sell ? maySell : mayDestroy;
  const earned = (unit: ItemUnit): boolean => !sell && destroyActivity && activityBound(unit) && mayStore(player, unit);
  return player.inventory.filter((unit) => may(player, unit) || earned(unit));
}

/** The units that the player confirmed. If one of them is gone, none is returned: the bag has changed since. */
export function confirmedBulkItems(
  player: BagOwner,
  ids: unknown,
  sell = false,
  destroyActivity = false,
): ItemUnit[] | undefined {
  if (!Array.isArray(ids) || !ids.length || ids.length > player.inventory.length) return undefined;
  const offered = new Map(bulkItems(player, sell, destroyActivity).map((unit) => [unit.id, unit]));
  const chosen = new Set(ids).size === ids.length ? ids.map((id: string) => offered.get(id)) : [];
  return chosen.length && chosen.every((unit) => !!unit) ? chosen : undefined;
}
