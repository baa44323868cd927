/*
 * Works out what the next enhancement of a piece needs and how likely it is to succeed.
 * enhancementRecipe turns level, rarity and kind of gear into one step, and enhancementChance adds
 * the bonus for earlier failures to it. The same function fills a table of steps when the module
 * loads, from which the ranges for each stone are read, so texts and rules share one source.
 * Fragment drops by enemy level are kept here as well.
 */
import { boostedDropChance } from '../../enemies/loot.ts';
import type { Grade, ItemDefinition } from '../../types/item.ts';
import { CITY_ENHANCE_RATES, isCityEquipment } from '../cosmic-progression.ts';
import { ECONOMY_BALANCE } from '../economy-balance.ts';
import { itemRarity, RARITIES } from './grades.ts';

/** Success chances of +1 … +10. */
export const ENHANCE_RATES: readonly number[] = Object.freeze([1, 1, 1, 0.85, 0.75, 0.65, 0.55, 0.45, 0.35, 0.3]);

/** Most failures that raise the chance of the next attempt. */
export const ENHANCE_STACK_LIMIT = 10;

/** Chance that each such failure adds, for +1 … +20. */
export const ENHANCE_FAILURE_BONUSES: readonly number[] = Object.freeze([
  0.05, 0.05, 0.05, 0.05, 0.045, 0.04, 0.035, 0.03, 0.025, 0.02, 0.018, 0.016, 0.014, 0.012, 0.01, 0.01, 0.01, 0.01,
  0.01, 0.01,
]);

/** A unit's enhancement fields; anything but a whole number within the limits counts as 0. */
interface Enhanced {
  rarity?: Grade | null;
  enhancement?: unknown;
  enhancementFailures?: unknown;
}

const wholeNumber = (value: unknown): number => (Number.isInteger(value) ? (value as number) : 0);

/**
 * A level outside 0 to 20 isn't clamped but read as 0, so 21 counts as unenhanced.
 */
export function enhancementLevel(item?: Enhanced | null): number {
  const level = wholeNumber(item?.enhancement);
  return level >= 0 && level <= 20 ? level : 0;
}

export interface EnhancementStep {
  /** The level after the next success. */
  target: number;
  /**
   * Base chance, before the bonus for failures.
   */
  chance: number;
  materials: Record<string, number>;
  fee: number;
}

export function enhancementRecipe(item: Enhanced, def?: ItemDefinition | null): EnhancementStep | undefined {
  const city = isCityEquipment(def);
  const rates = city ? CITY_ENHANCE_RATES : ENHANCE_RATES;
  const target = enhancementLevel(item) + 1;
  // Rates start at +1, hence the shift by one. Past the end of the table there is no step:
  // ordinary gear stops at +10, city gear goes on.
  const chance = rates[target - 1];
  if (chance === undefined) return undefined;
  const rarity = itemRarity(item, def);
  // Grows with the square of the target and rounds up both before and after the economy factor.
  const fee = Math.ceil(Math.ceil(60 * target * target * RARITIES[rarity].cost) * ECONOMY_BALANCE.enhancement);
  return { target, chance, materials: enhancementStones(target, rarity), fee };
}

function enhancementStones(target: number, rarity: Grade): Record<string, number> {
  // One more stone every three levels: 1 for +11 to +13, 2 from +14, 4 for +20. Rarity doesn't
  // matter here.
  if (target >= 11) return { advancedEnhanceStone: 1 + Math.floor((target - 11) / 3) };
  // Divine gear at +10 takes 1 + 3 + 1 = 5 stones.
  const steps = [target >= 4, target >= 8, target >= 10].filter(Boolean).length;
  const grade = rarity === 'Cosmic' ? 2 : rarity === 'Divine' ? 1 : 0;
  return { [target <= 5 ? 'enhanceStone' : 'rareEnhanceStone']: 1 + steps + grade };
}

/** Example of gear that can reach every enhancement. */
const CITY_GEAR: ItemDefinition = { name: '', kind: 'armor', minLevel: 11, craftOnly: true };
/**
 * The index is the current level, so the first entry describes +1. The example has no rarity and
 * counts as Common.
 */
const STEPS: readonly EnhancementStep[] = CITY_ENHANCE_RATES.map((_, enhancement) =>
  enhancementRecipe({ enhancement }, CITY_GEAR)!,
);

export const stepsWith = (stone: string): EnhancementStep[] => STEPS.filter(({ materials }) => materials[stone]);

/** The first and the last enhancement that use a stone. */
export function stoneTargets(stone: string): readonly [first: number, last: number] {
  const targets = stepsWith(stone).map(({ target }) => target);
  return [Math.min(...targets), Math.max(...targets)];
}

/** For example "+1–5". */
export const stoneRange = (stone: string): string => `+${stoneTargets(stone).join('–')}`;

/** Enhancements that need the advanced stones and wards. */
export const FINEST_TARGETS = stoneTargets('advancedEnhanceStone');

export const enhancementFailureBonus = (target: number): number => ENHANCE_FAILURE_BONUSES[target - 1] ?? 0;

/**
 * Unlike the level, a count above the limit is cut to it: 15 failures count as 10.
 */
export const enhancementFailureStack = (item?: Enhanced | null): number =>
  Math.min(ENHANCE_STACK_LIMIT, Math.max(0, wholeNumber(item?.enhancementFailures)));

export function enhancementChance(item: Enhanced, def?: ItemDefinition | null): number | undefined {
  const step = enhancementRecipe(item, def);
  if (!step) return undefined;
  const bonus = enhancementFailureStack(item) * enhancementFailureBonus(step.target);
  // Rounding to four decimals removes floating-point remainders, and the cap keeps +1 with ten
  // failures at 1 instead of 1.5.
  return Math.min(1, Math.round((step.chance + bonus) * 10_000) / 10_000);
}

export interface FragmentDrop {
  type: string;
  chance: number;
  count: 1;
}

/** Enhancement fragments that an ordinary enemy of this level drops. */
export function enhancementDropTable(level: number): FragmentDrop[] {
  if (level >= 4 && level <= 7) return [{ type: 'enhanceFragment', chance: boostedDropChance(0.08), count: 1 }];
  if (level >= 8 && level <= 10) return [{ type: 'rareEnhanceFragment', chance: boostedDropChance(0.02), count: 1 }];
  return [];
}

export const enhancementDrops = (level: number, random: () => number): string[] =>
  enhancementDropTable(level)
    .filter(({ chance }) => random() < chance)
    .map(({ type }) => type);
