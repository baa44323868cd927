import { fingerDown, fingerMoved, fingerUp, TAP_SLIP } from './fingers.ts';
import { followKey, isHeldKey, pressesByKey } from './held-keys.ts';
import { identityOf, wordsOf } from '../drawing/same.ts';

/**
 * Protects against clicks on the wrong thing. Panels may be drawn again while somebody clicks, and the second click of
 * a double click may hit a button that has just appeared. Such clicks are ignored. Where the browser sends no click, as
 * for one of several fingers or after a long press, it is made here and judged like any other.
 */

/**
 * Two presses within this time may be a double click, as nobody can read and react in less. Deliberate presses in a row
 * are slower, or stay on the same control.
 */
const DOUBLE_MS = 250;
/** With diamonds at stake, two presses are one purchase for as long as systems take them for a double click. */
const PURCHASE_MS = 500;
/** Pixels between the two presses of a double click; fingers are less exact. */
const SAME_PLACE = { mouse: 8, touch: 24 };
/** Time from the release of a press to its click event, which comes late on touch screens. */
export const RELEASE_MS = 70;
/** Browsers call it a tap, and send a click, if a finger neither stays longer nor slides farther. */
const TAP = { ms: 300, slip: TAP_SLIP };
/** In a panel, a finger that lies on a button for longer doesn't press it. */
const LONGEST_MS = 1000;

const CONTROL = 'button, a[href], summary, label, input, select, textarea, [role="button"]';
const PANEL = 'dialog, [role="dialog"], .drawer';
const WINDOW = `${PANEL}, canvas`;
/** Controls that are the same even if their text changes, such as menu buttons that count what is new. */
const NAMED = '[data-key], [id], [name], [data-panel]';
const OUT_OF_USE = ':disabled, [aria-disabled="true"], [aria-busy="true"]';
/**
 * Controls where the second press of a double click must never count, since they spend diamonds or much gold, or cost
 * more each time: `data-once="diamonds"` or `"gold"`.
 */
const ONCE = '[data-once]';
const DIAMONDS = '[data-once="diamonds"]';

interface Aim {
  window: Element | null;
  control: string;
  /** The control's text, unless it is disabled or identified by a key. */
  words?: string;
}

interface Press {
  aim: Aim;
  /** It may be the second press of a double click. */
  repeated: boolean;
  /** It was meant for something that was here before. */
  stray: boolean;
  /** The control was waiting for an answer when it began. */
  early: boolean;
  landed?: boolean;
}

interface KeyPress extends Press {
  event: KeyboardEvent;
}

interface HandPress extends Press {
  event: PointerEvent;
  /** Until this time a press at the same place counts as a double click. */
  unread: number;
  lift?: PointerEvent;
  /** The browser took it for a long press, and sends no click. */
  long?: boolean;
  /** Several fingers spread or swiped, and this was one of them. */
  swept?: boolean;
  /** The click that was made here, as the browser had sent none. */
  made?: MouseEvent;
  over?: boolean;
}

let last: HandPress | undefined;
let lastByKey: KeyPress | undefined;
let byKey = false;
/** The latest presses, newest first. On slow devices several may begin before the click of the first one comes. */
let begun: HandPress[] = [];
const KEPT = 8;
/** The press whose click is being answered. */
let answered: Press | undefined;
/** The press whose click is being made. */
let making: HandPress | undefined;

/** Whether a click is the player's own, and no script's. */
export const isOwn = (click: Event): boolean => click.isTrusted || click === making?.made;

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

const distance = (one: MouseEvent, other: MouseEvent): number =>
  Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY);

const isNear = (one: PointerEvent, other: MouseEvent): boolean =>
  distance(one, other) <= (one.pointerType === 'mouse' ? SAME_PLACE.mouse : SAME_PLACE.touch);

const isTap = (press: PointerEvent, lift: PointerEvent): boolean =>
  lift.timeStamp - press.timeStamp <= TAP.ms && distance(press, lift) <= TAP.slip;

/** The buttons around the city, which are pressed in a fight, and where nothing is bought. */
const isOnHud = (target: Element): boolean => !!target.closest('.game-shell') && !target.closest(PANEL);

