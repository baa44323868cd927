import { closeBesides } from '../kit/dialog.ts';
import { press } from '../kit/press.ts';

/** What opens over the atlas: the card of an area, and the search. */
export interface AtlasWindow {
  /** Shows the card; the focus comes back to whoever asked for it. */
  open(trigger: HTMLElement): void;
  /** The card has been written anew. */
  refresh(): void;
  dismiss(): void;
}

/** Little room: the atlas begins near the player. */
export const compact = (): boolean => matchMedia('(max-width: 950px), (max-height: 520px)').matches;

const isShown = (element: HTMLElement): boolean => element.isConnected && element.getClientRects().length > 0;

export function mountAtlasWindow(root: HTMLElement, title: () => string): AtlasWindow {
  const detail = root.querySelector<HTMLDialogElement>('.story-detail')!;
  const menu = root.querySelector<HTMLDialogElement>('.story-menu-popup')!;
  const viewport = root.querySelector<HTMLElement>('.story-viewport')!;
  const close = detail.querySelector<HTMLElement>('.story-detail-close')!;
  let opener: HTMLElement | undefined;

  function refresh(): void {
    detail.setAttribute('aria-label', `รายละเอียด ${title()}`);
    if (detail.open && !detail.contains(document.activeElement)) close.focus({ preventScroll: true });
  }

  closeBesides(detail);
  closeBesides(menu);
  press(root, '.story-menu-toggle', () => menu.showModal());
  press(root, '[data-close]', (button) => button.closest('dialog')!.close());
  detail.addEventListener('close', () => {
    const back = opener && isShown(opener) ? opener : viewport;
    back.focus({ preventScroll: true });
  });

  return {
    open(trigger) {
      opener = trigger;
      menu.close();
      if (!detail.open) detail.showModal();
      close.focus({ preventScroll: true });
    },
    refresh,
    /** What stands in another popup goes before it. */
    dismiss() {
      for (const popup of [...root.querySelectorAll<HTMLDialogElement>('dialog[open]')].reverse()) popup.close();
    },
  };
}
