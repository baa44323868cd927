/**
 * What is written at every snapshot and rarely changes. What was written last is remembered, not read back: the page may
 * show it in another language by now.
 */
const written = new WeakMap<Element, Map<string, string>>();

/** What was last written into a part of the element: its text, its markup, one of its attributes. */
export const lastWritten = (element: Element, part: string): string | undefined => written.get(element)?.get(part);

export function remember(element: Element, part: string, value: string): void {
  let parts = written.get(element);
  if (!parts) written.set(element, (parts = new Map()));
  parts.set(part, value);
}

/** For an element that others write too: the next writing happens in any case. */
export const forget = (element: Element): void => void written.delete(element);

export function write(element: Element, text: string): void {
  if (lastWritten(element, 'text') === text) return;
  remember(element, 'text', text);
  element.textContent = text;
}

export function writeAttribute(element: Element, name: string, value: string): void {
  if (lastWritten(element, `@${name}`) === value) return;
  remember(element, `@${name}`, value);
  element.setAttribute(name, value);
}
