import { keepPlace } from './drawing/drawer-interaction.ts';
import type { Markup } from './drawing/markup.ts';

export interface OpenDialog {
  element: HTMLDialogElement;
  close(): void;
}

/**
 * Creates a dialog that can be opened and closed repeatedly. `name` is its accessible name, or the id of its heading.
 */
export function makeDialog(className: string, name: string, content: Markup): HTMLDialogElement {
  const element = document.createElement('dialog');
  element.className = `dialog ${className}`;
  if (name.startsWith('#')) element.setAttribute('aria-labelledby', name.slice(1));
  else element.setAttribute('aria-label', name);
  element.innerHTML = content.text;
  document.body.append(element);
  return element;
}

/**
 * Opens a modal dialog that is removed when it closes, with the focus going back to where it was. With `stays` a press
 * beside it doesn't close it.
 */
export function openDialog(
  className: string,
  label: string,
  content: Markup,
  onClose?: () => void,
  { stays = false } = {},
): OpenDialog {
  const opener = document.activeElement as HTMLElement | null;
  const goBack = keepPlace(document.body);
  const element = makeDialog(className, label, content);
  element.addEventListener('click', ({ target }) => {
    if ((target as Element).closest('[data-close]')) element.close();
  });
  if (!stays) closeBesides(element);
  element.addEventListener('close', () => {
    element.remove();
    // Whoever closed it may have sent the focus elsewhere, as to the field for a whisper.
    const isFree = !document.activeElement || document.activeElement === document.body;
    if (isFree && opener?.isConnected) opener.focus({ preventScroll: true });
    else goBack();
    onClose?.();
  });
  element.showModal();
  return { element, close: () => element.close() };
}

/** Closes a dialog when the element that it belongs to is hidden or removed. */
export function closeWith(place: Element, { element, close }: OpenDialog): void {
  const watch = new ResizeObserver(() => !place.getClientRects().length && close());
  watch.observe(place);
  element.addEventListener('close', () => watch.disconnect());
}

/** Closes a dialog by a press beside it, unless the press began inside, as when selecting text. */
export function closeBesides(dialog: HTMLDialogElement): void {
  const beside = ({ target, clientX: x, clientY: y }: MouseEvent): boolean => {
    const { left, right, top, bottom } = dialog.getBoundingClientRect();
    return target === dialog && (x < left || x > right || y < top || y > bottom);
  };
  let began = false;
  dialog.addEventListener('pointerdown', (event) => (began = beside(event)));
  dialog.addEventListener('click', (event) => {
    if (began && beside(event)) dialog.close();
  });
}
