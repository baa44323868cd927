import { amount } from '../../../language/numbers.ts';
import { WAREHOUSE, type WarehouseEntry } from '../../../../shared/economy/warehouse.ts';
import {
  canReceive,
  formatWeight,
  GOLD_PER_GRAM,
  goldRoom,
  inventoryStacks,
  inventoryWeight,
  itemWeight,
} from '../../../../shared/items/inventory.ts';
import { mayStore } from '../../../../shared/items/parting.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { ActionOf, Fields } from '../../../../shared/types/commands.ts';
import type { InventoryStack, ItemUnit } from '../../../../shared/types/item.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { StateSnapshot, WarehouseView } from '../../../../shared/types/snapshot.ts';
import { objectsOn } from '../../../../shared/world/world.ts';
import type { Game } from '../../../core/game.ts';
import { complain } from '../../../kit/complain.ts';
import { write } from '../../../kit/drawing/write.ts';
import { EXPANSION_CITY_NPC_ART } from '../../../scenes/districts/expansion-city-npc-art.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import { hold, press } from '../../../kit/pressing/press.ts';
import { redraw, revise } from '../../../kit/drawing/redraw.ts';
import { keepInPlace } from '../../../kit/drawing/scroll.ts';
import { getLocale } from '../../../language/i18n.ts';
import { nextGate } from '../../../map/atlas.ts';
import { itemTitle } from '../../common/items/item-ui.ts';
import {
  bindQuantityDrafts,
  quantityField,
  type QuantityDrafts,
  readQuantity,
} from '../../common/items/quantity-input.ts';
import {
  compactStorageRows,
  storageListControls,
  visibleStorageRows,
} from '../../common/items/storage-list-controls.ts';
import { diamondReceipt, upgradeSection } from './warehouse-upgrades.ts';

/** The player's warehouse in town for items, gold and diamonds, which are safe there after a death. */

type Side = 'bag' | 'stored';

interface Memory {
  /** The list that is shown if there is room for only one. */
  side: Side;
  /** Search, sorting and selection of both lists. */
  lists: Record<Side, { search: string; sort: string; chosen?: InventoryStack }>;
  amounts: QuantityDrafts;
  /** The player moves single items one after another, so their button stays where it is. */
  steady?: boolean;
}

const memories = new Map<string, Memory>();

function memoryOf({ id }: SelfState, { townId = 'shelter' }: WarehouseView): Memory {
  const key = `${id}/${townId}`;
  let memory = memories.get(key);
  if (!memory) {
    const list = { search: '', sort: 'category' };
    memories.set(key, (memory = { side: 'bag', lists: { bag: { ...list }, stored: { ...list } }, amounts: new Map() }));
  }
  return memory;
}

interface Request {
  playerId: string;
  townId?: string;
  /** The revision from which the warehouse contains the change. */
  revision: number;
  sending: boolean;
}

/** The unanswered request; there is only one at a time. */
let pending: Request | undefined;
/** The rows out of which one item each was asked for during that request; they follow it. */
let singles: readonly { side: Side; row: InventoryStack }[] = [];

interface Town {
  title: string;
  keeper: string;
  portrait: string;
  place: string;
  hall: string;
}

const { path, sha256 } = EXPANSION_CITY_NPC_ART['npc-bangphlat-bank']!;

const HUB = 'bangphlat-haven';
const TOWNS: Readonly<Record<string, Town>> = {
  shelter: {
    title: 'คลังเมืองประเวศ',
    keeper: 'จ่าภูมิ',
    portrait: '/assets/headquarters-refresh-v1/sergeant.png',
    place: 'ศูนย์บัญชาการ · เมืองประเวศ',
    hall: 'headquarters-inside',
  },
  [HUB]: {
    title: 'คลังเมืองบางพลัด',
    keeper: 'วริน',
    portrait: `${path}?sha256=${sha256}`,
    place: 'ชั้น G · ศูนย์พักพิงบางพลัด',
    hall: 'bangphlat-G-inside',
  },
};

const townOf = ({ townId }: WarehouseView): Town => own(TOWNS, townId) ?? TOWNS.shelter!;