/** The party's window stands among them and spends keys. What the leader presses there while steering costs nothing. */
const SPENDING = '.dungeon-sheet :not([data-route], [data-fold])';

/** The press of which another one may be the second half. Ignored presses don't affect later ones. */
function before(event: PointerEvent, aim: Aim, once: boolean): HandPress | undefined {
  // After using the keyboard the player knows what is shown now.
  if (byKey) return undefined;
  // Nobody pays twice by drumming on a button: there each press has to stand apart from the one before it.
  return begun.find((press) => isNear(press.event, event) && (!press.stray || (once && isSame(press.aim, aim))));
}

/** Judges a press once; later calls for the same event get the same result. */
function judge(event: PointerEvent): HandPress {
  if (last?.event === event) return last;
  // An open list swallows the release of the press that opened it.
  for (const press of begun) if (press.event.pointerId === event.pointerId) press.over = true;
  const target = event.target as Element;
  const found = aimAt(target);
  const once = !!target.closest(ONCE);
  const early = !!target.closest(OUT_OF_USE);
  const first = before(event, found, once);
  byKey = false;
  const paid = first && target.closest(DIAMONDS) ? first.event.timeStamp + PURCHASE_MS : 0;
  const repeated = !!first && event.timeStamp < Math.max(first.unread, paid);
  // Presses on a button that waits for its answer belong to the first press, whatever is shown afterwards.
  const waits = !!first && early && (repeated || isSame(first.aim, found));
  const aim = waits ? first.aim : found;
  const stray = repeated && !waits && (!isSame(first.aim, aim) || once);
  last = { event, aim, unread: event.timeStamp + DOUBLE_MS, repeated, stray, early };
  begun = [last, ...begun].slice(0, KEPT);
  return last;
}

/**
 * Keys are pressed on purpose, again and again; only diamonds aren't spent twice in half a second, neither on the same
 * thing nor on a dearer one to which the focus has moved on.
 */
function judgeKey(event: KeyboardEvent): KeyPress {
  const target = event.target as Element;
  const again = !!lastByKey && event.timeStamp < lastByKey.event.timeStamp + PURCHASE_MS;
  const stray = again && [target, lastByKey!.event.target as Element].every((one) => one.closest(DIAMONDS));
  return { event, aim: aimAt(target), repeated: false, stray, early: !!target.closest(OUT_OF_USE) };
}

/** Whether a press may be the second one of a double click. */
export const isRepeated = (event: PointerEvent): boolean => judge(event).repeated;

/**
 * Whether the press that is being answered may be the second one of a double click, or began while the button still
 * waited for an answer.
 */
export const isDouble = (): boolean => !!answered && (answered.repeated || answered.early);

/** Whether a press must be ignored, as it was meant for something that was here before. */
export const isStray = (event: PointerEvent): boolean => judge(event).stray;

/** Changes of the layout that wait until nobody is pressing. */
const waiting = new Set<() => void>();

/** Whether a control is being pressed; a finger that steers on the ground is none. */
export const isPressing = (): boolean => begun.some(({ aim, over }) => aim.control && !over);

const isBetween = (): boolean => (!last || !!last.over) && !isPressing();

/** Runs `work` now, or after the current press, so that nothing moves under the player's finger. */
export function betweenPresses(work: () => void): void {
  if (isBetween()) work();
  else waiting.add(work);
}

function begin(event: PointerEvent): void {
  judge(event);
  fingerDown(event);
}

function release(event: PointerEvent): void {
  const press = begun.find((one) => one.event.pointerId === event.pointerId && !one.over);
  const { alone = true, swept = false } = fingerUp(event) ?? {};
  if (!press) return;
  press.lift = event;
  press.swept = swept;
  // A gesture that takes the finger for itself, such as zooming, says so by now, and a tap has had its click.
  if (event.type === 'pointerup' && event.pointerType === 'touch')
    setTimeout(() => makeClick(press, event, !alone), alone ? RELEASE_MS : 0);
  setTimeout(() => {
    press.over = true;
    if (!isBetween()) return;
    for (const work of waiting) work();
    waiting.clear();
  }, RELEASE_MS);
}

