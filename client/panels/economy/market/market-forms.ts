/*
 * Draws the forms for sales and buy orders, reads them and sends their commands. `saleForm` and
 * `orderForm` make the markup; `bindSale` and `bindOrders` have to run once it is in the panel, as
 * they look up its fields by name. Both read prices and quantity through `bidIn`, show a quote
 * while the player types, and ask for agreement before they call `command`.
 */
import { MARKET_RULES, marketBatchKey } from '../../../../shared/economy/player-market.ts';
import { tradableItem } from '../../../../shared/economy/trade.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import type { ItemUnit } from '../../../../shared/types/item.ts';
import type { OpenMarket } from '../../../../shared/types/market.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { flag, type Markup, markup, NOTHING } from '../../../kit/drawing/markup.ts';
import { agreed } from '../../../kit/pressing/question.ts';
import { inThaiOrder } from '../../../language/thai-order.ts';
import { itemDescription, itemTitle } from '../../common/items/item-ui.ts';
import type { MarketCounter } from './market-command.ts';
import { marketHTML } from './market-refresh.ts';
import { pairText } from '../../common/items/money.ts';

/** Data of the panel for one drawing. */
export interface MarketVisit extends MarketCounter {
  el: HTMLElement;
  player: SelfState;
  market: OpenMarket;
  /** Items of the bag that can be sold. */
  goods: readonly ItemUnit[];
}

let tradable: readonly string[] | undefined;

/** All that may be dealt in, by its Thai name. */
export const catalogue = (): readonly string[] =>
  (tradable ??= Object.keys(ITEMS)
    .filter((type) => tradableItem({ type }, {}, ITEMS))
    .sort((a, b) => inThaiOrder(ITEMS[a]!.name, ITEMS[b]!.name)));

const { maxPrice, maxListingsPerSeller, maxBuyOrdersPerBuyer, listingDays } = MARKET_RULES;

/**
 * `more` adds attributes to the input. The limits in the markup only guide the browser, so
 * `readBid` tests the values again.
 */
const priceField = (name: string, label: string, value: string, more = NOTHING): Markup => markup`
  <label class="field">${label}
    <input type="number" inputmode="numeric" name="${name}" min="0" max="${maxPrice}" step="1" required value="${value}"${more} /></label>`;

const quantityField = (max: number): Markup => markup`
  <label class="field">จำนวนชิ้น
    <input type="number" inputmode="numeric" name="quantity" min="1" max="${max}" step="1" value="1" required /></label>`;

/** The sale form. Weapons that can't be sold are listed with the reason, as players look for them first. */
export function saleForm({ inventory, equipment }: SelfState, goods: readonly ItemUnit[]): Markup {
  // Compares by object, so `goods` has to hold the very units of `inventory`; copies would list a
  // weapon twice, for sale and held back.
  const sellable = new Set(goods);
  const heldBack = inventory.filter((unit) => ITEMS[unit.type]?.kind === 'weapon' && !sellable.has(unit));
  // Equipment values are item ids here. A held back weapon in this set gets the advice to take it
  // off first, while others are shown as bound or not for sale.
  const worn = new Set(Object.values(equipment));
  const none = flag('disabled', !goods.length);
  return markup`
    <form id="market-list" class="card">
      <h3>ตั้งขายสินค้า</h3>
      <p class="muted">ฝากขายฟรี · อายุประกาศ ${listingDays} วัน</p>
      <label class="field">เลือกของจากกระเป๋า
        <select name="itemId" required${none}>
          <option value="">${goods.length ? 'เลือกสินค้าที่ต้องการฝากขาย' : 'ไม่มีของที่ฝากขายได้'}</option>
          ${goods.map((unit) => markup`<option value="${unit.id}" data-market-key="${unit.id}">${itemTitle(unit)}</option>`)}
          ${heldBack.map(
            (unit) =>
              markup`<option value="${unit.id}" data-market-key="${unit.id}" disabled>${itemTitle(unit)} · ${
                worn.has(unit.id) ? 'ถอดอาวุธก่อนขาย' : 'ของผูกมัด / ห้ามขาย'
              }</option>`,
          )}
        </select></label>
      ${quantityField(1)}
      <p class="muted">อาวุธในกระเป๋าขายได้ · อาวุธที่สวมอยู่ต้องถอดก่อน · ของผูกมัดและรางวัลที่ห้ามขายลงตลาดไม่ได้</p>
      <div id="market-selected"></div>
      ${priceField('price', 'ราคาทองต่อชิ้น', '', markup` placeholder="ระบุราคาขาย"${none}`)}
      ${priceField('diamondPrice', 'ราคาเพชรต่อชิ้น', '0')}
      <p id="market-quote" class="muted" role="status"></p>
      <button class="button"${none}>ฝากขายสินค้า</button>
    </form>`;
}

