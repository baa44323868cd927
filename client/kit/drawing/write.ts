/**
 * Writes texts and attributes only if they changed. The last written value is remembered, not read from the page, which
 * may show a translation.
 */
const written = new WeakMap<Element, Map<string, string>>();

/** The value last written to a part of the element: its text, markup or an attribute. */
export const lastWritten = (element: Element, part: string): string | undefined => written.get(element)?.get(part);

export function remember(element: Element, part: string, value: string): void {
  let parts = written.get(element);
  if (!parts) written.set(element, (parts = new Map()));
  parts.set(part, value);
}

/** Forgets what was written, for elements that other code changes too. */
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
