import { BANGPHLAT_STOCK } from '../districts/expansion-bangphlat-city.ts';
import { own } from '../kit/own.ts';
import type { CounterProfile } from './counter-profile.ts';

const CITY = 'bangphlat-';

/** The hub's counters, by the part of the service id after "bangphlat-". */
const HUB_TRADES: Readonly<Record<string, string>> = {
  equipmentShop: 'shop',
  ammoShop: 'shop',
  foodShop: 'shop',
  clinic: 'pharmacy',
  crafting: 'workshop',
  enhancement: 'enhancer',
  salvage: 'salvage',
  inn: 'inn',
  warehouse: 'warehouse',
};

export interface CityCounterProfile extends CounterProfile {
  key: string;
  service: string;
  stock: readonly string[];
  craftOnlyCatalog: boolean;
}

/** The profile of a service of the new city; the panel adds its keeper. */
export function expansionServiceProfile(id?: string | null): CityCounterProfile | undefined {
  if (typeof id !== 'string' || !id.startsWith(CITY)) return undefined;
  const key = id.slice(CITY.length);
  const service = own(HUB_TRADES, key);
  if (!service) return undefined;
  const { stock = [], recipeTargets = [], existingRecipeTargets = [] } = own(BANGPHLAT_STOCK, key) ?? {};
  return {
    key,
    service,
    stock,
    recipeIds: key === 'crafting' ? [...recipeTargets, ...existingRecipeTargets] : [],
    craftOnlyCatalog: key === 'equipmentShop',
  };
}
