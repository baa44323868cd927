/*
 * Selects the crafting recipes a counter may show and narrows them by the player's choices.
 * offeredRecipes turns a counter profile into offers, choicesAmong derives the selectable levels,
 * categories and groups from those offers, dropStale resets choices that are not among them, and
 * isWanted tests a single offer against what remains. The filters object is one mutable value, so
 * dropStale has to run with the current counter's choices before isWanted, or a value kept from
 * another counter could hide every offer.
 */
import { itemName } from '../../../../shared/items/item-name.ts';
import type { CounterProfile } from '../../../../shared/crafting/counter-profile.ts';
import { SETS } from '../../../../shared/crafting/crafting.ts';
import { RECIPES, SLOT_NAMES } from '../../../../shared/items/customization.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { CraftRecipe } from '../../../../shared/types/item.ts';
import { matchesLocalizedText } from '../../../language/i18n.ts';

/** The recipes of a counter, and the player's filters for them. */

export interface Offer extends CraftRecipe {
  id: string;
}

/** The filter value that matches everything. */
const ALL = 'all';

export interface WorkshopFilters {
  level: string;
  group: string;
  category: string;
  search: string;
  ready: boolean;
}

export const everyRecipe = (): WorkshopFilters => ({ level: ALL, group: ALL, category: ALL, search: '', ready: false });

/** Filters are shared by all counters and kept between visits. */
export const filters = everyRecipe();

/** Recipes of the pharmacist and of the Bang Phlat smith are offered only by them. */
export function offeredRecipes(profile?: CounterProfile): Offer[] {
  // A profile names its recipes outright. Without one, a recipe is kept unless its shop is exactly
  // one of the two in the pattern; a recipe with no shop is kept too, because the optional match
  // yields undefined.
  const offered = profile
    ? new Set(profile.recipeIds)
    : new Set(Object.keys(RECIPES).filter((id) => !RECIPES[id]!.shop?.match(/^(bangphlat|pharmacy)-crafting$/)));
  return Object.entries(RECIPES).flatMap(([id, recipe]) => (offered.has(id) ? [{ id, ...recipe }] : []));
}

export const levelOf = ({ minLevel = 1 }: CraftRecipe): number => minLevel;

const AMMUNITION = 'crafted9mm';

/**
 * Ammunition is recognised by its output before the item table is asked, so it gets its own
 * category whatever kind the table gives it. An output that the table lacks falls into the empty
 * category instead of failing.
 */
export const categoryOf = ({ output }: CraftRecipe): string =>
  output === AMMUNITION ? 'ammo' : (own(ITEMS, output)?.kind ?? '');

const CATEGORY_NAMES: Readonly<Record<string, string>> = {
  ...SLOT_NAMES,
  ammo: 'กระสุน',
  material: 'วัสดุ / หินตีบวก',
  tool: 'เครื่องมือ',
  accessory: 'อุปกรณ์เสริม',
  book: 'หนังสือ',
  consume: 'ของใช้สิ้นเปลือง',
};

type Choice = readonly [value: string, label: string];

export interface Choices {
  levels: readonly string[];
  categories: readonly Choice[];
  groups: readonly Choice[];
}

/**
 * The keys double as filter values next to the set ids. A recipe with a setId is never in other,
 * but a weapon that belongs to a set matches both weapons and its set.
 */
const GROUPS: Readonly<Record<string, (recipe: CraftRecipe) => boolean>> = {
  weapons: (recipe) => categoryOf(recipe) === 'weapon' || recipe.output === AMMUNITION,
  other: (recipe) => !recipe.setId && !GROUPS.weapons!(recipe),
};

/**
 * Levels are sorted as numbers before they become strings, so 2 comes before 10. Set groups follow
 * the order of SETS and appear only if an offer belongs to them, while weapons and other are
 * listed even when nothing matches.
 */
export function choicesAmong(offers: readonly Offer[]): Choices {
  const sets = new Set(offers.map(({ setId }) => setId));
  return {
    levels: [ALL, ...[...new Set(offers.map(levelOf))].sort((a, b) => a - b).map(String)],
    categories: [
      [ALL, 'ทุกหมวดหมู่'],
      ...[...new Set(offers.map(categoryOf))].map((kind): Choice => [kind, own(CATEGORY_NAMES, kind) ?? kind]),
    ],
    groups: [
      [ALL, 'ทั้งหมด'],
      ['weapons', 'อาวุธ / กระสุน'],
      ...Object.entries(SETS).flatMap(([id, { name }]): Choice[] => (sets.has(id) ? [[id, name]] : [])),
      ['other', 'อุปกรณ์เสริม / สูตรเดิม'],
    ],
  };
}

/** Resets filters that this counter doesn't have; the search text stays. */
export function dropStale(chosen: WorkshopFilters, { levels, categories, groups }: Choices): void {
  const values = (choices: readonly Choice[]): string[] => choices.map(([value]) => value);
  if (!levels.includes(chosen.level)) chosen.level = ALL;
  if (!values(categories).includes(chosen.category)) chosen.category = ALL;
  if (!values(groups).includes(chosen.group)) chosen.group = ALL;
}

/**
 * The group test asks GROUPS first and compares the setId only if no such predicate exists; a
 * predicate's false is final, since ?? passes on only null and undefined. The level filter is a
 * string and is converted, so '5' matches minLevel 5.
 */
export function isWanted(recipe: Offer, { level, category, group, search }: WorkshopFilters): boolean {
  return (
    (category === ALL || categoryOf(recipe) === category) &&
    (level === ALL || levelOf(recipe) === Number(level)) &&
    (group === ALL || (own(GROUPS, group)?.(recipe) ?? recipe.setId === group)) &&
    matchesLocalizedText(search, recipe.name, ...Object.keys(recipe.materials).map(itemName))
  );
}
