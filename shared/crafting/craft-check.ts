/** Whether a player can craft, enhance or repair, and what this uses up and makes. */
export { craftSuccessChance, planCraft, type BagStats, type CraftPlan } from './craft-check/craft.ts';
export { craftPreviewBatch, type CraftPreview } from './craft-check/preview.ts';
export {
  craftMaterials,
  isRefusal,
  type Crafter,
  type Payment,
  type PlanOptions,
  type Refusal,
} from './craft-check/stock.ts';
export {
  enhancementGoldAvailable,
  planEnhancement,
  planRepair,
  type EnhancementPlan,
  type RepairPlan,
} from './craft-check/upgrade.ts';
