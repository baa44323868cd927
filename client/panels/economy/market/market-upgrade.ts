import { amount } from '../../../language/numbers.ts';
import { fitsOrder, marketVariantKey } from '../../../../shared/economy/player-market.ts';
import { SLOT_NAMES } from '../../../../shared/items/customization.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { asWritten } from '../../../../shared/kit/as-written.ts';
import { assign } from '../../../../shared/kit/assign.ts';
import { twoDigits } from '../../../../shared/kit/numbers.ts';
import { own } from '../../../../shared/kit/own.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { flag, type Markup, markup, NOTHING } from '../../../kit/drawing/markup.ts';
import { press } from '../../../kit/pressing/press.ts';
import { agreed } from '../../../kit/pressing/question.ts';
import { itemDescription, itemTitle } from '../../common/items/item-ui.ts';
import {
  allNotices,
  browse,
  type MarketFilters,
  type MarketTab,
  type Notice,
  noticesOf,
  type Page,
  PAGE_SIZE,
  pageOf,
} from './market-browse.ts';
import { bindOrders, bindSale, catalogue, type MarketVisit, orderForm } from './market-forms.ts';
import { marketHTML } from './market-refresh.ts';
import { localTime, priceText } from '../../common/items/money.ts';

/** Filters are kept until the page is closed, except for the search text. */
const remembered = new WeakMap<Element, MarketFilters>();

const KINDS: Readonly<Record<string, string>> = {
  ...SLOT_NAMES,
  weapon: 'อาวุธ',
  armor: 'ชุดเกราะ',
  consume: 'ของใช้',
  material: 'วัตถุดิบ',
  tool: 'เครื่องมือ',
  accessory: 'อุปกรณ์เสริม',
  book: 'หนังสือ',
};

type Choice = readonly [value: string, label: string];

const categories = (): readonly Choice[] => [
  ['', 'ทุกหมวด'],
  ...[...new Set(catalogue().map((type) => ITEMS[type]!.kind))].map((kind): Choice => [kind, KINDS[kind] ?? kind]),
];
const CURRENCIES: readonly Choice[] = [
  ['', 'ทุกสกุล'],
  ['coins', 'เฉพาะทอง'],
  ['diamonds', 'เฉพาะเพชร'],
  ['mixed', 'ทอง + เพชร'],
];
const SORTS: readonly Choice[] = [
  ['recent', 'ใหม่ล่าสุด'],
  ['popular', 'ยอดนิยม'],
  ['price-asc', 'ราคาทองน้อยไปมาก'],
  ['price-desc', 'ราคาทองมากไปน้อย'],
  ['diamond-desc', 'ราคาเพชรมากไปน้อย'],
];

const HIGHLIGHTS = 3;
const POPULAR = 6;

