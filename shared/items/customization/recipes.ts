/*
 * Gathers the recipes of several crafts into one table with final fees and names. Recipes with raw
 * fees are merged first and then priced together, while the pharmacist's join after that step so
 * that they aren't priced twice. At the end every recipe takes the name of the item it makes, if
 * that item is known.
 */
import { BATTERY_RECIPES } from '../../companions/vehicles.ts';
import { balancedCraftFee } from '../../crafting/craft-fee-balance.ts';
import { CRAFT_RECIPES } from '../../crafting/crafting.ts';
import { PHARMACY_RECIPES } from '../../crafting/pharmacy-crafting.ts';
import { own } from '../../kit/own.ts';
import type { CraftRecipe } from '../../types/item.ts';
import { ECONOMY_BALANCE } from '../economy-balance.ts';
import { GOLD_POUCH_RECIPES } from '../gold-pouches.ts';
import { ENHANCE_MATERIALS } from '../item-progression.ts';
import { EQUIPMENT_ITEMS, TOWN_ITEMS } from './equipment-items.ts';

const made = (output: keyof typeof TOWN_ITEMS, fee: number, materials: Record<string, number>): CraftRecipe => ({
  name: TOWN_ITEMS[output].name,
  output,
  fee,
  materials,
});

/**
 * Fees here are still raw. The town's own recipes come last and would replace an earlier recipe
 * with the same id.
 */
const SCALED_RECIPES: Record<string, CraftRecipe> = {
  ...GOLD_POUCH_RECIPES,
  ...CRAFT_RECIPES,
  ...BATTERY_RECIPES,
  backpack: made('backpack', 15, { cloth: 2, rope: 2, scrap: 1 }),
  jacket: made('jacket', 25, { cloth: 2, scrap: 4 }),
  reinforcedCrowbar: made('reinforcedCrowbar', 25, { scrap: 5, cloth: 1 }),
  medkit: made('medkit', 8, { bandage: 1, cloth: 1, alcohol: 1 }),
  boots: made('boots', 12, { cloth: 2, scrap: 2 }),
};

/**
 * A fixed fee skips the crafting factor but still goes through the balancing, like the others.
 */
const finalFee = (recipe: CraftRecipe): number =>
  balancedCraftFee(recipe, recipe.fixedFee ? recipe.fee : recipe.fee * ECONOMY_BALANCE.crafting);

/** A recipe and its result have the same name. */
const outputName = ({ name, output }: CraftRecipe): string =>
  (own(EQUIPMENT_ITEMS, output) ?? own(ENHANCE_MATERIALS, output))?.name ?? name;

/** All recipes with their final fees; the pharmacist's are already final. */
export const RECIPES: Record<string, CraftRecipe> = Object.fromEntries(
  [
    ...Object.entries(SCALED_RECIPES).map(([id, recipe]) => [id, { ...recipe, fee: finalFee(recipe) }] as const),
    ...Object.entries(PHARMACY_RECIPES),
  ].map(([id, recipe]) => [id, { ...recipe, name: outputName(recipe) }]),
);
