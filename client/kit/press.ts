/** One listener per region answers for all of its controls, also for those that later redraws bring. */

type Handler = (button: HTMLElement, event: Event) => unknown;

const handlers = new WeakMap<Element, Map<string, Handler>>();

/** Answers clicks on whatever matches; binding the same selector again replaces the answer. */
export function press(region: HTMLElement, selector: string, handler: Handler): void {
  let table = handlers.get(region);
  if (!table) {
    handlers.set(region, (table = new Map()));
    region.addEventListener('click', (event) => answer(region, event));
  }
  table.set(selector, handler);
}

function answer(region: HTMLElement, event: Event): void {
  for (const [selector, handler] of handlers.get(region)!) {
    const button = (event.target as Element).closest<HTMLElement>(selector);
    if (!button || !region.contains(button) || (button as HTMLButtonElement).disabled) continue;
    handler(button, event);
    return;
  }
}

/** When one element serves many panels, the leaving panel takes its answers with it. */
export const release = (region: Element): void => handlers.get(region)?.clear();

/** A button that waits for its own work: pressed once, free again when the work has ended either way. */
export async function busy<T>(button: HTMLElement, work: () => Promise<T>): Promise<T | undefined> {
  const control = button as HTMLButtonElement;
  if (control.disabled || button.getAttribute('aria-busy') === 'true') return undefined;
  control.disabled = true;
  button.setAttribute('aria-busy', 'true');
  try {
    return await work();
  } finally {
    control.disabled = false;
    button.removeAttribute('aria-busy');
  }
}
