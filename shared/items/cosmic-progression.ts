import type { CraftRecipe, GradeRoll, ItemDefinition } from '../types/item.ts';

/** Rarities from the new city's crafters: never Common, and now and then Cosmic. */
export const COSMIC_CRAFT_GRADES = Object.freeze<readonly GradeRoll[]>([
  { rarity: 'Uncommon', tickets: 94_940 },
  { rarity: 'Epic', tickets: 4000 },
  { rarity: 'Legendary', tickets: 1000 },
  { rarity: 'Divine', tickets: 50 },
  { rarity: 'Cosmic', tickets: 10 },
]);

/** Chances of enhancing the city's gear to +1 … +20. */
export const CITY_ENHANCE_RATES: readonly number[] = Object.freeze([
  1, 1, 1, 0.85, 0.75, 0.65, 0.55, 0.45, 0.35, 0.3, 0.25, 0.2, 0.16, 0.12, 0.09, 0.07, 0.05, 0.035, 0.02, 0.01,
]);

export const CITY_ENHANCE_RECIPES = Object.freeze<Record<string, CraftRecipe>>({
  advancedEnhanceStone: {
    name: 'หินตีบวกขั้นสูง',
    output: 'advancedEnhanceStone',
    minLevel: 11,
    fee: 1000,
    fixedFee: true,
    duration: 6000,
    successChance: 1,
    shop: 'bangphlat-crafting',
    materials: { rareEnhanceStone: 4, 'mat-region-1': 16 },
  },
  advancedEnhanceWard: {
    name: 'เครื่องรางกันแตกขั้นสูง',
    output: 'advancedEnhanceWard',
    minLevel: 11,
    fee: 2000,
    fixedFee: true,
    duration: 8000,
    successChance: 1,
    shop: 'bangphlat-crafting',
    materials: { enhanceWard: 2, 'mat-region-1': 18, rareEnhanceFragment: 2 },
  },
});

type LevelledGear = Pick<ItemDefinition, 'craftOnly' | 'minLevel'>;

/** Whether this is gear of the Lv.11–20 city, which only its own enhancer takes. */
export function isCityEquipment(def?: Partial<LevelledGear> | null): boolean {
  const level = def?.minLevel ?? 0;
  return def?.craftOnly === true && level >= 11 && level <= 20;
}

const CRAFT_CITY: ReadonlySet<unknown> = new Set([
  'bangphlat-B1-inside',
  'bangphlat-G-inside',
  'bangphlat-2-inside',
  'bangphlat-3-inside',
  'bangphlat-4-inside',
  'bangphlat-roof-inside',
]);

export const inNewCraftCity = (mapId?: string | null): boolean => CRAFT_CITY.has(mapId);

/** The ward type that protects the unit's next enhancement. */
export const cityEnhancementWard = (
  item: { enhancement?: number | null } | null | undefined,
  def?: Partial<LevelledGear> | null,
): 'advancedEnhanceWard' | 'enhanceWard' =>
  isCityEquipment(def) && (item?.enhancement ?? 0) + 1 >= 11 ? 'advancedEnhanceWard' : 'enhanceWard';
