/*
 * Completes the crafting recipes with defaults and the object at which each is made. A service
 * without a keeper throws while the module loads, so an incomplete world is noticed at once.
 */
import type { CraftRecipe } from '../../types/item.ts';
import { craftingService } from '../../crafting/craft-goals.ts';
import { RECIPES } from '../../items/customization.ts';
import type { WorldObject } from '../../types/world.ts';
import { OBJECTS } from '../../world/world.ts';

/** The keeper of a service, the town's first. */
export function keeperOf(service: string): WorldObject {
  const keeper = OBJECTS.find((object) => object.service === service);
  if (!keeper) throw new Error(`Encyclopedia: nobody keeps ${service}`);
  return keeper;
}

export const WORKSHOP = keeperOf('workshop');

export interface WikiRecipe extends CraftRecipe {
  id: string;
  minLevel: number;
  outputCount: number;
  /** Crafting time in milliseconds. */
  duration: number;
  station: WorldObject;
}

/**
 * The defaults follow the spread in order to override it, and `||` replaces 0 as well as a missing
 * value.
 */
export const recipeList: readonly WikiRecipe[] = Object.entries(RECIPES).map(([id, recipe]) => ({
  id,
  ...recipe,
  minLevel: recipe.minLevel || 1,
  outputCount: recipe.outputCount || 1,
  duration: recipe.duration || 1800,
  station: keeperOf(craftingService(recipe)),
}));
