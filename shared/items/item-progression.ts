/** Rarity and enhancement of equipment. */
export { isGradedEquipment } from './equipment-kinds.ts';
export * from './item-progression/enhancement.ts';
export * from './item-progression/grades.ts';
export { ENHANCEMENT_SHARE, itemDefinition } from './item-progression/held-item.ts';
export { ENHANCE_MATERIALS } from './item-progression/materials.ts';
