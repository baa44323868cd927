import type { ItemUnit } from './item.ts';

/** The price of one unit. With "mixed" both parts count; otherwise `price` is all of it, in gold by default. */
export interface MarketPrice {
  price: number;
  diamondPrice?: number;
  currency?: 'coins' | 'diamonds' | 'mixed';
}

interface Notice extends MarketPrice {
  id: string;
  at: number;
  expiresAt: number;
}

/** One unit for sale. */
export interface MarketListing extends Notice {
  item: ItemUnit;
  sellerId: string;
  sellerName: string;
}

/** A request for one unit; the money for it is reserved. */
export interface MarketBuyOrder extends Notice {
  itemType: string;
  buyerId: string;
  buyerName: string;
}

/** A unit that its owner can fetch: unsold, or delivered for a buy order. */
export interface MarketReturn {
  id: string;
  item: ItemUnit;
  buyOrderId?: string;
  expiresAt: number;
}

export interface MarketTrade {
  item: ItemUnit;
  sellerId: string;
  at: number;
  currency?: MarketPrice['currency'];
  gross: number;
  diamondGross?: number;
  net: number;
  diamondNet?: number;
}

/** An entry of a player's market history. */
export interface MarketMovement extends Partial<MarketPrice> {
  action: string;
  at: number;
  item?: ItemUnit;
  sellerId?: string;
  amount?: number;
  net?: number;
  diamondNet?: number;
}

export interface MarketLastTrade extends MarketPrice {
  at: number;
}

export interface OpenMarket {
  available: true;
  revision: number;
  listings: readonly MarketListing[];
  buyOrders?: readonly MarketBuyOrder[];
  returns?: readonly MarketReturn[];
  history: readonly MarketTrade[];
  audit?: readonly MarketMovement[];
  popular?: readonly { type: string; count: number }[];
  /** By item type, and by the key that `marketVariantKey` gives. */
  lastTrades?: Readonly<Record<string, MarketLastTrade>>;
  lastTradesByVariant?: Readonly<Record<string, MarketLastTrade>>;
  taxBps: number;
  /** Gold that the player can fetch. */
  balance: number;
  /** Diamonds that the player can fetch, from buy orders that weren't fulfilled. */
  diamondBalance: number;
  /** Diamonds in the home town's warehouse, where earnings go. */
  storedDiamonds?: number;
  diamondTaxRemainder?: number;
}

/** The market as a player sees it; it is only available at its merchants. */
export type MarketView = OpenMarket | { available: false };
