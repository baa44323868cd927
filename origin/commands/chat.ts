import { mayGive } from '../../shared/items/parting.ts';
import { RARITIES } from '../../shared/items/item-progression.ts';
import { own } from '../../shared/kit/own.ts';
import { HIGHEST_PRICE } from '../../shared/people/chat.ts';
import { chatBuyItem } from '../../shared/people/chat-buy.ts';
import type { CommandResult, Fields } from '../../shared/types/commands.ts';
import type { ItemUnit } from '../../shared/types/item.ts';
import { unitOf } from '../simulation/goods/bag.ts';
import { newId, refuse, type Game, type Handlers, type Player } from '../simulation/game.ts';
import { advertise, outOfBreath, shout, speak, talkOf, whisper, wordsIn } from '../simulation/social/talk.ts';
import { nameOf } from '../simulation/tell.ts';

const MOST_WANTED = 9999;
const CURRENCIES: readonly unknown[] = ['coins', 'diamonds'];

const EMPTY = 'ข้อความว่างหรือยาวเกินไป';

type Sent = Fields<'chat'>;
type Answer = CommandResult | undefined;

/** The open chat of the city. */
export const chat = {
  chat: (game, player, fields) => {
    const early = outOfBreath(game, player);
    if (early) return early;
    const { channel, text, playerId } = fields;
    if (channel === 'sales') return fields.intent === 'buy' ? seek(game, player, fields) : offer(game, player, fields);
    const words = wordsIn(text);
    if (!words) return refuse(EMPTY);
    if (channel === 'server') shout(game, speak(game, player, words));
    else if (channel === 'whisper') return whisperTo(game, player, playerId, words);
    else return refuse('ไม่มีช่องแชทนี้');
  },

  chatDetail: (game, _player, { messageId }) => {
    const talk = talkOf(game);
    const notice = talk.sales.find(({ id }) => id === messageId);
    const goods = own(talk.goods, messageId);
    if (!notice || !goods) return refuse('ประกาศนี้หมดอายุแล้ว');
    const { price, currency, quantity } = notice.sale!;
    const seller = own(game.everybody, notice.sender.id);
    const available = !goods.wanted && !!seller && !!unitOf(seller.self, goods.item.id);
    return { price, currency, quantity, available, item: goods.item };
  },
} satisfies Partial<Handlers>;

function whisperTo(game: Game, player: Player, id: unknown, words: string): Answer {
  const listener = game.players.get(String(id));
  if (!listener) return refuse('ผู้เล่นออฟไลน์แล้ว');
  if (listener === player) return refuse('กระซิบถึงตัวเองไม่ได้');
  const recipient = { id: listener.id, name: listener.self.name };
  whisper(game, speak(game, player, words, { recipient }));
  return undefined;
}

const isCount = (value: unknown, most: number): value is number =>
  Number.isSafeInteger(value) && (value as number) >= 1 && (value as number) <= most;

/** The price that a notice names, if it names one. */
const priceIn = ({ price, currency }: Sent): { price: number; currency: string } | undefined =>
  isCount(price, HIGHEST_PRICE) && CURRENCIES.includes(currency) ? { price, currency: currency as string } : undefined;

function titleOf({ type, enhancement, rarity }: Pick<ItemUnit, 'type' | 'enhancement' | 'rarity'>): string {
  const grade = own(RARITIES, rarity)?.name;
  return `${nameOf(type)}${enhancement ? ` +${enhancement}` : ''}${grade ? ` · ${grade}` : ''}`;
}

/** Advertises a unit, which stays in its owner's bag. */
function offer(game: Game, player: Player, fields: Sent): Answer {
  const { self } = player;
  const sale = priceIn(fields);
  const item = unitOf(self, fields.itemId);
  if (!sale) return refuse('ราคาไม่ถูกต้อง');
  if (!item || !mayGive(self, item)) return refuse('ของชิ้นนี้ขายไม่ได้');
  advertise(game, speak(game, player, titleOf(item), { sale }), { item });
  return undefined;
}

function seek(game: Game, player: Player, fields: Sent): Answer {
  const price = priceIn(fields);
  const wanted = chatBuyItem(fields);
  const { quantity } = fields;
  if (!price || !isCount(quantity, MOST_WANTED)) return refuse('ราคาหรือจำนวนไม่ถูกต้อง');
  if (!wanted) return refuse('รับซื้อของชนิดนี้ไม่ได้');
  const sale = { ...price, intent: 'buy', quantity };
  const item = { id: newId(game), ...wanted };
  advertise(game, speak(game, player, titleOf(wanted), { sale }), { item, wanted: true });
  return undefined;
}
