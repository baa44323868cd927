import { keepAim } from './aim.ts';
import { rowOf, showChosen } from '../drawing/rows.ts';

/** Click handlers by selector: one listener per region serves all controls in it, including later ones. */

type Handler = (button: HTMLElement, event: Event) => unknown;

const handlers = new WeakMap<Element, Map<string, Handler>>();

/** Handles clicks on matching elements. Binding a selector again replaces its handler. */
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

/** Buttons disabled by `hold` that kept the focus. */
const held = new WeakSet<Element>();

/** Buttons that are only marked `aria-disabled` by their panel still react, to tell why they can't be used. */
const isBusy = (button: HTMLElement): boolean =>
  isHeld(button as HTMLButtonElement) || button.matches('[aria-busy="true"]');

/**
 * Disables or enables a button. A disabled button loses the focus, so a focused one is only marked as disabled and its
 * clicks are ignored.
 */
export function hold(button: HTMLButtonElement, on: boolean): void {
  const reached = on && button.matches(':focus-visible');
  button.disabled = on && !reached;
  if (reached) {
    held.add(button);
    button.setAttribute('aria-disabled', 'true');
    // Adding the same function again has no effect.
    document.addEventListener('click', swallow, true);
  } else if (held.delete(button)) button.removeAttribute('aria-disabled');
}

/** Whether a button is disabled, in either way. */
export const isHeld = (button: HTMLButtonElement): boolean => button.disabled || held.has(button);

/** Stops clicks on held buttons before other listeners. Enter in a form's field clicks its button too. */
function swallow(event: Event): void {
  const button = (event.target as Element).closest('button');
  if (!button || !held.has(button)) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** Removes all handlers of a region, for elements that are used by several panels. */
export const release = (region: Element): void => handlers.get(region)?.clear();

/** Disables a button until `work` has ended, successfully or not. */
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
