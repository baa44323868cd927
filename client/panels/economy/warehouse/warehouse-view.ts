import { amount } from '../../../language/numbers.ts';
import { WAREHOUSE, type WarehouseEntry } from '../../../../shared/economy/warehouse.ts';
import { formatWeight, GOLD_PER_GRAM, itemWeight } from '../../../../shared/items/inventory.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { WarehouseView } from '../../../../shared/types/snapshot.ts';
import { EXPANSION_CITY_NPC_ART } from '../../../scenes/districts/expansion-city-npc-art.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import { getLocale } from '../../../language/i18n.ts';
import { itemTitle } from '../../common/items/item-ui.ts';
import { quantityField, type QuantityDrafts } from '../../common/items/quantity-input.ts';
import { storageListControls } from '../../common/items/storage-list-controls.ts';
import { fits, lastOf, limitOf, type List, type MoneyMove, MOVES, type Side, unitsOf } from './warehouse-goods.ts';
import { diamondReceipt, upgradeSection } from './warehouse-upgrades.ts';

/** What the warehouse's panel shows, part by part. */

interface Town {
  title: string;
  keeper: string;
  portrait: string;
  place: string;
  keeperId: string;
}

const HUB = 'bangphlat-haven';
const BANK = 'npc-bangphlat-bank';
const { path, sha256 } = EXPANSION_CITY_NPC_ART[BANK]!;

const TOWNS: Readonly<Record<string, Town>> = {
  shelter: {
    title: 'คลังเมืองประเวศ',
    keeper: 'จ่าภูมิ',
    portrait: '/assets/headquarters-refresh-v1/sergeant.png',
    place: 'ศูนย์บัญชาการ · เมืองประเวศ',
    keeperId: 'warehouse',
  },
  [HUB]: {
    title: 'คลังเมืองบางพลัด',
    keeper: 'วริน',
    portrait: `${path}?sha256=${sha256}`,
    place: 'ชั้น G · ศูนย์พักพิงบางพลัด',
    keeperId: BANK,
  },
};

export const townOf = (view?: WarehouseView): Town => own(TOWNS, view?.townId) ?? TOWNS.shelter!;

/** The panel without its contents, which are written into it part by part. */
export function frame({ interaction }: SelfState, view: WarehouseView): Markup {
  const { title, keeper, portrait, place } = townOf(view);
  const bank = interaction?.id === BANK;
  const money = markup`
    <div class="storage-monies">
      <section class="storage-money card" data-money="Gold"></section>
      <section class="storage-money card" data-money="Diamonds"></section></div>`;
  const goods = markup`
    <div class="tabs" role="group" aria-label="เลือกที่เก็บไอเทม">
      <button type="button" data-side="bag">ฝากจากสัมภาระ</button><button type="button" data-side="stored">ถอนจากคลัง</button></div>
    <section data-column="bag" aria-label="สัมภาระ → คลัง">
      ${storageListControls('bag')}<div class="list-detail" data-list="bag"></div>
      <div class="storage-bag"></div></section>
    <section data-column="stored" aria-label="คลัง → สัมภาระ">
      ${storageListControls('stored')}<div class="list-detail" data-list="stored"></div>
      <p class="muted">ถอนของตามช่องและน้ำหนักที่พกไหว</p></section>`;
  return markup`
    <div class="flow">
      <header class="panel-head">
        <img src="${portrait}" width="192" height="192" alt="${keeper} เจ้าหน้าที่คลัง" />
        <div><small class="eyebrow" translate="no">HEADQUARTERS / PERSONAL STORAGE</small>
          <h2>${bank ? 'วริน · ธนาคารบางพลัด' : title}</h2>
          <p><span>${keeper} · ${bank ? 'เจ้าหน้าที่ฝาก–ถอน' : 'เจ้าหน้าที่คลัง'}</span> · <span>${place}</span></p></div></header>
      <div class="storage-state"></div>
      ${bank ? markup`${money}${goods}` : markup`${goods}${money}`}
      <section class="storage-upgrade"></section>
      <details><summary>รายการล่าสุด</summary><ul class="storage-history"></ul></details>
      <div class="storage-notes muted">
        <p>${bank ? 'ฝาก–ถอนของ ทอง และเพชร · คลังเมืองบางพลัด' : 'ฝากของไว้กับผม แล้วออกไปให้ถึงบ้าน'}</p>
        <p>คลังส่วนตัว · ของที่ฝากไม่ตกเมื่อตาย<br />ฝาก ถอน และขยายได้เมื่อพูดคุยกับเจ้าหน้าที่คลัง</p></div>
      <p class="storage-status status-line" role="status"></p>
    </div>`;
}

