/** Grades and enhancement: what sets one piece of gear apart from the next of its type. */
export { isGradedEquipment } from './equipment-kinds.ts';
export * from './item-progression/enhancement.ts';
export * from './item-progression/grades.ts';
export { ENHANCEMENT_SHARE, itemDefinition } from './item-progression/held-item.ts';
export { ENHANCE_MATERIALS } from './item-progression/materials.ts';
