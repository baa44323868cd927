/*
 * Draws a merchant's counter with a tab for buying and one for selling, and binds its buttons. The
 * chosen tab, the place to sell from and the typed amounts live in a view kept for the
 * conversation; handlers change the view and then ask for a new draw. Purchases are sent from
 * here, while a sale is first gathered into one offer and handed to a dialog. A profile decides
 * stock and texts, and without one the counter is the community store.
 */
import { MOST_AT_ONCE } from '../../../../shared/economy/amount.ts';
import { amount } from '../../../language/numbers.ts';
import { ENERGY_DRINKS, energyAllowance } from '../../../../shared/body/energy-drinks.ts';
import type { CounterProfile } from '../../../../shared/crafting/counter-profile.ts';
import { spendableGold } from '../../../../shared/economy/activity-gold.ts';
import { npcSalePrice } from '../../../../shared/economy/npc-sale-price.ts';
import { salesTaxBps, tradeTax } from '../../../../shared/economy/trade.ts';
import { FASHIONS, SHOP_STOCK, SLOT_NAMES } from '../../../../shared/items/customization.ts';
import { itemText } from '../../../../shared/items/item-text.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { InventoryStack } from '../../../../shared/types/item.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import { busy, press } from '../../../kit/pressing/press.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import { itemTitle } from '../../common/items/item-ui.ts';
import {
  bindQuantityDrafts,
  quantityField,
  type QuantityDrafts,
  readQuantity,
} from '../../common/items/quantity-input.ts';
import { buyAloud, buyGoods, conversationMemory, type Customer, type Desk } from '../../common/counter.ts';
import { confirmSale, type Sale } from './sale-dialog.ts';
import { type SaleSource, shopSaleRows } from './shop-sales.ts';

/** The counter for buying and selling, used by all merchants. */

interface View {
  tab: 'buy' | 'sell';
  /**
   * Where the items for sale are taken from. It also chooses the texts and the destination of the
   * gold on the sell page.
   */
  source: SaleSource;
  /**
   * Typed amounts under keys such as `buy:bandage` or `sell:bag:a`, so both pages can share one
   * map.
   */
  drafts: QuantityDrafts;
}

/**
 * A function rather than a fixed object, so that conversations don't share one map of drafts.
 */
const viewOf = conversationMemory((): View => ({ tab: 'buy', source: 'bag', drafts: new Map() }));

export interface MerchantOptions {
  /** The merchant's goods. Without it, it is the community store, which sells fashion as well. */
  profile?: CounterProfile;
  /** Shown above the goods. */
  special?: Markup;
}

