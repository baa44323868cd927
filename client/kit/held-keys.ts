/** Tells whether a key presses something: once, however long it is held down, and only what had the focus before. */

const KEYS = ['Enter', ' '];
const CONTROL = 'button, a[href], summary, input, select, [role="button"]';
/** Here a space is a letter. */
const WRITTEN = 'input:not([type="button"], [type="checkbox"], [type="radio"], [type="submit"], [type="reset"])';

/** Where the last key went down. */
let began: EventTarget | null = null;
let lift = (): void => {};
let lifted: Promise<void> | undefined;

/**
 * Hears of every key, and of presses, menus and the page's loss of the keyboard. A key that the player still holds goes
 * on repeating; of one that was let go in an open list or another window, nothing else tells.
 */
export function followKey(event: Event): void {
  const { type, key, repeat, target } = event as KeyboardEvent;
  const presses = KEYS.includes(key);
  if (type === 'keydown' && presses) {
    if (!repeat) began = target;
    lifted ??= new Promise((resolve) => (lift = resolve));
  } else if (type === 'keyup' ? presses : type !== 'keypress') {
    lift();
    lifted = undefined;
  }
}

/** Resolves as soon as no key is held that would press something. */
export const keyLifted = async (): Promise<void> => lifted;

/** Whether a key event would press a control. */
export const pressesByKey = ({ key, target }: KeyboardEvent): boolean =>
  KEYS.includes(key) &&
  !!(target as Element).closest?.(CONTROL) &&
  !(key === ' ' && (target as Element).matches(WRITTEN));

/** Whether it would do so only because the key is still held, be it in repetition or since before the focus came. */
export const isHeldKey = (event: KeyboardEvent): boolean =>
  pressesByKey(event) && (event.repeat || event.target !== began);
