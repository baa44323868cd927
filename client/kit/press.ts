import { keepAim } from './aim.ts';
import { rowOf, showChosen } from './rows.ts';

/** One listener per region answers for all of its controls, also for those that later redraws bring. */

type Handler = (button: HTMLElement, event: Event) => unknown;

const handlers = new WeakMap<Element, Map<string, Handler>>();

/** Answers clicks on whatever matches; binding the same selector again replaces the answer. */
export function press(region: HTMLElement, selector: string, handler: Handler): void {
  let table = handlers.get(region);
  if (!table) {
    handlers.set(region, (table = new Map()));
    keepAim();
    region.addEventListener('click', (event) => answer(region, event));
  }
  table.set(selector, handler);
}

function answer(region: HTMLElement, event: Event): void {
  for (const [selector, handler] of handlers.get(region)!) {
    const button = (event.target as Element).closest<HTMLElement>(selector);
    if (!button || !region.contains(button) || isBusy(button)) continue;
    handler(button, event);
    const row = rowOf(button);
    if (row) showChosen(row);
    return;
  }
}

/** Buttons that are held while the keyboard stands on them. */
const held = new WeakSet<Element>();

/** One that only says of itself that it is of no use still answers: its panel tells why. */
const isBusy = (button: HTMLElement): boolean =>
  isHeld(button as HTMLButtonElement) || button.matches('[aria-busy="true"]');

/**
 * A button that is disabled loses the focus, and with it the place of whoever plays by keyboard: that one only says so,
 * and hears no press until it is free again.
 */
export function hold(button: HTMLButtonElement, on: boolean): void {
  const reached = on && button.matches(':focus-visible');
  button.disabled = on && !reached;
  if (reached) {
    held.add(button);
    button.setAttribute('aria-disabled', 'true');
    // One function for the page: adding it again changes nothing.
    document.addEventListener('click', swallow, true);
  } else if (held.delete(button)) button.removeAttribute('aria-disabled');
}

/** Whether a button is out of use, in the one way or the other. */
export const isHeld = (button: HTMLButtonElement): boolean => button.disabled || held.has(button);

/** Before anybody else hears it; the Enter key in a form's field presses its button too. */
function swallow(event: Event): void {
  const button = (event.target as Element).closest('button');
  if (!button || !held.has(button)) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** When one element serves many panels, the leaving panel takes its answers with it. */
export const release = (region: Element): void => handlers.get(region)?.clear();

/** A button that waits for its own work: pressed once, free again when the work has ended either way. */
export async function busy<T>(button: HTMLElement, work: () => Promise<T>): Promise<T | undefined> {
  if (isBusy(button)) return undefined;
  hold(button as HTMLButtonElement, true);
  button.setAttribute('aria-busy', 'true');
  try {
    return await work();
  } finally {
    hold(button as HTMLButtonElement, false);
    button.removeAttribute('aria-busy');
  }
}
