/*
 * Fetches the account and its characters, each through a reader wrapped by `askedAhead`.
 * `askWhoPlays` starts both early, and asks for the characters only once the account is known to
 * exist.
 */
import type { Appearance } from '../../shared/types/appearance.ts';
import { askedAhead } from '../kit/loading/asked-ahead.ts';
import { takeFirst } from '../start/asked-first.ts';
import type { AccountInfo } from './account-form.ts';

/** The player's account and characters. */

export interface EntryCharacter {
  id: string;
  name: string;
  combatLevel?: number;
  level?: number;
  appearance?: Appearance;
}

export interface EntryInfo {
  username: string;
  characters: EntryCharacter[];
  channel: { selected: 1 | 2; channels: { id: number; count: number }[]; cooldownUntil?: number };
  time: number;
}

/**
 * Uses an answer from `takeFirst` if there is one and asks the server otherwise. A failed status,
 * or a body that is empty or not JSON, throws the server's own words or else `failed`.
 */
async function read<T>(path: string, failed: string): Promise<T> {
  const known = await takeFirst<T>(path);
  if (known) return known;
  const reply = await fetch(path, { cache: 'no-store' });
  const body = await reply.json().catch(() => undefined);
  if (!reply.ok || !body) throw new Error(body?.error || failed);
  return body;
}

export const readAccount = askedAhead(() => read<AccountInfo>('/api/auth/me', 'ตรวจสอบบัญชีไม่สำเร็จ'));
export const readEntry = askedAhead(() => read<EntryInfo>('/api/entry', 'โหลดตัวละครไม่สำเร็จ'));

/** Requests both while the game is loading its art, so that the sign-in screen needn't wait. */
export async function askWhoPlays(): Promise<void> {
  if ((await readAccount.ahead())?.account) await readEntry.ahead();
}
