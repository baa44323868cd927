import { BANGKOK_OFFSET_MS, thaiDate } from '../economy/thai-day.ts';
import { maskProfanity } from './profanity.ts';

/** A new name takes a ticket, or its price in diamonds at any time; only tickets are rationed. */
export const NAME_CHANGE = Object.freeze({ item: 'nameChangeTicket', gold: 10_000, diamonds: 100, monthlyLimit: 1 });

export const PLAYER_NAME_MAX_LENGTH = 12;
export const PLAYER_NAME_HELP = `ชื่อแสดงผลต้องยาว 1–${PLAYER_NAME_MAX_LENGTH} ตัวอักษร ใช้ตัวอักษร ตัวเลข เว้นวรรค . _ หรือ -`;

/** Code points, so that a name is as long in every script as it looks in Unicode's own count. */
export const playerNameLength = (value: unknown): number => [...String(value ?? '').normalize('NFC')].length;

/** The display name to keep, or nothing when it is not allowed. */
export function normalizedPlayerName(value: unknown): string | undefined {
  if (typeof value !== 'string') return undefined;
  const name = value.normalize('NFC').trim();
  const allowed =
    playerNameLength(name) <= PLAYER_NAME_MAX_LENGTH &&
    /^[\p{L}\p{M}\p{N} _.-]+$/u.test(name) &&
    /[\p{L}\p{N}]/u.test(name);
  return allowed ? maskProfanity(name, { name: true }) : undefined;
}

export interface NameChangeAllowance {
  month: string;
  remaining: number;
  resetAt: number;
}

export function nameChangeAllowance(
  player: { nameChangeMonth?: unknown } | null | undefined,
  now: number,
): NameChangeAllowance {
  const today = thaiDate(now);
  const [year, month] = [today.getUTCFullYear(), today.getUTCMonth()];
  const key = `${year}-${month + 1}`;
  return {
    month: key,
    remaining: player?.nameChangeMonth === key ? 0 : NAME_CHANGE.monthlyLimit,
    resetAt: Date.UTC(year, month + 1) - BANGKOK_OFFSET_MS,
  };
}
