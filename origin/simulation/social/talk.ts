import { CHAT_RULES } from '../../../shared/people/chat.ts';
import { maskProfanity } from '../../../shared/people/profanity.ts';
import type { CommandResult } from '../../../shared/types/commands.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { ChatMessage } from '../../../shared/types/snapshot.ts';
import { newId, refuse, type Game, type Player } from '../game.ts';
import { lasting, withLast } from './lists.ts';

/** What is said aloud in the city, to everybody or from one to another. */

/** The thing that a notice in the sales channel is about. */
export interface Goods {
  item: ItemUnit;
  /** Only what is for sale can be gone from its seller's bag. */
  wanted?: boolean;
}

export interface Talk {
  server: readonly ChatMessage[];
  sales: readonly ChatMessage[];
  /** Both sides keep their own history. */
  whispers: Record<string, readonly ChatMessage[]>;
  goods: Record<string, Goods>;
}

const { cooldownMs, historyLimit, maxLength } = CHAT_RULES;
const NOTHING: readonly ChatMessage[] = lasting([]);

export const talkOf = ({ city }: Game): Talk =>
  (city.talk ??= { server: NOTHING, sales: NOTHING, whispers: {}, goods: {} });

/** Something that leaves ink: no blank, no control, no mark without a letter under it. */
const VISIBLE = /[^\s\p{C}\p{M}\p{Default_Ignorable_Code_Point}\u2800]/u;

/** What may be said: a line that can be read, without the words that nobody wants to read. */
export function wordsIn(text: unknown): string | undefined {
  if (typeof text !== 'string' || text.length > maxLength || !VISIBLE.test(text)) return undefined;
  return maskProfanity(text.trim());
}

/** One takes a breath between two messages; whoever is too early learns for how long. */
export function outOfBreath(game: Game, { spokeAt = 0 }: Player): CommandResult | undefined {
  const wait = spokeAt + cooldownMs - game.clock();
  return wait > 0 ? refuse('รอสักครู่ก่อนส่งข้อความถัดไป', { retryAfterMs: wait }) : undefined;
}

/** A new message in a player's name. */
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
