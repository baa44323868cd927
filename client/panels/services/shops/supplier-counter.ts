/*
 * Draws the workshop supplier's counter, with one card for each enhancement stone and one for the
 * protection item. Each drawing rebuilds the offers from shared price and limit tables plus the
 * customer's remaining allowance, and card turns them into markup. Buying has no handler of its
 * own here: the buttons carry data attributes, and bindRequests is attached to the offers once
 * they are drawn.
 */
import { amount } from '../../../language/numbers.ts';
import {
  type StoneAction,
  WORKSHOP_STONES,
  WORKSHOP_WARD,
  workshopSupplierAllowance,
} from '../../../../shared/crafting/workshop-supplier.ts';
import { spendableGold } from '../../../../shared/economy/activity-gold.ts';
import { needed } from '../../../../shared/items/item-descriptions.ts';
import { stoneTargets } from '../../../../shared/items/item-progression.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import {
  allowanceOf,
  bindRequests,
  type Counter,
  counterFrame,
  counterPage,
  type Customer,
} from '../../common/counter.ts';
import { greet } from '../../common/talk/greeting.ts';

/** The workshop supplier: enhancement stones and protections, limited per day. */

const GREETING = 'หินตีบวกขั้นต้นกับขั้นกลางมีพร้อมครับ ใครกลัวของพัง หยิบใบกันแตกติดมือไปด้วยนะ';
const EXCHANGED = needed('exchangeEnhanceStone', 'enhanceStone');
const PACE = { first: 100, stop: 210, space: 75, letter: 42 };

/**
 * As the hidden paragraph already gives screen readers the full greeting, the line that greet
 * works on is marked aria-hidden.
 */
const FRAME = counterPage(
  markup`<small class="eyebrow">WORKSHOP SUPPLY · ร้านช่างนนท์</small>`,
  'ของพร้อมก่อนลงสนาม',
  markup`<section class="keeper">
    <img class="nont-portrait" src="/assets/workshop-supplier-v1/source.png" width="192" height="192" alt="ภาพครึ่งตัวช่างนนท์" />
      <div class="bubble" role="group" aria-label="Bubble Chat ช่างนนท์">
        <strong>ช่างนนท์</strong> <small>ช่างอุปกรณ์ประจำโรงคราฟ</small>
        <p data-nont-line aria-hidden="true" data-i18n-skip></p>
        <p class="visually-hidden" aria-live="polite">${GREETING}</p>
      </div>
  </section>`,
);

/** The enhancement levels for which each stone is used. */
const BASIC = stoneTargets('enhanceStone');
/**
 * Used as a pair, first and last level, in the texts below. If it held 4 and 6, the tag would read
 * +4 to +6.
 */
const MIDDLE = stoneTargets('rareEnhanceStone');

/**
 * Everything one card shows, so that stones and the protection item can share the same markup
 * though their limits come from different places.
 */
interface Offer {
  action: string;
  item: string;
  price: number;
  /**
   * How many the customer may still buy today; 0 disables the button.
   */
  left: number;
  limit: number;
  tag: string;
  title: string;
  line: string;
  button: string;
}

/**
 * The parts of an offer that are fixed wording; price, limit and remaining count are joined to
 * them in offersFor.
 */
type Texts = Pick<Offer, 'tag' | 'title' | 'line'>;

/**
 * The Record type makes the compiler demand texts for each StoneAction. The keys also set which
 * stone cards appear and in what order, as offersFor walks them.
 */
const STONES: Readonly<Record<StoneAction, Texts>> = {
  buyEnhanceStone: {
    tag: `BASIC · +${BASIC[0]} ถึง +${BASIC[1]}`,
    title: 'หินตีบวกขั้นต้น',
    line: `ใช้ตีบวกเป้าหมาย +${BASIC[0]} ถึง +${BASIC[1]}`,
  },
  buyRareEnhanceStone: {
    tag: `INTERMEDIATE · +${MIDDLE[0]} ถึง +${MIDDLE[1]}`,
    title: 'หินตีบวกขั้นกลาง',
    line: `ใช้ตีบวกเป้าหมาย +${MIDDLE[0]} ถึง +${MIDDLE[1]}`,
  },
};

