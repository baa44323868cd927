import { CHAT_RULES } from '../../../../shared/people/chat.ts';
import { amount } from '../../../language/numbers.ts';
import { BATTERIES, batteryPercent } from '../../../../shared/companions/vehicles.ts';
import { salesTaxBps, TRADE_RULES, TRADING_HALL } from '../../../../shared/economy/trade.ts';
import { mayTrade } from '../../../../shared/items/parting.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { assign } from '../../../../shared/kit/assign.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { PlayerActor } from '../../../../shared/types/actors.ts';
import type { CommandResult, Fields, Wish } from '../../../../shared/types/commands.ts';
import type { InventoryStack, ItemUnit } from '../../../../shared/types/item.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import type { TradeParticipant, TradeRecord, TradeSession } from '../../../../shared/types/trade.ts';
import { distance } from '../../../../shared/world/world.ts';
import type { Game } from '../../../core/game.ts';
import { write } from '../../../kit/drawing/write.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { type Markup, markup, NOTHING } from '../../../kit/drawing/markup.ts';
import { hold, press } from '../../../kit/pressing/press.ts';
import { rememberUnanswered } from '../../../kit/loading/unanswered.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import { itemColor, itemDescription, itemTitle } from '../../common/items/item-ui.ts';
import { localTime } from '../../common/items/money.ts';
import { tradeItemGroups } from './trade-items.ts';

/** Trading between two players: both make an offer, lock it, and confirm. */

type Visit = Pick<Game, 'state' | 'send' | 'connected'>;

const OPEN_TO_ALL = 'เทรดได้ทุกคน';
const UNSAVED = 'มีการแก้ไขที่ยังไม่บันทึก';
const CHANGED = 'ข้อเสนอเปลี่ยนไป กรุณาตรวจอีกครั้ง';

/** Panels with an unanswered command. */
const working = new WeakSet<Element>();

/** The last message about the player's offer. It must survive the drawing that follows from saving the offer. */
const offerStatus = new WeakMap<Element, string>();

/** The unsent chat message. */
const draft = { trade: '', text: '' };

const FRAME = markup`
  <small class="eyebrow" translate="no">SURVIVOR EXCHANGE</small>
  <h2>แลกเปลี่ยนกับผู้รอดชีวิต</h2>
  <div class="trade-rules"></div>
  <div class="trade-body">
    <div class="trade-table"></div>
    <div class="trade-offer"></div>
    <div class="trade-foot"></div>
  </div>
  <div class="trade-chat"></div>
  <details class="trade-history"><summary></summary><div></div></details>`;

/** The trade that each panel shows. */
const shown = new WeakMap<Element, StateSnapshot['trade']>();

/** Shows the partner's changes at once, even while the player types a number. */
export function followTrade(el: HTMLElement, visit: Visit): void {
  if (shown.get(el) === visit.state!.trade) updateTradeTimers(el, visit);
  else renderTrade(el, visit);
}

/** Commands of a trade. The trade's id and revision are added here. */
type Step = Extract<Wish, `trade${string}`>;
type Offer = Fields<'tradeInvite'> & Fields<'tradeOffer'>;

