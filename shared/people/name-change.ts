import { BANGKOK_OFFSET_MS, thaiDate } from '../economy/thai-day.ts';
import { maskProfanity } from './profanity.ts';

/** A name change costs a ticket, which is limited, or diamonds at any time. */
export const NAME_CHANGE = Object.freeze({ item: 'nameChangeTicket', gold: 10_000, diamonds: 100, monthlyLimit: 1 });

export const PLAYER_NAME_MAX_LENGTH = 12;
/** Whatever is longer is no name, and isn't worked on: normalising half a megabyte takes half a minute. */
export const LONGEST_TYPED_NAME = 200;
const PLAYER_NAME_HELP = `ชื่อแสดงผลต้องยาว 1–${PLAYER_NAME_MAX_LENGTH} ตัวอักษร ใช้ตัวอักษร ตัวเลข เว้นวรรค . _ หรือ -`;

const UNSEEN_HELP = 'ชื่อนี้มีตัวอักษรที่มองไม่เห็น กรุณาลบชื่อแล้วพิมพ์ใหม่';

/** Characters that draw nothing: fillers, joiners, selectors, and the blank ones of Braille and of old scripts. */
const UNSEEN = /[\u{16fe4}\p{Default_Ignorable_Code_Point}\u2800\u{13441}\u{13442}\u{1d159}]/gu;

/** Whether a name could pass for another one, or for none. */
export const hasUnseen = (name: string): boolean => name.search(UNSEEN) >= 0;

/** For comparing names as they are read. Thai has two vowels that look the same when typed as two letters each. */
export const asRead = (name: string): string =>
  name
    .replace(UNSEEN, '')
    .replace(/แ|เเ/g, '\0ae')
    .replace(/ํ([่-๋]?)า|([่-๋]?)ำ/g, '$1$2\0am');

/** Length in code points after normalisation, so that all scripts are treated alike. */
export const playerNameLength = (value: unknown): number => [...String(value ?? '').normalize('NFC')].length;

/** The name in the form that is saved; undefined if it isn't allowed. */
export function normalizedPlayerName(value: unknown): string | undefined {
  if (typeof value !== 'string' || value.length > LONGEST_TYPED_NAME) return undefined;
  const name = value.normalize('NFC').trim().replace(/ +/g, ' ');
  const allowed =
    playerNameLength(name) <= PLAYER_NAME_MAX_LENGTH &&
    /^[\p{L}\p{M}\p{N} _.-]+$/u.test(name) &&
    /[\p{L}\p{N}]/u.test(name) &&
    !hasUnseen(name);
  return allowed ? maskProfanity(name, { name: true }) : undefined;
}

/** What a player has to change in a name that isn't allowed. */
export const playerNameHelp = (value: unknown): string =>
  normalizedPlayerName(String(value).replace(UNSEEN, '')) ? UNSEEN_HELP : PLAYER_NAME_HELP;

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
