import { WORKSHOP_STOCK } from '../../crafting/crafting.ts';
import type { SellingCounter } from '../../types/commands.ts';
import { ECONOMY_BALANCE } from '../economy-balance.ts';

/** Basic prices and weights (in grams) that the rest of the economy is balanced against. */
export const ECONOMY = Object.freeze({
  initialCoins: 0,
  rest: 0,
  meal: 10 * ECONOMY_BALANCE.services,
  dye: 5 * ECONOMY_BALANCE.services,
  baseCapacity: 24,
  baseWeight: 20_000,
  killCoins: 18,
  sellRatio: ECONOMY_BALANCE.sellRatio,
});

/** Goods of each counter, in the order shown. */
export const SHOP_STOCK = Object.freeze<Record<SellingCounter, readonly string[]>>({
  shop: [
    'energySmall',
    'energyLarge',
    'enduranceSmall',
    'enduranceLarge',
    'crowbar',
    'vest',
    'backpack',
    'cap',
    'boots',
    'cloth',
    'rope',
    'scrap',
  ],
  pharmacy: ['bandage', 'serum1', 'serum2', 'alcohol', 'medkit', 'horsePill'],
  workshop: WORKSHOP_STOCK,
});