export function renderTrade(el: HTMLElement, visit: Visit): void {
  const state = visit.state!;
  const { trade, tradeHistory = [], self } = state;
  const before = shown.get(el);
  shown.set(el, trade);
  redraw(el, FRAME);
  const part = (selector: string): HTMLElement => el.querySelector<HTMLElement>(selector)!;
  redraw(part('.trade-rules'), rules(state));
  const open = trade && trade.phase !== 'invited' ? trade : undefined;
  // Each part is drawn separately, so that changes by the partner don't disturb a half-typed offer.
  redraw(part('.trade-table'), open ? table(open, self.id) : trade ? invitation(trade, self.id) : nearby(state));
  redraw(part('.trade-offer'), open && mayOffer(open, self.id) ? offerForm(state, open) : NOTHING);
  redraw(part('.trade-foot'), open ? foot(open, self.id) : NOTHING);
  // When the partner saves another offer, one's own lock lifts.
  const lifted = open && before?.id === open.id && isLocked(before, self.id) && !isLocked(open, self.id);
  if (open) tellOffer(el, lifted && !working.has(el) ? CHANGED : undefined);
  else offerStatus.delete(el);
  if (redraw(part('.trade-chat'), open ? chat(open) : NOTHING)) bindChat(el, visit);
  write(part('.trade-history > summary'), `ประวัติเทรดล่าสุด (${tradeHistory.length})`);
  redraw(part('.trade-history > div'), history(tradeHistory, self.id));
  // Locking an offer removes the long list of items, so scroll to the next step, after the drawer has restored its
  // position.
  if (open && before?.id === open.id && stageOf(before, self.id) !== stageOf(open, self.id))
    requestAnimationFrame(() => el.querySelector('.trade-phase')?.scrollIntoView({ block: 'nearest' }));

  async function perform(type: Step, fields: Offer = {}): Promise<CommandResult | undefined> {
    working.add(el);
    updateTradeTimers(el, visit);
    const of = trade && { tradeId: trade.id, revision: trade.revision };
    const reply = await visit.send(type, { ...of, ...fields });
    working.delete(el);
    // Draw the result at once, as a focused number field would postpone it.
    if (el.querySelector('.trade-body') && visit.state) renderTrade(el, visit);
    return reply;
  }

  press(el, '[data-trade]', ({ dataset }) => {
    if (dataset.trade === 'tradeLock' && hasUnsaved(el)) return updateTradeTimers(el, visit);
    if (offerStatus.get(el) === CHANGED) offerStatus.delete(el);
    void perform(dataset.trade as Step);
  });
  press(el, '[data-invite]', ({ dataset }) => void perform('tradeInvite', { target: dataset.invite }));
  const form = el.querySelector<HTMLFormElement>('.offer-form');
  if (form) {
    form.oninput = () => {
      tellOffer(el, hasUnsaved(el) ? UNSAVED : '');
      updateTradeTimers(el, visit);
    };
    form.onsubmit = (event) => {
      event.preventDefault();
      void saveOffer(el, form, perform);
    };
  }
  updateTradeTimers(el, visit);
}

export const nearbyTraders = ({ players, self, tradeRules = TRADE_RULES }: StateSnapshot): PlayerActor[] =>
  players.filter((other) => other.id !== self.id && !other.dead && distance(self, other) <= tradeRules.range);

const percent = (bps: number): number => bps / 100;
const shortId = (id: string): string => id.slice(0, 8);

function taxes({ self, time, tradeRules = TRADE_RULES }: StateSnapshot): string {
  const { taxBps, premiumTaxBps = 0, supporterTaxBps = 0 } = tradeRules;
  return `ภาษีทองที่รับ ทั่วไป ${percent(taxBps)}% / Premium ${percent(premiumTaxBps)}% / Diamond Supporter ${percent(supporterTaxBps)}% · ของคุณ ${percent(salesTaxBps(self, time, tradeRules))}%`;
}

function rules(state: StateSnapshot): Markup {
  const { tradeRules = TRADE_RULES, warehouse, self } = state;
  return markup`
    <p class="muted">เทรดได้เฉพาะภายในศูนย์บัญชาการ · ทั้งสองฝ่ายต้องออนไลน์ มีชีวิต และอยู่ใกล้กันไม่เกิน ${tradeRules.range} ช่องโดยไม่มีสิ่งกีดขวาง · ทองหักจากคลังและรับเข้าคลังหลังภาษี · ล็อกข้อเสนอ → รอ ${tradeRules.reviewDelay / 1000} วินาที → ยืนยันทั้งสองฝ่าย</p>
    <p class="trade-wallet"><span>ทองในคลัง <b>${amount(warehouse?.coins)}</b></span> <span>เพชร <b>${amount(self.diamonds)}</b></span></p>
    <p class="muted">ทุกคนเทรดได้ · ${taxes(state)}</p>`;
}

