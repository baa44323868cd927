import { playerProgression, type CombatRecord } from '../../body/town.ts';
import { spendableGold, type Purse } from '../../economy/activity-gold.ts';
import { isAmount } from '../../economy/amount.ts';
import { currentWarehouse, inStorageTown, type WarehouseOwner, type WarehouseRecord } from '../../economy/warehouse.ts';
import { ITEMS } from '../../items/rules.ts';
import { own } from '../../kit/own.ts';
import type { Equipment, ItemUnit } from '../../types/item.ts';
import type { EnergyDaily } from '../../types/self.ts';

export interface Crafter extends Purse, WarehouseOwner, CombatRecord {
  inventory: ItemUnit[];
  equipment?: Equipment | null;
  serverTime?: number;
  energyDaily?: EnergyDaily | null;
}

/** Why something isn't possible, as a text for the player. */
export interface Refusal {
  error: string;
}

export const refuse = (error: string): Refusal => ({ error });
/** A refusal has only an `error`; a craft goal that can't start yet has one among other fields. */
export const isRefusal = (result: object): result is Refusal => 'error' in result && Object.keys(result).length === 1;

export const STALE_WAREHOUSE = 'ข้อมูลคลังเปลี่ยนแล้ว กรุณาเปิดเมนูใหม่';

export interface PlanOptions {
  /** Whether refusals say "money" instead of "gold"; both are the same. */
  useActivityGold?: boolean;
}

export const nameOf = (type: string): string => own(ITEMS, type)?.name ?? type;
export const levelOf = (player: Crafter): number => playerProgression(player).level;
export const wornIds = (player: Crafter): ReadonlySet<unknown> => new Set(Object.values(player.equipment ?? {}));

/** The current town's warehouse, if the town has one. */
const openWarehouse = (player: Crafter): WarehouseRecord | undefined =>
  inStorageTown(player.mapId) ? currentWarehouse(player) : undefined;

export const canChange = ({ revision }: WarehouseRecord): boolean =>
  isAmount(revision) && revision < Number.MAX_SAFE_INTEGER;

export function storedCoins(player: Crafter): number {
  const coins = openWarehouse(player)?.coins;
  return isAmount(coins) ? coins : 0;
}

export interface Payment {
  carriedGold: number;
  warehouseGold: number;
}

/** Splits a fee: carried gold first, the rest from the warehouse. */
export function splitFee(player: Crafter, fee: number): Payment {
  const carriedGold = Math.min(fee, spendableGold(player));
  return { carriedGold, warehouseGold: fee - carriedGold };
}

/** Units that may be used up, neither broken nor worn; those in the bag before those in the warehouse. */
export function craftMaterials(player: Crafter): ItemUnit[] {
  const worn = wornIds(player);
  const stored = openWarehouse(player)?.items ?? [];
  return [...player.inventory, ...stored].filter(({ id, broken }) => !broken && !worn.has(id));
}

export type Stock = ReadonlyMap<string, readonly ItemUnit[]>;

export function stockOf(player: Crafter): Stock {
  const stock = new Map<string, ItemUnit[]>();
  for (const unit of craftMaterials(player)) {
    const units = stock.get(unit.type);
    if (units) units.push(unit);
    else stock.set(unit.type, [unit]);
  }
  return stock;
}

/** The units for these materials, or the first type of which there are too few. */
export function takeMaterials(
  stock: Stock,
  materials: Readonly<Record<string, number>>,
): { taken: ItemUnit[] } | { missing: string } {
  const taken: ItemUnit[] = [];
  for (const [type, count] of Object.entries(materials)) {
    const held = stock.get(type) ?? [];
    if (held.length < count) return { missing: type };
    for (let i = 0; i < count; i++) taken.push(held[i]!);
  }
  return { taken };
}

export interface WarehouseShare {
  warehouseConsumed: string[];
  warehouseRemaining: ItemUnit[];
}

export function shareOfWarehouse({ items }: WarehouseRecord, taken: ReadonlySet<ItemUnit>): WarehouseShare {
  return {
    warehouseConsumed: items.filter((unit) => taken.has(unit)).map(({ id }) => id),
    warehouseRemaining: items.filter((unit) => !taken.has(unit)),
  };
}
