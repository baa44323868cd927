import type { ActionOf, Wish, Wishes } from '../../shared/types/commands.ts';
import type { SelfState } from '../../shared/types/self.ts';
import { type Attempt, rememberUnanswered } from '../kit/loading/unanswered.ts';

/** Whoever presses again because the answer to a purchase got lost pays only once. */

/**
 * Commands that cost something, each with the fields that follow the state: as soon as the first press is booked, the
 * same button sends something else there.
 */
const COSTLY: { readonly [Type in Wish]?: readonly (keyof Wishes[Type])[] } = {
  service: ['warehouseRevision'],
  vehicle: [],
  fishing: [],
  warehouse: ['revision'],
  group: [],
  groupStorage: ['revision'],
  expansionCommunity: ['revision', 'amount'],
  dye: [],
};

type Several = 'service' | 'vehicle' | 'fishing' | 'warehouse' | 'group' | 'expansionCommunity';

/**
 * Actions of these that are free, or paid only when they are done. The world or others may undo them at any time, so
 * the next press is meant anew.
 */
const FREE: ReadonlySet<unknown> = new Set<ActionOf<Several>>([
  ...(['rest', 'meal', 'freeMeal', 'train', 'floor', 'mount', 'use', 'cast', 'work', 'depositAll'] as const),
  ...(['invite', 'accept', 'decline', 'apply', 'kick', 'transfer'] as const),
]);

const attempt = rememberUnanswered();

/** Gives a command its id. Messages, which bring their own, are none of these. */
export function attemptAt(
  { id, craftReadyAt }: SelfState,
  type: Wish,
  data: Readonly<Record<string, unknown>>,
): Attempt {
  const changing: readonly string[] | undefined = COSTLY[type];
  if (!changing || data.id !== undefined) return { id: crypto.randomUUID(), again: false, lost() {} };
  const meant = Object.entries(data).filter(([field]) => !changing.includes(field));
  // Nothing in a craft tells it from the next, but the page sees when the bench was at work.
  const seen = data.action === 'craft' && craftReadyAt;
  const next = attempt(JSON.stringify([id, type, meant, seen]));
  return FREE.has(data.action) ? { ...next, lost() {} } : next;
}