function nearby(state: StateSnapshot): Markup {
  const { self } = state;
  const traders = nearbyTraders(state);
  const rows =
    self.mapId !== TRADING_HALL
      ? markup`<p>เข้าอาคารศูนย์บัญชาการก่อน จึงจะส่งคำเชิญเทรดได้</p>`
      : traders.length
        ? markup`${traders.map(
            ({ id, name }) => markup`
              <div class="trader card"><div><strong translate="no">${name}</strong> <small>รหัส ${shortId(id)}</small></div>
                <button type="button" class="button" data-invite="${id}">ขอเทรด</button></div>`,
          )}`
        : markup`<p>ยังไม่มีผู้เล่นใกล้คุณ เดินเข้าใกล้เพื่อนแล้วเปิดเมนูนี้อีกครั้ง</p>`;
  return markup`<h3>ผู้เล่นใกล้คุณ</h3>${rows}<p class="muted">${taxes(state)} · ยกเลิกหรือหมดเวลาไม่เสียเงิน</p>`;
}

const partiesOf = ({ participants }: TradeSession, id: string): [mine: TradeParticipant, theirs: TradeParticipant] => [
  participants.find((one) => one.id === id)!,
  participants.find((one) => one.id !== id)!,
];

const step = (type: string, label: string, look = 'button-quiet'): Markup =>
  markup`<button type="button" class="${look}" data-trade="${type}">${label}</button>`;

function invitation(trade: TradeSession, id: string): Markup {
  const [, { name, id: partner }] = partiesOf(trade, id);
  const invited = trade.inviter !== id;
  return markup`
    <small class="eyebrow">คำเชิญแลกเปลี่ยน</small>
    <h3 translate="no">${name}</h3>
    <p class="muted">รหัสผู้เล่น ${shortId(partner)}</p>
    <p>${invited ? 'ขอแลกเปลี่ยนไอเท็มหรือเงินกับคุณ' : 'รอคู่เทรดตอบรับ'}</p>
    <p class="trade-expiry"></p>
    <div class="trade-actions">${
      invited
        ? markup`${step('tradeAccept', 'ตอบรับคำเชิญ', 'button')}${step('tradeCancel', 'ปฏิเสธ')}`
        : step('tradeCancel', 'ยกเลิกคำเชิญ')
    }</div>`;
}

const isLocked = (trade: TradeSession, id: string): boolean => partiesOf(trade, id)[0].locked;

const stageOf = (trade: TradeSession, id: string): string => `${trade.phase} ${isLocked(trade, id)}`;

const mayOffer = (trade: TradeSession, id: string): boolean => trade.phase === 'editing' && !isLocked(trade, id);

function table(trade: TradeSession, id: string): Markup {
  const [mine, theirs] = partiesOf(trade, id);
  const { phase, revision, validationError } = trade;
  const { receiving, taxBps } = mine;
  return markup`
    <p class="trade-phase"><strong>${phase === 'review' ? 'ข้อเสนอถูกล็อกทั้งสองฝ่ายแล้ว' : 'ตรวจสอบและล็อกข้อเสนอ'}</strong>
      <span class="trade-countdown"></span> <span class="trade-expiry"></span></p>
    <p class="muted"><span>คู่เทรด</span> <span translate="no">${theirs.name}</span> <span>· รหัส ${shortId(theirs.id)} · ข้อเสนอ #${revision}</span></p>
    <div class="trade-offers">${column(mine, 'คุณจะให้')}${column(theirs, 'คุณจะได้รับจาก')}</div>
    <div class="trade-net card"><strong>คุณรับเข้าคลังสุทธิ ${amount(receiving.net)} ทอง</strong>
      <p class="muted">ก่อนหัก ${amount(theirs.coins)} − ภาษี ${amount(receiving.fee)} (${percent(taxBps)}%)</p>
      <p class="muted">อีกฝ่ายรับสุทธิ ${amount(theirs.receiving.net)} · ภาษี ${amount(theirs.receiving.fee)}</p></div>
    ${validationError && markup`<p class="error-line" role="alert">${validationError}</p>`}`;
}

