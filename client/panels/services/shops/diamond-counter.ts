/*
 * Draws the diamond merchant's counter, with a catalogue and, if a chooser is passed in, a second
 * view for auras. What the conversation remembers decides which of the two views a draw shows.
 * Prices and remaining allowances are worked out from the customer at each draw and decide which
 * buttons are enabled. Tickets can be paid for in either of two currencies and go through a
 * question first, while the other purchases are described by data attributes on their buttons.
 */
import type { ServiceAction } from '../../../../shared/types/commands.ts';
import { AURA_PRICE, AURAS } from '../../../../shared/items/customization.ts';
import { amount } from '../../../language/numbers.ts';
import { CASH_EXCHANGE, CASH_WARD, cashShopAllowance } from '../../../../shared/economy/cash-shop.ts';
import { spendableGold } from '../../../../shared/economy/activity-gold.ts';
import { grouped } from '../../../../shared/kit/numbers.ts';
import { groupAppearanceAllowance } from '../../../../shared/people/group-appearance.ts';
import { NAME_CHANGE, nameChangeAllowance } from '../../../../shared/people/name-change.ts';
import type { Game } from '../../../core/game.ts';
import { writePreference } from '../../../kit/local-preferences.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import { busy, press } from '../../../kit/pressing/press.ts';
import { confirmed } from '../../../kit/pressing/question.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import { translate } from '../../../language/i18n.ts';
import {
  allowanceOf,
  bindRequests,
  buyAloud,
  conversationMemory,
  type Counter,
  counterFrame,
  counterPage,
  type Customer,
  type Desk,
} from '../../common/counter.ts';
import { greet } from '../../common/talk/greeting.ts';

/** The diamond merchant, whose goods are limited per day or month. */

/** Draws the list of auras into an element. */
export type AuraChooser = (place: HTMLElement, game: Game) => void;

const GREETING = 'เข้ามาใกล้ ๆ สิเพื่อน ของบนโต๊ะนี้ช่วยให้คุณเริ่มบทใหม่ได้';
/** "none" isn't for sale. */
const AURAS_FOR_SALE = Object.keys(AURAS).filter((id) => id !== 'none').length;
const PACE = { first: 100, stop: 200, space: 75, letter: 42 };

/**
 * The greeting stands here twice: the line for the typed words is hidden from screen readers, and
 * the hidden paragraph gives them the whole text.
 */
const frame = (label: string): Markup =>
  counterPage(
    markup`<small class="eyebrow">SAFE ZONE / ร้านเพชร</small>`,
    label,
    markup`<section class="keeper" aria-label="สนทนากับ Duke">
    <figure><figcaption class="eyebrow" translate="no">THE DUKE · MERCHANT</figcaption>
      <img src="/assets/duke-merchant-v1/source.png" width="192" height="192" alt="พ่อค้าเดอะดูก" /></figure>
    <div class="bubble" role="group" aria-label="Duke พูด">
      <strong>พ่อค้าเดอะดูก</strong> <small>พ่อค้าประจำศูนย์บัญชาการ</small>
      <p id="duke-line" aria-hidden="true" data-i18n-skip></p>
      <p class="visually-hidden" aria-live="polite">${GREETING}</p>
    </div>
  </section>`,
    markup`<section id="service-offers" aria-label="รายการของขาย Duke"></section>`,
  );

/**
 * Keeps the open view across redraws. Without it each redraw would fall back to the catalogue.
 */
const memoryOf = conversationMemory(() => ({ auraOpen: false }));

/** Without `auras` the counter doesn't mention them. */
export const diamondCounter = (auras?: AuraChooser): Counter => ({
  render(desk) {
    const { root, customer, keeper, game, again } = desk;
    const memory = memoryOf(root, customer);
    const offers = counterFrame(desk, frame(keeper.label));
    greet(root.querySelector<HTMLElement>('#duke-line')!, desk, { words: GREETING, pace: PACE });

    // The memory must change before `again`, because that draw reads it to choose the view. The
    // control is looked up afterwards, as it exists only in the new view. If it isn't found,
    // nothing scrolls.
    const show = (auraOpen: boolean, control: string, block: ScrollLogicalPosition): void => {
      memory.auraOpen = auraOpen;
      again();
      offers.querySelector(control)?.scrollIntoView({ block });
    };
    // Both are bound before the views part, since each view has one of the two buttons.
    press(offers, '#duke-aura-shop', () => show(true, '#duke-aura-back', 'start'));
    press(offers, '#duke-aura-back', () => show(false, '#duke-aura-shop', 'nearest'));

    // The chooser is checked as well as the memory, so a counter without auras can show only the
    // catalogue.
    if (auras && memory.auraOpen) {
      redraw(
        offers,
        markup`<button type="button" id="duke-aura-back" class="button-quiet">← กลับไปรายการของ Duke</button>
          <div class="duke-auras"></div>`,
      );
      // Returning here skips the handlers below, which belong to the catalogue's buttons.
      return auras(offers.querySelector<HTMLElement>('.duke-auras')!, game);
    }
    redraw(offers, catalogue(customer, !!auras));
    bindRequests(offers, desk);
    press(offers, '[data-ticket]', (button) => buyTicket(button, desk));
    press(offers, '#duke-open-rename', () => {
      // Stored before the sheet opens, so the choice of tab is already in place by then.
      writePreference('character-tab', 'identity');
      game.bring('survivorSheet')?.open('appearance');
    });
  },
});

