import { unitKey } from '../items/inventory.ts';
import { enhancementLevel, itemRarity } from '../items/item-progression.ts';
import { ITEMS } from '../items/rules.ts';
import { own } from '../kit/own.ts';
import type { ItemUnit } from '../types/item.ts';
import { DAY_MS } from './thai-day.ts';

const LISTING_DAYS = 7;

export const MARKET_RULES = Object.freeze({
  npcId: 'player-market',
  /** Highest price of a unit, in gold and in diamonds. */
  maxPrice: 1_000_000_000,
  /** Past deals that a player can look up. */
  remembered: 20,
  maxListingsPerSeller: 20,
  maxListings: 2000,
  maxBuyOrdersPerBuyer: 20,
  maxBuyOrders: 2000,
  listingDays: LISTING_DAYS,
  listingLifetimeMs: LISTING_DAYS * DAY_MS,
});

/** Key of the price history; units of one variant share it. */
export const marketVariantKey = (item: ItemUnit): string =>
  JSON.stringify([item.type, itemRarity(item, own(ITEMS, item.type)), enhancementLevel(item)]);

/** Whether a unit may fill a buy order. The buyer names only the kind, so nothing broken, and no battery ever charged. */
export const fitsOrder = ({ type, broken, cyclesLeft }: ItemUnit, wanted: string): boolean =>
  type === wanted && !broken && cyclesLeft === undefined;

/** Key of a listing: only units that are equal except for their ids are listed together. */
export const marketBatchKey = (item: ItemUnit): string => unitKey(item);
