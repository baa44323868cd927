import { GROUP_STORAGE, groupStorageSlots, groupStorageUpgrade } from '../../../shared/people/group-storage.ts';
import { groupProgression } from '../../../shared/people/group-progression.ts';
import type { GroupStorageState } from '../../../shared/types/social.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { Player } from '../game.ts';
import type { Group } from './groups.ts';

/** The store that a group's members share. */

export const slotsOf = ({ store }: Group): number => GROUP_STORAGE.initialSlots + store.earnedBonus + store.paidBonus;

/** Replaces the store's units. The new revision makes outdated pages look again. */
export function stock({ store }: Group, items: readonly ItemUnit[]): void {
  store.items = items;
  store.revision += 1;
}

export function storeView(group: Group, { id }: Player): GroupStorageState {
  const { revision, items, earnedBonus, paidBonus } = group.store;
  return {
    groupId: group.id,
    revision,
    items,
    used: groupStorageSlots(items),
    capacity: slotsOf(group),
    earnedBonus,
    paidBonus,
    leader: group.leader === id,
    next: groupStorageUpgrade(earnedBonus, groupProgression(group.xp).level),
  };
}
