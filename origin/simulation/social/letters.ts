import { CHAT_RULES } from '../../../shared/people/chat.ts';
import { own } from '../../../shared/kit/own.ts';
import type { ChatMessage } from '../../../shared/types/snapshot.ts';
import type { PrivateMessage } from '../../../shared/types/social.ts';
import type { Game } from '../game.ts';
import { lasting } from './lists.ts';

/** Private messages between friends. Each side has its own copy and its own read mark. */

export type Letters = readonly PrivateMessage[];

const NOTHING: Letters = lasting([]);

const allLetters = ({ city }: Game): Record<string, Letters> => (city.letters ??= {});

export const lettersOf = (game: Game, playerId: string): Letters => lasting(own(allLetters(game), playerId) ?? NOTHING);

export function exchange(game: Game, message: ChatMessage, to: string): void {
  const from = message.sender.id;
  keep(game, from, { ...message, peerId: to, read: true });
  keep(game, to, { ...message, peerId: from, read: false });
}

/** Stores a message; if a conversation is too long, its own oldest message goes. */
function keep(game: Game, owner: string, letter: PrivateMessage): void {
  const letters = [...lettersOf(game, owner), letter];
  const talk = letters.filter(({ peerId }) => peerId === letter.peerId);
  const oldest = talk.length > CHAT_RULES.keptPrivately ? talk[0] : undefined;
  allLetters(game)[owner] = lasting(oldest ? letters.filter((held) => held !== oldest) : letters);
}

/** Marks a conversation as read up to this message. */
export function markRead(game: Game, owner: string, peerId: string, throughId: unknown): void {
  const letters = lettersOf(game, owner);
  const last = letters.findIndex(({ id }) => id === throughId);
  const isNew = (letter: PrivateMessage, i: number): boolean => i <= last && letter.peerId === peerId && !letter.read;
  if (letters.some(isNew))
    allLetters(game)[owner] = lasting(
      letters.map((letter, i) => (isNew(letter, i) ? { ...letter, read: true } : letter)),
    );
}

const counted = new WeakMap<Letters, ReadonlyMap<string, number>>();

/** Number of unread messages by writer. */
export function unreadIn(letters: Letters): ReadonlyMap<string, number> {
  const known = counted.get(letters);
  if (known) return known;
  const counts = new Map<string, number>();
  for (const { peerId, read } of letters) if (!read) counts.set(peerId, (counts.get(peerId) ?? 0) + 1);
  counted.set(letters, counts);
  return counts;
}