function offersFor(customer: Customer): Offer[] {
  // Two separate counts come back: remaining belongs to the protection item, while stoneRemaining
  // holds a number for each stone action. Buying one stone therefore need not use up the other's
  // quota.
  const { remaining, stoneRemaining } = allowanceOf(customer, 'workshopSupplierAllowance', workshopSupplierAllowance);
  const stones = (Object.keys(STONES) as StoneAction[]).map((action): Offer => {
    const { item, gold: price, dailyLimit: limit } = WORKSHOP_STONES[action];
    // The action doubles as the key for price, allowance and texts, and is also what the button
    // carries as its data-action.
    return { action, item, price, limit, left: stoneRemaining[action], button: 'ซื้อ 1 ชิ้น →', ...STONES[action] };
  });
  const { item, gold: price, dailyLimit: limit } = WORKSHOP_WARD;
  const ward: Offer = {
    action: 'buyWard',
    item,
    price,
    limit,
    left: remaining,
    button: 'ซื้อ 1 ใบ →',
    tag: 'PROTECTION · กันแตก',
    title: 'ใบกันแตก',
    line: 'ป้องกันอุปกรณ์พังเมื่อตีบวกพลาด · ใช้ 1 ใบทุกครั้งที่เลือก ไม่เพิ่มโอกาสสำเร็จ',
  };
  // The protection item comes last, after the stones.
  return [...stones, ward];
}

/**
 * Takes the customer first and returns the function for one offer, so it can be handed straight to
 * map. A button is disabled when the quota is used up, gold falls short or payments are on hold:
 * with 2 left at a price of 500, a customer with 400 spendable gold cannot press it.
 */
const card =
  (customer: Customer) =>
  ({ action, item, price, left, limit, tag, title, line, button }: Offer): Markup => markup`
  <article class="card offer">
    <small class="eyebrow">${tag}</small><small class="badge">เหลือ ${left} / ${limit}</small>
    ${itemIcon(item)}
    <h4>${title}</h4>
    <p class="muted">${line}</p>
    <p><b>${amount(price)}</b> ทอง / ชิ้น</p>
    <button type="button" class="button" data-action="${action}" data-goods="${title}" data-once="gold"${flag(
      'disabled',
      !left || spendableGold(customer) < price || customer.paymentHold,
    )}>${button}</button>
  </article>`;

/**
 * No signature is given here, unlike the pharmacy counter.
 */
export const SUPPLIER: Counter = {
  render(desk) {
    const { root, customer } = desk;
    const offers = counterFrame(desk, FRAME);
    redraw(
      offers,
      markup`
        <header class="offers-head"><h3>สินค้าประจำโต๊ะ</h3><small class="muted">ซื้อด้วยทอง · จำกัดจำนวนต่อวัน</small></header>
        <div class="offer-cards">${offersFor(customer).map(card(customer))}</div>
        <p class="muted">โควต้าทุกชิ้นรีเซ็ต 00:00 น. ประเทศไทย</p>
        <p class="muted">${`หินทั้งสองชนิดคราฟจากเศษหินได้ · หินขั้นต้น ${EXCHANGED} ชิ้นแลกหินขั้นกลาง 1 ชิ้นที่ช่างเอก · โควต้าซื้อแยกกัน`}</p>`,
    );
    // Has to follow the redraw, so that the buttons it serves are already in place.
    bindRequests(offers, desk);
    greet(root.querySelector<HTMLElement>('[data-nont-line]')!, desk, {
      words: GREETING,
      pace: PACE,
      portrait: root.querySelector<HTMLImageElement>('.nont-portrait'),
    });
  },
};