export const orderForm = (): Markup => markup`
  <form id="market-buy-order" class="card">
    <h3>ตั้งรับซื้อสินค้า</h3>
    <p class="muted">เลือกชนิดสินค้าและวางเงินค้ำไว้ ${listingDays} วัน · รับของที่คลังตลาด</p>
    <label class="field">สินค้าที่ต้องการ
      <select name="itemType" required><option value="">เลือกสินค้า</option>${catalogue().map(
        (type) => markup`<option value="${type}">${ITEMS[type]!.name}</option>`,
      )}</select></label>
    ${quantityField(maxBuyOrdersPerBuyer)}
    ${priceField('price', 'เสนอทองต่อชิ้น', '0')}
    ${priceField('diamondPrice', 'เสนอเพชรต่อชิ้น', '0')}
    <p class="muted">ใส่ทอง เพชร หรือทั้งสองอย่างได้ · เงินจะถูกกันไว้ทันที</p>
    <p class="market-quote muted" role="status"></p>
    <button class="button">ตั้งรับซื้อ</button>
  </form>`;

/**
 * Prices are per item. `each` and `total` are texts that are also filled in when `valid` is false,
 * so test that first.
 */
interface Bid {
  gold: number;
  diamonds: number;
  quantity: number;
  valid: boolean;
  each: string;
  total: string;
}

const fieldOf = (form: HTMLFormElement, name: string): HTMLInputElement =>
  form.elements.namedItem(name) as HTMLInputElement;

const isPrice = (value: number): boolean => Number.isSafeInteger(value) && value >= 0 && value <= maxPrice;

export function readBid(gold: number, diamonds: number, quantity: number): Bid {
  // One of the two prices may be 0, but not both. An emptied field reads as 0, which is allowed
  // for one price but makes the quantity invalid.
  const valid =
    isPrice(gold) && isPrice(diamonds) && gold + diamonds > 0 && Number.isSafeInteger(quantity) && quantity > 0;
  return {
    gold,
    diamonds,
    quantity,
    valid,
    each: pairText(gold, diamonds),
    total: pairText(gold * quantity, diamonds * quantity),
  };
}

/**
 * The order of the names has to follow the parameters of `readBid`, which takes three plain
 * numbers and could not tell them apart.
 */
const bidIn = (form: HTMLFormElement): Bid =>
  readBid(
    ...(['price', 'diamondPrice', 'quantity'].map((name) => Number(fieldOf(form, name).value)) as [
      number,
      number,
      number,
    ]),
  );

/** The seller's income per item after today's tax. */
const afterTax = (price: number, taxBps: number): number => Math.floor(price * (1 - taxBps / 10_000));

/**
 * Rounds each currency down on its own: at 500 basis points, 99 gold leave 94.05, shown as 94, and
 * 1 diamond leaves 0. If nothing is left in either, the text is 0 gold.
 */
export function saleQuote({ gold, diamonds, quantity, valid, each, total }: Bid, taxBps: number): string {
  if (!valid) return 'ใส่จำนวนและราคาต่อชิ้นเป็นทองหรือเพชรอย่างน้อยหนึ่งอย่าง';
  const net = pairText(afterTax(gold, taxBps), afterTax(diamonds, taxBps)) || '0 ทอง';
  return `ราคาต่อชิ้น ${each} · ${quantity} ชิ้น รวม ${total} · ประมาณรับสุทธิต่อชิ้น ${net} · ภาษีคิดตามสิทธิ์ตอนขายสำเร็จ`;
}

/** Limits a field to `max` and reduces its value if needed. */
function limit(field: HTMLInputElement, max: number): void {
  field.max = String(max);
  // An empty field or 0 becomes 1 before the limit applies: with `max` 3, an empty field gives 1
  // and 7 gives 3.
  field.value = String(Math.min(Number(field.value) || 1, max));
}

const submitButton = (form: HTMLFormElement): HTMLButtonElement => form.querySelector<HTMLButtonElement>('button')!;

/**
 * Handlers are assigned as properties, so binding the same form again replaces them instead of
 * sending a sale twice.
 */
