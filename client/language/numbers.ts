import { grouped } from '../../shared/kit/numbers.ts';
import { getLocale } from './i18n.ts';

const formats = new Map<string, Intl.NumberFormat>();

/** Formats a number for the player's language; anything else counts as 0. */
export function figure(value: unknown, digits = 1): string {
  const amount = Number.isFinite(Number(value)) ? exact(Number(value)) : 0;
  // What needs no rounding looks alike in both languages.
  if (decimalsOf(amount) <= digits) return grouped(amount);
  const locale = getLocale();
  const key = locale + digits;
  let format = formats.get(key);
  if (!format) formats.set(key, (format = new Intl.NumberFormat(locale, { maximumFractionDigits: digits })));
  return format.format(amount);
}

/** Seven hundredths of a hundred are 7, and not 7.000000000000001. */
const exact = (value: number): number => Number(value.toPrecision(15));
const decimalsOf = (value: number): number => String(value).split('.')[1]?.length ?? 0;

/** As exact as it is told: prices, quantities, ranges. */
export const amount = (value: unknown): string => figure(value, 3);

/** Formats a fraction of 1 as a percentage. */
export const percent = (share: unknown): string => `${figure((Number(share) || 0) * 100, 2)}%`;
