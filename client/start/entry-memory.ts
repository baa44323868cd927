import { DAY_MS } from '../../shared/economy/thai-day.ts';
/** Remembers who entered the game from this device. For a day it then starts without asking. */

export const ENTRY_MEMORY_MS = DAY_MS;
const KEY = 'vesperun:entry-memory:v1';

export interface EntryMemory {
  username: string;
  playerId: string;
  channel: 1 | 2;
  at: number;
}

export interface EntryList {
  username: string;
  characters: { id: string }[];
}

const onDevice = (): Storage | undefined => {
  try {
    return localStorage;
  } catch {
    return undefined;
  }
};

/** Whether somebody is remembered at all, before the server has said who is signed in. */
export const hasEntryMemory = (storage = onDevice()): boolean => Boolean(storage?.getItem(KEY));

export function readEntryMemory(list: EntryList, storage = onDevice(), now = Date.now()): EntryMemory | undefined {
  try {
    const memory = JSON.parse(storage?.getItem(KEY) ?? 'null') as EntryMemory | null;
    if (!memory || memory.username !== list.username) return undefined;
    if (!list.characters.some(({ id }) => id === memory.playerId)) return undefined;
    if (memory.channel !== 1 && memory.channel !== 2) return undefined;
    const age = now - memory.at;
    return Number.isFinite(memory.at) && age >= 0 && age < ENTRY_MEMORY_MS ? memory : undefined;
  } catch {
    return undefined;
  }
}

export function rememberEntry(
  username: string,
  playerId: string,
  channel: number,
  storage = onDevice(),
  now = Date.now(),
): void {
  try {
    storage?.setItem(KEY, JSON.stringify({ username, playerId, channel, at: now }));
  } catch {
    // Without storage the next visit asks again.
  }
}
