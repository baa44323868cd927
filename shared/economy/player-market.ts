import { unitKey } from '../items/inventory.ts';
import { enhancementLevel, itemRarity } from '../items/item-progression.ts';
import { ITEMS } from '../items/rules.ts';
import { own } from '../kit/own.ts';
import type { ItemUnit } from '../types/item.ts';
import { DAY_MS } from './thai-day.ts';

const LISTING_DAYS = 7;

export const MARKET_RULES = Object.freeze({
  npcId: 'player-market',
  /** For one unit, in gold and in diamonds alike. */
  maxPrice: 1_000_000_000,
  /** Deals that a player finds again. */
  remembered: 20,
  maxListingsPerSeller: 20,
  maxListings: 2000,
  maxBuyOrdersPerBuyer: 20,
  maxBuyOrders: 2000,
  listingDays: LISTING_DAYS,
  listingLifetimeMs: LISTING_DAYS * DAY_MS,
});

/** Units of one variant share one price history. */
export const marketVariantKey = (item: ItemUnit): string =>
  JSON.stringify([item.type, itemRarity(item, own(ITEMS, item.type)), enhancementLevel(item)]);

/** Only units that are equal but for their id go into one listing; each keeps its own. */
export const marketBatchKey = (item: ItemUnit): string => unitKey(item);
