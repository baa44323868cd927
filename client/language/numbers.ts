import { grouped } from '../../shared/kit/numbers.ts';
import { getLocale } from './i18n.ts';

const formats = new Map<string, Intl.NumberFormat>();

/** Formats a number for the player's language; anything else counts as 0. */
export function figure(value: unknown, digits = 1): string {
  // Most are whole, and both languages write those alike.
  if (Number.isSafeInteger(value)) return grouped(value as number);
  const locale = getLocale();
  const key = locale + digits;
  let format = formats.get(key);
  if (!format) formats.set(key, (format = new Intl.NumberFormat(locale, { maximumFractionDigits: digits })));
  const amount = Number(value);
  return format.format(Number.isFinite(amount) ? amount : 0);
}

/** Formats a number with all decimals: prices, quantities, ranges. */
export const amount = (value: unknown): string => figure(value, 3);

/** Formats a fraction of 1 as a percentage. */
export const percent = (share: unknown): string => `${figure((Number(share) || 0) * 100, 2)}%`;