/** Clicks where a finger was lifted, if the browser hasn't done so and had no better reason than how it was pressed. */
function makeClick(press: HandPress, lift: PointerEvent, crowded: boolean): void {
  if (press.landed || press.event.defaultPrevented || lift.defaultPrevented) return;
  const { clientX, clientY, screenX, screenY } = lift;
  const target = document.elementFromPoint(clientX, clientY);
  const control = target?.closest<HTMLElement>(CONTROL);
  if (!target || !control || control.matches(':disabled') || !isSame(press.aim, aimAt(target))) return;
  // A link that is held has the browser's menu.
  if (!crowded && control.matches('a[href]')) return;
  if (press.swept && (!isOnHud(control) || control.matches(SPENDING))) return;
  const counts = crowded || press.long;
  if (isOnHud(control) ? !counts && isTap(press.event, lift) : !counts || !isNear(press.event, lift)) return;
  const place = { clientX, clientY, screenX, screenY, view: window };
  press.made = new MouseEvent('click', { ...place, detail: 1, bubbles: true, cancelable: true, composed: true });
  control.focus({ preventScroll: true });
  making = press;
  const accepted = target.dispatchEvent(press.made);
  making = undefined;
  if (accepted && control instanceof HTMLSelectElement) openList(control);
}

/** A list doesn't open by a click from a script, and not every browser lets it be opened otherwise. */
function openList(list: HTMLSelectElement): void {
  try {
    list.showPicker();
  } catch {
    // The list has the focus, and opens with the next press.
  }
}

/** The press that a click belongs to: the newest one that began before it. */
function pressOf(click: MouseEvent): HandPress | undefined {
  const earlier = begun.filter(({ event }) => event.timeStamp <= click.timeStamp);
  const { pointerId } = click as PointerEvent;
  // Some phones use another pointer id for the click.
  return (
    earlier.find(({ event }) => event.pointerId === pointerId) ?? earlier.find(({ event }) => isNear(event, click))
  );
}

function land(event: MouseEvent): void {
  // Clicks by scripts and screen readers come without a press.
  const press = making ?? (event.isTrusted ? (event.detail ? pressOf(event) : lastByKey) : undefined);
  answered = press;
  if (!press) return;
  // Clicking a label causes a second click event on its field, which must pass.
  if (press.landed ? !making && (press as HandPress).made : isMissed(press, event.target as Element)) {
    event.preventDefault();
    event.stopImmediatePropagation();
  }
  press.landed = true;
}

function isMissed(press: Press, target: Element): boolean {
  const same = isSame(press.aim, aimAt(target));
  const late = press.early && !!target.closest(ONCE) && !target.closest(OUT_OF_USE);
  // Enter in a field presses the button of its form.
  if (press === lastByKey) return same && (press.stray || late);
  return !same || press.stray || late || isTooLong(press as HandPress, target);
}

const isTooLong = ({ event, lift }: HandPress, target: Element): boolean =>
  lift?.pointerType === 'touch' && lift.timeStamp - event.timeStamp > LONGEST_MS && !isOnHud(target);

/** On slow devices the result of the click appears only now, so the time for reading it starts now. */
function settle(): void {
  if (last) last.unread = Math.max(last.unread, performance.now());
}

function hearKey(event: KeyboardEvent): void {
  followKey(event);
  if (event.type === 'keydown') byKey = true;
  if (isHeldKey(event)) {
    event.preventDefault();
    // The game's keys listen for their release.
    if (event.type !== 'keyup') event.stopImmediatePropagation();
  } else if (event.type === 'keydown' && pressesByKey(event)) lastByKey = judgeKey(event);
}

/** Starts ignoring clicks that were meant for something else. May be called repeatedly. */
export function keepAim(): void {
  for (const type of ['keydown', 'keypress', 'keyup'] as const) window.addEventListener(type, hearKey, true);
  for (const type of ['blur', 'pointerdown', 'contextmenu']) window.addEventListener(type, followKey);
  window.addEventListener('pointerdown', begin, true);
  window.addEventListener('pointermove', fingerMoved, true);
  for (const end of ['pointerup', 'pointercancel'] as const) window.addEventListener(end, release, true);
  window.addEventListener('contextmenu', () => last && (last.long = true), true);
  window.addEventListener('click', land, true);
  window.addEventListener('click', settle);
}
