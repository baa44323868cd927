/**
 * A player's own words inside a sentence of the game. The two signs around them show nothing and are taken off
 * when the sentence is shown: between them nothing is translated, whatever the words happen to equal.
 */
const OPENS = '\u2068';
const CLOSES = '\u2069';
const WORDS = /\u2068([^\u2069]*)\u2069/g;
/** What stands for the words while their sentence is looked up: signs that no text holds. */
const PLACES = 0xe000;
const PLACE = /[\ue000-\uf8ff]/g;

export const asWritten = (words: unknown): string =>
  OPENS + String(words ?? '').replace(/[\u2068\u2069\ue000-\uf8ff]/g, '') + CLOSES;

/** Works on a text while players' words are out of it, and puts them back. */
export function besidesWritten(text: string, work: (text: string) => string): string {
  if (!text.includes(OPENS)) return work(text);
  const words: string[] = [];
  const rest = text.replace(WORDS, (_, written: string) => String.fromCharCode(PLACES + words.push(written) - 1));
  return work(rest).replace(PLACE, (place) => words[place.charCodeAt(0) - PLACES] ?? place);
}
