import { isAmount } from '../../../shared/economy/amount.ts';
import { storageCapacity } from '../../../shared/economy/skill-xp.ts';
import {
  currentWarehouse,
  inStorageTown,
  warehouseTownFor,
  warehouseUpgrade,
  type WarehouseEntry,
  type WarehouseRecord,
} from '../../../shared/economy/warehouse.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { WarehouseView } from '../../../shared/types/snapshot.ts';
import { keptUnits, weightOf } from './bag.ts';
import type { Player, Self } from '../game.ts';

/** The player's record in the form that the crafting and storage rules take. */
export type Holder = Self & Pick<Player, 'warehouse' | 'cityWarehouses'>;

export const holderOf = ({ self, warehouse, cityWarehouses }: Player): Holder => ({
  ...self,
  warehouse,
  cityWarehouses,
});

/** The warehouse of the player's current town, which may be changed. */
export const warehouseOf = (player: Player): WarehouseRecord => currentWarehouse(holderOf(player), { create: true });

/** Replaces a warehouse's units. */
export function keep(warehouse: WarehouseRecord, units: readonly ItemUnit[]): void {
  warehouse.items = keptUnits(units);
}

const KEEPERS: ReadonlySet<string> = new Set(['warehouse', 'npc-bangphlat-bank']);

/** Whether the player stands before a keeper of the town's warehouse. */
export const atKeeper = ({ interaction, mapId }: Self): boolean =>
  KEEPERS.has(interaction?.id ?? '') && inStorageTown(mapId);

const HISTORY = 20;

/** Records a change of a warehouse, so that commands from a page with an older state are refused. */
export function noteChange(
  warehouse: WarehouseRecord,
  action: string,
  at: number,
  more: Omit<WarehouseEntry, 'action' | 'at' | 'revision'>,
): void {
  if (!isAmount(warehouse.revision + 1)) throw new Error('A warehouse has been changed too often');
  warehouse.revision += 1;
  warehouse.history = [{ action, at, revision: warehouse.revision, ...more }, ...(warehouse.history ?? [])].slice(
    0,
    HISTORY,
  );
}

/** The current town's warehouse, for its panels. */
export function warehouseView(player: Player, now: number): WarehouseView {
  const { self } = player;
  const holder = holderOf(player);
  const { items, coins, diamonds, capacity = 0, revision, history } = currentWarehouse(holder);
  const townId = warehouseTownFor(self.mapId) ?? 'shelter';
  const serves = self.interaction?.kind === 'service' && inStorageTown(self.mapId);
  return {
    townId,
    available: atKeeper(self),
    merchantAvailable: serves,
    items,
    coins,
    diamonds,
    capacity: storageCapacity(holder, now),
    baseCapacity: capacity,
    weight: weightOf(items),
    revision,
    next: warehouseUpgrade(capacity, townId),
    history,
  };
}
