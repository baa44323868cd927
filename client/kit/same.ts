import { asShown } from './as-shown.ts';

/**
 * Who is who once a panel has been drawn anew: for the focus, for typed words, for open folds, and for a hand that is
 * pressing. An element is the same one as long as its marks are. Where those change under the hand, its panel gives it a
 * `data-key`, or an id, and then nothing else counts.
 */

const THING = 'li, article, tr, details, dl > div';
const HEADING = 'h3, h4, strong, summary, dt';
const MARK = /^(name|type|href|value|data-.+)$/;

/** Figures don't count: prices, limits and clocks go on under the hand. */
export const wordsOf = (element: Element): string =>
  asShown((element.getAttribute('aria-label') ?? element.textContent!).trim()).replace(/[\d\s]+/g, ' ');

const keyOf = (element: Element): string => element.getAttribute('data-key') || element.getAttribute('id') || '';

/** Marks without a value come and go with what is allowed; what a field holds is the player's. */
const marksOf = (element: Element): string[] =>
  Array.from(element.attributes)
    .filter(({ name, value }) => value && MARK.test(name) && (name !== 'value' || element.tagName === 'BUTTON'))
    .map(({ name, value }) => `${name}=${value}`);

/** What tells an element from its neighbours. A row is called what its heading says. */
export function nameOf(element: Element): string {
  const heading = !keyOf(element) && element.matches(THING) && element.querySelector(HEADING);
  return keyOf(element) || [...marksOf(element), heading && wordsOf(heading)].join(' ');
}

/** What tells a control, a field or a fold from all others in its panel. A fold and its summary are one. */
export function identityOf(element: Element): string {
  if (element.matches('details > summary')) return identityOf(element.parentElement!);
  if (keyOf(element)) return keyOf(element);
  const thing = element.parentElement?.closest(THING);
  const isBare = !element.matches(THING) && marksOf(element).every((mark) => mark.startsWith('type='));
  return [element.tagName, thing && nameOf(thing), nameOf(element), isBare && wordsOf(element)].join('|');
}
