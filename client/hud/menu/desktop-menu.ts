import { markup } from '../../kit/drawing/markup.ts';
import { hold } from '../../kit/pressing/press.ts';
import { write, writeAttribute } from '../../kit/drawing/write.ts';

/** Splits a row of tabs that is too long for the window into pages. */

const DESKTOP = '(min-width: 761px)';
/** The longest text of the page counter, for measuring its width. */
const WIDEST = '9/9';

/** Tabs by page: each page takes as many as fit, and at least one. */
export function pagesOf(widths: readonly number[], gap: number, room: number): number[] {
  let page = 0;
  let taken = 0;
  return widths.map((width) => {
    const wanted = taken ? taken + gap + width : width;
    if (taken && wanted > room) {
      page++;
      taken = width;
    } else taken = wanted;
    return page;
  });
}

/** Splits the row's tabs into pages. The returned function does it again at once, after tabs were added or removed. */
export function mountDesktopMenu(nav: HTMLElement | null = document.querySelector('.nav-tabs')): () => void {
  if (!nav || nav.hasAttribute('data-minimal') || nav.closest('.desktop-menu-pages')) return () => {};
  const desktop = matchMedia(DESKTOP);
  const pager = document.createElement('div');
  pager.className = 'desktop-menu-pages';
  pager.innerHTML = markup`
    <button type="button" class="icon-button" aria-label="เมนูหน้าก่อนหน้า">‹</button>
    <span class="desktop-menu-count" aria-live="polite"></span>
    <button type="button" class="icon-button" aria-label="เมนูหน้าถัดไป">›</button>`.text;
  const previous = pager.querySelector('button')!;
  const next = pager.querySelector<HTMLButtonElement>('button:last-child')!;
  const counter = pager.querySelector<HTMLElement>('span')!;
  nav.before(pager);
  previous.after(nav);

  /** All tabs known at the start. Some may have been moved elsewhere since; these are on no page. */
  const known = [...nav.children];
  let pages: number[] = [];
  let page = 0;
  let scheduled = false;
  let text = '';

  /** Tabs that may be shown at all; a panel that the game lacks hides its own. */
  const tabs = (): HTMLElement[] => [...nav.children].filter((tab) => !(tab as HTMLElement).hidden) as HTMLElement[];

  function show(wanted: number): void {
    const last = Math.max(0, ...pages);
    page = Math.max(0, Math.min(last, wanted));
    tabs().forEach((tab, i) => tab.classList.toggle('on-other-page', (pages[i] ?? 0) !== page));
    for (const part of [previous, counter, next]) part.hidden = last === 0;
    hold(previous, page === 0);
    hold(next, page === last);
    const place = `${page + 1}/${last + 1}`;
    write(counter, place);
    writeAttribute(next, 'title', `เมนูหน้าถัดไป (${place})`);
    writeAttribute(previous, 'title', `เมนูหน้าก่อนหน้า (${place})`);
    // Asking a phone's menu to scroll would have the whole page laid out for nothing.
    if (desktop.matches) nav!.scrollTo(0, 0);
  }

  function layout(): void {
    scheduled = false;
    const all = tabs();
    const first = all.find((tab) => !tab.classList.contains('on-other-page'));
    for (const tab of [...known, ...all]) tab.classList.remove('on-other-page');
    for (const part of [previous, counter, next]) part.hidden = true;
    pages = all.map(() => 0);
    if (desktop.matches) {
      const gap = parseFloat(getComputedStyle(nav!).columnGap) || 0;
      const widths = all.map((tab) => tab.getBoundingClientRect().width);
      const whole = widths.reduce((sum, width) => sum + width, gap * Math.max(0, widths.length - 1));
      if (whole > nav!.clientWidth) {
        for (const part of [previous, counter, next]) part.hidden = false;
        write(counter, WIDEST);
        pages = pagesOf(widths, gap, nav!.clientWidth);
      }
    }
    show(first ? (pages[all.indexOf(first)] ?? 0) : 0);
  }

  function schedule(): void {
    if (scheduled) return;
    scheduled = true;
    requestAnimationFrame(layout);
  }

  previous.addEventListener('click', () => show(page - 1));
  next.addEventListener('click', () => show(page + 1));
  new ResizeObserver(schedule).observe(pager);
  new MutationObserver(() => {
    const shown = tabs()
      .map(({ textContent }) => textContent)
      .join('|');
    if (shown === text) return;
    text = shown;
    schedule();
  }).observe(nav, { childList: true, subtree: true, characterData: true, attributeFilter: ['hidden'] });
  desktop.addEventListener('change', schedule);
  void document.fonts?.ready.then(schedule);
  schedule();
  return layout;
}
