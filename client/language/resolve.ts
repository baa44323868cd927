/*
 * Decides between Thai and English: the `lang` parameter of the address wins, then the stored
 * preference, then the browser's language, and Thai when none of them settles it.
 */
import { readPreference } from '../kit/local-preferences.ts';

export type Language = 'th' | 'en';

export const isLanguage = (value: unknown): value is Language => value === 'th' || value === 'en';

export function resolveLanguage({
  search = '',
  stored,
  browser = '',
}: {
  search?: string;
  stored?: unknown;
  browser?: string;
}): Language {
  const asked = new URLSearchParams(search).get('lang');
  if (isLanguage(asked)) return asked;
  if (isLanguage(stored)) return stored;
  // Accepts `en` and `en-GB` in either case, but no longer code that merely begins with those
  // letters.
  return /^en(-|$)/i.test(browser) ? 'en' : 'th';
}

/** The language requested for this page. */
export const wantedLanguage = (): Language =>
  resolveLanguage({ search: location.search, stored: readPreference('language'), browser: navigator.language });
