/*
 * Draws the pharmacy counter, where medicine is bought on one tab and sold back on the other.
 * PHARMACY.render fetches the remembered visit, draws the frame and tabs, then hands the offers
 * area to showMedicine or showSales, which draw the cards and wire their buttons. Tab, sale source
 * and typed quantities live in that shared Visit, so handlers change it and call again() to have
 * the counter drawn from the new values. Purchases go straight to buyGoods, while a sale is packed
 * into a Sale object and passed to confirmSale. Quantity fields must be drawn before
 * bindQuantityDrafts runs on them.
 */
import { MOST_AT_ONCE } from '../../../../shared/economy/amount.ts';
import { amount } from '../../../language/numbers.ts';
import { HORSE_PILL, pharmacyAllowance } from '../../../../shared/body/pharmacy.ts';
import { spendableGold } from '../../../../shared/economy/activity-gold.ts';
import { npcSalePrice } from '../../../../shared/economy/npc-sale-price.ts';
import { thaiDay } from '../../../../shared/economy/thai-day.ts';
import { salesTaxBps } from '../../../../shared/economy/trade.ts';
import { SHOP_STOCK } from '../../../../shared/items/customization.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import type { InventoryStack } from '../../../../shared/types/item.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { signatureOf } from '../../../kit/drawing/json.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import { press } from '../../../kit/pressing/press.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import {
  bindQuantityDrafts,
  quantityField,
  type QuantityDrafts,
  readQuantity,
} from '../../common/items/quantity-input.ts';
import {
  allowanceOf,
  buyGoods,
  conversationMemory,
  type Counter,
  counterFrame,
  counterPage,
  type Customer,
  type Desk,
  OFFERS,
} from '../../common/counter.ts';
import { animatePortrait } from '../../common/talk/talking-portrait.ts';
import { greet } from '../../common/talk/greeting.ts';
import { confirmSale, type Sale } from './sale-dialog.ts';
import { type SaleSource, shopSaleRows } from './shop-sales.ts';

/** The pharmacy, which sells medicine and buys items. */

const GREETING = 'สวัสดีค่ะ เมย์เตรียมเวชภัณฑ์ไว้ให้แล้ว เลือกซื้อเป็นชุดได้เลย ส่วนยาม้ามีผลสุ่มนะคะ';
const PACE = { first: 100, stop: 200, space: 75, letter: 42 };
const TALKING = Array.from({ length: 8 }, (_, k) => `/assets/pharmacy-may-v1/talk/${k}.png`);

const QUICK = [1, 5, 10];
/**
 * Serves both tabs: it lists what is sold here and filters which of the player's items the sell
 * tab offers.
 */
const STOCK: readonly string[] = SHOP_STOCK.pharmacy;

/**
 * The greeting stands twice in the bubble. The data-may-line paragraph, hidden from screen
 * readers, is the one handed to greet, while the visually hidden paragraph carries the whole text
 * at once for them.
 */
const FRAME = counterPage(
  markup`<small class="eyebrow">SAFE ZONE · ร้านยาชุมชน</small>`,
  'เภสัชเมย์',
  markup`<section class="keeper">
    <figure><figcaption class="eyebrow" translate="no">PHARMACIST MAY</figcaption>
      <img src="/assets/pharmacy-may-v1/source.png" width="192" height="192" alt="เภสัชเมย์ถือถาดยา" /></figure>
      <div class="bubble" role="group" aria-label="Bubble Chat เภสัชเมย์">
        <strong>เภสัชเมย์</strong> <small>เวชภัณฑ์พร้อมก่อนเดินทาง</small>
        <p data-may-line aria-hidden="true" data-i18n-skip></p>
        <p class="visually-hidden" aria-live="polite">${GREETING}</p>
      </div>
  </section>`,
  markup`<nav class="tabs" data-tabs aria-label="ซื้อขายร้านยา"></nav>${OFFERS}`,
);

/**
 * Handlers mutate this object in place, so a drawing must read tab and source from it afresh. The
 * drafts map is keyed by the same strings as the quantity fields, with a "buy:" or "sell:" prefix.
 */
interface Visit {
  tab: 'buy' | 'sell';
  source: SaleSource;
  drafts: QuantityDrafts;
}

const visitOf = conversationMemory((): Visit => ({ tab: 'buy', source: 'bag', drafts: new Map() }));

export const PHARMACY: Counter = {
  signature: pharmacyServiceSignature,
  render(desk) {
    const { root, customer, again } = desk;
    const visit = visitOf(root, customer);
    const offers = counterFrame(desk, FRAME);
    redraw(root.querySelector<HTMLElement>('[data-tabs]')!, tabs(visit));
    press(root, '[data-tab]', (button) => {
      visit.tab = button.dataset.tab as Visit['tab'];
      again();
    });
    // Both branches fill the same offers element, so only one set of quantity fields exists at a
    // time for the binding below.
    if (visit.tab === 'buy') showMedicine(offers, desk, visit);
    else showSales(offers, desk, visit);
    bindQuantityDrafts(offers, visit.drafts);
    greet(root.querySelector<HTMLElement>('[data-may-line]')!, desk, {
      words: GREETING,
      pace: PACE,
      portrait: root.querySelector<HTMLImageElement>('.keeper img'),
      talk: (portrait) => animatePortrait(portrait, TALKING),
    });
  },
};

