import type { EnglishRow } from './english.ts';

/** A run of Thai letters; sentences have spaces only between such phrases. */
const PHRASE = /[\u0E00-\u0E7F]+/g;
/** The same with values in it. */
const JOINT = /[\u0E00-\u0E7F_]+/g;
const VALUE = /\{[#~]?\d+\}/g;
/** Tells apart what is one word in Thai and two in English; the page never shows it. */
const SENSE = / \([^()]*\)$/;

/**
 * Rows whose Thai stands nowhere in the code any more. Pages put many texts together from others, so a row is kept while
 * each of its phrases stands somewhere, be it as a word in a phrase with a value: "สี{0}".
 */
export function staleRows(rows: readonly EnglishRow[], texts: readonly string[]): EnglishRow[] {
  const words = new Set(texts);
  const phrases = new Set(texts.flatMap((text) => text.match(PHRASE) ?? []));
  const joints = new Set(texts.flatMap((text) => text.replace(VALUE, '_').match(JOINT) ?? []));
  const patterns = [...joints]
    .filter((joint) => /_/.test(joint) && /[^_]/.test(joint))
    .map((joint) => new RegExp(`^${joint.replace(/_+/g, '(.+)')}$`));
  const isJoined = (phrase: string): boolean =>
    patterns.some((pattern) =>
      pattern
        .exec(phrase)
        ?.slice(1)
        .every((word) => words.has(word)),
    );
  const stands = (phrase: string): boolean => phrases.has(phrase) || isJoined(phrase);
  return rows.filter(({ thai }) => !(thai.replace(SENSE, '').match(PHRASE) ?? []).every(stands));
}