export function renderMerchantCounter(
  offers: HTMLElement,
  desk: Desk,
  { profile, special }: MerchantOptions = {},
): void {
  const { root, customer, again } = desk;
  const view = viewOf(root, customer);
  // Fixed for this draw. The handlers below use this `source`, so they work on the rows that the
  // player sees, and a switch takes effect through the next draw.
  const { tab, source } = view;
  const town = profile ? 'บางพลัด' : 'ประเวศ';
  redraw(
    offers,
    markup`
      ${heading(tab, profile)}
      <section class="lui-shop-page goods-list" role="tabpanel">
        ${tab === 'buy' ? markup`${special}${buyPage(customer, view, profile)}` : sellPage(customer, view, town)}
      </section>`,
  );
  // Gets the same map from which the pages take their starting amounts, so what is typed isn't
  // lost when the counter is drawn again.
  bindQuantityDrafts(offers, view.drafts);

  press(offers, '[data-lui-tab]', ({ dataset }) => {
    view.tab = dataset.luiTab as View['tab'];
    again();
  });
  press(offers, '[data-source]', ({ dataset }) => {
    view.source = dataset.source as SaleSource;
    again();
  });
  press(offers, '[data-buy]', (button) => buy(button, desk));
  press(offers, '[data-fashion]', (button) => {
    const item = button.dataset.fashion!;
    void busy(button, () => buyAloud(desk.game, desk.perform('fashion', { item }), FASHIONS[item]!.name));
  });

  // Shared by the three sell buttons. The gross price counts `memberIds` and not `quantity`,
  // because a partial sale shortens only the ids: 2 out of a row of 5, at 10 each, give 20.
  const offer = (name: string, rows: readonly InventoryStack[]): void => {
    const sale: Sale = {
      source,
      ids: rows.flatMap(({ memberIds }) => memberIds),
      gross: rows.reduce((sum, row) => sum + grossOf(row, row.memberIds.length), 0),
      name,
      warehouseRevision: customer.warehouse?.revision,
    };
    confirmSale(desk, sale, town);
  };
  // Groups the items again and finds the row by the id on its article. The ids must therefore come
  // out as they did when the page was drawn from the same customer.
  const rowOf = (button: HTMLElement): InventoryStack =>
    shopSaleRows(customer, source).find(({ id }) => id === button.closest<HTMLElement>('[data-row]')!.dataset.row)!;
  press(offers, '[data-sell="some"]', (button) => {
    const row = rowOf(button);
    const amount = readQuantity(fieldBeside(button), row.quantity);
    // Takes the first ids of the row: an amount of 2 from a, e and h sells a and e. Without a
    // usable amount no offer is made.
    if (amount) offer(itemTitle(row), [{ ...row, memberIds: row.memberIds.slice(0, amount) }]);
  });
  press(offers, '[data-sell="row"]', (button) => {
    const row = rowOf(button);
    offer(itemTitle(row), [row]);
  });
  // Rows may have different prices, so `offer` adds them up row by row and shows a single dialog
  // for the lot.
  press(offers, '[data-sell="all"]', () => offer('ของที่ขายได้ทั้งหมด', shopSaleRows(customer, source)));
}

/**
 * Relies on an article having one quantity field, and serves the buy and the sell buttons alike.
 */
const fieldBeside = (button: HTMLElement): HTMLInputElement =>
  button.closest('article')!.querySelector<HTMLInputElement>('[data-quantity-key]')!;

/**
 * On the sell tab the title is the same for all merchants. Craft patterns change only the texts
 * for buying.
 */
function heading(tab: View['tab'], profile?: CounterProfile): Markup {
  const patterns = profile?.craftOnlyCatalog;
  const [title, line] =
    tab === 'sell'
      ? ['ขายของ', 'เลือกขายของในตัวหรือในคลังประจำเมือง']
      : patterns
        ? ['แบบคราฟอุปกรณ์ Lv.11–20', 'เลือกแบบแล้วนำวัสดุไปคราฟที่ช่างภัทร ชั้น 3']
        : ['ซื้อของเตรียมเดินทาง', 'พิมพ์จำนวนที่ต้องการซื้อ'];
  const tabButton = (name: View['tab'], label: string): Markup =>
    markup`<button type="button" role="tab" data-lui-tab="${name}" aria-selected="${String(tab === name)}">${label}</button>`;
  return markup`
    <header class="offers-head"><small class="eyebrow"><span aria-hidden="true">▣</span> <span>${profile?.title ?? 'สหกรณ์ชุมชน / ลุงชัย'}</span></small>
      <h3>${title}</h3><p class="muted">${line}</p></header>
    <div class="tabs" role="tablist">
      ${tabButton('buy', patterns ? 'แบบคราฟอุปกรณ์' : 'ซื้อสินค้า')}${tabButton('sell', 'ขายของ')}</div>`;
}

/** How many can be bought now, and what remains of a daily limit. */
function ration(customer: Customer, type: string): { most: number; left?: number } {
  // Undefined means that no daily limit applies. The server's time is preferred to the browser's
  // clock, which may be off.
  const left = energyAllowance(customer, type, customer.serverTime ?? Date.now())?.remaining;
  // `??` keeps a remainder of 0 as it is, so a used-up limit gives `most` 0 and doesn't turn into
  // the general maximum.
  return { most: left ?? MOST_AT_ONCE, left };
}

