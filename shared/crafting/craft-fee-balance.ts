import type { CraftRecipe } from '../types/item.ts';

const HIGH_FEE = 10_000;
const HIGHEST_FEE = 8000;

const isCityGear = ({ shop, output }: CraftRecipe): boolean =>
  shop === 'bangphlat-crafting' && /^(gear|weapon)-/.test(output);

/** Cuts expensive fees, and those of the new city's gear, to 40 %: materials should limit progress, not gold. */
export function balancedCraftFee(recipe: CraftRecipe, fee: number): number {
  if (!isCityGear(recipe) && fee < HIGH_FEE) return fee;
  return Math.min(HIGHEST_FEE, Math.round((fee * 0.4) / 100) * 100);
}
