/** Looks and clothes, and the basic tables of shops and items. */
export { ECONOMY, SHOP_STOCK } from './customization/economy.ts';
export { EQUIPMENT_ITEMS } from './customization/equipment-items.ts';
export * from './customization/looks.ts';
export { RECIPES } from './customization/recipes.ts';
export * from './customization/wardrobe.ts';
export * from './customization/worn.ts';
