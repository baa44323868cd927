import { CHAT_RULES } from '../../shared/people/chat.ts';
import { isAmount } from '../../shared/economy/amount.ts';
import { TRADE_RULES } from '../../shared/economy/trade.ts';
import { mayTrade } from '../../shared/items/parting.ts';
import { asWritten } from '../../shared/kit/as-written.ts';
import type { Command } from '../../shared/types/commands.ts';
import { unitOf } from '../simulation/goods/bag.ts';
import { refuse, type Game, type Handler, type Handlers, type Player } from '../simulation/game.ts';
import { listOf } from '../simulation/goods/market.ts';
import { warehouseOf } from '../simulation/goods/storage.ts';
import {
  close,
  type Deal,
  dealOf,
  examine,
  exchange,
  invite,
  reopen,
  sidesFor,
  together,
  unlock,
} from '../simulation/goods/trades.ts';
import { assign } from '../../shared/kit/assign.ts';

const OVER = 'การเทรดนี้จบไปแล้ว';
const CHANGED = 'ข้อเสนอเปลี่ยนไป กรุณาตรวจอีกครั้ง';
const LONGEST = 500;

type Step = 'tradeAccept' | 'tradeCancel' | 'tradeOffer' | 'tradeLock' | 'tradeUnlock' | 'tradeConfirm' | 'tradeChat';

type Deed<Type extends Step> = (game: Game, player: Player, deal: Deal, fields: Command<Type>) => ReturnType<Handler>;

/** Wraps a step of the player's current trade; the page names the trade that it shows. */
const during =
  <Type extends Step>(phases: readonly Deal['phase'][], deed: Deed<Type>): Handler<Type> =>
  (game, player, fields) => {
    const deal = dealOf(game, player);
    if (!deal || deal.id !== fields.tradeId) return refuse(OVER);
    return phases.includes(deal.phase) ? deed(game, player, deal, fields) : refuse(CHANGED);
  };

const OPEN = ['editing', 'review'] as const;

/** Face-to-face trade: both see the same two offers, lock them, look again, and confirm. */
export const trade = {
  tradeInvite: (game, player, { target }) => {
    const guest = game.players.get(String(target));
    if (!guest || guest === player || !together(player, guest))
      return refuse('เทรดได้ภายในศูนย์บัญชาการ เมื่ออยู่ใกล้กันและไม่มีสิ่งกีดขวาง');
    if (dealOf(game, player)) return refuse('คุณกำลังเทรดอยู่');
    if (dealOf(game, guest)) return refuse('ผู้เล่นนี้กำลังเทรดอยู่');
    const now = game.clock();
    const wait = (player.invitedAt ?? -Infinity) + TRADE_RULES.inviteCooldown - now;
    if (wait > 0) return refuse(`ชวนเทรดได้อีกครั้งใน ${Math.ceil(wait / 1000)} วินาที`, { retryAfterMs: wait });
    player.invitedAt = now;
    invite(game, player, guest);
  },

  tradeAccept: during(['invited'], (game, player, deal) => {
    if (deal.sides[0].id === player.id) return refuse('รอคู่เทรดตอบรับ');
    deal.phase = 'editing';
    deal.expiresAt = game.clock() + TRADE_RULES.sessionTimeout;
  }),

  tradeCancel: during(['invited', ...OPEN], (game, player, deal) =>
    close(game, deal, `${asWritten(player.self.name)} ยกเลิกเทรด`),
  ),

  /** Replaces the player's earlier offer; the other player's changes meanwhile don't matter. */
  tradeOffer: during(['editing'], (_game, player, deal, { itemIds, coins }) => {
    const { self } = player;
    const [mine] = sidesFor(deal, player);
    if (mine.locked) return refuse('ปลดล็อกข้อเสนอก่อนแก้ไข');
    if (!Array.isArray(itemIds) || itemIds.length > TRADE_RULES.maxItems)
      return refuse(`เสนอของได้ครั้งละ ${TRADE_RULES.maxItems} ชิ้น`);
    const units = itemIds.map((id) => unitOf(self, id)).filter((unit) => unit !== undefined);
    if (new Set(units).size !== itemIds.length || !units.every((unit) => mayTrade(self, unit)))
      return refuse('ของที่เลือกเทรดไม่ได้หรือไม่อยู่ในสัมภาระแล้ว');
    if (!isAmount(coins) || coins > Math.min(TRADE_RULES.maxCoins, warehouseOf(player).coins))
      return refuse('ทองในคลังไม่พอ');
    assign(mine, { items: listOf(units), coins });
    reopen(deal);
  }),

  tradeLock: during(['editing'], (game, player, deal, { revision }) => {
    const found = examine(game, deal);
    if (revision !== deal.revision) return refuse(CHANGED);
    if (!found || found.error) return refuse(found?.error ?? OVER);
    sidesFor(deal, player)[0].locked = true;
    if (!deal.sides.every(({ locked }) => locked)) return;
    deal.phase = 'review';
    deal.reviewUntil = game.clock() + TRADE_RULES.reviewDelay;
  }),

  tradeUnlock: during(OPEN, (_game, player, deal) => unlock(deal, [sidesFor(deal, player)[0]])),

  tradeConfirm: during(['review'], (game, player, deal, { revision }) => {
    const found = examine(game, deal);
    if (revision !== deal.revision) return refuse(CHANGED);
    if (!found || found.error) return refuse(found?.error ?? OVER);
    const [one, other] = found.parties;
    if (!together(one.player, other.player)) return refuse('เข้าไปใกล้คู่เทรดก่อน');
    if (game.clock() < deal.reviewUntil!) return refuse('ตรวจรายการให้ครบเวลาก่อนยืนยัน');
    sidesFor(deal, player)[0].confirmed = true;
    if (deal.sides.every(({ confirmed }) => confirmed)) exchange(game, deal, found.parties);
  }),

  tradeChat: during(OPEN, (_game, player, deal, { text }) => {
    const line = typeof text === 'string' ? text.trim() : '';
    if (!line || line.length > LONGEST) return refuse(`พิมพ์ข้อความ 1–${LONGEST} ตัวอักษร`);
    deal.messages = [...deal.messages, { name: player.self.name, text: line }].slice(-CHAT_RULES.keptPrivately);
  }),
} satisfies Partial<Handlers>;
