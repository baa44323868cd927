import { ECONOMY_BALANCE } from '../items/economy-balance.ts';
import { equipmentSaleGradeBps } from '../items/item-sale-grades.ts';
import { assign } from '../kit/assign.ts';
import { own } from '../kit/own.ts';
import type { ItemDefinition, ItemUnit } from '../types/item.ts';
import { isAmount } from './amount.ts';

const MAX_ZOMBIE_BONUS_BPS = 7000;

const isInteger = (value: unknown): value is number => Number.isSafeInteger(value);
const share = (base: number, bps: number): number => Math.floor((base * bps) / 10_000);

/** Older units without a price version keep the price at which they were made. */
const legacyPrice = ({ price }: ItemDefinition): number =>
  price && price > 0 ? Math.max(1, Math.floor(price * ECONOMY_BALANCE.sellRatio)) : 0;

/** What an NPC pays for a unit, or for its type without one; 0 if none buys it. */
export function npcSalePrice(definition?: ItemDefinition | null, unit?: Partial<ItemUnit> | null): number {
  if (!definition || definition.npcSellable === false) return 0;
  const quote = isInteger(definition.npcSellPrice) && definition.npcSellPrice > 0 ? definition.npcSellPrice : 0;
  if (definition.fixedNpcSellPrice === true && quote) return quote;

  const material = definition.kind === 'material';
  if (material && unit && unit.materialSaleVersion !== 1) return legacyPrice(definition);

  let base = quote || legacyPrice(definition);
  if (!material && isAmount(unit?.npcResaleBaseCeiling)) base = Math.min(base, unit.npcResaleBaseCeiling);
  const bonus = material && isInteger(unit?.zombieSaleBonusBps) ? unit.zombieSaleBonusBps : 0;
  const value =
    share(base, equipmentSaleGradeBps(definition, unit)) +
    share(base, Math.min(MAX_ZOMBIE_BONUS_BPS, Math.max(0, bonus)));
  return material && isInteger(unit?.materialSaleCeiling)
    ? Math.min(value, Math.max(0, unit.materialSaleCeiling))
    : value;
}

/** Caps the sale price of crafted materials at what went into them: crafting must not create gold. */
export function capMaterialResale<Unit extends ItemUnit>(
  items: Unit[],
  budget: number,
  catalog: Readonly<Record<string, ItemDefinition>>,
): Unit[] {
  const made = items.filter((unit) => unit.materialSaleVersion === 1 && own(catalog, unit.type)?.kind === 'material');
  const ceiling = Math.max(0, Math.floor(budget / Math.max(1, made.length)));
  for (const unit of made)
    if (npcSalePrice(own(catalog, unit.type), unit) > ceiling) assign<ItemUnit>(unit, { materialSaleCeiling: ceiling });
  return items;
}
