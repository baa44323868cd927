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
import { weightOf } from './bag.ts';
import type { Player, Self } from '../game.ts';

/** A player as the rules of crafting and storing read one. */
export type Holder = Self & Pick<Player, 'warehouse' | 'cityWarehouses'>;

export const holderOf = ({ self, warehouse, cityWarehouses }: Player): Holder => ({
  ...self,
  warehouse,
  cityWarehouses,
});

/** The warehouse of the town that the player is in, ready to be changed. */
export const warehouseOf = (player: Player): WarehouseRecord => currentWarehouse(holderOf(player), { create: true });

/** Stored units are replaced as a whole, like those in a bag. */
export function keep(warehouse: WarehouseRecord, units: readonly ItemUnit[]): void {
  warehouse.items = Object.freeze(units) as ItemUnit[];
}

const KEEPERS: ReadonlySet<string> = new Set(['warehouse', 'npc-bangphlat-bank']);

/** Whether the player stands before somebody who keeps the town's warehouse. */
export const atKeeper = ({ interaction, mapId }: Self): boolean =>
  KEEPERS.has(interaction?.id ?? '') && inStorageTown(mapId);

const HISTORY = 20;

/** Notes a change of a warehouse: what was seen before it is out of date from now on. */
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

/** The warehouse as its panels show it: the one of this town only. */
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