/**
 * Gathers the state this counter's drawing depends on into one comparable value. The Thai day
 * stands in for the raw time, so the value does not change with every tick but does at the day's
 * turn, when the pill quota resets. Anything new that the cards display has to be added here as
 * well.
 */
export function pharmacyServiceSignature({ self, warehouse, time }: StateSnapshot): string {
  const { id, mapId, interaction, coins, activityGold, paymentHold, inventory, capacity, maxWeight } = self;
  // Other buffs are left out, so gaining or losing one does not alter the signature.
  const pills = self.buffs?.filter(({ source }) => source === 'horsePill');
  return signatureOf([
    id,
    mapId,
    interaction?.id,
    interaction?.revision,
    coins,
    activityGold,
    paymentHold,
    inventory,
    capacity,
    maxWeight,
    self.pharmacyAllowance,
    self.pharmacyDaily,
    thaiDay(time),
    salesTaxBps(self, time),
    warehouse?.revision,
    warehouse?.merchantAvailable,
    pills,
  ]);
}

/**
 * The attribute becomes the data- name that the press handlers select on, so "tab" pairs with
 * [data-tab] and "source" with [data-source]. The pressed state comes from comparing value with
 * chosen.
 */
const choice = (attribute: string, value: string, chosen: string, label: string, disabled = false): Markup => markup`
  <button type="button" data-${attribute}="${value}" aria-pressed="${String(value === chosen)}"${flag('disabled', disabled)}>${label}</button>`;

const tabs = ({ tab }: Visit): Markup =>
  markup`${choice('tab', 'buy', tab, 'ซื้อเวชภัณฑ์')}${choice('tab', 'sell', tab, 'ขายเวชภัณฑ์')}`;

/**
 * The server's clock comes first because buff expiry and the sales tax are judged against it; the
 * local clock is only a fallback.
 */
const nowOf = ({ serverTime }: Customer): number => serverTime ?? Date.now();

interface Pills {
  remaining: number;
  working: boolean;
}

function showMedicine(offers: HTMLElement, desk: Desk, { drafts }: Visit): void {
  const { customer } = desk;
  const now = nowOf(customer);
  // A buff without an until counts as expired, since its default of 0 is never later than now.
  const pills: Pills = {
    remaining: allowanceOf(customer, 'pharmacyAllowance', pharmacyAllowance).remaining,
    working: !!customer.buffs?.some(({ source, until = 0 }) => source === HORSE_PILL.item && until > now),
  };
  redraw(
    offers,
    markup`<header class="offers-head"><h3>เตรียมยาให้พร้อม</h3>
        <small class="muted">พิมพ์จำนวน 1–${MOST_AT_ONCE} ชิ้น หรือเลือกปุ่มซื้อด่วน · ยาม้าตามโควตา</small></header>
      <div class="offer-cards">${STOCK.map((type) => medicine(type, customer, pills, drafts))}</div>`,
  );
  press(offers, '[data-buy-typed]', (button) => {
    const item = button.dataset.buyTyped!;
    // The cap is worked out again from the pills of this drawing, matching the limit shown in the
    // field. A falsy result from readQuantity buys nothing.
    const quantity = readQuantity(fieldOf(offers, `buy:${item}`), capOf(item, pills));
    if (quantity) void buyGoods(button, desk, item, quantity);
  });
  press(offers, '[data-buy-quick]', (button) =>
    buyGoods(button, desk, button.dataset.buyQuick!, Number(button.dataset.count)),
  );
}

const fieldOf = (offers: HTMLElement, key: string): HTMLInputElement =>
  offers.querySelector<HTMLInputElement>(`[data-quantity-key="${CSS.escape(key)}"]`)!;

/**
 * Goods without a ration get Infinity, which passes every count comparison and drops out of the
 * Math.min in capOf. With 3 pills left, and MOST_AT_ONCE no lower than that, the pill's cap is 3;
 * with none left it is 0.
 */
const leftOf = (type: string, { remaining }: Pills): number => (type === HORSE_PILL.item ? remaining : Infinity);
const capOf = (type: string, pills: Pills): number => Math.min(MOST_AT_ONCE, leftOf(type, pills));