function buyPage(customer: Customer, { drafts }: View, profile?: CounterProfile): Markup {
  const note = profile?.craftOnlyCatalog
    ? 'รายการแบบคราฟ · อุปกรณ์แต่ละชิ้นใช้วัสดุประจำพื้นที่'
    : profile?.key === 'ammoShop'
      ? `ซื้อกระสุนครั้งละ 1–${MOST_AT_ONCE} ชิ้น · ตรวจจำนวนและทองก่อนซื้อ`
      : `ซื้อครั้งละ 1–${MOST_AT_ONCE} ชิ้น · ชูกำลังชนิดบัฟเดินซื้อได้ตามโควตาที่เหลือ`;
  // A profile without stock shows no goods. It doesn't fall back to those of the community store.
  const stock = profile ? (profile.stock ?? []) : SHOP_STOCK.shop;
  return markup`
    <p class="muted">${note}</p>
    ${stock.map((type) => product(type, customer, drafts, profile?.craftOnlyCatalog))}
    <h4>แฟชั่นถาวร · ซื้อครั้งเดียว</h4>
    ${profile ? markup`<p class="muted">มีขายที่สหกรณ์ชุมชน ประเวศ</p>` : fashions(customer)}`;
}

function product(type: string, customer: Customer, drafts: QuantityDrafts, patternOnly?: boolean): Markup {
  const { name, price = 0 } = ITEMS[type]!;
  const { most, left } = ration(customer, type);
  const drink = own(ENERGY_DRINKS, type);
  const key = `buy:${type}`;
  // With nothing left today `most` is 0, but the field still gets a maximum of 1 so that its range
  // isn't empty. The disabled button is what stops the purchase. Patterns have neither field nor
  // button.
  return markup`
    <article class="goods">${itemIcon(type)}
      <div><strong>${name}</strong><p class="muted">${itemText(type)}</p>
        ${drink && markup`<small>${left === undefined ? 'ซื้อได้ไม่จำกัดต่อวัน' : `วันนี้เหลือ ${left} / ${drink.dailyLimit!} ขวด`}</small>`}</div>
      ${
        patternOnly
          ? markup`<small class="muted">แบบคราฟ · ช่างภัทร ชั้น 3</small>`
          : markup`${quantityField(key, Math.max(1, most), drafts.get(key), 'จำนวนซื้อ')}
              <button type="button" class="button" data-buy="${type}"${flag('disabled', !most || customer.paymentHold)}>
                <span>ซื้อสินค้า</span> <small>${amount(price)} ทอง / ชิ้น</small></button>`
      }
    </article>`;
}

function buy(button: HTMLElement, desk: Desk): void {
  const item = button.dataset.buy!;
  // The limit is worked out again at the press, since the draw doesn't keep it. An amount that
  // reads as nothing or 0 sends no request.
  const quantity = readQuantity(fieldBeside(button), ration(desk.customer, item).most);
  if (quantity) void buyGoods(button, desk, item, quantity);
}

function fashions(customer: Customer): Markup[] {
  const purse = spendableGold(customer);
  return Object.entries(FASHIONS).map(([id, { name, slot, sprite, price }]) => {
    // Undefined if the customer has no wardrobe, which counts as not owned.
    const owned = customer.wardrobe?.includes(id);
    return markup`
      <article class="goods">${itemIcon(sprite)}
        <div><strong>${name}</strong><p class="muted">${SLOT_NAMES[slot]} · แฟชั่นถาวร</p></div>
        <button type="button" class="button" data-fashion="${id}"${flag('disabled', owned || purse < price || customer.paymentHold)}>
          ${owned ? 'เป็นเจ้าของแล้ว' : `ซื้อ ${amount(price)} ฿`}</button></article>`;
  });
}

/**
 * The price before tax. The row goes along with the item's rules, so the price can depend on the
 * piece itself.
 */
const grossOf = (row: InventoryStack, count: number): number => count * npcSalePrice(ITEMS[row.type], row);

