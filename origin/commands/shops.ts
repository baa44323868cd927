/*
 * Sells goods, clothes, rationed supplies and monthly tickets to players, and buys their goods
 * from them. The exported tables hold these functions as counter actions for the service
 * dispatcher. Goods that go into the bag are bought through purchase, which mints, checks and
 * charges; clothes and exchanged gold bypass it and take their payment themselves. Limits by day
 * or month are read from the player before the sale and written back only after it succeeded, so
 * that order has to stay.
 */
import { energyAllowance } from '../../shared/body/energy-drinks.ts';
import { HORSE_PILL, pharmacyAllowance } from '../../shared/body/pharmacy.ts';
import { WORKSHOP_STONES, WORKSHOP_WARD, type StoneCounter } from '../../shared/crafting/workshop-supplier.ts';
import { isAmount, MOST_AT_ONCE } from '../../shared/economy/amount.ts';
import { CASH_EXCHANGE, CASH_WARD, cashShopAllowance } from '../../shared/economy/cash-shop.ts';
import { npcSalePrice } from '../../shared/economy/npc-sale-price.ts';
import { thaiDay, usedToday, type DailyRecord } from '../../shared/economy/thai-day.ts';
import { salesTaxBps, tradeTax } from '../../shared/economy/trade.ts';
import { confirmedBulkItems } from '../../shared/items/bulk-inventory.ts';
import { FASHIONS, SHOP_STOCK } from '../../shared/items/customization.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { own } from '../../shared/kit/own.ts';
import { groupAppearanceAllowance } from '../../shared/people/group-appearance.ts';
import { NAME_CHANGE, nameChangeAllowance } from '../../shared/people/name-change.ts';
import type { CommandResult } from '../../shared/types/commands.ts';
import { hasRoomFor, mint, pay, receive, remove, roomForGold, weightOf } from '../simulation/goods/bag.ts';
import { BAG_FULL, HELD, NO_DIAMONDS, NO_GOLD, refuse, type Game, type Player, type Self } from '../simulation/game.ts';
import { rankDeed } from '../simulation/social/rankings.ts';
import { keep, noteChange, warehouseOf } from '../simulation/goods/storage.ts';
import { tellPickup } from '../simulation/tell.ts';
import type { Service } from './service.ts';
import { countDrink } from './workshop.ts';

const SOLD_OUT = 'วันนี้ซื้อครบโควต้าแล้ว';

/**
 * The never fields let a price name gold or diamonds, but not both.
 */
type Price = { gold: number; diamonds?: never } | { diamonds: number; gold?: never };

/** Completes a purchase if the bag has room and the player can pay. */
function purchase(
  game: Game,
  player: Player,
  type: string,
  count: number,
  { gold = 0, diamonds }: Price,
): CommandResult | undefined {
  const { self } = player;
  if (self.paymentHold) return refuse(HELD);
  const units = Array.from({ length: count }, () => mint(game, type));
  // Room is checked before payment because payment is the last step that can refuse; the other way
  // round, a full bag would cost the price.
  if (!hasRoomFor(self, units, gold)) return refuse(BAG_FULL);
  if (diamonds ? !payDiamonds(self, diamonds) : !pay(self, gold)) return refuse(diamonds ? NO_DIAMONDS : NO_GOLD);
  receive(self, units);
  tellPickup(game, player, units);
  return undefined;
}

/**
 * Leaves the balance alone whenever it returns false, so callers can refuse without paying
 * anything back.
 */
export const payDiamonds = (self: Self, price: number): boolean => {
  if (self.paymentHold || self.diamonds < price) return false;
  self.diamonds -= price;
  return true;
};

