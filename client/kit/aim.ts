import { identityOf, wordsOf } from './same.ts';

/**
 * Protects against clicks on the wrong thing. Panels may be drawn again while somebody clicks, and the second click of
 * a double click may hit a button that has just appeared. Such clicks are ignored.
 */

/**
 * Two presses within this time may be a double click, as nobody can read and react in less. Deliberate presses in a row
 * are slower, or stay on the same control.
 */
const DOUBLE_MS = 250;
/** Pixels between the two presses of a double click; fingers are less exact. */
const SAME_PLACE = { mouse: 8, touch: 24 };
/** Time from the release of a press to its click event, which comes late on touch screens. */
export const RELEASE_MS = 70;

const CONTROL = 'button, a[href], summary, label, input, select, textarea, [role="button"]';
const WINDOW = 'dialog, [role="dialog"], .drawer, canvas';
/** Controls that are the same even if their text changes, such as menu buttons that count what is new. */
const NAMED = '[data-key], [id], [name], [data-panel]';
const OUT_OF_USE = ':disabled, [aria-disabled="true"], [aria-busy="true"]';
/**
 * Controls where the second press of a double click must never count, since they spend diamonds or much gold, or cost
 * more each time.
 */
const ONCE = '[data-once]';

interface Aim {
  window: Element | null;
  control: string;
  /** The control's text, unless it is disabled or identified by a key. */
  words?: string;
}

interface Press {
  event: PointerEvent;
  aim: Aim;
  /** Until this time a press at the same place counts as a double click. */
  unread: number;
  /** It may be the second press of a double click. */
  repeated: boolean;
  /** It was meant for something that was here before. */
  stray: boolean;
  landed?: boolean;
  over?: boolean;
}

let last: Press | undefined;
/** The last press that wasn't ignored. Ignored ones don't affect later presses. */
let counted: Press | undefined;
let byKey = false;
/** The latest presses, newest first. On slow devices several may begin before the click of the first one comes. */
let begun: Press[] = [];
const KEPT = 8;
/** The press whose click is being answered. */
let answered: Press | undefined;

/** Whether the player used the keyboard last. */
export const isByKey = (): boolean => byKey;

function aimAt(target: Element): Aim {
  const [window, control] = [target.closest(WINDOW), target.closest(CONTROL)];
  if (!control) return { window, control: '' };
  const words = control.matches(NAMED) || control.matches(OUT_OF_USE) ? undefined : wordsOf(control);
  return { window, control: identityOf(control), words };
}

const isSame = (one: Aim, other: Aim): boolean =>
  one.window === other.window &&
  one.control === other.control &&
  (one.words === undefined || other.words === undefined || one.words === other.words);

function isNear(one: PointerEvent, other: MouseEvent): boolean {
  const reach = one.pointerType === 'mouse' ? SAME_PLACE.mouse : SAME_PLACE.touch;
  return Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY) <= reach;
}

/** Judges a press once; later calls for the same event get the same result. */
function judge(event: PointerEvent): Press {
  if (last?.event === event) return last;
  const target = event.target as Element;
  const found = aimAt(target);
  const once = !!target.closest(ONCE);
  // Nobody pays twice by drumming on a button: there each press has to stand apart from the one before it.
  const earlier = once && last && isSame(last.aim, found) ? last : counted;
  // After using the keyboard the player knows what is shown now.
  const before = earlier && !byKey && isNear(event, earlier.event) ? earlier : undefined;
  byKey = false;
  const repeated = !!before && event.timeStamp < before.unread;
  // Presses on a button that waits for its answer belong to the first press, whatever is shown afterwards.
  const waits = !!before && !!target.closest(OUT_OF_USE) && (repeated || isSame(before.aim, found));
  const aim = waits ? before.aim : found;
  const stray = repeated && !waits && (!isSame(before.aim, aim) || once);
  last = { event, aim, unread: event.timeStamp + DOUBLE_MS, repeated, stray };
  if (!stray) counted = last;
  begun = [last, ...begun].slice(0, KEPT);
  return last;
}

/** Whether a press may be the second one of a double click. */
export const isRepeated = (event: PointerEvent): boolean => judge(event).repeated;

/** Whether the press that is being answered may be the second one of a double click. */
export const isDouble = (): boolean => !!answered?.repeated;

/** Whether a press must be ignored, as it was meant for something that was here before. */
export const isStray = (event: PointerEvent): boolean => judge(event).stray;

/** Changes of the layout that wait until nobody is pressing. */
const waiting = new Set<() => void>();

function release({ pointerId }: PointerEvent): void {
  const press = last;
  if (pointerId !== press?.event.pointerId) return;
  setTimeout(() => {
    press.over = true;
    if (press !== last) return;
    for (const work of waiting) work();
    waiting.clear();
  }, RELEASE_MS);
}

/** The press that a click belongs to: the newest one that began before it. */
function pressOf(click: MouseEvent): Press | undefined {
  const earlier = begun.filter(({ event }) => event.timeStamp <= click.timeStamp);
  const { pointerId } = click as PointerEvent;
  // Some phones use another pointer id for the click.
  return (
    earlier.find(({ event }) => event.pointerId === pointerId) ?? earlier.find(({ event }) => isNear(event, click))
  );
}

function land(event: MouseEvent): void {
  // Clicks by keyboard, scripts and screen readers come without a pointer press.
  const press = event.isTrusted && event.detail ? pressOf(event) : undefined;
  answered = press;
  // Clicking a label causes a second click event on its field, which must pass.
  if (!press || press.landed) return;
  press.landed = true;
  if (!press.stray && isSame(press.aim, aimAt(event.target as Element))) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** On slow devices the result of the click appears only now, so the time for reading it starts now. */
function settle(): void {
  if (last) last.unread = Math.max(last.unread, performance.now());
}

function hearKey(): void {
  byKey = true;
}

/** Starts ignoring clicks that were meant for something else. May be called repeatedly. */
export function keepAim(): void {
  window.addEventListener('keydown', hearKey, true);
  window.addEventListener('pointerdown', judge, true);
  for (const end of ['pointerup', 'pointercancel'] as const) window.addEventListener(end, release, true);
  window.addEventListener('click', land, true);
  window.addEventListener('click', settle);
}

/** Whether a control is being pressed; a finger that steers on the ground is none. */
export const isPressing = (): boolean => !!last?.aim.control && !last.over;

/** Runs `work` now, or after the current press, so that nothing moves under the player's finger. */
export function betweenPresses(work: () => void): void {
  if (!last || last.over) work();
  else waiting.add(work);
}