export function renderWarehouse(el: HTMLElement, game: Game): void {
  const { self, warehouse: view, trade } = game.state!;
  if (!view) return void redraw(el, markup`<p>กำลังโหลดคลังเมือง</p>`);
  if (pending && !pending.sending && isOver(pending, self, view)) pending = undefined;

  const memory = memoryOf(self, view);
  const town = townOf(view);
  const bank = self.interaction?.id === 'npc-bangphlat-bank';
  const trading = !!trade && trade.phase !== 'invited';
  const part = <T extends HTMLElement>(selector: string): T => el.querySelector<T>(selector)!;

  const putBack = memory.steady && keepInPlace(el, `[data-list="${memory.side}"] [data-move="one"]`, '.chosen');
  const opened = redraw(el, frame(town, bank));
  const carried = unitsOf('bag', self, view);
  revise(part('.storage-state'), stateOf(self, view));
  revise(part('.storage-bag'), bagState(self, carried.length > 0));
  revise(part('[data-money="Gold"]'), goldSection(self, view));
  revise(part('[data-money="Diamonds"]'), diamondSection(self, view));
  revise(part('.storage-upgrade'), upgradeSection(self, view, !!game.services.topup));
  redraw(part('.storage-history'), historyOf(view));

  /** The reason why the warehouse is closed, if it is. */
  function closure(): string | undefined {
    if (!game.connected) return 'กำลังเชื่อมต่อใหม่ รอข้อมูลล่าสุดก่อนทำรายการ';
    if (!view!.available) return `พูดคุยกับ${town.keeper}ที่${town.place}เพื่อใช้คลัง`;
    return trading ? 'จบหรือยกเลิกการเทรดก่อนใช้คลัง' : undefined;
  }

  function lock(): void {
    const closed = closure();
    const reason = closed ?? (pending && 'กำลังบันทึกรายการ…');
    // Only what stays lies over the panel: a save is over soon, and its button may be just there.
    part('.storage-status').classList.toggle('idle', !closed);
    write(part('.storage-status'), reason ?? `${town.keeper}พร้อมรับฝาก · บันทึกกับเซิร์ฟเวอร์`);
    for (const button of el.querySelectorAll<HTMLButtonElement>('[data-move], [data-upgrade]')) {
      // Single items are moved one after another, without waiting for the answers.
      const single = button.dataset.move === 'one';
      hold(button, !!(single ? closed : reason) || button.dataset.allowed === undefined);
      button.classList.toggle('at-work', single && !!pending);
    }
    part<HTMLInputElement>('[name="gold-amount"]').disabled = !!reason;
    part<HTMLInputElement>('[name="diamond-amount"]').disabled = !!pending;
    const larger = el.querySelector<HTMLElement>('[data-upgrade="diamonds"]');
    if (larger) write(larger, pending ? 'รอยอดจากเซิร์ฟเวอร์…' : larger.dataset.label!);
  }

  async function send(action: ActionOf<'warehouse'>, fields: Fields<'warehouse'> = {}): Promise<void> {
    // The panel may not have been drawn since the last answer.
    const { townId, revision } = game.state!.warehouse!;
    const mine: Request = { playerId: self.id, townId, revision: revision + 1, sending: true };
    pending = mine;
    if (el.querySelector('.storage-status')) lock();
    const reply = await game.send('warehouse', { revision, action, ...fields });
    if (pending === mine) {
      mine.sending = false;
      // An answer with a state is final, even if nothing was moved.
      if (!reply?.ok || reply.state) pending = undefined;
    }
    if (!reply?.ok || pending) singles = [];
    moveSingles();
    if (el.querySelector('.storage-status')) el.dispatchEvent(new Event('warehouse-settled'));
  }

  function request(action: ActionOf<'warehouse'>, fields?: Fields<'warehouse'>): void {
    if (!closure() && !pending) void send(action, fields);
  }

  /** Moves what was asked for one by one. Of a row that is used up nothing is taken, and nothing in its place. */
  function moveSingles(): void {
    const side = singles[0]?.side;
    if (!side) return;
    const asked = singles.filter((single) => single.side === side).slice(0, WAREHOUSE.maxBatch);
    singles = singles.filter((single) => !asked.includes(single));
    const { self, warehouse } = game.state!;
    if (!warehouse?.available) return;
    const left = new Map(unitsOf(side, self, warehouse).map((unit) => [unit.id, unit]));
    let units: ItemUnit[] = [];
    for (const { row } of asked) {
      const next = left.get(row.memberIds.find((id) => left.has(id))!);
      if (next && left.delete(next.id)) units.push(next);
    }
    while (units.length > 1 && !fits(side, units, self, warehouse)) units = units.slice(0, -1);
    if (units.length) void send(MOVES[side], { itemIds: units.map(({ id }) => id) });
    else moveSingles();
  }

  const rows: Record<Side, readonly InventoryStack[]> = { bag: rowsOf(carried), stored: rowsOf(view.items) };

  function drawList(side: Side): void {
    const list = memory.lists[side];
    const region = part(`[data-list="${side}"]`);
    const shown = visibleStorageRows(rows[side], list.search, list.sort).map(({ entry }) => entry);
    const selected = chosenOf(list.chosen, rows[side], shown);
    if (selected?.quantity !== 0) list.chosen = selected;
    redraw(
      region,
      selected
        ? slots(side, shown, selected, itemRow(side, selected, self, view!, memory.amounts))
        : emptyList(side, rows[side].length > 0),
    );
    bindQuantityDrafts(region, memory.amounts);
    lock();
  }

  /** Draws a list for somebody who looks for something, and no longer for what is used up. */
  function showAnew(side: Side): void {
    const list = memory.lists[side];
    if (!rows[side].some((row) => isSameRow(row, list.chosen))) list.chosen = undefined;
    drawList(side);
  }

  for (const side of SIDES) {
    const list = memory.lists[side];
    const search = part<HTMLInputElement>(`[data-storage-search="${side}"]`);
    const sort = part<HTMLSelectElement>(`[data-storage-sort="${side}"]`);
    if (search !== document.activeElement) search.value = list.search;
    sort.value = list.sort;
    search.oninput = () => {
      list.search = search.value;
      showAnew(side);
    };
    sort.onchange = () => {
      list.sort = sort.value;
      showAnew(side);
    };
    if (opened) showAnew(side);
    else drawList(side);
  }
  el.onpointerdown = ({ target }) => {
    memory.steady = (target as Element).matches('[data-move="one"]');
  };

  function showSide(): void {
    for (const tab of el.querySelectorAll<HTMLElement>('[data-side]'))
      tab.setAttribute('aria-pressed', String(tab.dataset.side === memory.side));
    for (const column of el.querySelectorAll<HTMLElement>('[data-column]'))
      column.hidden = column.dataset.column !== memory.side;
  }
  showSide();
  if (putBack) putBack();

  press(el, '[data-side]', ({ dataset }) => {
    memory.side = dataset.side as Side;
    showAnew(memory.side);
    showSide();
  });
  press(el, '[data-slot]', ({ dataset }) => {
    memory.lists[memory.side].chosen = rows[memory.side].find((row) => lastOf(row) === dataset.slot);
    drawList(memory.side);
    part(`[data-list="${memory.side}"] .chosen`).scrollIntoView({ block: 'nearest' });
  });
  press(el, '[data-move="all"]', () => request('depositAll'));
  press(el, '[data-move="one"]', () => {
    const { side } = memory;
    singles = [...singles, { side, row: memory.lists[side].chosen! }];
    if (!pending) moveSingles();
  });
  press(el, '[data-move="some"]', ({ dataset }) => {
    const row = rows[memory.side].find((each) => lastOf(each) === dataset.row)!;
    const field = part<HTMLInputElement>(`[data-list="${memory.side}"] [data-quantity-key]`);
    const count = readQuantity(field, Math.min(row.quantity, WAREHOUSE.maxBatch));
    if (count) request(MOVES[memory.side], { itemIds: row.memberIds.slice(0, count) });
  });
  press(el, '[data-move="money"]', ({ dataset }) => {
    const field = part<HTMLInputElement>(`[name="${dataset.field}"]`);
    const most = limitOf(dataset.action as MoneyMove, self, view);
    const money = Number(field.value);
    const valid = Number.isSafeInteger(money) && money >= 1 && money <= most;
    const unit = dataset.field === 'gold-amount' ? 'เหรียญ' : 'เพชร';
    complain(field, valid ? undefined : `ระบุจำนวนเต็มตั้งแต่ 1 ถึง ${amount(most)} ${unit}`);
    if (field.reportValidity()) request(dataset.action as MoneyMove, { amount: money });
  });
  for (const name of ['gold-amount', 'diamond-amount']) {
    const field = part<HTMLInputElement>(`[name="${name}"]`);
    field.oninput = () => complain(field);
  }
  press(el, '[data-upgrade]', ({ dataset }) => request('upgrade', { currency: dataset.upgrade }));
  press(el, '[data-payments]', () => game.openPanel('payments'));
  press(el, '[data-to-keeper]', () => {
    const keeper = wayToKeeper(game.state!, town);
    if (!keeper) return;
    game.openPanel('world');
    void game.send('interact', { target: keeper });
  });
}

