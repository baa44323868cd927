/*
 * Builds the controls around a map, namely tool buttons, a search dialog and a details dialog, and
 * wires the two dialogs when the map sits in a drawer. The page markup must already be in `root`
 * when the window is mounted, because the dialogs are looked up there once and assumed to exist.
 * Outside a drawer the caller gets an object with the same methods that do nothing, so it needs no
 * checks of its own. The details dialog keeps track of the element that opened it, and a single
 * close listener hands the focus back.
 */
import { closeBesides } from '../kit/dialog.ts';
import { flag, type Markup, markup } from '../kit/drawing/markup.ts';
import { press } from '../kit/pressing/press.ts';

/** In the game the map fills the drawer, and the parts around it open as popups. */
export interface AtlasWindow {
  /** Opens the card; closing it returns the focus to `trigger`. */
  open(trigger: HTMLElement): void;
  /** Called after the card has changed. */
  refresh(): void;
  dismiss(): void;
  /** Whether the screen is small, so that the atlas starts near the player. */
  compact(): boolean;
  dispose(): void;
}

const icon = (path: string): Markup => markup`
  <svg viewBox="0 0 24 24" width="20" height="20" aria-hidden="true" fill="none" stroke="currentColor" stroke-width="2"
    stroke-linecap="round" stroke-linejoin="round"><path d="${path}" /></svg>`;

const TOOLS = [
  ['in', 'ซูมเข้า', 'M12 5v14M5 12h14'],
  ['out', 'ซูมออก', 'M5 12h14'],
  ['fit', 'ภาพรวม', 'M4 9V4h5M15 4h5v5M20 15v5h-5M9 20H4v-5'],
  ['locate', 'ตำแหน่งของฉัน', 'M12 2v5M12 17v5M2 12h5M17 12h5M12 7a5 5 0 1 0 0 10 5 5 0 0 0 0-10'],
] as const;

export const windowPage = (map: Markup): Markup => markup`
  ${map}
  <div class="story-tools">${TOOLS.map(
    ([tool, name, path]) =>
      markup`<button type="button" class="icon-button" data-tool="${tool}" title="${name}" aria-label="${name}">${icon(path)}</button>`,
  )}</div>
  <button type="button" class="icon-button story-menu-toggle" title="ค้นหาและกรองแผนที่" aria-label="ค้นหาและกรองแผนที่"
    aria-haspopup="dialog">${icon('M11 4a7 7 0 1 0 0 14 7 7 0 0 0 0-14M16 16l4.5 4.5')}</button>
  <dialog class="dialog story-menu-popup" aria-label="ค้นหาและกรองแผนที่">
    <header><h3>ค้นหาพื้นที่</h3>
      <button type="button" class="icon-button" data-close aria-label="ปิดเมนูแผนที่">×</button></header>
    <input type="search" placeholder="ชื่อเมืองหรือย่าน…" aria-label="ค้นหาพื้นที่"${flag('autofocus', !matchMedia('(pointer: coarse)').matches)} />
    <select class="story-filter-select" aria-label="ประเภทพื้นที่"><option value="all">ทั้งหมด</option>
      <option value="safe">เมืองปลอดภัย</option><option value="pve">พื้นที่อันตราย</option></select>
    <div class="story-results" aria-label="พื้นที่ที่ค้นพบ" aria-live="polite"></div></dialog>
  <dialog class="dialog story-detail">
    <button type="button" class="icon-button story-detail-close" data-close aria-label="ปิดรายละเอียด">×</button>
    <article class="story-place"></article></dialog>`;

/** On normal pages nothing needs to open. */
const NO_WINDOW: AtlasWindow = { open() {}, refresh() {}, dismiss() {}, compact: () => false, dispose() {} };

/**
 * An element under `display: none` is still connected but has no client rects and can't take the
 * focus, so both are checked.
 */
const isShown = (element: HTMLElement): boolean => element.isConnected && element.getClientRects().length > 0;

export function mountAtlasWindow(el: HTMLElement, root: HTMLElement, title: () => string): AtlasWindow {
  const frame = el.closest('.drawer');
  if (!frame) return NO_WINDOW;
  const detail = root.querySelector<HTMLDialogElement>('.story-detail')!;
  const menu = root.querySelector<HTMLDialogElement>('.story-menu-popup')!;
  const viewport = root.querySelector<HTMLElement>('.story-viewport')!;
  const close = detail.querySelector<HTMLElement>('.story-detail-close')!;
  let opener: HTMLElement | undefined;

  function refresh(): void {
    detail.setAttribute('aria-label', `รายละเอียด ${title()}`);
    // Replacing the card's content can remove the focused element. The close button lies outside
    // the article, so the focus can go there.
    if (detail.open && !detail.contains(document.activeElement)) close.focus({ preventScroll: true });
  }

  /** Closes other popups first. */
  function dismiss(): void {
    // The query returns a fixed list in document order, so closing a dialog doesn't disturb the
    // loop. If both popups are open, the details close before the menu.
    for (const popup of [...root.querySelectorAll<HTMLDialogElement>('dialog[open]')].reverse()) popup.close();
  }

  frame.classList.add('story-atlas-window');
  closeBesides(detail);
  closeBesides(menu);
  press(root, '.story-menu-toggle', () => menu.showModal());
  press(root, '[data-close]', (button) => button.closest('dialog')!.close());
  // The close event also fires after Escape, so the focus returns however the card was closed. If
  // the opener is gone or hidden, the viewport takes it.
  detail.addEventListener('close', () => {
    const back = opener && isShown(opener) ? opener : viewport;
    back.focus({ preventScroll: true });
  });

  return {
    open(trigger) {
      // Set even when the card is already open, so the focus returns to the latest trigger.
      opener = trigger;
      menu.close();
      if (!detail.open) detail.showModal();
      close.focus({ preventScroll: true });
    },
    refresh,
    dismiss,
    // Either limit is enough: a window of 1200 by 500 pixels counts as small because of its
    // height.
    compact: () => matchMedia('(max-width: 950px), (max-height: 520px)').matches,
    dispose() {
      dismiss();
      // Another atlas may have replaced this one already.
      if (!el.querySelector('.story-atlas')) frame.classList.remove('story-atlas-window');
    },
  };
}
