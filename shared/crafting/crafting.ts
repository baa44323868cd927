/** The crafting catalogue: gear, materials and recipes made from the workbook, and the rules that read them. */
export { CRAFT_ITEMS, CRAFT_RECIPES, MATERIAL_ITEMS, SETS, WORKSHOP_STOCK } from './workbook/catalogue.ts';
export { effectText } from './workbook/effect-text.ts';
export {
  extraMaterialDrop,
  materialDropChances,
  materialDropExpectedCounts,
  materialDropMaxCounts,
  materialDrops,
  sakuraFragmentChance,
} from './workbook/material-drops.ts';
export { LEVEL_MAP } from './workbook/materials.ts';
export { MATERIAL_RECOVERY, SAKURA_KEY_FRAGMENT } from './workbook/other-recipes.ts';
export type { SetBonus, SetDefinition } from './workbook/sets.ts';
export { equipmentEffects, playerWeaponCatalog, type Wearer, type WornSet } from './workbook/worn-gear.ts';

export const CRAFT_BALANCE_VERSION = 3;

/** Slots beyond the six that every character starts with. */
export const EXTRA_SLOTS = Object.freeze({
  hands: 'มือ',
  arms: 'แขน',
  belt: 'เอว',
  tool: 'เครื่องมือ',
  accessory: 'อุปกรณ์เสริม',
  charm: 'เครื่องราง',
  book: 'คู่มือ',
});