/** The parts that follow the state, by their place in the frame. */
export const partsOf = (self: SelfState, view: WarehouseView, canPay: boolean): Readonly<Record<string, Markup>> => ({
  '.storage-state': stateOf(self, view),
  '.storage-bag': bagState(self, view),
  '[data-money="Gold"]': goldSection(self, view),
  '[data-money="Diamonds"]': diamondSection(self, view),
  '.storage-upgrade': upgradeSection(self, view, canPay),
  '.storage-history': historyOf(view),
});

function stateOf(self: SelfState, view: WarehouseView): Markup {
  const { available, weight = 0, capacity = 0 } = view;
  const filled = capacity ? Math.min(100, (weight / capacity) * 100) : 0;
  return markup`
    ${!available && markup`<button type="button" class="button" data-to-keeper>เดินไปหาเจ้าหน้าที่คลัง →</button>`}
    <div class="storage-capacity"><span>น้ำหนักในคลัง</span> <b>${formatWeight(weight)} / ${formatWeight(capacity)}</b>
      <div class="bar"><span style="width: ${filled.toFixed(1)}%"></span></div></div>
    <p class="storage-wallet"><span>เงินเกม <b>${amount(self.coins)}</b></span> <span>เพชร <b>${amount(self.diamonds)}</b></span></p>
    ${diamondReceipt(self, view)}`;
}

const bagState = (self: SelfState, view: WarehouseView): Markup => markup`
  <button type="button" class="button-quiet" data-move="all"${flag('data-allowed', unitsOf('bag', self, view).length)}>ฝากทั้งหมดที่ไม่ล็อก</button>
  <p class="muted">${formatWeight(self.weight ?? 0)} / ${formatWeight(self.maxWeight ?? 0)} · ถอดอุปกรณ์ก่อนฝาก · ของภารกิจต้องพกติดตัว</p>`;

const TEXTS: Readonly<Record<Side, Record<'one' | 'some' | 'amount' | 'grid' | 'empty', string>>> = {
  bag: { one: 'ฝาก 1', some: 'ฝากตามจำนวน', amount: 'จำนวนฝาก', grid: 'ของในสัมภาระ', empty: 'ไม่มีของที่ฝากได้' },
  stored: {
    one: 'ถอน 1',
    some: 'ถอนตามจำนวน',
    amount: 'จำนวนถอน',
    grid: 'ของในคลัง',
    empty: 'คลังยังว่าง เก็บเสบียงไว้ก่อนออกเดินทาง',
  },
};

/** A list, and beside it the chosen row with what can be done with it. */
export function listOf(side: Side, list: List, self: SelfState, view: WarehouseView, amounts: QuantityDrafts): Markup {
  const { rows, shown, chosen } = list;
  const texts = TEXTS[side];
  if (!chosen) return markup`<p class="muted">${rows.length ? 'ไม่พบไอเทมที่ค้นหา' : texts.empty}</p>`;
  const { quantity, memberIds: _, ...unit } = chosen;
  const { id, color } = unit;
  const allowed = flag('data-allowed', quantity && fits(side, [unit], self, view));
  const draft = `${MOVES[side]}:${id}`;
  return markup`
    <div class="storage-slots" role="group" aria-label="${texts.grid}">${shown.map(
      (row) => markup`
        <button type="button" data-slot="${lastOf(row)}" aria-pressed="${String(row === chosen)}" title="${itemTitle(row)}" aria-label="${itemTitle(row)} จำนวน ${row.quantity}">
          ${itemIcon(row, 'bag-item-image')}<b aria-hidden="true">×${row.quantity}</b></button>`,
    )}</div>
    <div class="storage-detail chosen card">
      ${itemIcon(chosen, 'bag-item-image')}
      <div><strong>${itemTitle(chosen)}</strong>
        <p class="muted">×${quantity} · ${formatWeight(itemWeight(chosen) * quantity)}${color && ` · สี ${color}`}</p></div>
      <button type="button" class="button" data-key="${side}-one" data-move="one" data-row="${lastOf(chosen)}"${allowed}>${texts.one}</button>
      ${quantityField(draft, Math.min(quantity, WAREHOUSE.maxBatch), amounts.get(draft) ?? 1, texts.amount)}
      <button type="button" class="button-quiet" data-move="some" data-row="${lastOf(chosen)}"${allowed}>${texts.some}</button>
    </div>`;
}

const moneyButton = (move: MoneyMove, label: string, field: string, allowed: boolean): Markup =>
  markup`<button type="button" class="button-quiet" data-move="money" data-action="${move}" data-field="${field}"${flag('data-allowed', allowed)}>${label}</button>`;