export function bindSale({ el, player, market, goods, command }: MarketVisit): void {
  const form = el.querySelector<HTMLFormElement>('#market-list')!;
  const quote = (): void => {
    form.querySelector('#market-quote')!.textContent = saleQuote(bidIn(form), market.taxBps);
  };

  /** The chosen item and all identical ones. */
  function chosen(): ItemUnit[] {
    // The selected unit goes first, so a sale of one item sells exactly that one and not a twin.
    const unit = goods.find(({ id }) => id === fieldOf(form, 'itemId').value);
    if (!unit) return [];
    const key = marketBatchKey(unit);
    return [unit, ...goods.filter((other) => other !== unit && marketBatchKey(other) === key)];
  }

  // Runs at the start and whenever another item is chosen. It limits the quantity before it
  // quotes, so the quote shows the reduced number.
  function preview(): void {
    const alike = chosen();
    const [unit] = alike;
    // The chosen item is no longer in the bag.
    if (!unit) fieldOf(form, 'itemId').value = '';
    // The player's own listings use up places: with 5 identical items and 3 free places, the
    // quantity stops at 3. The limit stays at 1 or more, even without an item or a place.
    const mine = market.listings.filter(({ sellerId }) => sellerId === player.id).length;
    limit(fieldOf(form, 'quantity'), Math.max(1, Math.min(alike.length, maxListingsPerSeller - mine)));
    marketHTML(
      form.querySelector('#market-selected')!,
      unit
        ? markup`${itemIcon(unit)}<div><strong>${itemTitle(unit)}</strong>
            <p class="muted">${itemDescription(unit, player)} · มี ${alike.length} ชิ้น</p></div>`
        : NOTHING,
    );
    quote();
  }

  form.oninput = quote;
  // Change events of all fields bubble up here. `clearSale` also sends one from `itemId`, which
  // brings the preview and the limit up to date after a reset.
  form.onchange = ({ target }) => void ((target as HTMLElement).matches('[name="itemId"]') && preview());
  form.onsubmit = async (event) => {
    event.preventDefault();
    // Read before the question, so that what the player agrees to is what is sent, even if the
    // fields change meanwhile.
    const { gold, diamonds, quantity, valid, each, total } = bidIn(form);
    const units = chosen().slice(0, quantity);
    if (!valid || !units.length || units.length < quantity) return;
    const question = `ยืนยันฝากขาย ${itemTitle(units[0]!)} ${quantity} ชิ้น ราคาต่อชิ้น ${each} · รวม ${total}?`;
    if (!(await agreed(el, question, 'ของจะย้ายจากกระเป๋าไปอยู่ในตลาด'))) return;
    const itemIds = units.map(({ id }) => id);
    // `mixed` leaves it to the amounts which currency counts, as in `paymentOf`.
    const price = { price: gold, diamondPrice: diamonds, currency: 'mixed' };
    void command('list', { itemId: itemIds[0], itemIds, quantity, ...price }, submitButton(form));
  };
  preview();
}

export function bindOrders({ el, player, market, command }: MarketVisit): void {
  const form = el.querySelector<HTMLFormElement>('#market-buy-order')!;
  const mine = (market.buyOrders ?? []).filter(({ buyerId }) => buyerId === player.id).length;
  const quote = (): void => {
    const { valid, each, quantity, total } = bidIn(form);
    form.querySelector('.market-quote')!.textContent = valid
      ? `ราคาต่อชิ้น ${each} · รับซื้อ ${quantity} ชิ้น · กันเงินรวม ${total}`
      : 'ระบุจำนวนและราคารับซื้อต่อชิ้น';
  };

  form.oninput = quote;
  form.onsubmit = async (event) => {
    event.preventDefault();
    const itemType = fieldOf(form, 'itemType').value;
    const { gold, diamonds, quantity, valid, each, total } = bidIn(form);
    // An item type outside the catalogue, an invalid bid or a quantity above the places left ends
    // here without a question.
    if (!catalogue().includes(itemType) || !valid || quantity > Number(fieldOf(form, 'quantity').max)) return;
    const question = `ยืนยันตั้งรับซื้อ ${ITEMS[itemType]!.name} ${quantity} ชิ้น ราคาต่อชิ้น ${each}?`;
    if (!(await agreed(el, question, `ระบบจะกันเงินรวม ${total} ไว้จนกว่าจะซื้อสำเร็จ ถอน หรือหมดอายุ`))) return;
    const price = { price: gold, diamondPrice: diamonds, currency: 'mixed' };
    void command('postBuyOrder', { itemType, quantity, ...price }, submitButton(form));
  };
  // Takes the player's open orders off the allowance and lowers a quantity that is now too high,
  // before the first quote reads it.
  limit(fieldOf(form, 'quantity'), Math.max(1, maxBuyOrdersPerBuyer - mine));
  quote();
}
