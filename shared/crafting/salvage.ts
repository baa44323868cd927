/*
 * Decides what a piece of equipment yields when it is broken down and which units a player may
 * hand in. The yield table comes from the piece's own recipe, with the recipe's quantities as
 * weights, or from a fallback by slot. A roll takes one unit from the basic pool and at most one
 * bonus unit. The request check uses the same table to recognise salvageable items; it returns the
 * units and leaves their removal to the caller.
 */
import { isGradedEquipment } from '../items/equipment-kinds.ts';
import { isWorn, mayTrade, type Owner } from '../items/parting.ts';
import { ITEMS } from '../items/rules.ts';
import { own } from '../kit/own.ts';
import type { ItemUnit } from '../types/item.ts';
import type { Refusal } from './craft-check.ts';
import { CRAFT_RECIPES } from './crafting.ts';

/** Most units in one request. */
export const SALVAGE_LIMIT = 40;

/** Chances in percent of an extra Rare and Epic material, by the rarity of the item in the catalogue. */
export const SALVAGE_GRADE_CHANCE: Readonly<Record<string, readonly [rare: number, epic: number]>> = Object.freeze({
  Common: [6, 1],
  Uncommon: [8, 1.5],
  Rare: [10, 2],
  Epic: [12, 2.5],
  Legendary: [12, 2.5],
  Divine: [12, 2.5],
});

/** Material types with their weights. */
export type SalvagePool = [type: string, weight: number][];

/**
 * A chance is in percent and is 0 whenever its pool is empty.
 */
export interface SalvageTable {
  base: SalvagePool;
  rare: SalvagePool;
  epic: SalvagePool;
  rareChance: number;
  epicChance: number;
}

/** Materials of a unit without a recipe. */
function fallbackBase(slot: string): SalvagePool {
  if (slot === 'bag' || slot === 'belt')
    return [
      ['scrap', 2],
      ['rope', 1],
    ];
  if (['armor', 'head', 'feet', 'arms'].includes(slot))
    return [
      ['scrap', 2],
      ['cloth', 1],
    ];
  return [['scrap', 1]];
}

/**
 * Empty unless the recipe stored under this type also produces it. Ingredients that aren't known
 * items or have no positive, finite count are dropped.
 */
function materialsOf(type: string): SalvagePool {
  const recipe = own(CRAFT_RECIPES, type);
  if (recipe?.output !== type) return [];
  return Object.entries(recipe.materials).filter(
    ([id, count]) => own(ITEMS, id) && Number.isFinite(count) && count > 0,
  );
}

export function salvageTable(unit: Pick<ItemUnit, 'type'>): SalvageTable | undefined {
  const definition = own(ITEMS, unit.type);
  if (!definition || !isGradedEquipment(definition)) return undefined;
  const materials = materialsOf(unit.type);
  const ofGrade = (grade: string): SalvagePool =>
    materials.filter(([type]) => (own(ITEMS, type)?.rarity ?? 'Common') === grade);
  const base = [...ofGrade('Common'), ...ofGrade('Uncommon')];
  // Without any Common or Uncommon ingredient the whole recipe is set aside, its Rare and Epic
  // parts included, and no bonus is possible.
  if (!base.length) return { base: fallbackBase(definition.kind), rare: [], epic: [], rareChance: 0, epicChance: 0 };

  const [rare, epic] = [ofGrade('Rare'), ofGrade('Epic')];
  // A rarity without its own row counts as Common: 6 % and 1 %.
  const [rareChance, epicChance] = own(SALVAGE_GRADE_CHANCE, definition.rarity) ?? SALVAGE_GRADE_CHANCE.Common!;
  return { base, rare, epic, rareChance: rare.length ? rareChance : 0, epicChance: epic.length ? epicChance : 0 };
}

/**
 * Keeps a roll below 1, so that a ticket stays below the pool's total weight and the bonus below
 * 100.
 */
const draw = (random: () => number): number => Math.min(0.999999999999, Math.max(0, random()));

function pick(pool: SalvagePool, random: () => number): string {
  // The ticket runs down the pool, losing each weight in turn, and the entry that takes it below
  // zero wins. With scrap 2 and rope 1, a roll of 0.5 gives 1.5 and picks scrap; 0.7 gives 2.1 and
  // picks rope. The pool must not be empty.
  let ticket = draw(random) * pool.reduce((sum, [, weight]) => sum + weight, 0);
  const drawn = pool.find(([, weight]) => (ticket -= weight) < 0) ?? pool.at(-1)!;
  return drawn[0];
}

/** Draws one basic material and perhaps one of a higher rarity; the Epic one is drawn first. */
export function rollSalvage(
  unit: Pick<ItemUnit, 'type'>,
  random: () => number = Math.random,
): Record<string, number> | undefined {
  const table = salvageTable(unit);
  if (!table) return undefined;
  const { base, rare, epic, rareChance, epicChance } = table;
  const found: Record<string, number> = { [pick(base, random)]: 1 };
  const bonus = draw(random) * 100;
  // One roll serves both bonuses, in adjoining ranges, so they can't both occur. With chances of
  // 12 and 2.5, below 2.5 is Epic, from there to below 14.5 is Rare, and the rest gives nothing. A
  // further number is drawn only if there is a bonus.
  const pool = bonus < epicChance ? epic : bonus < epicChance + rareChance ? rare : [];
  if (pool.length) {
    const type = pick(pool, random);
    found[type] = (found[type] ?? 0) + 1;
  }
  return found;
}

interface Salvager extends Owner {
  inventory: ItemUnit[];
}

export const salvageEligible = (player: Salvager, unit: ItemUnit | null | undefined): boolean =>
  !!unit && !!salvageTable(unit) && mayTrade(player, unit);

const isUnitId = (id: unknown): id is string => typeof id === 'string' && id.length > 0 && id.length <= 100;

/** Checks a request: the units in the given order, or why it isn't possible. */
export function planSalvage(player: Salvager, ids: unknown): { items: ItemUnit[] } | Refusal {
  // The ids are of unknown type, so their shape and number are checked before anything is looked
  // up.
  if (!Array.isArray(ids) || !ids.length || ids.length > SALVAGE_LIMIT || !ids.every(isUnitId))
    return { error: `เลือกอุปกรณ์ 1–${SALVAGE_LIMIT} ชิ้นก่อน` };
  if (new Set(ids).size < ids.length) return { error: 'รายการซ้ำ กรุณาเลือกใหม่' };

  const items: ItemUnit[] = [];
  // The first unit that fails refuses the whole request; there is no partial plan.
  for (const id of ids) {
    const unit = player.inventory.find((held) => held.id === id);
    if (!unit || !own(ITEMS, unit.type)) return { error: 'สัมภาระเปลี่ยนไป กรุณาเลือกใหม่' };
    if (isWorn(player, unit)) return { error: 'ถอดอุปกรณ์ที่สวมอยู่ก่อนย่อย' };
    // Tested separately from the eligibility below, which includes it, so that the player gets the
    // fitting reason. After this line only the trade rule can still refuse.
    if (!salvageTable(unit)) return { error: 'ย่อยได้เฉพาะอุปกรณ์ที่ไม่ได้สวมอยู่' };
    if (!salvageEligible(player, unit)) return { error: 'ไอเท็มผูกมัดหรือรางวัลกิจกรรมย่อยไม่ได้' };
    items.push(unit);
  }
  return { items };
}
