import { identityOf, wordsOf } from './same.ts';

/**
 * A press is meant for what stood under the hand when it began. Panels are drawn anew while people press, so each press
 * is held against that, and the second half of a double one against the first: nobody has read anything new by then.
 */

/**
 * From the start of one press to that of the next. Bounces, double clicks and double taps come within 250 ms, and nobody
 * sees, reads and presses in less. Whoever presses on steadily is slower, or on a control that stays the same.
 */
const DOUBLE_MS = 250;
/** How far a hand strays between the two: a mouse hardly moves, a fingertip rolls. */
const SAME_PLACE = { mouse: 8, touch: 24 };
/** A click follows the release of its press, on a touch screen after a while. */
export const RELEASE_MS = 70;

const CONTROL = 'button, a[href], summary, label, input, select, textarea, [role="button"]';
const WINDOW = 'dialog, [role="dialog"], .drawer, canvas';
/** Their words may change while they stay what they are. */
const NAMED = '[data-key], [id], [name]';
const OUT_OF_USE = ':disabled, [aria-disabled="true"], [aria-busy="true"]';
/** One press, one step: spends what was paid for with real money, or costs more each time. */
const ONCE = '[data-once]';

interface Aim {
  window: Element | null;
  control: string;
  /** What it says; of no matter while it is out of use, or where it has a name that stays. */
  words?: string;
}

interface Press {
  event: PointerEvent;
  aim: Aim;
  /** Whoever presses before that, at the same place, hasn't read what stands there now. */
  unread: number;
  /** It came so soon after another one that it may be the second half of it. */
  repeated: boolean;
  /** It was meant for what stood here before. */
  stray: boolean;
  landed?: boolean;
  over?: boolean;
}

let last: Press | undefined;
/** The last one that counted: one that was held back holds back no other. */
let counted: Press | undefined;
let byKey = false;

/** Whether the player's last word came by keyboard. */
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

/** Whoever asks first has the press judged; it is the same for all who hear of it. */
function judge(event: PointerEvent): Press {
  if (last?.event === event) return last;
  // Whoever has used the keyboard in between has seen what stands there now.
  const before = counted && !byKey && isNear(event, counted.event) ? counted : undefined;
  byKey = false;
  const target = event.target as Element;
  const found = aimAt(target);
  const repeated = !!before && event.timeStamp < before.unread;
  // Pressing on while the answer is awaited means what was pressed first, whatever the answer puts there.
  const waits = !!before && !!target.closest(OUT_OF_USE) && (repeated || isSame(before.aim, found));
  const aim = waits ? before.aim : found;
  const stray = repeated && !waits && (!isSame(before.aim, aim) || !!target.closest(ONCE));
  last = { event, aim, unread: event.timeStamp + DOUBLE_MS, repeated, stray };
  if (!stray) counted = last;
  return last;
}

/** Whether a press that begins is the second half of a double one. */
export const isRepeated = (event: PointerEvent): boolean => judge(event).repeated;

/** Whether a press that begins was meant for what stood here before. */
export const isStray = (event: PointerEvent): boolean => judge(event).stray;

/** What would move things on the page waits here until nobody is pressing. */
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

function land(event: MouseEvent): void {
  // Keys, scripts and screen readers press without a pointer.
  if (!last || last.landed || !event.isTrusted || !event.detail) return;
  // Some phones give the click another id than its press.
  const { pointerId } = event as PointerEvent;
  if (pointerId !== undefined && pointerId !== last.event.pointerId && !isNear(last.event, event)) return;
  // A label hands its click on to its field.
  last.landed = true;
  if (!last.stray && isSame(last.aim, aimAt(event.target as Element))) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** A slow page shows what a press has done only now. */
function settle(): void {
  if (last) last.unread = Math.max(last.unread, performance.now());
}

function hearKey(): void {
  byKey = true;
}

/** From now on a click that was meant for something else is heard by nobody on the page. Asking again changes nothing. */
export function keepAim(): void {
  window.addEventListener('keydown', hearKey, true);
  window.addEventListener('pointerdown', judge, true);
  for (const end of ['pointerup', 'pointercancel'] as const) window.addEventListener(end, release, true);
  window.addEventListener('click', land, true);
  window.addEventListener('click', settle);
}

/** Until a press has landed, all stays where it was aimed at. */
export function betweenPresses(work: () => void): void {
  if (!last || last.over) work();
  else waiting.add(work);
}
