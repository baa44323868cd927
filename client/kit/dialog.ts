import type { Markup } from './markup.ts';

export interface OpenDialog {
  element: HTMLDialogElement;
  close(): void;
}

/** A modal dialog that gives the focus back to whoever opened it, and leaves the page when it closes. */
export function openDialog(className: string, label: string, content: Markup, onClose?: () => void): OpenDialog {
  const opener = document.activeElement as HTMLElement | null;
  const element = document.createElement('dialog');
  element.className = `dialog ${className}`;
  element.setAttribute('aria-label', label);
  element.innerHTML = content.text;
  element.addEventListener('click', (event) => {
    if (event.target === element || (event.target as Element).closest('[data-close]')) element.close();
  });
  element.addEventListener('close', () => {
    element.remove();
    if (opener?.isConnected) opener.focus({ preventScroll: true });
    onClose?.();
  });
  document.body.append(element);
  element.showModal();
  return { element, close: () => element.close() };
}
