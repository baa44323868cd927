/**
 * A press is meant for what stood under the hand when it began. Panels are drawn anew while people press, so each press
 * is held against that, and the second half of a double one against the first: nobody has read anything new by then.
 */

/** So soon after another press at the same place has done its work, one may be the second half of both. */
const DOUBLE_MS = 600;
/** How far a hand strays between the two: a mouse hardly moves, a fingertip rolls. */
const SAME_PLACE = { mouse: 8, touch: 24 };
/** A click follows the release of its press, on a touch screen after a while. */
export const RELEASE_MS = 70;

const CONTROL = 'button, a[href], summary, label, input, select, textarea, [role="button"]';
const WINDOW = 'dialog, [role="dialog"], .drawer, canvas';
const THING = 'li, article, tr';
const MARK = /^(data-|name$|value$|href$)/;
const OUT_OF_USE = ':disabled, [aria-disabled="true"], [aria-busy="true"]';
/** Spends what was paid for with real money: the two halves of a double press buy one. */
const ONCE = '[data-once]';

interface Aim {
  window: Element | null;
  deed: string;
  /** What it says; of no matter while it is out of use, or where it has a name that stays. */
  words?: string;
}

interface Press {
  event: PointerEvent;
  aim: Aim;
  /** When all that it did was done: a slow page keeps the next press waiting, and that one began before. */
  at: number;
  /** When it is late enough to be meant for what stands there now. */
  from: number;
  /** The second half of a double press, perhaps. */
  repeated: boolean;
  landed?: boolean;
  over?: boolean;
}

let last: Press | undefined;
let byKey = false;

/** Whether the player's last word came by keyboard. */
export const isByKey = (): boolean => byKey;

function aimAt(target: Element): Aim {
  const [window, control] = [target.closest(WINDOW), target.closest(CONTROL)];
  if (!control) return { window, deed: '' };
  if (control.id) return { window, deed: control.id };
  const named = control.hasAttribute('name') || control.matches(OUT_OF_USE);
  return { window, deed: deedOf(control), words: named ? undefined : wordsOf(control) };
}

/** What a control does, and to what. */
function deedOf(control: Element): string {
  const marks = Array.from(control.attributes).filter(({ name, value }) => value && MARK.test(name));
  const thing = control.closest(THING)?.querySelector('h3, h4, strong');
  return [control.tagName, ...marks.map(({ name, value }) => `${name}=${value}`), thing && wordsOf(thing)].join(' ');
}

/** Figures don't count: prices, limits and clocks go on under the hand. */
const wordsOf = ({ textContent }: Element): string => textContent!.replace(/[\d\s]+/g, ' ');

const isSame = (one: Aim, other: Aim): boolean =>
  one.window === other.window &&
  one.deed === other.deed &&
  (one.words === undefined || other.words === undefined || one.words === other.words);

function follows(before: Press, { timeStamp, pointerType, clientX, clientY }: PointerEvent): boolean {
  const reach = pointerType === 'mouse' ? SAME_PLACE.mouse : SAME_PLACE.touch;
  const distance = Math.hypot(clientX - before.event.clientX, clientY - before.event.clientY);
  return timeStamp < before.at + DOUBLE_MS && distance <= reach;
}

/** Whoever asks first has the press judged; it is the same for all who hear of it. */
function judge(event: PointerEvent): Press {
  if (last?.event === event) return last;
  // Whoever has used the keyboard in between has seen what stands there now.
  const before = last && !byKey && follows(last, event) ? last : undefined;
  byKey = false;
  last = { event, at: event.timeStamp, repeated: !!before, ...meaning(event.target as Element, before) };
  return last;
}

function meaning(target: Element, before?: Press): Pick<Press, 'aim' | 'from'> {
  const aim = aimAt(target);
  if (!before) return { aim, from: 0 };
  // Pressing on while the answer is awaited means what was pressed first, whatever the answer puts there.
  if (target.closest(OUT_OF_USE)) return { aim: before.aim, from: before.from };
  const goesOn = isSame(before.aim, aim) && !target.closest(ONCE);
  return { aim, from: goesOn ? before.from : performance.now() + DOUBLE_MS };
}

/** Whether a press that begins is the second half of a double one. */
export const isRepeated = (event: PointerEvent): boolean => judge(event).repeated;

/** Whether a press that begins was meant for what stood here before. */
export const isStray = (event: PointerEvent): boolean => event.timeStamp < judge(event).from;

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
  const { pointerId = last.event.pointerId } = event as PointerEvent;
  if (pointerId !== last.event.pointerId) return;
  // A label hands its click on to its field.
  last.landed = true;
  if (!isStray(last.event) && isSame(last.aim, aimAt(event.target as Element))) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

function settle(): void {
  if (last) last.at = performance.now();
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
