import { isGradedEquipment } from '../items/equipment-kinds.ts';
import { ITEMS } from '../items/rules.ts';
import { assign } from '../kit/assign.ts';
import { own } from '../kit/own.ts';
import type { ItemUnit } from '../types/item.ts';
import { activityGold, type Purse } from './activity-gold.ts';
import { isAmount } from './amount.ts';
import type { WarehouseOwner, WarehouseRecord } from './warehouse.ts';

const BINDING = ['bound', 'boundTo', 'soulbound', 'tradable', 'activityBound', 'cityRewardLevel'] as const;

const isEquipment = ({ type }: ItemUnit): boolean => isGradedEquipment(own(ITEMS, type));

/** Binds equipment from an administrator to the player who gets it. */
export function bindAdminGift(unit: ItemUnit, player: { id: string }): ItemUnit {
  if (isEquipment(unit)) assign(unit, { adminGift: true, bound: true, boundTo: player.id, tradable: false });
  return unit;
}

/** Whether the unit's old binding is removed. Other equipment keeps it, as it may have been an administrator's gift. */
const isFreed = (unit: ItemUnit): boolean =>
  !isEquipment(unit) ||
  (!unit.adminGift && (unit.activityBound === true || unit.cityRewardLevel != null || !!unit.questReward));

const wouldChange = (unit: ItemUnit): boolean => isFreed(unit) && BINDING.some((field) => Object.hasOwn(unit, field));

/** The unit itself if nothing binds it, and otherwise a free one in its place. */
export function normalizeItemBinding(unit: ItemUnit): ItemUnit {
  if (!wouldChange(unit)) return unit;
  const free: { -readonly [Field in keyof ItemUnit]: ItemUnit[Field] } = { ...unit };
  for (const field of BINDING) delete free[field];
  return free;
}

interface Migrant extends Purse, WarehouseOwner {
  inventory?: ItemUnit[] | null;
  vehicle?: { cargo?: unknown; assembly?: unknown } | null;
}

/** A list with each unit free; a vehicle has some in lists of their own. */
function freed<Held>(held: Held): Held;
function freed(held: unknown): unknown {
  return Array.isArray(held) ? held.map(freed) : held && normalizeItemBinding(held as ItemUnit);
}

/** Turns the old second purse into stored gold and removes old bindings. Checks everything before changing anything. */
export function migrateNormalGoldAndMaterials(player: Migrant): void {
  const home = player.warehouse;
  const credit = activityGold(player);
  const total = (home?.coins ?? 0) + credit;
  if (credit && !(home && isAmount(home.coins) && isAmount(total)))
    throw new Error('Invalid warehouse gold migration total');

  const warehouses = [home, ...Object.values(player.cityWarehouses ?? {})].filter((found) => !!found);
  const changed = warehouses.filter((found) => (found === home && credit > 0) || found.items.some(wouldChange));
  const canRise = ({ revision }: WarehouseRecord): boolean => isAmount(revision) && revision < Number.MAX_SAFE_INTEGER;
  if (!changed.every(canRise)) throw new Error('Invalid warehouse migration revision');

  if (home && credit) home.coins = total;
  player.activityGold = 0;
  player.inventory = freed(player.inventory);
  if (player.vehicle)
    for (const place of ['cargo', 'assembly'] as const) player.vehicle[place] = freed(player.vehicle[place]);
  for (const found of warehouses) found.items = freed(found.items);
  for (const found of changed) found.revision += 1;
}
