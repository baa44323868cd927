/**
 * Marks a player's own words within a sentence, so that they are never translated. The two marks are invisible and are
 * removed when the sentence is shown.
 */
const OPENS = '\u2068';
const CLOSES = '\u2069';
const WORDS = /\u2068([^\u2069]*)\u2069/g;
/** Placeholders for these words while the sentence is translated: characters that no text contains. */
const PLACES = 0xe000;
const PLACE = /[\ue000-\uf8ff]/g;

export const asWritten = (words: unknown): string =>
  OPENS + String(words ?? '').replace(/[\u2068\u2069\ue000-\uf8ff]/g, '') + CLOSES;

/** Applies `work` to a text without players' words, then puts them back. */
export function besidesWritten(text: string, work: (text: string) => string): string {
  if (!text.includes(OPENS)) return work(text);
  const words: string[] = [];
  const rest = text.replace(WORDS, (_, written: string) => String.fromCharCode(PLACES + words.push(written) - 1));
  return work(rest).replace(PLACE, (place) => words[place.charCodeAt(0) - PLACES] ?? place);
}
