import { amount } from '../../../language/numbers.ts';
import type { MarketPrice } from '../../../../shared/types/market.ts';
import { getLocale } from '../../../language/i18n.ts';

/** Formats prices and times for the market and other panels. */

export const localTime = (at: number): string =>
  new Date(at).toLocaleString(getLocale(), {
    day: 'numeric',
    month: 'numeric',
    year: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  });

export const unitWord = (currency?: string): string => (currency === 'diamonds' ? 'เพชร' : 'ทอง');

/** A price in gold, diamonds or both; zero amounts are left out. */
export const pairText = (gold: number, diamonds = 0): string =>
  [gold && `${amount(gold)} ทอง`, diamonds && `${amount(diamonds)} เพชร`].filter(Boolean).join(' + ');

export const priceText = ({ price, diamondPrice, currency }: MarketPrice): string =>
  currency === 'mixed' ? pairText(price, diamondPrice) : `${amount(price)} ${unitWord(currency)}`;
