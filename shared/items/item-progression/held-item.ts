/*
 * Combines the catalogue entry of an item with the rarity and enhancement of one particular unit.
 * itemDefinition returns batteries early, gives pouches their own gold saving, and then passes
 * each numeric stat through scaledStat. Changes go into a copy, so the shared catalogue keeps its
 * base values.
 */
import { batteryDescription } from '../../companions/vehicles.ts';
import { own } from '../../kit/own.ts';
import type { ItemDefinition, ItemUnit } from '../../types/item.ts';
import { isGradedEquipment } from '../equipment-kinds.ts';
import { GOLD_POUCHES, pouchReduction } from '../gold-pouches.ts';
import { enhancementLevel } from './enhancement.ts';
import { itemRarity, RARITIES } from './grades.ts';

/** Stats that rarity and enhancement raise. */
const SCALED_STATS = [
  'damage',
  'defense',
  'hp',
  'carryWeight',
  'healPercent',
  'serumEffectPercent',
  'extraLootChance',
  'fatigueDrainPercent',
  'fatigueRecoveryPercent',
  'aggroRangePercent',
  'attackCooldownPercent',
  'critChance',
  'craftingXpPercent',
  'medicalXpPercent',
  'craftRefundChance',
  'speedPercent',
  'infectionResist',
] as const;

/** Share of the base value that each enhancement adds to a stat. */
export const ENHANCEMENT_SHARE = 0.05;

const roundTo = (value: number, steps: number): number => Math.round(value * steps) / steps;

/**
 * With a base of 20, quality 1.4 and level 5, damage is 28 + 5 × 1.4 = 35; a defense of 2 gains 1
 * per level instead of 0.1.
 */
function scaledStat(key: (typeof SCALED_STATS)[number], value: number, quality: number, level: number): number {
  const scaled = value * quality * (1 + ENHANCEMENT_SHARE * level);
  if (key === 'hp' || key === 'carryWeight') return Math.round(scaled);
  if (key !== 'damage' && key !== 'defense') return roundTo(scaled, 100_000);
  // Each level adds at least one point, or enhancing weak gear would have no visible effect.
  return roundTo(value > 0 ? value * quality + level * Math.max(1, value * quality * ENHANCEMENT_SHARE) : scaled, 100);
}

type Catalog = Readonly<Record<string, ItemDefinition>>;
type HeldItem = Partial<ItemUnit> & { type: string };

/** The definition of a unit's type, with the stats of this unit's rarity and enhancement. */
export function itemDefinition(item: HeldItem | null | undefined, catalog: Catalog): ItemDefinition | undefined {
  const entry = own(catalog, item?.type);
  if (!item || !entry) return undefined;
  if (entry.batteryTier) return { ...entry, rarity: item.rarity || 'Common', description: batteryDescription(item) };

  const base = own(GOLD_POUCHES, item.type) ? { ...entry, goldWeightReduction: pouchReduction(item) } : entry;
  const level = enhancementLevel(item);
  const rarity = itemRarity(item, base);
  // Quality counts only if the unit itself has a rarity. One that comes from the catalogue entry
  // is shown but leaves the stats as listed there.
  const quality = item.rarity && isGradedEquipment(base) ? (RARITIES[rarity].quality ?? 1) : 1;
  const definition: ItemDefinition = { ...base, rarity };
  if (level === 0 && quality === 1) return definition;

  // Bags gain one slot per level, whatever their quality.
  if (base.kind === 'bag' && typeof base.capacity === 'number') definition.capacity = base.capacity + level;
  for (const key of SCALED_STATS) {
    const value = base[key];
    // A speed penalty is left alone, as scaling would make better gear slower.
    if (typeof value !== 'number' || (key === 'speedPercent' && value < 0)) continue;
    definition[key] = scaledStat(key, value, quality, level);
  }
  return definition;
}