const foot = (trade: TradeSession, id: string): Markup => markup`
  <p class="muted">ก่อนยืนยัน: ของที่ให้เลือกจากสัมภาระติดตัว · เมื่อทั้งคู่ยืนยันสำเร็จ ไอเท็มและทองที่ได้รับจะเข้าคลังโดยตรง ต้องมีพื้นที่คลังเพียงพอ</p>
  <div class="trade-bar in-reach">
    ${mayOffer(trade, id) && markup`<ul class="trade-chosen" aria-label="คุณจะให้"></ul><p class="offer-status" role="status"></p>`}
    <div class="trade-actions">
      ${
        mayOffer(trade, id)
          ? markup`<button form="trade-offer" class="button-quiet">บันทึกข้อเสนอ</button>${step('tradeLock', 'ล็อกข้อเสนอของฉัน', 'button')}`
          : step('tradeUnlock', 'ปลดล็อกเพื่อแก้ไข')
      }
      ${trade.phase === 'review' && step('tradeConfirm', 'ยืนยันเทรดครั้งสุดท้าย', 'button')}
      ${step('tradeCancel', 'ยกเลิกเทรด')}</div></div>
  <p class="muted">ของและเงินย้ายเมื่อทั้งคู่ยืนยันสำเร็จ · เดิน ออกจากเกม หรือเปลี่ยนแผนที่จะยกเลิก</p>`;

const standing = ({ confirmed, locked }: TradeParticipant): string =>
  confirmed ? '✓ ยืนยันสุดท้ายแล้ว' : locked ? '✓ ล็อกแล้ว' : 'กำลังเลือกของ';

const column = (side: TradeParticipant, heading: string): Markup => markup`
  <section class="card">
    <h4><span>${heading}</span> <span translate="no">${side.name}</span></h4>
    <span class="badge">${standing(side)}</span>
    ${itemList(side.items)}
    <p class="trade-coins">${amount(side.coins)} เงินเกม</p>
    <small class="muted">${OPEN_TO_ALL}</small>
  </section>`;

const itemList = (units: readonly ItemUnit[]): Markup =>
  units.length
    ? markup`<ul class="trade-items">${tradeItemGroups(units).map((group) => markup`<li>${itemDetails(group)}</li>`)}</ul>`
    : markup`<p class="muted">ไม่มีไอเท็ม</p>`;

/** Properties of an item that its title doesn't tell, so that nobody trades blindly. */
function marksOf({ type, color, chargeMs, cyclesLeft, enhancementFailures, zombieSaleBonusBps }: ItemUnit): string[] {
  const marks: string[] = [];
  if (color) marks.push(`สี ${color}`);
  if (own(BATTERIES, type)) marks.push(`ประจุ ${Math.floor(batteryPercent({ type, chargeMs }))}%`);
  if (cyclesLeft !== undefined) marks.push(`ชาร์จได้อีก ${cyclesLeft} รอบ`);
  if (enhancementFailures) marks.push(`ตีบวกพลาด ${enhancementFailures} ครั้ง`);
  if (zombieSaleBonusBps) marks.push(`ร้านรับซื้อแพงขึ้น ${percent(zombieSaleBonusBps)}%`);
  return marks;
}

function itemDetails({ quantity = 1, memberIds: _, ...unit }: InventoryStack): Markup {
  const { type } = unit;
  const marks = marksOf(unit);
  return markup`${itemIcon(unit)}
    <div><strong style="color: ${itemColor(unit)}"><span>${itemTitle(unit)}</span> ×&nbsp;${quantity}</strong>
      <p class="muted">${own(ITEMS, type) && itemDescription(unit)}</p>
      ${marks.length > 0 && markup`<small class="muted">${marks.map((mark, i) => markup`${i > 0 && ' · '}<span>${mark}</span>`)}</small>`}</div>`;
}

function offerForm({ self, warehouse, tradeRules = TRADE_RULES }: StateSnapshot, trade: TradeSession): Markup {
  const [mine] = partiesOf(trade, self.id);
  const groups = tradeItemGroups(self.inventory.filter((unit) => mayTrade(self, unit)));
  const offered = new Set(mine.items.map(({ id }) => id));
  const most = Math.min(warehouse?.coins ?? 0, tradeRules.maxCoins);
  return markup`
    <form class="offer-form card" id="trade-offer">
      <h4>เลือกของและเงินที่จะให้</h4>
      <p class="muted">เลือกจำนวนได้ตามของที่มี · ไม่ให้ของหรือเงินก็บันทึก 0 ได้ · แก้ไขแล้วต้องบันทึกใหม่</p>
      ${
        groups.length
          ? groups.map((group, i) => {
              const { quantity, memberIds } = group;
              const chosen = memberIds.filter((id) => offered.has(id)).length;
              return markup`<label class="pick">${itemDetails(group)}
                <input type="number" inputmode="numeric" min="0" max="${quantity}" step="1" required value="${chosen}"
                  data-members="${memberIds.join(' ')}"
                  aria-label="จำนวน ${itemTitle(group)} · ${i + 1}" /></label>`;
            })
          : markup`<p>ไม่มีของที่เทรดได้ · ถอดอุปกรณ์ก่อนเริ่มเทรดเพื่อให้ส่งได้</p>`
      }
      <label class="field">ทองจากคลังที่ให้
        <input type="number" inputmode="numeric" name="coins" min="0" max="${most}" step="1" required value="${mine.coins}" /></label>
    </form>`;
}

