/*
 * Keeps the orders and receipts of all players in one ledger within the city's state. A QR order
 * goes from pending straight to paid, while a manual one must pass through submitted first; only a
 * pending order can be cancelled. Orders are looked up through `ordersOf`, which limits them to
 * the player and shows late ones as expired. Payment hands over the goods, whereas Premium bought
 * with diamonds skips orders and leaves a receipt.
 */
import { randomUUID } from 'node:crypto';
import { DAY_MS } from '../../shared/economy/thai-day.ts';
import { ONIU_PRODUCT } from '../../shared/companions/oniu-offer.ts';
import { initPets } from '../../shared/companions/pets.ts';
import { topupReward } from '../../shared/economy/monthly-topup.ts';
import type { PaymentOrder, PremiumReceipt, ShopCatalogue, ShopProduct } from '../../shared/types/payments.ts';
import { Refusal } from '../http/refusal.ts';
import { mintMany } from '../simulation/goods/bag.ts';
import { NO_DIAMONDS, type Game, type Player, type Self } from '../simulation/game.ts';
import { keep, noteChange } from '../simulation/goods/storage.ts';

/**
 * The orders of the diamond shop. This server takes no real money: asking about an order counts as its payment, and
 * all that the shop sells is given for it, once.
 */

export type PaymentMethod = 'qr' | 'manual';

/**
 * The ledger holds the orders of all players together, so each carries its owner.
 */
type Order = PaymentOrder & { playerId: string };
/**
 * `balance` is what was left after the purchase, so that a repeated request reports the same
 * figure.
 */
type Receipt = PremiumReceipt & { playerId: string; requestKey: string; balance: number };

export interface Ledger {
  orders: Order[];
  receipts: Receipt[];
}

const QR_MS = 15 * 60_000;

/** Premium for a month, in diamonds. */
export const PREMIUM_PRICE = 219;
/**
 * Also the limit above which a membership counts towards `supporterUntil`: 365 days do, 30 don't.
 */
const MONTH = 30;

/**
 * Prices are either per piece, as `unitAmount`, or for the whole, as `amount`. Paid orders look up
 * their days here by id, so removing a Premium product while an order for it is open would make
 * its delivery throw.
 */
const PRODUCTS: readonly ShopProduct[] = [
  {
    id: 'diamonds',
    kind: 'diamonds',
    name: 'เพชร',
    unitAmount: 100,
    minQuantity: 20,
    maxQuantity: 10_000,
    suggestedQuantities: [100, 300, 500, 1000],
  },
  { id: ONIU_PRODUCT.id, kind: 'bundle', name: ONIU_PRODUCT.name, amount: ONIU_PRODUCT.amount },
  { id: 'appearance', kind: 'appearance', name: 'เปลี่ยนรูปลักษณ์ 1 ครั้ง', amount: 10_000 },
  { id: 'premium30', kind: 'premium', name: 'Premium 30 วัน', amount: 19_900, days: MONTH },
  { id: 'premium365', kind: 'premium', name: 'Premium 365 วัน', amount: 199_000, days: 365 },
];

export const catalogue = (method: PaymentMethod): ShopCatalogue => ({
  mode: 'test',
  enabled: true,
  method,
  automaticVerification: method === 'manual',
  products: PRODUCTS,
});

/**
 * Creates the ledger on first use, so even a mere look at the orders can add an empty one to the
 * city.
 */
const ledgerOf = ({ city }: Game): Ledger => (city.payments ??= { orders: [], receipts: [] });

/**
 * An order that is open blocks the player's next one.
 */
const isOpen = ({ status }: Order): boolean => status === 'pending' || status === 'submitted';

/** How many of a player's orders are kept that ended without being paid. */
const UNPAID_KEPT = 100;
const isUnpaid = ({ status }: Order): boolean => status === 'cancelled' || status === 'expired';

/** Shows an unpaid order whose time is over as expired, without its code. */
const asOf =
  (now: number) =>
  (order: Order): Order =>
    order.status === 'pending' && (order.expiresAt ?? Infinity) <= now
      ? { ...order, status: 'expired', qrUrl: undefined }
      : order;

/** A player's orders, newest first. */
export const ordersOf = (game: Game, { id }: Player): Order[] =>
  ledgerOf(game)
    .orders.filter(({ playerId }) => playerId === id)
    .map(asOf(game.clock()))
    .reverse();

/**
 * Oldest first, unlike `ordersOf`.
 */
export const receiptsOf = (game: Game, { id }: Player): PremiumReceipt[] =>
  ledgerOf(game).receipts.filter(({ playerId }) => playerId === id);