const isOver = ({ playerId, townId, revision }: Request, { id }: SelfState, view: WarehouseView): boolean =>
  playerId !== id || townId !== view.townId || view.revision >= revision;

function wayToKeeper({ self }: StateSnapshot, { hall }: Town): string | undefined {
  if (self.mapId !== hall) return nextGate(self.mapId, hall)?.id;
  return hall === TOWNS.shelter!.hall
    ? 'warehouse'
    : objectsOn(hall).find(({ service }) => service === 'bangphlat-bank')?.id;
}

/** The row's id: its last item, which is moved last, so that the same button can be pressed repeatedly. */
const lastOf = ({ memberIds }: InventoryStack): string => memberIds.at(-1)!;

const isSameRow = ({ memberIds }: InventoryStack, other: InventoryStack | undefined): boolean =>
  !!other && memberIds.some((id) => other.memberIds.includes(id));

/**
 * The row whose details are shown. One that is used up stays there without a piece, or the next press of its button
 * would move something else.
 */
function chosenOf(
  chosen: InventoryStack | undefined,
  rows: readonly InventoryStack[],
  shown: readonly InventoryStack[],
): InventoryStack | undefined {
  const usedUp = chosen && rows.length && !rows.some((row) => isSameRow(row, chosen));
  return usedUp ? { ...chosen, quantity: 0 } : (shown.find((row) => isSameRow(row, chosen)) ?? shown[0]);
}