const numbersIn = (root: Element): HTMLInputElement[] => [
  ...root.querySelectorAll<HTMLInputElement>('.offer-form input'),
];

/** Whether fields differ from the offer on the server, which is their default value. */
const hasUnsaved = (root: Element): boolean =>
  numbersIn(root).some(({ value, defaultValue }) => !value || Number(value) !== Number(defaultValue));

/** Shows the chosen items above the long list of the bag. */
function showChosen(root: Element, { inventory }: SelfState): void {
  const chosen = root.querySelector<HTMLElement>('.trade-chosen');
  if (!chosen) return;
  const given = numbersIn(root).flatMap(({ dataset, value }) => {
    const unit = Number(value) > 0 && inventory.find(({ id }) => dataset.members?.split(' ').includes(id));
    return unit ? [markup`<li>${itemIcon(unit)} ×${value}</li>`] : [];
  });
  redraw(chosen, markup`${given}`);
}

type Perform = (type: Step, fields?: Offer) => Promise<CommandResult | undefined>;

async function saveOffer(el: HTMLElement, form: HTMLFormElement, perform: Perform): Promise<void> {
  const fields = numbersIn(el);
  const sent = fields.map(({ value }) => value);
  const itemIds = fields.flatMap(({ dataset, value }) => dataset.members?.split(' ').slice(0, Number(value)) ?? []);
  const coins = Number((form.elements.namedItem('coins') as HTMLInputElement).value);
  const reply = await perform('tradeOffer', { itemIds, coins });
  if (!reply?.ok) return;
  fields.forEach((field, i) => (field.defaultValue = sent[i]!));
  if (!hasUnsaved(el))
    tellOffer(el, itemIds.length || coins ? 'บันทึกข้อเสนอแล้ว' : 'บันทึกแล้ว · ไม่ให้ของหรือเงิน รับจากอีกฝ่ายได้');
}

function tellOffer(el: Element, text = offerStatus.get(el) ?? ''): void {
  offerStatus.set(el, text);
  const status = el.querySelector('.offer-status');
  if (status) write(status, text);
}

const chat = ({ id }: TradeSession): Markup => markup`
  <section data-trade-id="${id}">
    <h4>คุยกับคู่เทรด</h4>
    <p class="muted">ข้อความหายเมื่อเทรดจบหรือยกเลิก · เก็บล่าสุด ${CHAT_RULES.keptPrivately} ข้อความ</p>
    <div class="trade-log" role="log" aria-live="polite" tabindex="0"></div>
    <form><input name="text" maxlength="500" autocomplete="off" aria-label="ข้อความถึงคู่เทรด" placeholder="พิมพ์ต่อรองหรือคุยกับคู่เทรด" />
      <button class="button">ส่ง</button></form>
    <p class="chat-status" role="status"></p>
  </section>`;

/** A message without an answer may have been heard: the same one again is said only once. */
const attempt = rememberUnanswered();

function bindChat(el: HTMLElement, { send }: Visit): void {
  const section = el.querySelector<HTMLElement>('[data-trade-id]');
  if (!section) return;
  const tradeId = section.dataset.tradeId!;
  const form = section.querySelector('form')!;
  const field = form.elements.namedItem('text') as HTMLInputElement;
  if (draft.trade !== tradeId) assign(draft, { trade: tradeId, text: '' });
  field.value = draft.text;
  field.oninput = () => (draft.text = field.value);
  let sending = false;
  form.onsubmit = async (event) => {
    event.preventDefault();
    const text = field.value;
    if (sending || !text.trim()) return;
    sending = true;
    const { id, lost } = attempt(`${tradeId} ${text}`);
    const reply = await send('tradeChat', { id, tradeId, text });
    if (reply?.unanswered) lost();
    sending = false;
    if (reply?.ok && draft.trade === tradeId && draft.text === text) draft.text = field.value = '';
    const refusal = reply?.unanswered ? undefined : reply?.error;
    write(section.querySelector('.chat-status')!, reply?.ok ? '' : refusal || 'ส่งไม่สำเร็จ');
  };
}

