/**
 * Texts that are written at every snapshot and rarely change. What was written last is remembered, not read back:
 * the page may show it in another language by now.
 */
const written = new WeakMap<Element, Map<string, string>>();

function changed(element: Element, key: string, value: string): boolean {
  let texts = written.get(element);
  if (!texts) written.set(element, (texts = new Map()));
  if (texts.get(key) === value) return false;
  texts.set(key, value);
  return true;
}

export function write(element: Element, text: string): void {
  if (changed(element, '', text)) element.textContent = text;
}

export function writeAttribute(element: Element, name: string, value: string): void {
  if (changed(element, name, value)) element.setAttribute(name, value);
}
