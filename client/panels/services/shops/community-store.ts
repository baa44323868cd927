/*
 * Puts the community store together from a page frame, the shared merchant counter and a greeting
 * by an animated keeper. The frame is drawn first, because the goods go into the element that it
 * returns and the greeting needs the line and the portrait inside it.
 */
import { markup } from '../../../kit/drawing/markup.ts';
import { type Counter, counterFrame, counterPage } from '../../common/counter.ts';
import { greet } from '../../common/talk/greeting.ts';
import { talkAsLui } from './lui-merchant-dialogue.ts';
import { renderMerchantCounter } from './merchant-counter.ts';

/** The community store, which also buys the player's items. */

const GREETING = 'ยินดีต้อนรับครับ ซื้อของติดตัวก่อนออกเดินทาง หรือมีอะไรไม่ได้ใช้ก็เอามาขายได้เลย';
const PACE = { first: 42, stop: 42, space: 42, letter: 42 };

export const COMMUNITY_STORE: Counter = {
  render(desk) {
    const { root, keeper } = desk;
    const offers = counterFrame(
      desk,
      counterPage(
        markup`<small class="eyebrow" translate="no">REDIRA / COMMUNITY STORE</small>`,
        keeper.label,
        markup`<section class="keeper" aria-label="ลุงชัย พ่อค้าสหกรณ์">
          <figure class="lui-merchant-portrait"><figcaption class="eyebrow" translate="no">COMMUNITY MERCHANT</figcaption>
            <img src="/assets/lui-merchant-v1/source.png" width="192" height="192" alt="ลุงชัย พ่อค้าสหกรณ์" /></figure>
          <div class="bubble lui-merchant-dialogue">
            <strong>ลุงชัย · พ่อค้า</strong>
            <p data-lui-line aria-hidden="true" data-i18n-skip></p>
            <p class="visually-hidden" aria-live="polite">${GREETING}</p>
          </div>
        </section>`,
        markup`<section id="service-offers" aria-label="ซื้อขายกับลุงชัย"></section>`,
      ),
    );
    // Without options the merchant counter takes the role of the community store, with its stock
    // and fashion.
    renderMerchantCounter(offers, desk);
    // The line that the greeting writes to is hidden from screen readers. They get the full text
    // from the visually hidden paragraph beside it.
    greet(root.querySelector<HTMLElement>('[data-lui-line]')!, desk, {
      words: GREETING,
      pace: PACE,
      portrait: root.querySelector<HTMLImageElement>('.lui-merchant-portrait img'),
      talk: talkAsLui,
    });
  },
};
