import { own } from '../kit/own.ts';
import type { ItemUnit } from '../types/item.ts';
import { MAPS } from '../world/world.ts';

/** Weights in grams. */
export const WAREHOUSE = Object.freeze({
  initialWeight: 10_000,
  stepWeight: 10_000,
  /** Largest capacity for gold and materials; more costs diamonds. */
  earnedMax: 200_000,
  maxWeight: 400_000,
  maxBatch: 99,
  maxUnits: 10_000,
});

export type StorageTown = 'shelter' | 'bangphlat-haven';

/** One entry in a warehouse's history. */
export interface WarehouseEntry {
  action: string;
  at: number;
  revision: number;
  itemIds?: readonly string[];
  amount?: number;
  /** Capacity before an extension. */
  fromWeight?: number;
  toWeight?: number;
  cost?: Partial<EarnedPrice> & { diamonds?: number };
}

export interface WarehouseRecord {
  items: ItemUnit[];
  coins: number;
  diamonds?: number;
  capacity?: number;
  /** Rises with every change, so that commands based on an outdated view are refused. */
  revision: number;
  history?: readonly WarehouseEntry[];
  commands?: unknown;
  /** Set only in the view for pages, which contains the current town's warehouse alone. */
  townId?: string;
}

export interface WarehouseOwner {
  mapId?: string;
  warehouse?: WarehouseRecord | null;
  cityWarehouses?: Record<string, WarehouseRecord> | null;
}

const HUB = 'bangphlat-haven';

const emptyWarehouse = (): WarehouseRecord => ({
  items: [],
  coins: 0,
  diamonds: 0,
  capacity: WAREHOUSE.initialWeight,
  revision: 0,
  history: [],
});

const NO_WAREHOUSE = emptyWarehouse();
for (const part of [NO_WAREHOUSE.items, NO_WAREHOUSE.history, NO_WAREHOUSE]) Object.freeze(part);

/** The storage town of a map, by the registry: a town id sent by a page is never trusted. */
export function warehouseTownFor(mapId?: string | null): StorageTown | undefined {
  const visited = new Set<string>();
  let id = mapId;
  while (id && !visited.has(id)) {
    const map = own(MAPS, id);
    if (!map) return undefined;
    if (id === 'shelter') return 'shelter';
    if (map.warehouseCity === HUB) return HUB;
    visited.add(id);
    id = map.parent;
  }
  return undefined;
}

export const inStorageTown = (mapId?: string | null): boolean => warehouseTownFor(mapId) !== undefined;

/** The warehouse for the player's place: the hub's in the hub, the home town's elsewhere. */
export function currentWarehouse(player: WarehouseOwner, { create = false } = {}): WarehouseRecord {
  if (warehouseTownFor(player.mapId) !== HUB) return player.warehouse ?? NO_WAREHOUSE;
  if (create) (player.cityWarehouses ??= {})[HUB] ??= emptyWarehouse();
  return player.cityWarehouses?.[HUB] ?? (player.warehouse?.townId === HUB ? player.warehouse : NO_WAREHOUSE);
}

const allWarehouses = ({ warehouse, cityWarehouses }: WarehouseOwner): WarehouseRecord[] => [
  ...(warehouse ? [warehouse] : []),
  ...Object.values(cityWarehouses ?? {}),
];

export const allWarehouseItems = (player: WarehouseOwner): ItemUnit[] =>
  allWarehouses(player).flatMap(({ items }) => items);

/** Gold in all warehouses, for the rankings. */
export const warehouseGold = (player: WarehouseOwner): number =>
  allWarehouses(player).reduce((sum, { coins }) => sum + (Number.isFinite(coins) ? Math.max(0, coins) : 0), 0);

export interface EarnedPrice {
  coins: number;
  level: number;
  scrap?: number;
  materials?: Record<string, number>;
}

export interface WarehouseTier {
  toWeight: number;
  /** Price in gold and materials; missing if the step costs diamonds only. */
  earned?: EarnedPrice;
  diamonds: number;
}

/** The steps up to 300 kg cost 2000 diamonds in total, the last ten 1000. */
export const WAREHOUSE_DIAMOND_PRICES: readonly number[] = Object.freeze([
  10, 10, 15, 15, 20, 20, 20, 20, 25, 25, 30, 30, 30, 30, 50, 55, 65, 70, 75, 80, 85, 95, 105, 120, 135, 150, 175, 200,
  240, 60, 70, 80, 90, 95, 100, 105, 115, 135, 150,
]);

export const BANGPHLAT_WAREHOUSE_DIAMOND_PRICES: readonly number[] = Object.freeze([
  5, 15, 20, 30, 35, 45, 50, 60, 65, 75, 80, 90, 100, 105, 115, 120, 130, 135, 145, 150, 160, 170, 180, 185, 195, 205,
  210, 220, 225, 235, 240, 250, 255, 265, 270, 280, 285, 295, 305,
]);

/** Enemies whose materials the hub's keeper asks for, from level 11 to 20. */
const CITY_SOURCES = [
  'freightDriver',
  'forkliftOperator',
  'tollCollector',
  'stadiumRunner',
  'libraryClerk',
  'terminalCleaner',
  'hangarWelder',
  'busDispatcher',
  'chemicalInspector',
  'courtGuard',
];

const homePrice = (tier: number): EarnedPrice => ({
  coins: 200 * tier ** 3,
  scrap: 6 + 4 * tier,
  level: Math.min(10, 1 + Math.ceil(tier / 2)),
});

function hubPrice(tier: number): EarnedPrice {
  const level = 11 + Math.floor((tier - 1) / 2);
  const source = CITY_SOURCES[level - 11];
  return {
    coins: 400 * tier ** 3,
    level,
    materials: { [`mat-${source}-common`]: 80 + 40 * tier, [`mat-${source}-rare`]: 10 + 5 * tier },
  };
}

/** The next extension of a warehouse with this capacity. */
export function warehouseUpgrade(capacity: number, townId: string = 'shelter'): WarehouseTier | undefined {
  const { initialWeight, stepWeight, earnedMax, maxWeight } = WAREHOUSE;
  if (!Number.isSafeInteger(capacity) || capacity % stepWeight) return undefined;
  if (capacity < initialWeight || capacity >= maxWeight) return undefined;
  const tier = capacity / stepWeight;
  const toWeight = capacity + stepWeight;
  const hub = townId === HUB;
  const diamonds = (hub ? BANGPHLAT_WAREHOUSE_DIAMOND_PRICES : WAREHOUSE_DIAMOND_PRICES)[tier - 1] ?? 0;
  if (toWeight > earnedMax) return { toWeight, diamonds };
  return { toWeight, earned: hub ? hubPrice(tier) : homePrice(tier), diamonds };
}

export function warehouseTiers(townId?: string): WarehouseTier[] {
  const tiers: WarehouseTier[] = [];
  for (
    let tier = warehouseUpgrade(WAREHOUSE.initialWeight, townId);
    tier;
    tier = warehouseUpgrade(tier.toWeight, townId)
  )
    tiers.push(tier);
  return tiers;
}

export function warehouseUpgradeMaterials(cost?: Partial<EarnedPrice> | null): Record<string, number> {
  return cost?.materials ?? (cost?.scrap ? { scrap: cost.scrap } : {});
}