/** Draws the list of notices with its filters, and the two forms for new ones. */
export function enhanceMarket(visit: MarketVisit): void {
  const { el, player, market, goods, command, lockButtons } = visit;
  let filters = remembered.get(el);
  if (!filters) remembered.set(el, (filters = allNotices()));
  const shown = filters;
  const part = <T extends HTMLElement>(id: string): T => el.querySelector<T>(`#market-${id}`)!;
  const search = part<HTMLInputElement>('search');

  marketHTML(part('controls'), controls(visit, shown));
  marketHTML(part('popular'), popularGoods(visit));
  marketHTML(part('order-box'), orderForm());
  bindSale(visit);
  bindOrders(visit);

  function draw(): void {
    const found = browse(market, player.id, shown, search.value);
    const page = pageOf(found, shown.pages[shown.tab]);
    shown.pages[shown.tab] = page.number;
    for (const tab of el.querySelectorAll<HTMLElement>('[data-market-tab]'))
      tab.setAttribute('aria-selected', String(tab.dataset.marketTab === shown.tab));
    part('count').textContent = `${found.length} / ${noticesOf(market, shown.tab).length} รายการ`;
    marketHTML(
      part('goods'),
      found.length
        ? markup`${page.rows.map((notice) => card(notice, visit))}`
        : emptyGrid(shown.tab, search.value.trim()),
    );
    marketHTML(part('pager'), pager(page, found.length));
    // A select that the player has used ignores its markup, so set its value.
    const turned = part('pager').querySelector('select');
    if (turned) turned.value = String(page.number);
    lockButtons();
  }

  function turnTo(page: number): void {
    shown.pages[shown.tab] = page;
    draw();
  }

  /** Turns the page: scrolls to the top of the list, but the focus stays in the pager below it. */
  function leafTo(page: number): void {
    const pager = part('pager');
    const held = pager.contains(document.activeElement);
    turnTo(page);
    if (held && !pager.querySelector(':focus:enabled'))
      pager.querySelector<HTMLElement>('button:enabled')?.focus({ preventScroll: true });
    part('goods').scrollIntoView();
  }

  press(el, '[data-market-tab]', ({ dataset }) => {
    shown.tab = dataset.marketTab as MarketTab;
    draw();
  });
  press(el, '[data-popular]', ({ dataset }) => {
    search.value = ITEMS[dataset.popular!]!.name;
    turnTo(1);
    search.focus();
  });
  press(el, '[data-turn]', ({ dataset }) => leafTo(shown.pages[shown.tab] + Number(dataset.turn)));
  search.oninput = () => turnTo(1);
  part('controls').onchange = ({ target }) => {
    const { name, value, checked } = target as HTMLInputElement;
    assign(shown, { [name]: name === 'mine' ? checked : value });
    turnTo(1);
  };
  part('pager').onchange = ({ target }) => leafTo(Number((target as HTMLSelectElement).value));

  press(el, '[data-deal]', async (pressed) => {
    const button = pressed as HTMLButtonElement;
    const notice = noticesOf(market, shown.tab).find(({ id }) => id === button.value);
    if (!notice) return;
    const { id, name, trader, price, diamondPrice, currency = 'coins' } = notice;
    const asked = { price, diamondPrice, currency };
    switch (button.dataset.deal) {
      case 'cancel':
        return void command('cancel', { listingId: id }, button);
      case 'buy':
        if (await agreed(el, `ยืนยันซื้อ ${name} ราคา ${priceText(notice)}?`))
          void command('buy', { listingId: id, ...asked }, button);
        return;
      case 'cancelBuyOrder':
        if (await agreed(el, `ถอนประกาศรับซื้อ ${name}?`, 'เงินค้ำจะย้ายไปยอดรอรับ'))
          void command('cancelBuyOrder', { orderId: id }, button);
        return;
      case 'fillBuyOrder': {
        const itemId = button.closest('.notice')!.querySelector('select')!.value;
        const unit = goods.find((held) => held.id === itemId);
        if (!unit) return;
        const question = `ยืนยันขาย ${itemTitle(unit)} ให้ ${asWritten(trader)} ราคา ${priceText(notice)}?`;
        if (await agreed(el, question, 'ของจะย้ายจากกระเป๋าไปยังคลังตลาดของผู้รับซื้อ'))
          void command('fillBuyOrder', { orderId: id, itemId, ...asked }, button);
      }
    }
  });
  draw();
}

const select = (id: string, label: string, choices: readonly Choice[], chosen: string): Markup => markup`
  <label><span class="visually-hidden">${label}</span>
    <select id="market-${id}" name="${id}">${choices.map(
      ([value, text]) => markup`<option value="${value}"${flag('selected', value === chosen)}>${text}</option>`,
    )}</select></label>`;

interface Popular {
  type: string;
  count: number;
}

function popularIn({ market }: MarketVisit): Popular[] {
  const known = new Set(catalogue());
  return (market.popular ?? [])
    .filter(({ type }) => known.has(type))
    .sort((a, b) => b.count - a.count || catalogue().indexOf(a.type) - catalogue().indexOf(b.type))
    .slice(0, POPULAR);
}

function controls({ market }: MarketVisit, { category, currency, sort, mine }: MarketFilters): Markup {
  const { listings, buyOrders = [] } = market;
  const tab = (name: MarketTab, label: string, count: number): Markup =>
    markup`<button type="button" role="tab" data-market-tab="${name}">${label} <b class="count">${count}</b></button>`;
  return markup`
    <div class="tabs" role="tablist" aria-label="ประเภทประกาศ">
      ${tab('sell', 'สินค้าฝากขาย', listings.length)}${tab('buy', 'ประกาศรับซื้อ', buyOrders.length)}</div>
    <div class="filter-row">
      ${select('category', 'หมวดสินค้า', categories(), category)}
      ${select('currency', 'สกุลเงิน', CURRENCIES, currency)}
      ${select('sort', 'จัดเรียง', SORTS, sort)}
      <label class="check"><input type="checkbox" id="market-mine" name="mine"${flag('checked', mine)} /> เฉพาะประกาศของฉัน</label>
    </div>`;
}

function popularGoods(visit: MarketVisit): Markup {
  const { lastTrades = {} } = visit.market;
  const popular = popularIn(visit);
  return markup`
    <div id="market-highlights" role="group" aria-label="สินค้ายอดนิยม">${popular.slice(0, HIGHLIGHTS).map(
      ({ type, count }, i) => markup`
        <button type="button" class="highlight" data-popular="${type}" data-market-key="highlight-${type}">
          <small>${twoDigits(i + 1)} · ยอดนิยม</small>${itemIcon(type)}
          <strong>${ITEMS[type]!.name}</strong>
          <small>ซื้อขายแล้ว ${amount(count)} ครั้ง</small>
          <small>ล่าสุด ${priceText(own(lastTrades, type) ?? { price: 0 })}</small></button>`,
    )}</div>
    <div class="popular-searches"><small>ค้นหายอดนิยม</small>
      <span id="market-popular-tags">${
        popular.length
          ? popular.map(
              ({ type, count }) =>
                markup`<button type="button" class="tag" data-popular="${type}">${ITEMS[type]!.name} <b>${amount(count)}</b></button>`,
            )
          : markup`<small class="muted">ยังไม่มีประวัติซื้อขาย</small>`
      }</span></div>`;
}

