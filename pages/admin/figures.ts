/*
 * Turns measured numbers, durations and times into text, and builds small pieces of markup for
 * cards and empty tables.
 */
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { getLocale } from '../../client/language/i18n.ts';

/** Formats the statistics' values. */

const HOUR = 3_600_000;

/**
 * One formatter per locale, because creating one is slow compared with using it, and a chart needs
 * a time for each dot.
 */
const clocks = new Map<string, Intl.DateTimeFormat>();

/** Date and time in Bangkok's time zone. */
export function timeOf(at: number): string {
  const locale = getLocale();
  let clock = clocks.get(locale);
  if (!clock) {
    clock = new Intl.DateTimeFormat(locale, {
      timeZone: 'Asia/Bangkok',
      hourCycle: 'h23',
      dateStyle: 'short',
      timeStyle: 'medium',
    });
    clocks.set(locale, clock);
  }
  return clock.format(at);
}

/**
 * Number.isFinite converts nothing, so undefined, NaN, infinities and strings such as '5' count as
 * not measured.
 */
export const isMeasured = (value: unknown): value is number => Number.isFinite(value);
export const measure = (value: unknown): string => (isMeasured(value) ? value.toFixed(1) : '—');
export const hours = (ms: number): string => (ms / HOUR).toFixed(2);

export const cards = (rows: readonly (readonly [label: string, value: string])[]): Markup =>
  markup`${rows.map(([label, value]) => markup`<p><small>${label}</small> <b>${value}</b></p>`)}`;

export const emptyRow = (columns: number, text: string): Markup =>
  markup`<tr><td colspan="${columns}" class="muted">${text}</td></tr>`;
