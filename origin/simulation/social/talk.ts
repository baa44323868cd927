import { CHAT_RULES } from '../../../shared/people/chat.ts';
import { maskProfanity } from '../../../shared/people/profanity.ts';
import type { CommandResult } from '../../../shared/types/commands.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { ChatMessage } from '../../../shared/types/snapshot.ts';
import { newId, refuse, type Game, type Player } from '../game.ts';
import { lasting, withLast } from './lists.ts';

/** Public chat and whispers. */

/** The item that an advertisement is about. */
export interface Goods {
  item: ItemUnit;
  /** Whether the item is wanted instead of offered: then no unit can be gone from the advertiser's bag. */
  wanted?: boolean;
}

export interface Talk {
  server: readonly ChatMessage[];
  sales: readonly ChatMessage[];
  /** Whispers by player: both sides have their own copy. */
  whispers: Record<string, readonly ChatMessage[]>;
  goods: Record<string, Goods>;
}

const { cooldownMs, historyLimit, maxLength } = CHAT_RULES;
const NOTHING: readonly ChatMessage[] = lasting([]);

export const talkOf = ({ city }: Game): Talk =>
  (city.talk ??= { server: NOTHING, sales: NOTHING, whispers: {}, goods: {} });

/** A visible character: no space, no control character, no accent without its letter. */
const VISIBLE = /[^\s\p{C}\p{M}\p{Default_Ignorable_Code_Point}\u2800]/u;

/** The text if it may be said: one readable line, without forbidden words. */
export function wordsIn(text: unknown): string | undefined {
  if (typeof text !== 'string' || text.length > maxLength || !VISIBLE.test(text)) return undefined;
  return maskProfanity(text.trim());
}

/** Refuses a message that follows the last one too soon; the answer says how long to wait. */
export function outOfBreath(game: Game, { spokeAt = 0 }: Player): CommandResult | undefined {
  const wait = spokeAt + cooldownMs - game.clock();
  return wait > 0 ? refuse('รอสักครู่ก่อนส่งข้อความถัดไป', { retryAfterMs: wait }) : undefined;
}

/** A new chat message by a player. */
export function speak(game: Game, player: Player, text: string, more: Partial<ChatMessage> = {}): ChatMessage {
  const at = game.clock();
  player.spokeAt = at;
  return { id: newId(game), at, sender: { id: player.id, name: player.self.name }, text, ...more };
}

export function shout(game: Game, message: ChatMessage): void {
  const talk = talkOf(game);
  talk.server = withLast(talk.server, message, historyLimit);
}

export function advertise(game: Game, message: ChatMessage, goods: Goods): void {
  const talk = talkOf(game);
  talk.sales = withLast(talk.sales, message, historyLimit);
  const shown = talk.sales.map(({ id }) => id);
  talk.goods = Object.fromEntries(
    Object.entries({ ...talk.goods, [message.id]: goods }).filter(([id]) => shown.includes(id)),
  );
}

export function whisper(game: Game, message: ChatMessage): void {
  const { whispers } = talkOf(game);
  for (const { id } of [message.sender, message.recipient!])
    whispers[id] = withLast(whispers[id] ?? NOTHING, message, historyLimit);
}

export function chatView(game: Game, { id }: Player): Record<string, readonly ChatMessage[]> {
  const { server, sales, whispers } = talkOf(game);
  return { server: lasting(server), sales: lasting(sales), whisper: lasting(whispers[id] ?? NOTHING) };
}