function medicine(type: string, customer: Customer, pills: Pills, drafts: QuantityDrafts): Markup {
  const { name, description, price = 0 } = ITEMS[type]!;
  const { paymentHold } = customer;
  // A cap of 0 disables the typed purchase, yet the field still gets a maximum of 1 so that its
  // range stays valid.
  const cap = capOf(type, pills);
  const key = `buy:${type}`;
  const rationed = type === HORSE_PILL.item;
  const quick = (count: number): Markup => {
    // Each quick button is judged by its own count. At a price of 30 with 200 spendable gold, 1
    // costs 30 and 5 cost 150, so both stay enabled, while 10 would cost 300 and is barred. The
    // typed button checks only the hold and the cap, as its count is read on pressing.
    const barred = paymentHold || leftOf(type, pills) < count || spendableGold(customer) < price * count;
    return markup`<button type="button" class="button-quiet" data-buy-quick="${type}" data-count="${count}"${flag('disabled', barred)}>ซื้อ ${count}</button>`;
  };
  return markup`
    <article class="card offer${rationed && ' featured'}">${itemIcon(type)}
      <h4>${name}</h4>
      <p class="muted">${description}</p>
      ${
        rationed &&
        markup`<p class="muted">วันนี้เหลือ ${pills.remaining} / ${HORSE_PILL.dailyLimit} เม็ด · รีเซ็ตเที่ยงคืนไทย${pills.working && ' · ฤทธิ์ยาปัจจุบันยังทำงาน'}</p>`
      }
      <p><b>${amount(price)}</b> ทอง / ชิ้น</p>
      ${quantityField(key, Math.max(1, cap), drafts.get(key), 'จำนวนซื้อ')}
      <button type="button" class="button" data-buy-typed="${type}"${flag('disabled', paymentHold || !cap)}>ซื้อตามจำนวน</button>
      <div class="quick-amounts">${QUICK.map(quick)}</div>
    </article>`;
}

function showSales(offers: HTMLElement, desk: Desk, visit: Visit): void {
  const { customer, again } = desk;
  const { source, drafts } = visit;
  const stored = source === 'warehouse';
  // Rows are grouped first and then narrowed to the pharmacy's own goods, so other sellable items
  // do not show up here.
  const rows = shopSaleRows(customer, source).filter(({ type }) => STOCK.includes(type));
  // Basis points become a percentage for display: 250 gives 2.5.
  const tax = salesTaxBps(customer, nowOf(customer)) / 100;
  redraw(
    offers,
    markup`<nav class="tabs" aria-label="ที่เก็บเวชภัณฑ์">
        ${choice('source', 'bag', source, 'ขายของในตัว')}
        ${choice('source', 'warehouse', source, 'ขายของในคลังประเวศ', !customer.warehouse?.merchantAvailable)}</nav>
      <header class="offers-head"><h3>${stored ? 'เวชภัณฑ์ในคลัง' : 'เวชภัณฑ์ในตัว'}</h3>
        <small class="muted">${stored ? 'ทองเข้าคลังโดยตรง' : 'ทองเข้ากระเป๋า'} · ภาษี ${tax}%</small></header>
      <div class="offer-cards">${rows.map((row) => sale(row, source, drafts))}</div>
      ${!rows.length && markup`<p class="muted">ไม่มีเวชภัณฑ์ที่ขายได้ในที่เก็บนี้</p>`}`,
  );
  press(offers, '[data-source]', (button) => {
    visit.source = button.dataset.source as SaleSource;
    again();
  });
  press(offers, '[data-sell]', (button) => {
    // The rows are those of this drawing, so the button's id matches one of them.
    const row = rows.find(({ id }) => id === button.dataset.sell)!;
    const count = readQuantity(fieldOf(offers, saleKey(source, row)), row.quantity);
    if (!count) return;
    const { name } = ITEMS[row.type]!;
    // One id is sent per unit, taken from the front of the row. Selling 2 from a row of 5 at 40
    // gold each passes the first two memberIds and a gross of 80; tax is left to the dialog.
    const sale: Sale = {
      source,
      ids: row.memberIds.slice(0, count),
      gross: count * priceOf(row),
      name,
      warehouseRevision: customer.warehouse?.revision,
      question: (net) => `ขาย ${name} ${count} ชิ้น รับสุทธิ ${amount(net)} ทอง ${stored ? 'เข้าคลัง' : 'เข้ากระเป๋า'}?`,
    };
    confirmSale(desk, sale, 'ประเวศ');
  });
}

/**
 * The source is part of the key, so an amount typed for the bag is not reused for the warehouse.
 */
const saleKey = (source: SaleSource, { id }: InventoryStack): string => `sell:${source}:${id}`;
const priceOf = (row: InventoryStack): number => npcSalePrice(ITEMS[row.type], row);

const sale = (row: InventoryStack, source: SaleSource, drafts: QuantityDrafts): Markup => markup`
  <article class="card offer">${itemIcon(row)}
    <h4>${ITEMS[row.type]!.name}</h4>
    <p class="muted">มี ${row.quantity} ชิ้น · รับซื้อ ${amount(priceOf(row))} ทอง / ชิ้นก่อนภาษี</p>
    ${quantityField(saleKey(source, row), row.quantity, drafts.get(saleKey(source, row)), 'จำนวนขาย')}
    <button type="button" class="button" data-sell="${row.id}">ขายตามจำนวน</button>
  </article>`;
