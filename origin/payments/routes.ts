/*
 * Connects the shop page's requests with the order book. A route finds out from the session who is
 * asking, reads the body if there is one, and leaves the decision to the functions of `orders.ts`.
 * Changes run inside `settled`, so their answer waits for the save, while reads answer at once.
 * Uploaded slips are shared between the routes through a map in memory.
 */
import { ONIU_PRODUCT } from '../../shared/companions/oniu-offer.ts';
import { own } from '../../shared/kit/own.ts';
import { type PaymentOrder, type ShopPlayer, type ShopProfile, SLIP_BYTES } from '../../shared/types/payments.ts';
import { isListed } from '../access.ts';
import { type Exchange, readBody, readFields } from '../http/exchange.ts';
import { Refusal } from '../http/refusal.ts';
import type { Route, Services } from '../routes.ts';
import type { Player } from '../simulation/game.ts';
import {
  buyPremium,
  cancelOrder,
  catalogue,
  checkOrder,
  orderOf,
  ordersOf,
  placeOrder,
  PREMIUM_PRICE,
  receiptsOf,
  takeSlip,
} from './orders.ts';
import { qrPicture } from './qr.ts';

/** First bytes of the picture formats that a slip may have. */
const PICTURES = { '89504e470d0a1a0a': 'image/png', ffd8ff: 'image/jpeg' };

/**
 * Compares the start of the slip's content in hex, whatever type the request claims. `<svg/>`
 * begins with 3c7376, fits neither entry and gives undefined, as does an empty slip.
 */
const pictureType = (slip: Buffer): string | undefined =>
  Object.entries(PICTURES).find(([start]) => slip.toString('hex', 0, 8).startsWith(start))?.[1];

