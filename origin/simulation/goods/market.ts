import { MARKET_RULES, marketVariantKey } from '../../../shared/economy/player-market.ts';
import { salesTaxBps, tradeTax } from '../../../shared/economy/trade.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type {
  MarketBuyOrder,
  MarketLastTrade,
  MarketListing,
  MarketMovement,
  MarketReturn,
  MarketTrade,
  MarketView,
} from '../../../shared/types/market.ts';
import { clockIsProved, type Game, HELD, type Player } from '../game.ts';
import { objectHere } from '../places.ts';
import { noteChange } from './storage.ts';
import { isBeside } from '../moving/steps.ts';

/** What the market holds for one player. */
export interface Stall {
  balance: number;
  diamondBalance: number;
  diamondTaxRemainder: number;
  returns: readonly MarketReturn[];
  history: readonly MarketTrade[];
  audit: readonly MarketMovement[];
  /** Ids of carried-out commands: a page that got no answer may ask again, even much later. */
  done: readonly string[];
}

interface Notices {
  listings: readonly MarketListing[];
  buyOrders: readonly MarketBuyOrder[];
}

/** The city's market. Its lists are replaced as a whole and their rows never change. */
export interface Market {
  revision: number;
  /** Oldest first. */
  listings: readonly MarketListing[];
  buyOrders: readonly MarketBuyOrder[];
  /** Expired notices that may come back, as the clock isn't proved yet. Their owners already see them as closed. */
  expired?: Notices;
  stalls: Record<string, Stall>;
  popular: readonly { type: string; count: number }[];
  lastTrades: Readonly<Record<string, MarketLastTrade>>;
  lastTradesByVariant: Readonly<Record<string, MarketLastTrade>>;
}

/** The price of one unit in gold and diamonds. */
export interface Price {
  price: number;
  diamondPrice: number;
}

const REMEMBERED: number = MARKET_RULES.remembered;
const RECEIPTS = 200;

const emptyMarket = (): Market => ({
  revision: 0,
  listings: [],
  buyOrders: [],
  stalls: {},
  popular: [],
  lastTrades: {},
  lastTradesByVariant: {},
});

export function marketOf({ city }: Game): Market {
  const market = (city.market ??= emptyMarket());
  // Lists just read from the file are frozen too, so that views can share them.
  market.listings = listOf(market.listings);
  market.buyOrders = listOf(market.buyOrders);
  return market;
}

export const stallOf = ({ stalls }: Market, playerId: string): Stall =>
  (stalls[playerId] ??= {
    balance: 0,
    diamondBalance: 0,
    diamondTaxRemainder: 0,
    returns: [],
    history: [],
    audit: [],
    done: [],
  });

export const listOf = <T>(rows: readonly T[]): readonly T[] => Object.freeze(rows);

const newest = <T>(row: T, rows: readonly T[], most = REMEMBERED): readonly T[] =>
  listOf([row, ...rows].slice(0, most));

export function note(stall: Stall, movement: MarketMovement): void {
  stall.audit = newest(movement, stall.audit);
}

export function signReceipt(stall: Stall, commandId: string): void {
  stall.done = newest(commandId, stall.done, RECEIPTS);
}

const MERCHANTS: ReadonlySet<string> = new Set(['player-market', 'bangphlat-market']);

/** Whether the player talks to a merchant of the market. */
export function atMarket(player: Player): boolean {
  const { self } = player;
  const merchant = objectHere(player, self.interaction?.id);
  return !!merchant && MERCHANTS.has(merchant.service ?? '') && !self.dead && isBeside(self, merchant);
}

/** A unit as its new owner gets it: without the old owner's lock. */
export function handOver({ locked: _, ...unit }: ItemUnit): ItemUnit {
  return unit as ItemUnit;
}

/**
 * Pays a seller the price less today's tax. Gold waits at the market, as it weighs; diamonds go into the home town's
 * warehouse.
 */
function earn(game: Game, seller: Player, { price, diamondPrice }: Price): { net: number; diamondNet: number } {
  const { self, warehouse } = seller;
  const stall = stallOf(marketOf(game), seller.id);
  const bps = salesTaxBps(self, game.clock());
  const gold = tradeTax(price, bps, self.salesTaxRemainder);
  const diamonds = tradeTax(diamondPrice, bps, stall.diamondTaxRemainder);
  self.salesTaxRemainder = gold.remainder;
  stall.diamondTaxRemainder = diamonds.remainder;
  stall.balance += gold.net;
  if (diamonds.net) {
    warehouse.diamonds = (warehouse.diamonds ?? 0) + diamonds.net;
    noteChange(warehouse, 'marketSale', game.clock(), { amount: diamonds.net });
  }
  return { net: gold.net, diamondNet: diamonds.net };
}

interface Sale {
  item: ItemUnit;
  seller: Player;
  buyerId: string;
  price: Price;
  /** Names of the deal in the seller's and in the buyer's history. */
  deeds: readonly [string, string];
}

