import { amount } from '../../../language/numbers.ts';
import { MARKET_RULES } from '../../../../shared/economy/player-market.ts';
import { mayTrade } from '../../../../shared/items/parting.ts';
import type { CommandResult, Send } from '../../../../shared/types/commands.ts';
import type { MarketMovement, MarketReturn, MarketTrade, OpenMarket } from '../../../../shared/types/market.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { EXPANSION_CITY_NPC_ART } from '../../../scenes/districts/expansion-city-npc-art.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { inTurn } from '../../../kit/pressing/in-turn.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import { hold, press } from '../../../kit/pressing/press.ts';
import { itemDescription, itemTitle } from '../../common/items/item-ui.ts';
import { type MarketCommand, marketCounter } from './market-command.ts';
import { saleForm } from './market-forms.ts';
import { captureMarketScroll, marketHTML, marketSignature, restoreMarketScroll } from './market-refresh.ts';
import { isUnreadable, pendingMarket } from './market-transport.ts';
import { enhanceMarket } from './market-upgrade.ts';
import { localTime, pairText, priceText, unitWord } from '../../common/items/money.ts';

/** For each element: what was drawn last, and which old command has been sent again since it was opened. */
const drawn = new WeakMap<Element, { signature: string; resumed?: string }>();

/** Fields in which the player has typed how much to collect. Others follow what waits. */
const typed = new WeakSet<HTMLInputElement>();

export function renderMarket(el: HTMLElement, state: StateSnapshot, send: Send): void {
  const { self, market } = state;
  const signature = marketSignature(state);
  const standing = !!el.querySelector('.market-page');
  const before = standing ? drawn.get(el) : undefined;
  if (before?.signature === signature) return;
  drawn.set(el, { signature, resumed: el.querySelector('#market-list') ? before?.resumed : undefined });
  const scroll = captureMarketScroll(el);
  if (!market?.available) {
    const why = self.paymentHold ? 'บัญชีอยู่ระหว่างตรวจสอบการชำระ' : 'เดินไปคุยกับพ่อค้าเร่ที่ลานตลาดก่อน';
    write(el, markup`${header(self)}<p class="market-closed">${why}</p>`);
    return restoreMarketScroll(scroll);
  }

  const goods = self.inventory.filter((unit) => mayTrade(self, unit));
  const amountField = el.querySelector<HTMLInputElement>('#market-collect [name="amount"]');
  const wanted = amountField && typed.has(amountField) ? amountField.value : undefined;
  write(
    el,
    markup`
      <div id="market-pending" class="card" role="alert" hidden>
        <p>มีรายการรอยืนยัน ห้ามส่งรายการใหม่จนกว่าจะตรวจสอบผลเดิม</p>
        <button type="button" class="button" id="market-resume">ตรวจสอบรายการค้าง</button></div>
      ${header(self)}
      <div class="market-columns">
        <section class="market-browse">
          <h3 class="visually-hidden">สำรวจตลาด</h3>
          <div class="market-find">
            <label class="search"><span class="visually-hidden">ค้นหาสินค้า</span>
              <input type="search" id="market-search" placeholder="ค้นหาชื่อสินค้า หรือผู้ขาย…" /></label>
            <span id="market-count" class="muted" role="status"></span></div>
          <div id="market-controls"></div>
          <div id="market-goods"></div>
          <nav id="market-pager" aria-label="หน้ารายการตลาด"></nav>
          <div id="market-popular"></div>
        </section>
        <div class="market-side">
          ${wallet(self, market)}
          ${saleForm(self, goods)}
          <div id="market-order-box"></div>
          ${collectForm}
          ${storage(self, market.returns ?? [])}
        </div>
        ${history(self, market.history)}
        ${!!market.audit?.length && audit(self, market.audit)}
      </div>
      ${ABOUT}
      <p class="market-status status-line" role="status"></p>`,
  );

  const counter = marketCounter(el, self.id, send);
  const { command } = counter;
  press(el, '#market-resume', (button) => command('resume', {}, button as HTMLButtonElement));
  press(el, '[data-claim]', ({ dataset }) => takeBack(market.returns ?? [], dataset.claim!, command));
  bindCollect(el, market, counter, wanted);
  enhanceMarket({ ...counter, el, player: self, market, goods });
  counter.lockButtons();
  restoreMarketScroll(scroll);
}

const inOrder = inTurn<CommandResult>();
/** Things that are on their way back. Their rows stay until the next drawing, just where the next press goes. */
const takenBack = new Set<string>();