/** Requests of the diamond shop's page. Visitors may look; only buying needs a character. */
export function paymentRoutes(
  { store, accounts, city: { game }, admins, payments }: Services,
  tokenOf: (exchange: Exchange) => string | undefined,
): Readonly<Record<string, Route>> {
  // Without a session both fields stay undefined. A session that names no character falls back on
  // the account's first.
  function visitor(exchange: Exchange): { username?: string; player?: Player } {
    const session = accounts.session(tokenOf(exchange));
    const account = own(store.state.accounts, session?.accountId);
    return { username: account?.username, player: own(store.state.players, session?.playerId ?? account?.players[0]) };
  }

  // The order of the checks matters to the page: 401 asks for a login, 409 for a character on an
  // account that is already logged in.
  function buyer(exchange: Exchange): Player {
    const { username, player } = visitor(exchange);
    if (!username) throw new Refusal(401, 'กรุณาเข้าสู่ระบบ');
    if (!player) throw new Refusal(409, 'สร้างตัวละครในเกมก่อน');
    return player;
  }

  /** Answers only after the change is saved, as it is about money. */
  const settled = async (change: () => unknown): Promise<unknown> => (await store.keep(change)) ?? { ok: true };

  /** Uploaded slips. They are kept in memory only: no real transfer stands behind them. */
  const slips = new Map<string, Buffer>();
  // Adds the address to a copy, so it never gets into the saved order, where it would outlive the
  // slip itself.
  const withSlip = (order: PaymentOrder): PaymentOrder =>
    slips.has(order.id) ? { ...order, slipUrl: `/api/payments/orders/${order.id}/slip` } : order;

  // Writes straight to the reply, so the handlers that use it return nothing. `nosniff` holds the
  // browser to the given type, which matters for files that players have uploaded.
  function sendPicture({ reply }: Exchange, type: string, picture: string | Buffer): void {
    reply.writeHead(200, { 'Content-Type': type, 'Cache-Control': 'no-store', 'X-Content-Type-Options': 'nosniff' });
    reply.end(picture);
  }

  // What stands in the path in place of `*` arrives as `exchange.parts[0]`.
  return {
    'GET /api/payments/catalog': () => catalogue(payments),
    'GET /api/payments/profile': (exchange): ShopProfile => {
      const { username, player } = visitor(exchange);
      return {
        time: game.clock(),
        account: username === undefined ? undefined : { username },
        player: player && shown(player),
        paymentAdmin: isListed(admins, username),
      };
    },

    'GET /api/payments/orders': (exchange) => {
      const player = buyer(exchange);
      return { playerId: player.id, orders: ordersOf(game, player).map(withSlip) };
    },
    'POST /api/payments/orders': async (exchange) => {
      // Whoever may not buy is refused before the body is read.
      const player = buyer(exchange);
      const fields = await readFields(exchange);
      return settled(() => ({ order: placeOrder(game, player, fields, payments) }));
    },
    'GET /api/payments/orders/*/qr': (exchange) => {
      const { id, amount, status } = orderOf(game, buyer(exchange), exchange.parts[0]!);
      // A code is drawn for pending orders only, so one that is paid or cancelled can't be scanned
      // again from here.
      if (status !== 'pending') throw new Refusal(410, 'QR นี้ใช้ไม่ได้แล้ว');
      // `qrPicture` throws above 78 bytes. The fixed text takes 15 of them, which leaves 63 for id
      // and amount together: with an amount of 30000, the id may have 58.
      sendPicture(exchange, 'image/svg+xml', qrPicture(`VESPERUN-TEST:${id}:${amount}`));
    },
    'POST /api/payments/orders/*/refresh': (exchange) =>
      settled(() => checkOrder(game, buyer(exchange), exchange.parts[0]!)),
    'POST /api/payments/orders/*/cancel': (exchange) =>
      settled(() => cancelOrder(game, buyer(exchange), exchange.parts[0]!)),
    'POST /api/payments/orders/*/slip': async (exchange) => {
      const player = buyer(exchange);
      const slip = await readBody(exchange, SLIP_BYTES);
      if (!pictureType(slip)) throw new Refusal(400, 'ใช้ภาพ PNG หรือ JPEG ไม่เกิน 3 MB');
      const id = exchange.parts[0]!;
      // `takeSlip` comes first: if it refuses the order, it throws and the picture is not stored.
      // A later slip for the same order replaces the earlier one. The callback returns nothing, so
      // the page gets `{ ok: true }`.
      return settled(() => {
        takeSlip(game, player, id);
        slips.set(id, slip);
      });
    },
    'GET /api/payments/orders/*/slip': (exchange) => {
      // `orderOf` runs before the map is read, so knowing an order's id is not enough to see its
      // slip.
      const slip = slips.get(orderOf(game, buyer(exchange), exchange.parts[0]!).id);
      if (!slip) throw new Refusal(404, 'ไม่พบสลิปของรายการนี้');
      // The type can't be undefined here, as a slip enters the map only after the same check.
      sendPicture(exchange, pictureType(slip)!, slip);
    },

    'GET /api/payments/premium/diamonds': (exchange) => {
      const { player } = visitor(exchange);
      return { price: PREMIUM_PRICE, receipts: player ? receiptsOf(game, player) : [] };
    },
    'POST /api/payments/premium/diamonds': async (exchange) => {
      const player = buyer(exchange);
      const fields = await readFields(exchange);
      return settled(() => ({ receipt: buyPremium(game, player, fields) }));
    },
  };
}

/**
 * Picks the fields one by one, so that the rest of the player's state, such as the inventory,
 * stays out of the reply. Whether the bundle was bought is read from the pets; a player without a
 * list of pets counts as not having it.
 */
function shown({ id, self }: Player): ShopPlayer {
  const { name, diamonds, paymentHold, premiumUntil, supporterUntil, pets, appearance } = self;
  return {
    id,
    name,
    diamonds,
    paymentHold,
    premiumUntil,
    supporterUntil,
    oniuPurchased: pets?.includes(ONIU_PRODUCT.petId) === true,
    appearance: { gender: appearance?.gender },
  };
}