const SIDES = ['bag', 'stored'] as const;
const MOVES = { bag: 'deposit', stored: 'withdraw' } as const;

const unitsOf = (side: Side, self: SelfState, { items }: WarehouseView): readonly ItemUnit[] =>
  side === 'bag' ? self.inventory.filter((unit) => mayStore(self, unit)) : items;

const rowsOf = (units: readonly ItemUnit[]): InventoryStack[] => compactStorageRows(inventoryStacks(units));

function frame({ title, keeper, portrait, place }: Town, bank: boolean): Markup {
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

const bagState = ({ weight = 0, maxWeight = 0 }: SelfState, any: boolean): Markup => markup`
  <button type="button" class="button-quiet" data-move="all"${flag('data-allowed', any)}>ฝากทั้งหมดที่ไม่ล็อก</button>
  <p class="muted">${formatWeight(weight)} / ${formatWeight(maxWeight)} · ถอดอุปกรณ์ก่อนฝาก · ของภารกิจต้องพกติดตัว</p>`;

interface Words {
  one: string;
  some: string;
  amount: string;
  grid: string;
  empty: string;
}

const TEXTS: Readonly<Record<Side, Words>> = {
  bag: {
    one: 'ฝาก 1',
    some: 'ฝากตามจำนวน',
    amount: 'จำนวนฝาก',
    grid: 'ของในสัมภาระ',
    empty: 'ไม่มีของที่ฝากได้',
  },
  stored: {
    one: 'ถอน 1',
    some: 'ถอนตามจำนวน',
    amount: 'จำนวนถอน',
    grid: 'ของในคลัง',
    empty: 'คลังยังว่าง เก็บเสบียงไว้ก่อนออกเดินทาง',
  },
};

const emptyList = (side: Side, searched: boolean): Markup =>
  markup`<p class="muted">${searched ? 'ไม่พบไอเทมที่ค้นหา' : TEXTS[side].empty}</p>`;

const slots = (side: Side, rows: readonly InventoryStack[], selected: InventoryStack, detail: Markup): Markup => markup`
  <div class="storage-slots" role="group" aria-label="${TEXTS[side].grid}">${rows.map(
    (row) => markup`
      <button type="button" data-slot="${lastOf(row)}" aria-pressed="${String(row === selected)}" title="${itemTitle(row)}" aria-label="${itemTitle(row)} จำนวน ${row.quantity}">
        ${itemIcon(row, 'bag-item-image')}<b aria-hidden="true">×${row.quantity}</b></button>`,
  )}</div>
  <div class="storage-detail chosen card">${detail}</div>`;

/** Whether there is room for these items on the other side. */
function fits(
  side: Side,
  units: readonly ItemUnit[],
  self: SelfState,
  { items, weight = 0, capacity = 0 }: WarehouseView,
): boolean {
  if (side === 'bag')
    return weight + inventoryWeight(units) <= capacity && items.length + units.length <= WAREHOUSE.maxUnits;
  return canReceive(self.inventory, units, self.capacity ?? 0, self.maxWeight ?? 0, self.coins, self.equipment);
}

function itemRow(
  side: Side,
  row: InventoryStack,
  self: SelfState,
  view: WarehouseView,
  amounts: QuantityDrafts,
): Markup {
  const texts = TEXTS[side];
  const { quantity, memberIds: _, ...unit } = row;
  const { id, color } = unit;
  const allowed = flag('data-allowed', quantity && fits(side, [unit], self, view));
  const draft = `${side === 'bag' ? 'deposit' : 'withdraw'}:${id}`;
  return markup`
    ${itemIcon(row, 'bag-item-image')}
    <div><strong>${itemTitle(row)}</strong>
      <p class="muted">×${quantity} · ${formatWeight(itemWeight(row) * quantity)}${color && ` · สี ${color}`}</p></div>
    <button type="button" class="button" data-key="${side}-one" data-move="one" data-row="${lastOf(row)}"${allowed}>${texts.one}</button>
    ${quantityField(draft, Math.min(quantity, WAREHOUSE.maxBatch), amounts.get(draft) ?? 1, texts.amount)}
    <button type="button" class="button-quiet" data-move="some" data-row="${lastOf(row)}"${allowed}>${texts.some}</button>`;
}

const MOST = Number.MAX_SAFE_INTEGER;

type Limit = (self: SelfState, view: WarehouseView) => number;

/** How much of each currency can be moved. */
const LIMITS = {
  depositGold: ({ coins = 0 }, { coins: stored }) => Math.min(coins, MOST - stored),
  withdrawGold: ({ coins = 0, inventory, maxWeight = 0, equipment }, { coins: stored }) =>
    Math.min(stored, goldRoom(inventory, maxWeight, coins, equipment)),
  depositDiamonds: ({ diamonds = 0 }, { diamonds: stored = 0 }) => Math.min(diamonds, MOST - stored),
  withdrawDiamonds: ({ diamonds = 0 }, { diamonds: stored = 0 }) => Math.min(stored, MOST - diamonds),
} satisfies Record<string, Limit>;

type MoneyMove = keyof typeof LIMITS;

const limitOf = (move: MoneyMove, self: SelfState, view: WarehouseView): number =>
  Math.max(0, LIMITS[move](self, view));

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
  const { diamonds, paymentHold } = self;
  const source =
    view.townId === HUB ? 'เพชรจากการขายในตลาดส่งเข้าคลังประเวศหลังหักภาษี' : 'เพชรจากการขายในตลาดเข้าคลังอัตโนมัติหลังหักภาษี';
  return markup`
    <h3>ฝาก–ถอนเพชร</h3>
    <p><span>เพชรติดตัว <b>${amount(diamonds)}</b></span> <span>เพชรในคลัง <b>${amount(view.diamonds)}</b></span></p>
    <p class="muted">${source} · ถอนก่อนใช้จ่าย</p>
    <label class="field">จำนวนเพชร <input type="number" inputmode="numeric" name="diamond-amount" min="1" step="1" value="1"
      aria-label="จำนวนเพชรที่จะฝากหรือถอน" /></label>
    ${moneyButton('depositDiamonds', 'ฝากเพชร', 'diamond-amount', deposit > 0 && !paymentHold)}${moneyButton('withdrawDiamonds', 'ถอนเพชร', 'diamond-amount', withdraw > 0 && !paymentHold)}
    <p class="muted">ฝากได้ ${amount(deposit)} · ถอนได้ ${amount(withdraw)} เพชร</p>`;
}

