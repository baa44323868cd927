/*
 * Copies the expansion's definitions into the tables of the crafting catalogue and turns set
 * bonuses into text for players. The caller owns the tables and they are filled in place, so code
 * that already holds them sees the additions. Entries are written by id, and a later one replaces
 * an earlier one with the same id.
 */
import { CITY_ENHANCE_RECIPES } from '../items/cosmic-progression.ts';
import { own } from '../kit/own.ts';
import type { CraftRecipe, ItemDefinition } from '../types/item.ts';
import { EXPANSION_SETS } from './expansion-11-20.ts';
import {
  EXPANSION_AMMUNITION,
  EXPANSION_ITEM_DEFINITIONS,
  EXPANSION_MATERIAL_DEFINITIONS,
  EXPANSION_RECIPES,
  EXPANSION_SET_BONUSES,
} from './expansion-content.ts';
import type { SetBonusRow } from './expansion-content.ts';
import { EXPANSION_RUNTIME_ENABLED } from './expansion-release.ts';

/** The tables of the crafting catalogue; they are changed in place. */
export interface CraftingCatalog {
  /**
   * Holds the expansion's ammunition as well as its equipment.
   */
  gear: Record<string, ItemDefinition>;
  materials: Record<string, ItemDefinition>;
  recipes: Record<string, CraftRecipe>;
  sets: Record<string, { name: string; bonuses: readonly object[] }>;
}

const EFFECT_LABELS: Readonly<Record<string, string>> = {
  carryWeight: 'รับน้ำหนัก',
  fatigueDrainPercent: 'ความเหนื่อยจากเดิน',
  craftingXpPercent: 'XP คราฟ',
  extraLootChance: 'โอกาสวัสดุเพิ่ม',
  aggroRangePercent: 'ระยะมองเห็นของซอมบี้',
  speedPercent: 'ความเร็วเดิน',
  attackCooldownPercent: 'เวลารอโจมตี',
  infectionResist: 'โอกาสต้านเชื้อ',
  serumEffectPercent: 'ผลเซรุ่ม',
  defense: 'ป้องกัน',
  healPercent: 'ผลรักษา',
  hp: 'HP',
  criticalHealPercent: 'ผลรักษาเมื่อ HP ต่ำ',
  bossDamagePercent: 'โจมตีบอส',
  attackFatigue: 'เหนื่อยต่อการโจมตี',
};

function amount(effect: string, value: number): string {
  // Weights are stored in thousandths of the unit shown: 3000 reads as 3.
  if (effect === 'carryWeight') return `${value / 1000} กก.`;
  const share = effect.endsWith('Percent') || effect === 'infectionResist' || effect === 'extraLootChance';
  // Shares are fractions, so -0.06 becomes -6%. Rounding to whole percents hides anything finer.
  return share ? `${Math.round(value * 100)}%` : String(value);
}

/**
 * Negative numbers bring their own minus, so just the plus is added. The number of pieces is a
 * condition and not an effect, so it is left out.
 */
const bonusLabel = (row: SetBonusRow): string =>
  Object.entries(row)
    .filter(([effect]) => effect !== 'pieces')
    .map(([effect, value]) => `${own(EFFECT_LABELS, effect)} ${value > 0 ? '+' : ''}${amount(effect, value)}`)
    .join(' · ');

/** Adds the gear, materials, sets and recipes of levels 11 to 20 to the catalogue. */
export function installExpansionCatalog(
  { gear, materials, recipes, sets }: CraftingCatalog,
  enabled = EXPANSION_RUNTIME_ENABLED,
): boolean {
  // Leaves before the first write, so a disabled expansion leaves the tables as they were.
  if (!enabled) return false;
  for (const { id, name } of EXPANSION_SETS)
    sets[id] = { name, bonuses: EXPANSION_SET_BONUSES[id]!.map((row) => ({ ...row, label: bonusLabel(row) })) };

  for (const [id, definition] of Object.entries(EXPANSION_ITEM_DEFINITIONS))
    gear[id] = {
      ...definition,
      icon: definition.kind === 'weapon' ? 'weapon' : 'equipment',
    };

  // The catalogue wants lists of maps and hunters, so the single map and source are wrapped.
  for (const [id, definition] of Object.entries(EXPANSION_MATERIAL_DEFINITIONS))
    materials[id] = {
      ...definition,
      maps: [definition.mapId],
      hunters: [definition.source],
      standaloneDrop: true,
      icon: 'scrap',
    };

  for (const [id, definition] of Object.entries(EXPANSION_AMMUNITION))
    gear[id] = { ...definition, rarity: 'Common', icon: 'scrap', price: 0 };

  // The copy of the materials keeps later changes to the catalogue from reaching
  // EXPANSION_RECIPES, whose freeze doesn't cover nested objects.
  for (const [id, recipe] of Object.entries(EXPANSION_RECIPES))
    recipes[id] = { ...recipe, fixedFee: true, materials: { ...recipe.materials } };
  // These recipes don't get the fixedFee mark that the loop above sets.
  for (const [id, recipe] of Object.entries(CITY_ENHANCE_RECIPES))
    recipes[id] = { ...recipe, materials: { ...recipe.materials } };
  // Tells the caller that the tables were filled.
  return true;
}
