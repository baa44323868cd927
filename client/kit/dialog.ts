import { keepPlace } from './drawer-interaction.ts';
import type { Markup } from './markup.ts';

export interface OpenDialog {
  element: HTMLDialogElement;
  close(): void;
}

/**
 * A dialog that whoever made it opens and closes as often as they like. `name` is what it is called, or the id of the
 * heading that says so.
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
 * A modal dialog that gives the focus back to whoever opened it, and leaves the page when it closes. One that `stays`
 * is not closed by a press beside it.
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
    if (opener?.isConnected) opener.focus({ preventScroll: true });
    else goBack();
    onClose?.();
  });
  element.showModal();
  return { element, close: () => element.close() };
}

/** Ends a question whose place on the page has been hidden or taken away. */
export function closeWith(place: Element, { element, close }: OpenDialog): void {
  const watch = new ResizeObserver(() => !place.getClientRects().length && close());
  watch.observe(place);
  element.addEventListener('close', () => watch.disconnect());
}

/** A press that begins and ends beside the dialog's box closes it; one that only slips out of a field does not. */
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