/** Pays the seller, and records the sale for both sides and for the public price history. */
export function settleSale(game: Game, { item, seller, buyerId, price, deeds }: Sale): void {
  const market = marketOf(game);
  const sellerId = seller.id;
  const { net, diamondNet } = earn(game, seller, price);
  const paid = { currency: 'mixed', at: game.clock() } as const;
  const gross = { gross: price.price, diamondGross: price.diamondPrice };
  const trade: MarketTrade = { item, sellerId, ...paid, ...gross, net, diamondNet };
  for (const [i, id] of [sellerId, buyerId].entries()) {
    const stall = stallOf(market, id);
    stall.history = newest(trade, stall.history);
    note(stall, { action: deeds[i]!, item, sellerId, ...paid, ...price, net, diamondNet });
  }
  const { type } = item;
  const last: MarketLastTrade = { ...price, ...paid };
  const count = (market.popular.find((row) => row.type === type)?.count ?? 0) + 1;
  market.popular = listOf([...market.popular.filter((row) => row.type !== type), { type, count }]);
  market.lastTrades = Object.freeze({ ...market.lastTrades, [type]: last });
  market.lastTradesByVariant = Object.freeze({ ...market.lastTradesByVariant, [marketVariantKey(item)]: last });
}

const NONE = Object.freeze<Notices>({ listings: listOf([]), buyOrders: listOf([]) });

/** Takes expired notices off the market, and puts them back if it was only the clock that was wrong. */
export function closeMarketNotices(game: Game): void {
  const market = marketOf(game);
  const { listings, buyOrders, expired = NONE } = market;
  const isOver = ({ expiresAt }: { expiresAt: number }): boolean => expiresAt <= game.time;
  const isOpen = (row: { expiresAt: number }): boolean => !isOver(row);
  const open = [listings, buyOrders];
  const closed = [expired.listings, expired.buyOrders];
  if (open.some((rows) => rows.some(isOver)) || closed.some((rows) => rows.some(isOpen))) {
    const all = { listings: [...expired.listings, ...listings], buyOrders: [...expired.buyOrders, ...buyOrders] };
    market.listings = listOf(all.listings.filter(isOpen));
    market.buyOrders = listOf(all.buyOrders.filter(isOpen));
    market.expired = { listings: all.listings.filter(isOver), buyOrders: all.buyOrders.filter(isOver) };
    market.revision += 1;
  }
  if (!market.expired || !clockIsProved(game)) return;
  const owners = [
    ...market.expired.listings.map(({ sellerId }) => sellerId),
    ...market.expired.buyOrders.map(({ buyerId }) => buyerId),
  ];
  for (const id of owners) settleExpired(market, id);
}

/** Gives a player the goods and the money of their expired notices for good. */
export function settleExpired(market: Market, playerId: string): Stall {
  const { listings, buyOrders } = market.expired ?? NONE;
  market.stalls[playerId] = withExpired(market, playerId);
  market.expired = {
    listings: listings.filter(({ sellerId }) => sellerId !== playerId),
    buyOrders: buyOrders.filter(({ buyerId }) => buyerId !== playerId),
  };
  return market.stalls[playerId];
}

/** What the market holds for a player, with the goods and the money of their expired notices. */
function withExpired(market: Market, playerId: string): Stall {
  const { listings, buyOrders } = market.expired ?? NONE;
  const stall = { ...stallOf(market, playerId) };
  for (const { id, item, sellerId, price, diamondPrice, expiresAt } of listings) {
    if (sellerId !== playerId) continue;
    stall.returns = listOf([...stall.returns, { id, item, expiresAt }]);
    note(stall, { action: 'expire', at: expiresAt, item, sellerId, price, diamondPrice, currency: 'mixed' });
  }
  for (const order of buyOrders)
    if (order.buyerId === playerId) refund(stall, order, 'expireBuyOrder', order.expiresAt);
  return stall;
}

/** Gives the money reserved for a buy order back to its owner. */
export function refund(stall: Stall, { itemType, ...order }: MarketBuyOrder, action: string, at: number): void {
  const { price, diamondPrice = 0 } = order;
  stall.balance += price;
  stall.diamondBalance += diamondPrice;
  note(stall, { action, at, item: { id: order.id, type: itemType }, price, diamondPrice, currency: 'mixed' });
}

const CLOSED = Object.freeze<MarketView>({ available: false });

/** Why the player can't trade here now, if so. */
export function marketClosed(player: Player): string | undefined {
  if (!atMarket(player)) return 'เดินไปคุยกับพ่อค้าเร่ก่อน';
  return player.self.paymentHold ? HELD : undefined;
}

/** The market as the player's page sees it; complete only while they stand before a merchant. */
export function marketView(game: Game, player: Player): MarketView {
  if (marketClosed(player)) return CLOSED;
  const { done: _, ...stall } = withExpired(marketOf(game), player.id);
  const { stalls: __, expired: ___, ...market } = marketOf(game);
  return {
    available: true,
    ...market,
    ...stall,
    taxBps: salesTaxBps(player.self, game.time),
    storedDiamonds: player.warehouse.diamonds ?? 0,
  };
}
