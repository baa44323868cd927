const PLAIN = /^[\x20-\x7e\u0e00-\u0e7f]*$/;
const WITH_MARKS = /[^][\u0e31\u0e33-\u0e3a\u0e47-\u0e4e]*/g;

let segmenter: Intl.Segmenter | undefined;

/**
 * A text in pieces that may be parted: a Thai letter keeps its vowel and tone marks. A browser takes tens of milliseconds
 * to learn the rules of all scripts: Thai and English do without.
 */
export function graphemes(text: string): string[] {
  if (PLAIN.test(text)) return text.match(WITH_MARKS) ?? [];
  if (!('Segmenter' in Intl)) return [...text];
  segmenter ??= new Intl.Segmenter('th', { granularity: 'grapheme' });
  return Array.from(segmenter.segment(text), ({ segment }) => segment);
}
