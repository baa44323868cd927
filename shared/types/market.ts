import type { ItemUnit } from './item.ts';

/** What one unit costs. "mixed" counts both parts; in a single currency `price` is the whole of it, and gold when none is named. */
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

/** One unit on sale. */
export interface MarketListing extends Notice {
  item: ItemUnit;
  sellerId: string;
  sellerName: string;
}

/** One unit that somebody looks for; the money for it is put aside. */
export interface MarketBuyOrder extends Notice {
  itemType: string;
  buyerId: string;
  buyerName: string;
}

/** A unit that waits for its owner: unsold, or delivered for a buy order. */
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

/** One movement of goods or money between a player and the market. */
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
  /** By item type, and by the variant that `marketVariantKey` names. */
  lastTrades?: Readonly<Record<string, MarketLastTrade>>;
  lastTradesByVariant?: Readonly<Record<string, MarketLastTrade>>;
  taxBps: number;
  /** Gold that waits for the player. */
  balance: number;
  /** Diamonds that wait: money put aside for an order that came to nothing. */
  diamondBalance: number;
  /** Diamonds in the home town's warehouse, where sales are paid to. */
  storedDiamonds?: number;
  diamondTaxRemainder?: number;
}

/** The player market as one player sees it; away from its merchants there is nothing to see. */
export type MarketView = OpenMarket | { available: false };
