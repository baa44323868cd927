/*
 * Assembles the crafting catalogue while the module loads. Each step fills the same shared tables
 * of gear, materials, recipes and sets in place, and later steps build on what earlier ones left
 * there. The workshop's stock is derived once the recipes are complete.
 */
import { installExpansionCatalog } from '../../districts/expansion-catalog.ts';
import type { CraftRecipe } from '../../types/item.ts';
import { addExtras, addSetPieces, addTrousers, CRAFT_ITEMS, raiseCoreStats } from './gear.ts';
import { addRemainingParts, MATERIAL_ITEMS, placeMaterials } from './materials.ts';
import {
  addBossParts,
  addRecovery,
  renameMaterials,
  SAKURA_FRAGMENT_ITEM,
  SAKURA_KEY_FRAGMENT,
  sakuraRecipes,
  stoneRecipes,
  workshopStock,
} from './other-recipes.ts';
import { SETS } from './sets.ts';
import { assign } from '../../kit/assign.ts';

export { CRAFT_ITEMS, MATERIAL_ITEMS, SETS };

// The order matters: lists keep it, and a material gets its level and places from the first recipe that uses it.
export const CRAFT_RECIPES: Record<string, CraftRecipe> = stoneRecipes();
addSetPieces(CRAFT_RECIPES);
addExtras(CRAFT_RECIPES);
// Throws for gear that doesn't exist yet, so it must follow the two steps above. Trousers are
// added only afterwards and can't be upgraded here.
raiseCoreStats();
addTrousers(CRAFT_RECIPES);
addRemainingParts();
placeMaterials();

MATERIAL_ITEMS[SAKURA_KEY_FRAGMENT] = SAKURA_FRAGMENT_ITEM;
assign(CRAFT_RECIPES, sakuraRecipes());
addBossParts(CRAFT_RECIPES);
addRecovery(CRAFT_RECIPES);
installExpansionCatalog({ gear: CRAFT_ITEMS, materials: MATERIAL_ITEMS, recipes: CRAFT_RECIPES, sets: SETS });

export const WORKSHOP_STOCK: readonly string[] = workshopStock(CRAFT_RECIPES);
renameMaterials();