/** Takes a thing back or, if an earlier press has taken it, the next one. */
async function takeBack(returns: readonly MarketReturn[], id: string, command: MarketCommand): Promise<void> {
  const from = returns.findIndex((one) => one.id === id);
  const next = returns.slice(from).find((one) => !takenBack.has(one.id));
  if (!next) return;
  takenBack.add(next.id);
  const reply = await inOrder(() => command('claim', { listingId: next.id }));
  if (!reply?.ok) takenBack.delete(next.id);
}

function write(el: HTMLElement, page: Markup): void {
  marketHTML(el, markup`<article class="market-page flow" data-market-key="market">${page}</article>`);
}

/** Sends an unanswered command again, once each time the market is opened. */
export function resumeMarket(el: HTMLElement, playerId: string): void {
  const memory = drawn.get(el);
  const button = el.querySelector<HTMLButtonElement>('#market-resume');
  const pending = button && !button.disabled && pendingMarket(playerId);
  if (!memory || !pending || isUnreadable(pending) || pending.id === memory.resumed) return;
  memory.resumed = pending.id;
  button.click();
}

const inHub = ({ mapId }: SelfState): boolean => mapId.startsWith('bangphlat-');

const header = (self: SelfState): Markup => markup`
  <header class="panel-head">
    ${
      inHub(self) &&
      markup`<img src="${EXPANSION_CITY_NPC_ART['npc-bangphlat-market']!.path}" width="80" height="112" alt="ธาม · ตลาดร่วมประเวศ" />`
    }
    <div>
      <small class="eyebrow" translate="no">SURVIVOR MARKET</small>
      <h2>${inHub(self) ? 'ธาม · ตลาดร่วมบางพลัด–ประเวศ' : 'ตลาดพ่อค้าเร่'}</h2>
    </div>
  </header>`;

const ABOUT = markup`
  <div class="market-about muted"><p>ซื้อของจากผู้รอดชีวิต · รายการตลาดร่วมประเวศ · ฝากขายได้แม้ออฟไลน์</p>
    <a href="/wiki.html#market" target="_blank" rel="noopener noreferrer">คู่มือตลาด ↗</a></div>`;

function wallet({ coins, diamonds }: SelfState, market: OpenMarket): Markup {
  const { storedDiamonds, diamondBalance, taxBps, balance } = market;
  const tiles: [label: string, value: string][] = [
    ['ทองติดตัว', `${amount(coins)} ทอง`],
    ['เพชรติดตัว', `${amount(diamonds)} เพชร`],
    ['เพชรในคลัง', `${amount(storedDiamonds)} เพชร`],
    ['เพชรรอรับเดิม/คืนเงิน', `${amount(diamondBalance)} เพชร`],
    ['ภาษีของคุณ', `${taxBps / 100}%`],
    ['เงินขายรอรับ', `${amount(balance)} ทอง`],
  ];
  return markup`<dl class="market-wallet">${tiles.map(
    ([label, value]) => markup`<div><dt>${label}</dt><dd>${value}</dd></div>`,
  )}</dl>`;
}

const collectForm = markup`
  <form id="market-collect" class="card">
    <h3>รับเงินจากการขาย</h3>
    <p class="muted">เพชรขายใหม่เข้าคลังอัตโนมัติ · เพชรรอรับเดิมและเงินคืนรับเข้าคลังได้ · ไม่เสียภาษีซ้ำ</p>
    <label class="field">สกุลเงิน
      <select name="currency"><option value="coins">ทอง</option><option value="diamonds">เพชร</option></select></label>
    <label class="field">จำนวนที่ต้องการรับ
      <input type="number" inputmode="numeric" name="amount" min="1" step="1" required placeholder="ยังไม่มีเงินรอรับ" /></label>
    <button class="button">รับเงิน</button>
  </form>`;

function bindCollect(
  el: HTMLElement,
  { balance, diamondBalance }: OpenMarket,
  { command, lockButtons }: ReturnType<typeof marketCounter>,
  typedBefore?: string,
): void {
  const form = el.querySelector<HTMLFormElement>('#market-collect')!;
  const currency = form.elements.namedItem('currency') as HTMLSelectElement;
  const field = form.elements.namedItem('amount') as HTMLInputElement;
  const button = form.querySelector('button')!;

  function offer(wanted?: string): void {
    const waiting = currency.value === 'diamonds' ? diamondBalance : balance;
    const kept = Number(wanted) >= 1 && Number(wanted) <= waiting;
    field.max = String(waiting);
    field.value = kept ? wanted! : waiting ? String(waiting) : '';
    if (kept) typed.add(field);
    else typed.delete(field);
    field.disabled = !waiting;
    if (button.dataset.marketDisabled === undefined) hold(button, !waiting);
    else button.dataset.marketDisabled = String(!waiting);
    lockButtons();
  }

  currency.onchange = () => offer();
  field.oninput = () => typed.add(field);
  form.onsubmit = (event) => {
    event.preventDefault();
    void command('collect', { amount: Number(field.value), currency: currency.value }, button);
  };
  offer(typedBefore);
}

