import { asShown } from '../as-shown.ts';

/**
 * Decides which element is the same one after a panel was drawn again, for focus, typed text, open folds and presses.
 * Elements are identified by their attributes. If these change while the player uses the element, it needs a `data-key`
 * or an id, which then is all that counts.
 */

const THING = 'li, article, tr, details, dl > div';
const HEADING = 'h3, h4, strong, summary, dt';
const MARK = /^(name|type|href|value|data-.+)$/;

/** The text without numbers, since prices, limits and clocks change all the time. */
export const wordsOf = (element: Element): string =>
  asShown((element.getAttribute('aria-label') ?? element.textContent!).trim())
    .replace(/[\d\s]+/g, ' ')
    .trim();

const keyOf = (element: Element): string => element.getAttribute('data-key') || element.getAttribute('id') || '';

/**
 * Identifying attributes. Those without a value are left out, as they change with what is allowed; so are the values of
 * fields.
 */
const marksOf = (element: Element): string[] =>
  Array.from(element.attributes)
    .filter(({ name, value }) => value && MARK.test(name) && (name !== 'value' || element.tagName === 'BUTTON'))
    .map(({ name, value }) => `${name}=${value}`);

/** Identifies an element among its siblings. Rows are identified by their heading. */
export function nameOf(element: Element): string {
  const heading = !keyOf(element) && element.matches(THING) && element.querySelector(HEADING);
  return keyOf(element) || [...marksOf(element), heading && wordsOf(heading)].join(' ');
}

/** Identifies a control, field or fold in its panel. A fold and its summary count as one. */
export function identityOf(element: Element): string {
  if (element.matches('details > summary')) return identityOf(element.parentElement!);
  if (keyOf(element)) return keyOf(element);
  const thing = element.parentElement?.closest(THING);
  const isBare = !element.matches(THING) && marksOf(element).every((mark) => mark.startsWith('type='));
  return [element.tagName, thing && nameOf(thing), nameOf(element), isBare && wordsOf(element)].join('|');
}
