import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { signatureOf } from '../../../kit/json.ts';
import type { Markup } from '../../../kit/markup.ts';
import { getLocale } from '../../../language/i18n.ts';

/** Exactly what the market shows, its dates in the player's language, and what its commands are made of. */
export function marketSignature({ self, market }: StateSnapshot): string {
  const { id, mapId, coins, diamonds, inventory, equipment, salesTaxRemainder } = self;
  return signatureOf([id, mapId, coins, diamonds, inventory, equipment, salesTaxRemainder, market, getLocale()]);
}

/** Slots that are filled apart; the frame around them is reconciled without them. */
const FILLED_APART =
  '#market-goods, #market-pager, #market-popular, #market-selected, #market-controls, #market-order-box, [role="status"]';

const HELD = 'data-market-disabled';

const keyOf = (node: Node): string | null =>
  node instanceof Element ? node.id || node.getAttribute('data-market-key') : null;

const isSame = (a: Node, b: Node): boolean =>
  a.nodeType === b.nodeType && a.nodeName === b.nodeName && keyOf(a) === keyOf(b);

/**
 * Makes what stands in `target` equal to `source` and keeps every element that means the same: with it what was typed,
 * the focus, and pictures that are loaded.
 */
export function syncMarketDOM(
  target: Element,
  source: Element | DocumentFragment,
  { preserveContent = false }: { preserveContent?: boolean } = {},
): void {
  const remaining = new Set<Node>(target.childNodes);
  let cursor: Node | null = target.firstChild;
  for (const next of source.childNodes) {
    const key = keyOf(next);
    const known = key ? [...remaining].find((node) => keyOf(node) === key) : cursor;
    if (!known || !isSame(known, next)) {
      target.insertBefore(next.cloneNode(true), cursor);
      continue;
    }
    remaining.delete(known);
    if (known === cursor) cursor = known.nextSibling;
    else target.insertBefore(known, cursor);
    if (!(known instanceof Element)) {
      if (known.nodeValue !== next.nodeValue) known.nodeValue = next.nodeValue;
      continue;
    }
    syncAttributes(known, next as Element);
    if (!preserveContent || !known.matches(FILLED_APART)) syncMarketDOM(known, next as Element, { preserveContent });
  }
  for (const node of remaining) target.removeChild(node);
}

function syncAttributes(known: Element, next: Element): void {
  // A button that is locked for a while remembers what it will be afterwards.
  if (known.hasAttribute(HELD)) known.setAttribute(HELD, String(next.hasAttribute('disabled')));
  for (const name of known.getAttributeNames())
    if (name !== HELD && !next.hasAttribute(name)) known.removeAttribute(name);
  for (const name of next.getAttributeNames()) {
    const value = next.getAttribute(name)!;
    if (known.getAttribute(name) !== value) known.setAttribute(name, value);
  }
}

export function marketHTML(target: Element, markup: Markup): void {
  const template = document.createElement('template');
  template.innerHTML = markup.text;
  syncMarketDOM(target, template.content);
}

export interface ScrollPosition {
  node: Element;
  top: number;
  left: number;
}

/** Every scrolled box in the panel and around it: a list that is shorter for a moment would lose its place. */
export function captureMarketScroll(root: Element): ScrollPosition[] {
  const around: Element[] = [];
  for (let node = root.parentElement; node; node = node.parentElement) around.push(node);
  return [root, ...root.querySelectorAll('*'), ...around]
    .filter(({ scrollTop, scrollLeft }) => scrollTop || scrollLeft)
    .map((node) => ({ node, top: node.scrollTop, left: node.scrollLeft }));
}

export function restoreMarketScroll(saved: readonly ScrollPosition[]): void {
  for (const { node, top, left } of saved) {
    if (!node.isConnected) continue;
    node.scrollTop = top;
    node.scrollLeft = left;
  }
}
