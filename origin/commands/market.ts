import { isAmount } from '../../shared/economy/amount.ts';
import { spendableGold } from '../../shared/economy/activity-gold.ts';
import { fitsOrder, marketBatchKey, MARKET_RULES } from '../../shared/economy/player-market.ts';
import { tradableItem } from '../../shared/economy/trade.ts';
import { mayTrade } from '../../shared/items/parting.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { own } from '../../shared/kit/own.ts';
import type { MarketBuyOrder, MarketListing } from '../../shared/types/market.ts';
import type { ActionOf, Command, Fields } from '../../shared/types/commands.ts';
import { goldTooHeavy, hasRoom, pay, receive, remove, roomForGold, unitOf } from '../simulation/goods/bag.ts';
import { BAG_FULL, newId, refuse, type Game, type Handler, type Handlers, type Player } from '../simulation/game.ts';
import {
  handOver,
  listOf,
  type Market,
  marketClosed,
  marketOf,
  note,
  type Price,
  refund,
  settleExpired,
  settleSale,
  signReceipt,
  type Stall,
  stallOf,
} from '../simulation/goods/market.ts';
import { noteChange } from '../simulation/goods/storage.ts';

const GONE = 'ประกาศนี้ขายไปแล้ว ถูกถอน หรือหมดอายุ';
const CHANGED = 'ราคาเปลี่ยนไป กรุณาดูประกาศอีกครั้ง';
const BAD_PRICE = 'ระบุราคาเป็นทองหรือเพชรอย่างน้อยหนึ่งอย่าง';
const NO_UNITS = 'ของที่เลือกขายไม่ได้หรือไม่ครบจำนวน';
const POOR = 'ทองหรือเพชรติดตัวไม่พอ';

interface Visit {
  game: Game;
  player: Player;
  market: Market;
  stall: Stall;
  fields: Command<'market'>;
}

type Deed = (visit: Visit) => ReturnType<Handler>;

/** The market where players deal with each other, also with those who are away. */
export const market = {
  market: (game, player, fields) => {
    const city = marketOf(game);
    const isFetching = fields.action === 'claim' || fields.action === 'collect';
    const stall = isFetching ? settleExpired(city, player.id) : stallOf(city, player.id);
    if (stall.done.includes(fields.id)) return { duplicate: true };
    const deed = own(DEEDS, fields.action);
    const reason = deed ? marketClosed(player) : 'ตลาดไม่มีรายการแบบนี้';
    if (reason) return refuse(reason);
    const refused = deed!({ game, player, market: city, stall, fields });
    if (refused) return refused;
    signReceipt(stall, fields.id);
    city.revision += 1;
  },
} satisfies Partial<Handlers>;