/**
 * 16 to 64 letters, digits, underscores or hyphens. The key is what lets a repeated request be
 * recognised.
 */
const isKey = (value: unknown): value is string => typeof value === 'string' && /^[\w-]{16,64}$/.test(value);

/** Refuses a purchase for another character than the one signed in; returns the key of the request. */
function checkBuyer({ id, self }: Player, { expectedPlayerId, requestKey }: Record<string, unknown>): string {
  if (expectedPlayerId !== id) throw new Refusal(409, 'ตัวละครที่รับสิทธิ์เปลี่ยนไป กรุณาตรวจสอบอีกครั้ง');
  // A hold stops new orders as well as purchases with diamonds.
  if (self.paymentHold) throw new Refusal(403, 'บัญชีมีรายการชำระที่ต้องตรวจสอบ กรุณาติดต่อทีมงาน');
  if (!isKey(requestKey)) throw new Refusal(400, 'คำขอชำระเงินไม่ถูกต้อง');
  return requestKey;
}

export function placeOrder(
  game: Game,
  player: Player,
  fields: Record<string, unknown>,
  method: PaymentMethod,
): PaymentOrder {
  const requestKey = checkBuyer(player, fields);
  const earlier = ordersOf(game, player);
  const known = earlier.find((order) => order.requestKey === requestKey);
  // A repeated request gets its order back whatever has become of it, even if cancelled or
  // expired: another try needs a new key.
  if (known) return known;
  const product = PRODUCTS.find(({ id }) => id === fields.productId);
  if (!product) throw new Refusal(400, 'ไม่พบสินค้านี้');
  if (product.kind === 'bundle' && owns(player.self, ONIU_PRODUCT.petId)) throw new Refusal(409, 'ซื้อแพ็กนี้แล้ว');
  // `earlier` already shows late orders as expired, so a code that ran out doesn't stand in the
  // way.
  if (earlier.some(isOpen)) throw new Refusal(409, 'มีรายการเดิมที่ยังไม่จบ');
  // Throws for a bad quantity before anything is stored.
  const diamonds = diamondsOf(product, fields.quantity);
  const now = game.clock();
  const id = randomUUID();
  // Price and promotion are fixed now and kept in the order: 300 diamonds at 100 each make 30,000.
  // Only QR orders get an end; manual ones stay pending until the player acts.
  const order: Order = {
    id,
    playerId: player.id,
    requestKey,
    status: 'pending',
    product: {
      id: product.id,
      kind: product.kind,
      name: product.kind === 'diamonds' ? `${diamonds} เพชร` : product.name,
      diamonds,
    },
    amount: product.unitAmount ? product.unitAmount * diamonds! : product.amount!,
    createdAt: now,
    mode: 'test',
    method,
    promotion: product.kind === 'diamonds' ? topupReward(diamonds!, now) : undefined,
    ...(method === 'qr'
      ? { qrUrl: `/api/payments/orders/${id}/qr`, expiresAt: now + QR_MS }
      : {
          automaticVerification: true,
          payeeName: 'บัญชีทดสอบ Vesperun',
          payee: { bank: 'ธนาคารทดสอบ', account: '000-0-00000-0' },
        }),
  };
  const ledger = ledgerOf(game);
  // Newest first, as `ordersOf` returns them, so the position tells an order's age.
  const unpaid = earlier.filter(isUnpaid).map((old) => old.id);
  // Of 101 unpaid orders, positions 0 to 99 stay and the oldest, at 100, goes. Paid orders and
  // those of other players aren't in the list, get -1 and stay too.
  ledger.orders = [...ledger.orders.filter((old) => unpaid.indexOf(old.id) < UNPAID_KEPT), order];
  return order;
}

function diamondsOf({ kind, minQuantity = 0, maxQuantity = 0 }: ShopProduct, quantity: unknown): number | undefined {
  if (kind === 'bundle') return ONIU_PRODUCT.diamonds;
  if (kind !== 'diamonds') return undefined;
  // The quantity comes from the request and may be of any type: the text "20" is refused like a
  // fraction.
  const sound = Number.isSafeInteger(quantity) && (quantity as number) >= minQuantity;
  if (!sound || (quantity as number) > maxQuantity) throw new Refusal(400, 'จำนวนเพชรไม่ถูกต้อง');
  return quantity as number;
}

export function orderOf(game: Game, player: Player, id: string): PaymentOrder {
  const order = ordersOf(game, player).find((each) => each.id === id);
  // An order of another player looks the same as one that doesn't exist.
  if (!order) throw new Refusal(404, 'ไม่พบรายการนี้');
  return order;
}

