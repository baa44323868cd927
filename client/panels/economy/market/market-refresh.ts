import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { signatureOf } from '../../../kit/json.ts';
import { Markup } from '../../../kit/markup.ts';
import { revise } from '../../../kit/redraw.ts';
import { getLocale } from '../../../language/i18n.ts';

/** Exactly what the market shows, its dates in the player's language, and what its commands are made of. */
export function marketSignature({ self, market }: StateSnapshot): string {
  const { id, mapId, coins, diamonds, inventory, equipment, salesTaxRemainder } = self;
  return signatureOf([id, mapId, coins, diamonds, inventory, equipment, salesTaxRemainder, market, getLocale()]);
}

/** Draws a part of the market; whoever types, chooses or reads there goes on. */
export function marketHTML(target: HTMLElement, markup: Markup): void {
  revise(target, markup);
}

/** The same for a page that was built apart. Slots that it leaves empty keep what was put into them. */
export function syncMarketDOM(target: HTMLElement, source: Element | DocumentFragment): void {
  const copy = document.createElement('div');
  copy.append(...source.cloneNode(true).childNodes);
  marketHTML(target, new Markup(copy.innerHTML));
}

/** A drawing writes several places, and a list may be shorter in between. */
export { captureScroll as captureMarketScroll, restoreScroll as restoreMarketScroll } from '../../../kit/scroll.ts';