const DEEDS: Readonly<Record<ActionOf<'market'>, Deed>> = {
  list: ({ game, player, market, stall, fields }) => {
    const { self } = player;
    const price = priceIn(fields);
    if (!price) return refuse(BAD_PRICE);
    const { itemId, itemIds, quantity } = fields;
    if (!Array.isArray(itemIds) || itemIds[0] !== itemId || itemIds.length !== quantity) return refuse(NO_UNITS);
    const mine = market.listings.filter(({ sellerId }) => sellerId === player.id).length;
    if (mine + itemIds.length > MARKET_RULES.maxListingsPerSeller)
      return refuse(`ฝากขายได้คนละ ${MARKET_RULES.maxListingsPerSeller} รายการ`);
    if (market.listings.length + itemIds.length > MARKET_RULES.maxListings) return refuse('ตลาดเต็มแล้ว กรุณารอสักครู่');
    const units = itemIds.map((id) => unitOf(self, id)).filter((unit) => unit !== undefined);
    const alike = new Set(units.map(marketBatchKey)).size === 1;
    const sellable = units.every((unit) => mayTrade(self, unit));
    if (new Set(units).size !== quantity || !alike || !sellable) return refuse(NO_UNITS);

    remove(self, itemIds);
    const seller = { sellerId: player.id, sellerName: self.name };
    const listings = units.map((item): MarketListing => ({ ...notice(game, price), item, ...seller }));
    market.listings = listOf([...market.listings, ...listings]);
    for (const item of units) note(stall, { action: 'list', at: game.clock(), item, ...price, currency: 'mixed' });
  },

  cancel: ({ game, player, market, stall, fields }) => {
    const listing = market.listings.find(({ id, sellerId }) => id === fields.listingId && sellerId === player.id);
    if (!listing) return refuse(GONE);
    const { item, price, diamondPrice } = listing;
    if (!hasRoom(player.self, [item])) return refuse(BAG_FULL);
    market.listings = without(market.listings, listing);
    receive(player.self, [item]);
    note(stall, { action: 'cancel', at: game.clock(), item, price, diamondPrice, currency: 'mixed' });
  },

  buy: ({ game, player, market, fields }) => {
    const { self } = player;
    const listing = open(game, market.listings, fields.listingId);
    const seller = listing && own(game.everybody, listing.sellerId);
    if (!seller) return refuse(GONE);
    if (seller === player) return refuse('นี่คือสินค้าของคุณเอง');
    const price = agreed(listing, fields);
    if (!price) return refuse(CHANGED);
    if (!affords(player, price)) return refuse(POOR);
    const item = handOver(listing.item);
    if (!hasRoom({ ...self, coins: spendableGold(self) - price.price }, [item])) return refuse(BAG_FULL);

    market.listings = without(market.listings, listing);
    spend(player, price);
    receive(self, [item]);
    settleSale(game, { item, seller, buyerId: player.id, price, deeds: ['buy', 'buy'] });
  },

  collect: ({ game, player, stall, fields }) => {
    const { amount, currency } = fields;
    const balance = currency === 'diamonds' ? 'diamondBalance' : 'balance';
    if (!isAmount(amount) || amount < 1 || amount > stall[balance]) return refuse('ระบุจำนวนไม่เกินยอดรอรับ');
    if (currency === 'diamonds') {
      const { warehouse } = player;
      warehouse.diamonds = (warehouse.diamonds ?? 0) + amount;
      noteChange(warehouse, 'marketSale', game.clock(), { amount });
    } else if (currency === 'coins') {
      const room = roomForGold(player.self);
      if (amount > room) return refuse(goldTooHeavy(room));
      player.self.coins += amount;
    } else return refuse('เลือกสกุลเงินก่อน');
    stall[balance] -= amount;
    note(stall, { action: 'collect', at: game.clock(), amount, currency });
  },

  claim: ({ game, player, stall, fields }) => {
    const waiting = stall.returns.find(({ id }) => id === fields.listingId);
    if (!waiting) return refuse('ไม่มีของชิ้นนี้ในคลังตลาดแล้ว');
    if (!hasRoom(player.self, [waiting.item])) return refuse(BAG_FULL);
    stall.returns = without(stall.returns, waiting);
    receive(player.self, [waiting.item]);
    note(stall, { action: 'claim', at: game.clock(), item: waiting.item });
  },

  postBuyOrder: ({ game, player, market, stall, fields }) => {
    const { quantity } = fields;
    const itemType = String(fields.itemType);
    const price = priceIn(fields);
    if (!price) return refuse(BAD_PRICE);
    if (!tradableItem({ type: itemType }, {}, ITEMS)) return refuse('รับซื้อของชนิดนี้ไม่ได้');
    const mine = market.buyOrders.filter(({ buyerId }) => buyerId === player.id).length;
    const { maxBuyOrders, maxBuyOrdersPerBuyer } = MARKET_RULES;
    if (!isAmount(quantity) || quantity < 1 || mine + quantity > maxBuyOrdersPerBuyer)
      return refuse(`ตั้งรับซื้อได้คนละ ${maxBuyOrdersPerBuyer} ชิ้น`);
    if (market.buyOrders.length + quantity > maxBuyOrders) return refuse('ประกาศรับซื้อเต็มแล้ว กรุณารอสักครู่');
    const total = { price: price.price * quantity, diamondPrice: price.diamondPrice * quantity };
    if (!affords(player, total)) return refuse(POOR);

    spend(player, total);
    const buyer = { buyerId: player.id, buyerName: player.self.name };
    const orders = Array.from({ length: quantity }, (): MarketBuyOrder => ({
      ...notice(game, price),
      itemType,
      ...buyer,
    }));
    market.buyOrders = listOf([...market.buyOrders, ...orders]);
    const item = { id: orders[0]!.id, type: itemType };
    note(stall, { action: 'postBuyOrder', at: game.clock(), item, ...total, currency: 'mixed' });
  },

  cancelBuyOrder: ({ game, player, market, stall, fields }) => {
    const order = market.buyOrders.find(({ id, buyerId }) => id === fields.orderId && buyerId === player.id);
    if (!order) return refuse(GONE);
    market.buyOrders = without(market.buyOrders, order);
    refund(stall, order, 'cancelBuyOrder', game.clock());
  },

  fillBuyOrder: ({ game, player, market, fields }) => {
    const { self } = player;
    const order = open(game, market.buyOrders, fields.orderId);
    if (!order || !own(game.everybody, order.buyerId)) return refuse(GONE);
    if (order.buyerId === player.id) return refuse('นี่คือประกาศของคุณเอง');
    const price = agreed(order, fields);
    if (!price) return refuse(CHANGED);
    const unit = unitOf(self, fields.itemId);
    if (!unit || !fitsOrder(unit, order.itemType) || !mayTrade(self, unit)) return refuse(NO_UNITS);

    const item = handOver(unit);
    const buyer = stallOf(market, order.buyerId);
    remove(self, [unit.id]);
    market.buyOrders = without(market.buyOrders, order);
    buyer.returns = listOf([
      ...buyer.returns,
      { id: order.id, item, buyOrderId: order.id, expiresAt: order.expiresAt },
    ]);
    settleSale(game, { item, seller: player, buyerId: order.buyerId, price, deeds: ['fillBuyOrder', 'receiveOrder'] });
  },
};