/** A bank transfer is only checked once its slip has been uploaded. */
export function checkOrder(game: Game, player: Player, id: string): void {
  const order = orderOf(game, player, id);
  // Leaves quietly if there is nothing to pay. A paid order ends here too, which is why asking
  // again delivers nothing more.
  if (order.status !== (order.method === 'manual' ? 'submitted' : 'pending')) return;
  // This reaches the ledger because `asOf` returns the stored order itself unless it has expired;
  // an expired one is a copy, but never gets this far.
  order.status = 'paid';
  deliver(game, player, order);
}

export function cancelOrder(game: Game, player: Player, id: string): void {
  const order = orderOf(game, player, id);
  if (order.status !== 'pending') throw new Refusal(409, 'ยกเลิกรายการนี้ไม่ได้แล้ว');
  order.status = 'cancelled';
}

export function takeSlip(game: Game, player: Player, id: string): void {
  const order = orderOf(game, player, id);
  if (order.method !== 'manual' || order.status !== 'pending') throw new Refusal(409, 'รายการนี้ไม่รับสลิปแล้ว');
  order.status = 'submitted';
}

const owns = ({ pets = [] }: Self, pet: string): boolean => pets.includes(pet);

/** A new end of the membership; time that is left is kept. */
const extended = (until: number | undefined, days: number, now: number): number =>
  Math.max(now, until ?? 0) + days * DAY_MS;

function deliver(game: Game, player: Player, { product, promotion }: PaymentOrder): void {
  const { self, warehouse } = player;
  const now = game.clock();
  // Only diamonds and the bundle carry a number here.
  self.diamonds += product.diamonds ?? 0;
  if (product.kind === 'appearance') self.appearanceCredits = (self.appearanceCredits ?? 0) + 1;
  // `placeOrder` refused owners, but the pet may have arrived since. The diamonds of the bundle
  // are given in either case.
  if (product.kind === 'bundle' && !owns(self, ONIU_PRODUCT.petId)) {
    self.pets = [...(self.pets ?? []), ONIU_PRODUCT.petId];
    initPets(self);
  }
  if (product.kind === 'premium') {
    const { days = 0 } = PRODUCTS.find(({ id }) => id === product.id)!;
    // With 10 days left, 30 more end in 40 days; a membership that ran out last week starts from
    // now.
    self.premiumUntil = extended(self.premiumUntil, days, now);
    if (days > MONTH) self.supporterUntil = extended(self.supporterUntil, days, now);
  }
  if (!promotion) return;
  const { bonusDiamonds, potions, wards } = promotion;
  // One name for each piece: two potions and one ward make a list of three.
  const gifts = mintMany(game, [
    ...Array<string>(potions).fill('masteryPotionBasic'),
    ...Array<string>(wards).fill('enhanceWard'),
  ]);
  // The bonus goes to the warehouse, while the diamonds that were bought went to the player
  // directly.
  warehouse.diamonds = (warehouse.diamonds ?? 0) + bonusDiamonds;
  keep(warehouse, [...warehouse.items, ...gifts]);
  noteChange(warehouse, 'topup', now, { itemIds: gifts.map(({ id }) => id), amount: bonusDiamonds });
}

/** Buys Premium with diamonds. A repeated request gets the same receipt and costs nothing. */
export function buyPremium(game: Game, player: Player, fields: Record<string, unknown>): Receipt {
  const requestKey = checkBuyer(player, fields);
  const { receipts } = ledgerOf(game);
  // Must come before the check of the balance: the first request has already lowered it, so a
  // repeat with the old `expectedBalance` would be refused.
  const known = receipts.find((receipt) => receipt.playerId === player.id && receipt.requestKey === requestKey);
  if (known) return known;
  const { self } = player;
  // The player must have seen the current balance, so a page that is out of date can't spend from
  // it.
  if (fields.expectedBalance !== self.diamonds) throw new Refusal(409, 'ยอดเพชรเปลี่ยนไป กรุณาตรวจสอบอีกครั้ง');
  if (self.diamonds < PREMIUM_PRICE) throw new Refusal(409, NO_DIAMONDS);
  const now = game.clock();
  // Nothing is changed until all checks have passed. From 300 diamonds 81 remain, and the receipt
  // records that.
  self.diamonds -= PREMIUM_PRICE;
  self.premiumUntil = extended(self.premiumUntil, MONTH, now);
  const receipt = {
    playerId: player.id,
    requestKey,
    purchasedAt: now,
    diamonds: PREMIUM_PRICE,
    premiumUntil: self.premiumUntil,
    balance: self.diamonds,
  };
  receipts.push(receipt);
  return receipt;
}