const buy: Service = (game, player, { item, quantity = 1 }, { service, profile }) => {
  const { self } = player;
  // A profile's stock replaces the shop's list; with neither, the empty list refuses every item.
  const stock = profile?.stock ?? own(SHOP_STOCK, service) ?? [];
  const type = String(item);
  const price = own(ITEMS, type)?.price;
  if (!stock.includes(type) || !price) return refuse('ร้านนี้ไม่ขายของชิ้นนี้');
  if (!isAmount(quantity) || quantity < 1 || quantity > MOST_AT_ONCE) return refuse(`ระบุจำนวนเต็ม 1–${MOST_AT_ONCE}`);
  const now = game.clock();
  // No allowance means no limit at this point. Otherwise the whole quantity must fit: with 2
  // remaining, asking for 3 sells none.
  const left = type === HORSE_PILL.item ? pharmacyAllowance(self, now) : energyAllowance(self, type, now);
  if (left && left.remaining < quantity) return refuse(SOLD_OUT);
  const refused = purchase(game, player, type, quantity, { gold: price * quantity });
  if (refused) return refused;
  countDrink(game, player, type, quantity);
  // left was read before the sale, so one pill used and two bought now gives 3.
  if (left && type === HORSE_PILL.item) self.pharmacyDaily = { day: left.day, used: left.used + quantity };
};

const sell: Service = (game, player, { itemIds, itemId, source, warehouseRevision }) => {
  const { self } = player;
  const ids = itemIds ?? [itemId];
  if (self.paymentHold) return refuse(HELD);
  const store = source === 'warehouse' ? warehouseOf(player) : undefined;
  // The ids were chosen on a view of the warehouse; another revision means that this view is out
  // of date.
  if (store && warehouseRevision !== store.revision) return refuse('ข้อมูลคลังเปลี่ยนแล้ว กรุณาลองใหม่');
  const units = store ? confirmedBulkItems({ inventory: store.items }, ids, true) : confirmedBulkItems(self, ids, true);
  if (!units) return refuse('รายการขายเปลี่ยนไป กรุณาเลือกใหม่');
  const gross = units.reduce((sum, unit) => sum + npcSalePrice(own(ITEMS, unit.type), unit), 0);
  // Tax is taken on the whole sale at once, and the remainder left by the last sale goes in. The
  // new remainder is stored only when the sale can no longer be refused.
  const { net, remainder } = tradeTax(gross, salesTaxBps(self, game.clock()), self.salesTaxRemainder);
  const gone = new Set(units.map(({ id }) => id));
  if (store) {
    keep(
      store,
      store.items.filter(({ id }) => !gone.has(id)),
    );
    // Goods sold from the warehouse pay into its own coins, so the room for gold in the bag isn't
    // checked on this path.
    store.coins += net;
    noteChange(store, 'sell', game.clock(), { itemIds: [...gone], amount: net });
  } else {
    // With no room left and sold goods weighing 500, a net of 300 passes, since the larger of 0
    // and 500 covers it; a net of 600 would be refused.
    const left = self.inventory.filter(({ id }) => !gone.has(id));
    // A player who carries too much may still sell, unless the gold (a gram a coin) weighs more than the goods.
    if (Math.max(roomForGold({ ...self, inventory: left }), weightOf(units)) < net) return refuse('แบกทองเพิ่มไม่ไหว');
    remove(self, gone);
    self.coins += net;
  }
  self.salesTaxRemainder = remainder;
  rankDeed(game, player, 'gold', net);
  return { message: `ขายได้ ${net} ทอง` };
};

const fashion: Service = (_game, { self }, { item }) => {
  const piece = own(FASHIONS, item);
  const wardrobe = self.wardrobe ?? [];
  if (!piece) return refuse('ไม่มีชุดนี้');
  if (wardrobe.includes(item)) return refuse('มีชุดนี้แล้ว');
  if (self.paymentHold) return refuse(HELD);
  // Paying comes last among the checks, so an owned or unknown piece costs nothing.
  if (!pay(self, piece.price)) return refuse(NO_GOLD);
  self.wardrobe = [...wardrobe, item];
};