function history(records: readonly TradeRecord[], id: string): Markup {
  if (!records.length) return markup`<p class="muted">ยังไม่มีรายการสำเร็จ</p>`;
  return markup`${records.map((record) => {
    const mine = record.players.find((one) => one.id === id)!;
    const other = record.players.find((one) => one.id !== id)!;
    return markup`
      <article class="card">
        <strong><span translate="no">${other.name}</span> · ${shortId(record.id)}</strong>
        <small>${localTime(record.at)}</small>
        <p>จ่าย ${amount(mine.paid)} · รับสุทธิ ${amount(mine.received)} · ภาษี ${amount(mine.tax)} เงินเกม</p>
        <small class="muted">${OPEN_TO_ALL}</small>
        <details><summary>ของที่ให้ / ของที่รับ</summary>${itemList(mine.gave)}<hr />${itemList(other.gave)}</details>
      </article>`;
  })}`;
}

const secondsUntil = (at: number | undefined, now: number): number =>
  at === undefined ? 0 : Math.max(0, Math.ceil((at - now) / 1000));

/** Updates the countdown and which buttons are enabled. */
export function updateTradeTimers(el: HTMLElement, { state, connected }: Visit): void {
  const body = el.querySelector('.trade-body');
  if (!body || !state) return;
  const { trade, time, self } = state;
  const unavailable = new Map<string, boolean>();
  const say = (selector: string, text: string): void => {
    const line = el.querySelector(selector);
    if (line) write(line, text);
  };
  if (trade) {
    say('.trade-expiry', `หมดเวลาใน ${secondsUntil(trade.expiresAt, time)} วินาที`);
    const left = secondsUntil(trade.reviewUntil, time);
    say(
      '.trade-countdown',
      trade.phase !== 'review'
        ? 'เมื่อทั้งคู่ล็อกแล้วจะเริ่มนับถอยหลัง'
        : left
          ? `ตรวจรายการอีกครั้ง · รอ ${left} วินาที`
          : 'ครบเวลาแล้ว กรุณายืนยันครั้งสุดท้ายทั้งสองฝ่าย',
    );
    const { confirmed } = partiesOf(trade, self.id)[0];
    say('[data-trade="tradeConfirm"]', confirmed ? 'ยืนยันแล้ว · รอคู่เทรด' : left ? `รอ ${left} วินาที` : 'ยืนยันเทรดครั้งสุดท้าย');
    unavailable.set('tradeConfirm', confirmed || left > 0);
    const unsaved = hasUnsaved(el);
    if (unsaved) say('.offer-status', UNSAVED);
    showChosen(el, self);
    unavailable.set('tradeLock', unsaved || !!trade.validationError);
    showMessages(el, trade);
  }
  for (const button of el.querySelectorAll('button')) {
    const held = working.has(el) && body.contains(button);
    hold(button, !connected || held || !!unavailable.get(button.dataset.trade ?? ''));
  }
}

const AT_END = 30;
const shownMessages = new WeakMap<Element, TradeSession['messages']>();

/** Adds new messages at the end, and scrolls down unless the player has scrolled up to read. */
function showMessages(el: HTMLElement, { messages = [] }: TradeSession): void {
  const log = el.querySelector('.trade-log');
  if (!log || shownMessages.get(log) === messages) return;
  shownMessages.set(log, messages);
  const atEnd = log.scrollHeight - log.scrollTop - log.clientHeight < AT_END;
  log.innerHTML = (
    messages.length
      ? markup`${messages.map(({ name, text }) => markup`<p translate="no"><b>${name}</b> ${text}</p>`)}`
      : markup`<p class="muted">เริ่มคุยกับคู่เทรดได้ที่นี่</p>`
  ).text;
  if (atEnd) log.scrollTop = log.scrollHeight;
}