function card(notice: Notice, visit: MarketVisit): Markup {
  const { id, type, name, trader, traderId, expiresAt, listing } = notice;
  const { player, goods } = visit;
  const mine = traderId === player.id;
  const matching = goods.filter((unit) => fitsOrder(unit, type));
  const worn = !matching.length && goods.some((unit) => unit.type === type);
  const sells = !listing && !mine;
  const [deal, label] = listing
    ? mine
      ? ['cancel', 'ถอนสินค้า']
      : ['buy', 'ซื้อสินค้า']
    : mine
      ? ['cancelBuyOrder', 'ถอนรับซื้อ']
      : ['fillBuyOrder', 'ขายตามประกาศ'];
  return markup`
    <article class="notice card" data-market-key="${id}">
      ${itemIcon(listing?.item ?? { type })}
      <div class="notice-words">
        <h4>${name}</h4>
        <p class="muted"><span>${listing ? 'ผู้ขาย' : 'ผู้รับซื้อ'}</span> <span translate="no">${trader}</span>${
          mine && markup`<span> · ของคุณ</span>`
        }</p>
        <p class="muted">หมดอายุ ${localTime(expiresAt)}</p>
        ${listing && markup`<p>${itemDescription(listing.item, player)}</p>`}
      </div>
      <p class="notice-price"><small>${listing ? 'ราคาขายต่อชิ้น' : 'ราคารับซื้อต่อชิ้น'}</small> <strong>${priceText(notice)}</strong></p>
      <p class="muted last-trade">${lastTrade(notice, visit)}</p>
      ${
        sells &&
        markup`<select aria-label="เลือกของที่จะขาย"${flag('disabled', !matching.length)}>
          <option value="">${worn ? 'ชำรุดหรือใช้แล้ว' : 'เลือกของในกระเป๋า'}</option>${matching.map(
            (unit) => markup`<option value="${unit.id}" data-market-key="${unit.id}">${itemTitle(unit)}</option>`,
          )}</select>`
      }
      <button type="button" class="${mine ? 'button-quiet' : 'button'}" data-deal="${deal}" value="${id}"${flag(
        'disabled',
        sells && !matching.length,
      )}>${label}</button>
    </article>`;
}

function lastTrade({ type, listing }: Notice, { market }: MarketVisit): Markup {
  const variant = listing && own(market.lastTradesByVariant ?? {}, marketVariantKey(listing.item));
  const last = variant ?? own(market.lastTrades ?? {}, type);
  if (!last) return markup`ยังไม่มีประวัติซื้อขายสินค้านี้`;
  const price = priceText(last);
  const text = variant ? `รุ่น/ระดับเดียวกันซื้อขายล่าสุด ${price}` : `สินค้าชนิดนี้ซื้อขายล่าสุด ${price}`;
  return markup`<span>${text}</span>
    <time datetime="${new Date(last.at).toISOString()}">${localTime(last.at)}</time>`;
}

function emptyGrid(tab: MarketTab, search: string): Markup {
  const [title, advice] = search
    ? ['ไม่พบสินค้าที่ค้นหา', markup`<p class="muted">ลองปรับคำค้นหรือหมวดสินค้า</p>`]
    : [tab === 'sell' ? 'ยังไม่มีสินค้าฝากขาย' : 'ยังไม่มีประกาศรับซื้อ', WHERE_TO_POST];
  return markup`<div class="market-empty"><span aria-hidden="true">▧</span><strong>${title}</strong>${advice}</div>`;
}

/** The forms are beside the notices, or below them on phones. */
const WHERE_TO_POST = markup`
  <p class="muted form-beside">ตั้งประกาศได้จากแบบฟอร์มด้านข้าง</p>
  <p class="muted form-below">ตั้งประกาศได้จากแบบฟอร์มด้านล่าง</p>`;

function pager({ number, pages, from, rows }: Page<Notice>, count: number): Markup {
  if (count <= PAGE_SIZE) return NOTHING;
  const numbers = Array.from({ length: pages }, (_, i) => i + 1);
  return markup`
    <span>แสดง ${from + 1}–${from + rows.length} จาก ${count} รายการ</span>
    <button type="button" class="button-quiet" data-turn="-1"${flag('disabled', number === 1)}>ก่อนหน้า</button>
    <select aria-label="เลือกหน้ารายการตลาด">${numbers.map(
      (page) =>
        markup`<option value="${page}" data-market-key="page-${page}"${flag('selected', page === number)}>หน้า ${page} / ${pages}</option>`,
    )}</select>
    <button type="button" class="button-quiet" data-turn="1"${flag('disabled', number === pages)}>ถัดไป</button>`;
}
