import { activityBound } from '../economy/activity-gold.ts';
import { npcSalePrice } from '../economy/npc-sale-price.ts';
import { tradableItem } from '../economy/trade.ts';
import { own } from '../kit/own.ts';
import type { Equipment, ItemUnit } from '../types/item.ts';
import { ITEMS } from './rules.ts';

interface BagOwner {
  inventory: ItemUnit[];
  equipment?: Equipment | null;
}

/** The doctor's supplies can always be thrown away: her crates hold more. */
export const SUPPLIES = 'supplies';

/** Whether one unit may be thrown away, if it isn't worn. */
export function mayDrop({ type, locked, questOwner, bound, boundTo, soulbound }: ItemUnit): boolean {
  if (locked) return false;
  return type === SUPPLIES || !(questOwner || bound || boundTo || soulbound || own(ITEMS, type)?.kind === 'quest');
}

/** What a player may sell or destroy in bulk. */
export function bulkItems(player: BagOwner, sell = false, destroyActivity = false): ItemUnit[] {
  const worn = new Set(Object.values(player.equipment ?? {}));
  return player.inventory.filter((unit) => {
    const definition = own(ITEMS, unit.type);
    if (unit.locked || worn.has(unit.id) || unit.questOwner || definition?.kind === 'quest') return false;
    const bound = unit.bound || unit.boundTo || unit.soulbound;
    if (bound && (sell || !destroyActivity || !activityBound(unit))) return false;
    return !sell || (npcSalePrice(definition, unit) > 0 && tradableItem(unit, player.equipment, ITEMS));
  });
}

/**
 * The units that the player confirmed, one by one. If any of them is no longer to be had, nothing goes: the bag changed
 * after the choice.
 */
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