/** Counts one more of a good that is rationed by the day. */
export const counted = <Counter extends string>(
  record: DailyRecord<Counter> | null | undefined,
  day: number,
  counter: Counter,
): DailyRecord<Counter> => ({
  ...((record?.day === day ? record : {}) as DailyRecord<Counter>),
  day,
  [counter]: usedToday(record, day, Infinity, counter) + 1,
});

/**
 * Names the field of a daily record in which a good is counted; goods that share a record need
 * different fields to have separate limits.
 */
type Counter = 'used' | 'wardUsed' | StoneCounter;
type Ration = Price & { item: string; dailyLimit: number; counter?: Counter };

/** Sells one of a good that is rationed by the day. */
const rationed =
  (
    record: 'workshopSupplierDaily' | 'cashShopDaily',
    { item, dailyLimit, counter = 'used', ...price }: Ration,
  ): Service =>
  (game, player) => {
    const { self } = player;
    const day = thaiDay(game.clock());
    if (usedToday<Counter>(self[record], day, dailyLimit, counter) >= dailyLimit) return refuse(SOLD_OUT);
    const refused = purchase(game, player, item, 1, price);
    // counted keeps the other counters of the same day: { day: 5, used: 2, wardUsed: 1 } becomes
    // used 3 with wardUsed still 1, while on day 6 the old wardUsed is dropped.
    if (!refused) self[record] = counted<Counter>(self[record], day, counter);
    return refused;
  };

const exchangeGold: Service = (game, { self }) => {
  const { day, remaining } = cashShopAllowance(self, game.clock());
  if (self.paymentHold) return refuse(HELD);
  if (!remaining) return refuse(SOLD_OUT);
  if (roomForGold(self) < CASH_EXCHANGE.gold) return refuse('แบกทองเพิ่มไม่ไหว');
  if (!payDiamonds(self, CASH_EXCHANGE.diamonds)) return refuse(NO_DIAMONDS);
  self.coins += CASH_EXCHANGE.gold;
  self.cashShopDaily = counted(self.cashShopDaily, day, 'used');
};

/**
 * Each field holds the month of the last purchase, one per kind of ticket, so buying one leaves
 * the other on sale.
 */
type MonthField = 'nameChangeMonth' | 'groupAppearanceMonth';

/** Sells a ticket that each player may buy once a month, for gold or for diamonds. */
const ticket =
  (
    item: string,
    field: MonthField,
    allowance: (self: Self, now: number) => { month: string; remaining: number },
  ): Service =>
  (game, player, { currency }) => {
    const { self } = player;
    const { month, remaining } = allowance(self, game.clock());
    if (!remaining) return refuse('เดือนนี้ซื้อใบนี้แล้ว');
    // Both tickets take their price from here. Any currency other than 'diamonds', a missing one
    // included, is charged in gold.
    const { gold, diamonds } = NAME_CHANGE;
    const refused = purchase(game, player, item, 1, currency === 'diamonds' ? { diamonds } : { gold });
    if (!refused) self[field] = month;
    return refused;
  };

export const trade = { buy, sell };
export const supplies = {
  buyEnhanceStone: rationed('workshopSupplierDaily', WORKSHOP_STONES.buyEnhanceStone),
  buyRareEnhanceStone: rationed('workshopSupplierDaily', WORKSHOP_STONES.buyRareEnhanceStone),
  buyWard: rationed('workshopSupplierDaily', WORKSHOP_WARD),
};
export const boutique = { fashion };
export const diamondShop = {
  exchangeGold,
  buyWard: rationed('cashShopDaily', { ...CASH_WARD, counter: 'wardUsed' }),
  buyNameTicket: ticket(NAME_CHANGE.item, 'nameChangeMonth', nameChangeAllowance),
  buyGroupAppearanceTicket: ticket('groupAppearanceTicket', 'groupAppearanceMonth', groupAppearanceAllowance),
};
