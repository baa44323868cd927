/*
 * Holds the crafting materials that certain episodes add to their rewards, and the grade of each
 * such material. The two helpers below the tables join reward rows and cut down the gold.
 * Everything here is constant data or a pure function, so callers share no changing state.
 */
import { entriesOf } from '../kit/entries.ts';
import { type ItemCount, units } from './story-episode.ts';
import type { Grade } from '../types/item.ts';

/**
 * Keys are episode numbers counted from 1 within a chapter. An episode without a key adds nothing.
 */
type Supplies = Readonly<Record<number, readonly ItemCount[]>>;

/** Crafting materials added to the rewards, by episode. */
export const DOJO_CRAFT_SUPPLIES: Supplies = {
  2: units({ cloth: 1, 'material-4v54m4': 3, 'material-bfuaej': 1 }),
  6: units({ 'material-sd2kvo': 1 }),
  10: units({ 'material-slmewm': 2, 'material-1fb3424': 1 }),
  14: units({ 'material-1na2qbr': 1, rope: 2 }),
  18: units({ 'material-17lbros': 1, 'material-gjrlqe': 2, 'material-1vbd06n': 1 }),
};

/**
 * Each type used in this table and the one above also stands in `BY_RARITY`; a new one must be
 * added there to have a grade.
 */
export const FACTORY_CRAFT_SUPPLIES: Supplies = {
  10: units({ 'mat-warehousePicker-common': 4, 'mat-warehousePicker-rare': 1, 'mat-region-1': 2 }),
  18: units({ 'mat-dormCaretaker-common': 4, 'mat-dormCaretaker-rare': 1, 'mat-region-4': 2 }),
  26: units({ 'mat-groundCrew-common': 4, 'mat-groundCrew-rare': 1, 'mat-region-5': 2 }),
  34: units({ 'mat-mallCashier-common': 4, 'mat-mallCashier-rare': 1, 'mat-region-8': 2 }),
  44: units({ 'mat-factoryAssembler-common': 4, 'mat-factoryAssembler-rare': 1, 'mat-riverDockhand-common': 4 }),
};

/**
 * Types are separated by exactly one space, because a second one would produce an empty type.
 */
const BY_RARITY: Readonly<Partial<Record<Grade, string>>> = {
  Common:
    'cloth rope mat-dormCaretaker-common mat-factoryAssembler-common mat-groundCrew-common mat-mallCashier-common mat-riverDockhand-common mat-warehousePicker-common material-17lbros material-1fb3424 material-1na2qbr material-1vbd06n material-4v54m4 material-bfuaej material-gjrlqe material-slmewm',
  Uncommon: 'enhanceStone mat-region-1 mat-region-4 mat-region-5 mat-region-8',
  Rare: 'mat-dormCaretaker-rare mat-factoryAssembler-rare mat-groundCrew-rare mat-mallCashier-rare mat-warehousePicker-rare material-sd2kvo',
  Epic: 'enhanceWard rareEnhanceStone',
  Legendary: 'advancedEnhanceStone',
  Cosmic: 'advancedEnhanceWard',
};

/**
 * Turns the table round, from grade to types into type to grade. A type listed under two grades
 * would keep the later one.
 */
export const STORY_SUPPLY_RARITIES: Readonly<Record<string, Grade>> = Object.fromEntries(
  entriesOf(BY_RARITY).flatMap(([rarity, types]) => types.split(' ').map((type) => [type, rarity])),
);

/** Adds up amounts of the same type, in the order of first appearance. */
export function mergeStoryItems(rows: readonly ItemCount[]): ItemCount[] {
  // A `Map` keeps a key at its first position when the amount is set again: bandage 2, cloth 1,
  // bandage 3 become bandage 5, cloth 1.
  const counts = new Map<string, number>();
  for (const [type, count] of rows) counts.set(type, (counts.get(type) ?? 0) + count);
  return [...counts];
}

/** One twentieth of the former gold reward, rounded to tens. */
export const reducedStoryGold = (gold: number): number => Math.max(0, Math.round(gold / 200) * 10);
