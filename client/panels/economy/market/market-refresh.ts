import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { signatureOf } from '../../../kit/drawing/json.ts';
import { Markup } from '../../../kit/drawing/markup.ts';
import { revise } from '../../../kit/drawing/redraw.ts';
import { getLocale } from '../../../language/i18n.ts';

/** A text of all that the market shows and sends, including dates in the player's language. */
export function marketSignature({ self, market }: StateSnapshot): string {
  const { id, mapId, coins, diamonds, inventory, equipment, salesTaxRemainder, paymentHold } = self;
  const purse = [coins, diamonds, salesTaxRemainder, paymentHold];
  return signatureOf([id, mapId, ...purse, inventory, equipment, market, getLocale()]);
}

/** Draws a part of the market without disturbing typing, choosing or scrolling. */
export function marketHTML(target: HTMLElement, markup: Markup): void {
  revise(target, markup);
}

/** The same for an element that was built separately. Empty slots keep their current content. */
export function syncMarketDOM(target: HTMLElement, source: Element | DocumentFragment): void {
  const copy = document.createElement('div');
  copy.append(...source.cloneNode(true).childNodes);
  marketHTML(target, new Markup(copy.innerHTML));
}

/** Needed around a drawing of several parts, as the lists may be shorter in between. */
export {
  captureScroll as captureMarketScroll,
  restoreScroll as restoreMarketScroll,
} from '../../../kit/drawing/scroll.ts';