/**
 * Picks the shop actions whose names end in "Ticket". `TICKETS` is a record over this type, so a
 * new action of that kind won't compile until it has an entry there.
 */
type Ticketed = Extract<ServiceAction<'cashShop'>, `${string}Ticket`>;

/**
 * What `remaining` returns for a customer is passed on to `lines`, and `question` receives the
 * price as finished text.
 */
interface Ticket {
  item: string;
  name: string;
  lines: (remaining: number) => Markup;
  remaining: (customer: Customer) => number;
  question: (price: string) => string;
}

/** Both tickets have the same price and the same limit of one a month. */
const TICKETS: Readonly<Record<Ticketed, Ticket>> = {
  buyNameTicket: {
    item: NAME_CHANGE.item,
    name: 'ใบเปลี่ยนชื่อ',
    lines: (remaining) =>
      markup`ส่งต่อได้ · ซื้อได้รวมเดือนละ ${NAME_CHANGE.monthlyLimit} ใบ<br />เดือนนี้เหลือ ${remaining} ใบ · รีเซ็ตต้นเดือนเวลาไทย`,
    remaining: (customer) => allowanceOf(customer, 'nameChangeAllowance', nameChangeAllowance).remaining,
    question: (price) => `ซื้อใบเปลี่ยนชื่อด้วย ${price}? ซื้อได้เดือนละ ${NAME_CHANGE.monthlyLimit} ใบ`,
  },
  buyGroupAppearanceTicket: {
    item: 'groupAppearanceTicket',
    name: 'บัตรเปลี่ยนรูปลักษณ์กลุ่ม',
    lines: (remaining) => markup`หัวหน้ากลุ่มใช้เปลี่ยนรูปแบบ สี และสัญลักษณ์ธงในเมนูกลุ่ม · ใช้ครั้งละ 1 ใบ · ส่งต่อได้<br />
      ซื้อรวมเดือนละ ${NAME_CHANGE.monthlyLimit} ใบ · เดือนนี้เหลือ ${remaining} ใบ · รีเซ็ตวันที่ 1 เวลา 00:00 ไทย`,
    // Read from an allowance of its own, although the limit in the text is the constant that name
    // tickets use too.
    remaining: (customer) => allowanceOf(customer, 'groupAppearanceAllowance', groupAppearanceAllowance).remaining,
    question: (price) => `ซื้อบัตรเปลี่ยนรูปลักษณ์กลุ่ม 1 ใบ ด้วย ${price}?`,
  },
};

/**
 * The keys also index `NAME_CHANGE` and the customer's purses in `ticketRow`, so the names must
 * stay the same in all three.
 */
const PRICES = {
  gold: `${grouped(NAME_CHANGE.gold)} ทอง`,
  diamonds: `${NAME_CHANGE.diamonds} เพชร`,
} as const;
type Currency = keyof typeof PRICES;

/**
 * Asks first and sends nothing if the player declines. The button counts as busy only from the
 * request on, not while the question is open.
 */
async function buyTicket(button: HTMLElement, { game, perform }: Desk): Promise<void> {
  // The casts hold because `ticketRow` writes both attributes from typed values. Another button
  // with `data-ticket` would have to set both as well.
  const action = button.dataset.ticket as Ticketed;
  const currency = button.dataset.currency as Currency;
  if (!(await confirmed(translate(TICKETS[action].question(PRICES[currency]))))) return;
  void busy(button, () => buyAloud(game, perform(action, { currency }), TICKETS[action].name));
}

function ticketRow(action: Ticketed, customer: Customer): Markup {
  const { item, name, lines, remaining } = TICKETS[action];
  const left = remaining(customer);
  // A missing diamond balance counts as 0, which disables that button for any price above zero.
  const purses = { gold: spendableGold(customer), diamonds: customer.diamonds ?? 0 };
  const button = (currency: Currency): Markup => {
    // Worked out per currency: with one ticket left, enough gold and too few diamonds, only the
    // gold button can be pressed. An allowance of 0 or a payment hold disables both.
    const barred = !left || purses[currency] < NAME_CHANGE[currency] || customer.paymentHold;
    return markup`<button type="button" class="button" data-ticket="${action}" data-currency="${currency}"${flag('disabled', barred)}>ซื้อ · ${PRICES[currency]}</button>`;
  };
  return goods(itemIcon(item), name, lines(left), markup`${button('gold')}${button('diamonds')}`);
}