const storage = (self: SelfState, returns: readonly MarketReturn[]): Markup => markup`
  <section id="market-storage" class="card">
    <header><h3>คลังตลาด</h3> <span class="muted">${returns.length} ชิ้นรอรับ</span></header>
    <p class="muted">ครบ ${MARKET_RULES.listingDays} วันแล้วของจะย้ายมาที่นี่ กดรับกลับเมื่อช่องและน้ำหนักพอ · ของรอรับไม่หมดอายุ</p>
    <div id="market-returns">${
      returns.length
        ? returns.map(
            ({ id, item, buyOrderId, expiresAt }) => markup`
              <article class="market-row" data-market-key="return-${id}">${itemIcon(item)}
                <div><strong>${itemTitle(item)}</strong>
                  <small>${buyOrderId ? 'รับซื้อสำเร็จ' : 'ประกาศหมดอายุ'} · ${localTime(expiresAt)}</small>
                  <p class="muted">${itemDescription(item, self)}</p></div>
                <button type="button" class="button" data-key="take-back" data-claim="${id}">รับของคืน</button></article>`,
          )
        : markup`<p class="muted">ยังไม่มีสินค้ารอรับ</p>`
    }</div>
  </section>`;

function tradeText(
  { id }: SelfState,
  { sellerId, gross, diamondGross, net, diamondNet, currency }: MarketTrade,
): string {
  const price = priceText({ price: gross, diamondPrice: diamondGross, currency });
  if (sellerId !== id) return `ซื้อ ${price}`;
  return `ขาย ${price} · รับสุทธิ ${priceText({ price: net, diamondPrice: diamondNet, currency }) || '0 ทอง'}`;
}

const history = (self: SelfState, trades: readonly MarketTrade[]): Markup => markup`
  <details id="market-history">
    <summary>รายการซื้อขายล่าสุด · ${trades.length} รายการ</summary>
    ${
      trades.length
        ? trades.map(
            (trade) => markup`
              <div class="market-row">${itemIcon(trade.item)}
                <div><strong>${itemTitle(trade.item)}</strong><small>${tradeText(self, trade)}</small></div></div>`,
          )
        : markup`<p class="muted">ยังไม่มีรายการซื้อขาย</p>`
    }
  </details>`;

const MOVEMENTS: Readonly<Record<string, string>> = {
  list: 'ฝากขาย · ย้ายเข้าตลาด',
  cancel: 'ถอนกลับกระเป๋า',
  buy: 'ซื้อเข้ากระเป๋า',
  collect: 'รับเงินเข้ากระเป๋า',
  expire: 'หมดอายุ · ย้ายเข้าคลังตลาด',
  claim: 'รับของจากคลังตลาด',
  postBuyOrder: 'ตั้งรับซื้อ',
  cancelBuyOrder: 'ถอนรับซื้อ',
  fillBuyOrder: 'ขายตามประกาศรับซื้อ',
  receiveOrder: 'รับซื้อสำเร็จ',
  expireBuyOrder: 'รับซื้อหมดอายุ',
};

function movementText({ id }: SelfState, movement: MarketMovement): [deed: string, money: string] {
  const { action, sellerId, currency, price = 0, diamondPrice, net = 0, diamondNet } = movement;
  const sold = sellerId === id && (action === 'buy' || action === 'fillBuyOrder');
  const deed = action === 'buy' && sold ? 'ขายสำเร็จ' : (MOVEMENTS[action] ?? 'รายการตลาด');
  if (action === 'expire' || action === 'claim') return [deed, ''];
  if (movement.amount !== undefined) return [deed, `${amount(movement.amount)} ${unitWord(currency)}`];
  const [gold, diamonds] = sold ? [net, diamondNet] : [price, diamondPrice];
  return [deed, currency === 'mixed' ? pairText(gold, diamonds) : `${amount(gold)} ${unitWord(currency)}`];
}

const audit = (self: SelfState, movements: readonly MarketMovement[]): Markup => markup`
  <section id="market-audit">
    <h3>ประวัติการย้ายของและรับเงิน</h3>
    <ul>${movements.map((movement) => {
      const [deed, money] = movementText(self, movement);
      const { item, at } = movement;
      return markup`<li><strong><span>${deed}</span>${item && markup` · <span>${itemTitle(item)}</span>`}</strong>
        <small>${localTime(at)}${money && ` · ${money}`}</small></li>`;
    })}</ul>
  </section>`;
