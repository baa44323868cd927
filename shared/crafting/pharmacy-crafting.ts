import { ENERGY_DRINKS } from '../body/energy-drinks.ts';
import { ECONOMY_BALANCE } from '../items/economy-balance.ts';
import type { CraftRecipe } from '../types/item.ts';
import type { CounterProfile } from './counter-profile.ts';

/** Materials and fee for brewing cost 70 % of the price at the counter. */
const BREWED_SHARE = [7, 10] as const;

const { shop } = ECONOMY_BALANCE;
const CLOTH = 8 * shop;
const ALCOHOL = 12 * shop;

type Brew = [output: string, name: string, minLevel: number, cloth: number, alcohol: number, purchasePrice: number];

const drink = (output: string, minLevel: number, cloth: number, alcohol: number): Brew => {
  const { name, price } = ENERGY_DRINKS[output]!;
  return [output, name, minLevel, cloth, alcohol, price];
};

const BREWS: Brew[] = [
  ['bandage', 'ผ้าพันแผล', 1, 1, 0, 15 * shop],
  ['medkit', 'ชุดรักษาปรับปรุง', 1, 1, 1, 45 * shop],
  ['serum1', 'เซรุ่มเกรด I', 1, 1, 1, 35 * shop],
  ['serum2', 'เซรุ่มเกรด II', 6, 2, 3, 75 * shop],
  drink('energySmall', 1, 1, 1),
  drink('energyLarge', 6, 2, 3),
  drink('enduranceSmall', 1, 1, 2),
  drink('enduranceLarge', 6, 3, 4),
];

function recipe([output, name, minLevel, cloth, alcohol, purchasePrice]: Brew): CraftRecipe {
  const materialCost = cloth * CLOTH + alcohol * ALCOHOL;
  const totalCost = (purchasePrice * BREWED_SHARE[0]) / BREWED_SHARE[1];
  const fee = totalCost - materialCost;
  if (!Number.isInteger(fee) || fee < 0) throw new Error('Invalid pharmacy craft budget');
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
