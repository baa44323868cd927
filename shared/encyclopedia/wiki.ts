/**
 * Tables of the encyclopedia, computed from the game's rules when this module loads. That takes a while, so only the
 * encyclopedia's page imports it.
 */
export { BOSSES } from '../enemies/bosses.ts';
export { ZOMBIES } from '../enemies/zombies.ts';
export { SETS } from '../crafting/crafting.ts';
export { RECIPES } from '../items/customization.ts';
export { ITEMS, RULES } from '../items/rules.ts';
export { MAPS, OBJECTS } from '../world/world.ts';
export { MARKET_GUIDE } from './market-guide.ts';
export { encounterDrops, type EncounterDrop } from './drops.ts';
export { encounterById, encounters, type WikiEncounter } from './wiki/encounters.ts';
export { WORKSHOP, recipeList, type WikiRecipe } from './wiki/recipes.ts';
export { searchIndex, searchWiki, type WikiSearchRow } from './wiki/search.ts';
export { sourcesByItem, type ItemSource } from './wiki/sources.ts';
export { KIND_NAMES, counts, items, mapList, type WikiItem, type WikiMap } from './wiki/tables.ts';
