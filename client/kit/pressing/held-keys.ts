/**
 * Tells whether a key presses something: once, however long it is held down, and only what had the focus before. What
 * comes while somebody strikes, key after key, waits for a pause.
 */

const KEYS = ['Enter', ' '];
const CONTROL = 'button, a[href], summary, input, select, [role="button"]';
/** Here a space is a letter. */
const WRITTEN = 'input:not([type="button"], [type="checkbox"], [type="radio"], [type="submit"], [type="reset"])';

/** Whoever reads a question leaves the keys alone for that long. */
const PAUSE_MS = 500;
/** After such a pause a key is no longer meant for the fight, and after the longest time in any case. */
const FIGHT_MS = { pause: 1500, most: 4000 };

/** Where the last key went down, unless it came too soon. */
let began: EventTarget | null = null;
/** What has come unasked, until a key counts there, when it came, and since when no key was pressed. */
let unasked: Element | undefined;
let cameAt = 0;
let quietSince = 0;
let lift = (): void => {};
let lifted: Promise<void> | undefined;

/**
 * Hears of every key, and of presses, menus and the page's loss of the keyboard. A key that the player still holds goes
 * on repeating; of one that was let go in an open list or another window, nothing else tells.
 */
export function followKey(event: Event): void {
  const { type, key, repeat, target, timeStamp } = event as KeyboardEvent;
  const presses = KEYS.includes(key);
  if (type === 'keydown' && presses) {
    if (!repeat) began = isHasty(event) ? null : target;
    lifted ??= new Promise((resolve) => (lift = resolve));
  } else if (type === 'keyup' ? presses : type !== 'keypress') {
    lift();
    lifted = undefined;
  }
  if (presses) quietSince = timeStamp;
}

/** For a window, or a button, that comes while somebody may be striking: no key presses it before a pause. */
export function awaitPause(window: Element): void {
  unasked = window;
  cameAt = performance.now();
}

function isHasty({ target, timeStamp }: Event): boolean {
  if (!unasked?.contains(target as Node)) return false;
  const fought = Math.min(quietSince + FIGHT_MS.pause, cameAt + FIGHT_MS.most);
  if (timeStamp < Math.max(fought, cameAt + PAUSE_MS)) return true;
  unasked = undefined;
  return false;
}

/** Resolves as soon as no key is held that would press something. */
export const keyLifted = async (): Promise<void> => lifted;

/** Whether a key event would press a control. */
export const pressesByKey = ({ key, target }: KeyboardEvent): boolean =>
  KEYS.includes(key) &&
  !!(target as Element).closest?.(CONTROL) &&
  !(key === ' ' && (target as Element).matches(WRITTEN));

/**
 * Whether it would do so only because the key is still held, be it in repetition or since before the focus came, or
 * because it was meant for the fight.
 */
export const isHeldKey = (event: KeyboardEvent): boolean =>
  pressesByKey(event) && (event.repeat || event.target !== began);