/**
 * `picture` may be false for a row without an image, as with the auras.
 */
const goods = (
  picture: Markup | false,
  name: string | Markup,
  line: string | Markup,
  buttons: Markup,
): Markup => markup`
  <article class="goods">${picture}
    <div><strong>${name}</strong><p class="muted">${line}</p></div>
    <div class="goods-buttons">${buttons}</div></article>`;

function catalogue(customer: Customer, withAuras: boolean): Markup {
  const { diamonds = 0, paymentHold, name } = customer;
  // One allowance carries two separate counts: `remaining` is for exchanging gold and
  // `wardRemaining` for wards, so using up one leaves the other's button enabled.
  const { remaining, wardRemaining } = allowanceOf(customer, 'cashShopAllowance', cashShopAllowance);
  // Describes a purchase in data attributes, which `bindRequests` takes over after the draw.
  // `count` is the amount of goods, so the gold exchange passes the gold received and not the
  // number of exchanges. The button is disabled at `left` 0, under a payment hold, or when
  // diamonds fall short: at a price of 50, a balance of 49 disables it and 50 doesn't.
  const request = (
    action: ServiceAction<'cashShop'>,
    goods: string,
    count: number,
    label: string,
    price: number,
    left: number,
  ): Markup =>
    markup`<button type="button" class="button" data-action="${action}" data-goods="${goods}" data-count="${count}" data-once="diamonds"${flag('disabled', !left || diamonds < price || paymentHold)}>${label}</button>`;
  return markup`
    <header class="offers-head"><small class="eyebrow"><span aria-hidden="true">◆</span> <span>สินค้าของ Duke</span></small>
      <h3>เลือกสิ่งที่ต้องการ</h3><span>เพชร <b>${amount(diamonds)} ◆</b></span>
      <p class="muted">ยินดีต้อนรับ ซื้อสินค้าด้วยเพชรได้ที่นี่</p></header>
    <div class="goods-list">
    ${ticketRow('buyNameTicket', customer)}
    ${goods(
      itemIcon('cash'),
      'ทอง',
      markup`${CASH_EXCHANGE.gold} ทอง · แลกครั้งละ ${CASH_EXCHANGE.diamonds} เพชร · จำกัดคนละ ${CASH_EXCHANGE.dailyLimit} ครั้งต่อวัน<br />
        วันนี้เหลือ ${remaining} / ${CASH_EXCHANGE.dailyLimit} ครั้ง · รีเซ็ตทุกวันเวลา 00:00 น. ประเทศไทย`,
      request(
        'exchangeGold',
        'ทอง',
        CASH_EXCHANGE.gold,
        `แลก · ${CASH_EXCHANGE.diamonds} ◆`,
        CASH_EXCHANGE.diamonds,
        remaining,
      ),
    )}
    ${goods(
      itemIcon(CASH_WARD.item),
      'เครื่องรางคุ้มครอง',
      markup`ใช้กับการตีบวก ป้องกันอุปกรณ์พังเมื่อพลาด · ใช้ 1 ใบทั้งสำเร็จและพลาด ไม่เพิ่มอัตราสำเร็จ<br />
        ซื้อได้อีก ${wardRemaining} / ${CASH_WARD.dailyLimit} ใบวันนี้ · รีเซ็ตเที่ยงคืนไทย · โควต้าแยกจากแลกทอง`,
      request('buyWard', 'เครื่องรางคุ้มครอง', 1, `ซื้อ · ${CASH_WARD.diamonds} ◆`, CASH_WARD.diamonds, wardRemaining),
    )}
    ${
      withAuras &&
      goods(
        false,
        markup`<small class="eyebrow" translate="no">FEATURED / AURA</small>ออร่ารอบตัว`,
        `ออร่าตกแต่ง ${AURAS_FOR_SALE} แบบ · ดูตัวอย่างก่อนซื้อ · แบบละ ${AURA_PRICE} เพชร · ไม่มีโบนัสต่อสู้`,
        markup`<button type="button" class="button-quiet" id="duke-aura-shop">ดูออร่า →</button>`,
      )
    }
    ${ticketRow('buyGroupAppearanceTicket', customer)}
    ${goods(
      markup`<img src="/assets/duke-shop-v1/characterRename.png" width="64" height="64" alt="" />`,
      'เปลี่ยนชื่อตัวละคร',
      markup`ชื่อปัจจุบัน: <b class="player-name">${name}</b> · ใช้ใบเปลี่ยนชื่อหรือ ${NAME_CHANGE.diamonds} เพชรได้ที่หน้าต่างตัวละคร`,
      markup`<button type="button" class="button-quiet" id="duke-open-rename">ไปหน้าตัวละคร →</button>`,
    )}</div>`;
}