/** Texts for selling from the bag and from the warehouse. */
const STORES: Readonly<Record<SaleSource, { sellAll: string; row: (quantity: number, net: string) => string }>> = {
  bag: {
    sellAll: 'ขายของในตัวทั้งหมด',
    row: (quantity, net) => `ในตัว ${quantity} ชิ้น · รับสุทธิ 1 ชิ้น ${net} ทอง`,
  },
  warehouse: {
    sellAll: 'ขายของในคลังทั้งหมด',
    row: (quantity, net) => `ในคลัง ${quantity} ชิ้น · รับสุทธิ 1 ชิ้น ${net} ทอง`,
  },
};

function sellPage(customer: Customer, { source, drafts }: View, town: string): Markup {
  const { warehouse, paymentHold, salesTaxRemainder } = customer;
  const rows = shopSaleRows(customer, source);
  // In hundredths of a percent, hence the division by 100 in the footer: 250 is shown as 2.5%.
  const taxBps = salesTaxBps(customer, customer.serverTime ?? Date.now());
  const store = STORES[source];
  // Gold from a bag sale goes to the bag, and gold from a warehouse sale goes straight to the
  // warehouse, whose balance is shown for that reason.
  const destination = source === 'bag' ? 'ทองเข้ากระเป๋า' : `ทองเข้าคลังโดยตรง · ทองในคลัง ${amount(warehouse?.coins ?? 0)}`;
  const held = flag('disabled', paymentHold);
  const sourceButton = (name: SaleSource, label: string, shut = false): Markup =>
    markup`<button type="button" class="button-quiet" data-source="${name}" aria-pressed="${String(source === name)}"${flag('disabled', shut)}>${label}</button>`;

  const saleRow = (row: InventoryStack): Markup => {
    const { id, quantity } = row;
    // The source is part of the key, so amounts typed for the bag and for the warehouse stay
    // apart.
    const key = `sell:${source}:${id}`;
    // The net price of one piece after tax, for display only. The offer is made from the gross
    // price.
    const { net } = tradeTax(grossOf(row, 1), taxBps, salesTaxRemainder);
    // The button for the whole row appears from 2 pieces on. For a single piece it would do the
    // same as the one before it.
    return markup`
      <article class="goods" data-row="${id}">${itemIcon(row)}
        <div><strong>${itemTitle(row)}</strong>
          <p class="muted">${store.row(quantity, amount(net))}</p></div>
        ${quantityField(key, quantity, drafts.get(key), 'จำนวนขาย')}
        <button type="button" class="button-quiet" data-key="sell-some" data-sell="some"${held}>ขายตามจำนวน</button>
        ${quantity > 1 && markup`<button type="button" class="button-quiet" data-key="sell-row" data-sell="row"${held}>ขายทั้งหมด ${quantity} ชิ้น</button>`}
      </article>`;
  };

  // Counts pieces and not rows: rows of 2, 1 and 1 give 4.
  const total = rows.reduce((sum, { quantity }) => sum + quantity, 0);
  // The warehouse can be chosen only while its merchant is available, and a missing warehouse
  // counts as unavailable. Selling everything is disabled when there are no rows or payments are
  // on hold.
  return markup`
    <div class="sale-sources" role="group" aria-label="ที่เก็บของที่จะขาย">
      ${sourceButton('bag', 'ขายของในตัว')}
      ${sourceButton('warehouse', `ขายของในคลัง${town}`, !warehouse?.merchantAvailable)}</div>
    ${rows.length ? rows.map(saleRow) : markup`<p>ไม่มีของที่ขายได้ในที่เก็บนี้</p>`}
    <footer class="sale-all">
      <button type="button" class="button" data-sell="all"${flag('disabled', !rows.length || paymentHold)}>
        <span>${store.sellAll}</span> <small>${total} ชิ้น</small></button>
      <p class="muted">${destination} · ภาษีขาย ${taxBps / 100}%</p></footer>
    <p class="muted">ข้ามของล็อก สวมใส่ ผูกมัด และของภารกิจ</p>`;
}