function goldSection(self: SelfState, view: WarehouseView): Markup {
  const deposit = limitOf('depositGold', self, view);
  const withdraw = limitOf('withdrawGold', self, view);
  return markup`
    <h3>ฝาก–ถอนทอง</h3>
    <p><span>ทองติดตัว <b>${amount(self.coins)}</b></span> <span>ทองในคลัง <b>${amount(view.coins)}</b></span></p>
    <p class="muted">ทองในคลังไม่มีน้ำหนักและไม่ตกเมื่อตาย · เมื่อถอนติดตัว ${amount(1000 / GOLD_PER_GRAM)} เหรียญ = 1 กก. ก่อนหักผลกระเป๋าเงิน</p>
    <label class="field">จำนวนทอง <input type="number" inputmode="numeric" name="gold-amount" min="1" step="1" value="1" /></label>
    ${moneyButton('depositGold', 'ฝากทอง', 'gold-amount', deposit > 0)}${moneyButton('withdrawGold', 'ถอนทอง', 'gold-amount', withdraw > 0)}
    <p class="muted">ฝากได้ ${amount(deposit)} · ถอนได้ ${amount(withdraw)} เหรียญ (ถอนตามน้ำหนักที่พกไหว)</p>`;
}

function diamondSection(self: SelfState, view: WarehouseView): Markup {
  const deposit = limitOf('depositDiamonds', self, view);
  const withdraw = limitOf('withdrawDiamonds', self, view);
  const source =
    view.townId === HUB ? 'เพชรจากการขายในตลาดส่งเข้าคลังประเวศหลังหักภาษี' : 'เพชรจากการขายในตลาดเข้าคลังอัตโนมัติหลังหักภาษี';
  return markup`
    <h3>ฝาก–ถอนเพชร</h3>
    <p><span>เพชรติดตัว <b>${amount(self.diamonds)}</b></span> <span>เพชรในคลัง <b>${amount(view.diamonds)}</b></span></p>
    <p class="muted">${source} · ถอนก่อนใช้จ่าย</p>
    <label class="field">จำนวนเพชร <input type="number" inputmode="numeric" name="diamond-amount" min="1" step="1" value="1"
      aria-label="จำนวนเพชรที่จะฝากหรือถอน" /></label>
    ${moneyButton('depositDiamonds', 'ฝากเพชร', 'diamond-amount', deposit > 0 && !self.paymentHold)}${moneyButton('withdrawDiamonds', 'ถอนเพชร', 'diamond-amount', withdraw > 0 && !self.paymentHold)}
    <p class="muted">ฝากได้ ${amount(deposit)} · ถอนได้ ${amount(withdraw)} เพชร</p>`;
}

type Detail = (change: WarehouseEntry) => string;

const pieces: Detail = ({ itemIds = [] }) => `${amount(itemIds.length)} ชิ้น`;
const coins: Detail = (change) => `${amount(change.amount)} เหรียญ`;
const piecesAndGold: Detail = (change) =>
  [change.itemIds?.length && pieces(change), change.amount && coins(change)].filter(Boolean).join(' · ') ||
  pieces(change);
const diamonds: Detail = (change) => `${amount(change.amount)} เพชร`;

/** The name of each change in the history, and what was moved. */
const CHANGES: Readonly<Record<string, readonly [label: string, detail: Detail]>> = {
  deposit: ['ฝาก', pieces],
  withdraw: ['ถอน', pieces],
  upgrade: ['ขยายคลัง', ({ toWeight = 0 }) => `→ ${formatWeight(toWeight)}`],
  depositGold: ['ฝากทอง', coins],
  withdrawGold: ['ถอนทอง', coins],
  depositDiamonds: ['ฝากเพชร', diamonds],
  withdrawDiamonds: ['ถอนเพชร', diamonds],
  craft: ['ใช้ที่โรงช่าง', piecesAndGold],
  sell: ['ขาย', pieces],
  trade: ['รับจากการเทรด', piecesAndGold],
  marketSale: ['เพชรจากตลาด', diamonds],
};

function historyOf({ history = [] }: WarehouseView): Markup {
  if (!history.length) return markup`<li class="muted">ยังไม่มีรายการ</li>`;
  return markup`${history.map((change) => {
    const [label, detail] = own(CHANGES, change.action) ?? ['รายการคลัง', pieces];
    const time = new Date(change.at).toLocaleTimeString(getLocale());
    return markup`<li><span>${label}</span> <span>${detail(change)}</span> · ${time}<br /><small class="muted">รายการ #${change.revision}</small></li>`;
  })}`;
}
