import { askFirst, entryOrder } from './asked-first.ts';
import { openEarlyStates } from './early-states.ts';
import { type EntryList, hasEntryMemory, readEntryMemory } from './entry-memory.ts';

type Characters = EntryList & { channel: { selected: number } };

async function ask<T>(path: string, order?: object): Promise<T> {
  const body = order && {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(order),
  };
  const reply = await fetch(path, { cache: 'no-store', ...body });
  if (!reply.ok) throw new Error(`${path}: ${reply.status}`);
  return (await reply.json()) as T;
}

/**
 * Whoever has played here lately returns to the city without being asked. The way there is known, so it is gone while
 * the code is checked and loaded; `mayPlay` tells when the page has passed the check.
 */
export async function goBackAhead(mayPlay: Promise<boolean>): Promise<void> {
  if (!hasEntryMemory()) return;
  for (const path of ['/api/auth/me', '/api/render-settings']) void askFirst(path, ask(path));
  const list = await askFirst('/api/entry', ask<Characters>('/api/entry'));
  const playerId = list && readEntryMemory(list)?.playerId;
  if (!playerId) return;
  const channel = list.channel.selected;
  const entered = await askFirst(entryOrder(playerId, channel), ask('/api/entry', { playerId, channel }));
  if (entered && (await mayPlay)) openEarlyStates();
}