const isPrice = (value: unknown): value is number => isAmount(value) && value <= MARKET_RULES.maxPrice;

/** The asked or offered price of one unit; undefined if there is none. */
function priceIn({ price, diamondPrice, currency }: Fields<'market'>): Price | undefined {
  if (currency !== 'mixed' || !isPrice(price) || !isPrice(diamondPrice)) return undefined;
  return price || diamondPrice ? { price, diamondPrice } : undefined;
}

/** The price of a notice, if it is still the one that the player saw. */
function agreed(notice: MarketListing | MarketBuyOrder, fields: Fields<'market'>): Price | undefined {
  const { price, diamondPrice = 0, currency } = notice;
  const same = fields.price === price && fields.diamondPrice === diamondPrice && fields.currency === currency;
  return same ? { price, diamondPrice } : undefined;
}

const affords = ({ self }: Player, { price, diamondPrice }: Price): boolean =>
  spendableGold(self) >= price && self.diamonds >= diamondPrice;

function spend({ self }: Player, { price, diamondPrice }: Price): void {
  pay(self, price);
  self.diamonds -= diamondPrice;
}

function notice(game: Game, price: Price) {
  const at = game.clock();
  return { id: newId(game), ...price, currency: 'mixed', at, expiresAt: at + MARKET_RULES.listingLifetimeMs } as const;
}

const open = <T extends { id: string; expiresAt: number }>(
  game: Game,
  rows: readonly T[],
  id: unknown,
): T | undefined => rows.find((row) => row.id === id && row.expiresAt > game.clock());

const without = <T>(rows: readonly T[], gone: T): readonly T[] => listOf(rows.filter((row) => row !== gone));