/** The name of each change in the history, and what was moved. */
const CHANGES: Readonly<Record<string, readonly [label: string, detail: (change: WarehouseEntry) => string]>> = {
  deposit: ['ฝาก', pieces],
  withdraw: ['ถอน', pieces],
  upgrade: ['ขยายคลัง', ({ toWeight = 0 }) => `→ ${formatWeight(toWeight)}`],
  depositGold: ['ฝากทอง', coins],
  withdrawGold: ['ถอนทอง', coins],
  depositDiamonds: ['ฝากเพชร', diamonds],
  withdrawDiamonds: ['ถอนเพชร', diamonds],
  craft: ['ใช้ที่โรงช่าง', pieces],
  sell: ['ขาย', pieces],
  trade: ['รับจากการเทรด', pieces],
  marketSale: ['เพชรจากตลาด', diamonds],
};

function pieces({ itemIds = [] }: WarehouseEntry): string {
  return `${amount(itemIds.length)} ชิ้น`;
}
function coins(change: WarehouseEntry): string {
  return `${amount(change.amount)} เหรียญ`;
}
function diamonds(change: WarehouseEntry): string {
  return `${amount(change.amount)} เพชร`;
}

function historyOf({ history = [] }: WarehouseView): Markup {
  if (!history.length) return markup`<li class="muted">ยังไม่มีรายการ</li>`;
  return markup`${history.map((change) => {
    const [label, detail] = own(CHANGES, change.action) ?? ['รายการคลัง', pieces];
    const time = new Date(change.at).toLocaleTimeString(getLocale());
    return markup`<li><span>${label}</span> <span>${detail(change)}</span> · ${time}<br /><small class="muted">รายการ #${change.revision}</small></li>`;
  })}`;
}
