import { itemIcon, type Shown } from '../../../icons/item-icons.ts';
import { Markup } from '../../../kit/drawing/markup.ts';

/** In long lists, item pictures are loaded when they are scrolled into view. */

const NEAR = '120px 0px';

/** An item's picture that `loadIconsInView` will load. */
export const waitingIcon = (value: Shown, classes = ''): Markup =>
  new Markup(itemIcon(value, classes).text.replace(' src="', ' data-icon="'));

const watchers = new WeakMap<Element, IntersectionObserver>();

function load(icon: Element): void {
  icon.setAttribute('src', icon.getAttribute('data-icon')!);
  icon.removeAttribute('data-icon');
}

/** Observes a list's waiting icons. Call it again after drawing the list anew. */
export function loadIconsInView(list: Element): void {
  watchers.get(list)?.disconnect();
  const waiting = list.querySelectorAll('[data-icon]');
  if (typeof IntersectionObserver === 'undefined') return waiting.forEach(load);
  const watcher = new IntersectionObserver(
    (entries) => {
      for (const { target, isIntersecting } of entries) {
        if (!isIntersecting) continue;
        watcher.unobserve(target);
        load(target);
      }
    },
    { root: list.closest('#drawer'), rootMargin: NEAR },
  );
  watchers.set(list, watcher);
  for (const icon of waiting) watcher.observe(icon);
}
