/*
 * Turns a small table of brews into complete recipes while the module loads, and lists their ids
 * in the profile of the pharmacy's crafting counter. The total cost is fixed first, as a share of
 * the counter price. The materials are then valued at their own counter prices, and the fee makes
 * up the difference. A row whose numbers don't fit this budget stops the module from loading.
 */
import { ENERGY_DRINKS } from '../body/energy-drinks.ts';
import { CONSUMABLES } from '../items/consumables.ts';
import { TOWN_ITEMS } from '../items/customization/equipment-items.ts';
import { ECONOMY_BALANCE } from '../items/economy-balance.ts';
import { own } from '../kit/own.ts';
import type { CraftRecipe, ItemDefinition } from '../types/item.ts';
import type { CounterProfile } from './counter-profile.ts';

/** Materials and fee for brewing cost 70 % of the price at the counter. */
const BREWED_SHARE = [7, 10] as const;

const { shop } = ECONOMY_BALANCE;

const MEDICINES: Readonly<Record<string, ItemDefinition>> = { ...CONSUMABLES, ...TOWN_ITEMS };

/** What is brewed has its name and price in its own row; only drinks have their final price there. */
function goodsOf(output: string): { name: string; price: number } {
  const drink = own(ENERGY_DRINKS, output);
  if (drink) return drink;
  // Not a drink, so the row's price is still a base price and needs the shop factor. An output
  // missing from both tables throws here.
  const { name, price = 0 } = MEDICINES[output]!;
  return { name, price: price * shop };
}

type Brew = [output: string, minLevel: number, cloth: number, alcohol: number];

/**
 * More cloth or alcohol in a row lowers the fee and leaves the total cost as it is, until the fee
 * would fall below zero.
 */
const BREWS: Brew[] = [
  ['bandage', 1, 1, 0],
  ['medkit', 1, 1, 1],
  ['serum1', 1, 1, 1],
  ['serum2', 6, 2, 3],
  ['energySmall', 1, 1, 1],
  ['energyLarge', 6, 2, 3],
  ['enduranceSmall', 1, 1, 2],
  ['enduranceLarge', 6, 3, 4],
];

function recipe([output, minLevel, cloth, alcohol]: Brew): CraftRecipe {
  const { name, price: purchasePrice } = goodsOf(output);
  const materialCost = cloth * goodsOf('cloth').price + alcohol * goodsOf('alcohol').price;
  // Multiplying by 7 before dividing by 10 avoids the inexact factor 0.7, which matters for the
  // integer check below. A price of 100 gives a total of 70; with materials worth 40 the fee is
  // 30.
  const totalCost = (purchasePrice * BREWED_SHARE[0]) / BREWED_SHARE[1];
  const fee = totalCost - materialCost;
  if (!Number.isInteger(fee) || fee < 0) throw new Error('Invalid pharmacy craft budget');
  // Spreading a zero adds no key, so a brew without alcohol lists only cloth.
  return {
    name,
    output,
    minLevel,
    materials: { cloth, ...(alcohol && { alcohol }) },
    fee,
    fixedFee: true,
    shop: 'pharmacy-crafting',
    successChance: 1,
    duration: 1800,
    purchasePrice,
    materialCost,
    totalCost,
  };
}

export const PHARMACY_RECIPES: Readonly<Record<string, CraftRecipe>> = Object.freeze(
  Object.fromEntries(BREWS.map((brew) => [`pharmacy-${brew[0]}`, recipe(brew)])),
);

export const PHARMACY_CRAFTER_ID = 'pharmacy-crafter';

export const PHARMACY_CRAFT_PROFILE = Object.freeze<CounterProfile>({
  medical: true,
  keeperName: 'เภสัชก้อง',
  recipeIds: Object.keys(PHARMACY_RECIPES),
});
