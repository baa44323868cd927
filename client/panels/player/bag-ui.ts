/*
 * Shows what the player carries as a grid of stacks, with the selected stack in detail and the
 * worn gear below. Render draws a fixed frame, fills it through draw and binds the buttons; most
 * actions then go to the server as messages. The selection is held in a module variable, which
 * showSelected checks against the present stacks each time. Worn items are left out of the grid
 * and listed on their own. Dropping asks the player first and sends only after a yes.
 */
import { amount } from '../../language/numbers.ts';
import { itemName } from '../../../shared/items/item-name.ts';
import { setQuickMedicineType } from '../../hud/actions/quick-medicine.ts';
import { bagInventory } from '../../../shared/companions/vehicles.ts';
import { activityBound } from '../../../shared/economy/activity-gold.ts';
import { bulkItems } from '../../../shared/items/bulk-inventory.ts';
import {
  FISH_STACK_LIMIT,
  formatWeight,
  GOLD_PER_GRAM,
  inventorySlots,
  inventoryStacks,
  STACK_LIMIT,
} from '../../../shared/items/inventory.ts';
import { RULES } from '../../../shared/items/rules.ts';
import type { InventoryStack, ItemUnit } from '../../../shared/types/item.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import { inventorySignature } from '../../core/drawer-refresh.ts';
import type { Game } from '../../core/game.ts';
import type { Panel } from '../../core/panels.ts';
import { itemIcon } from '../../icons/item-icons.ts';
import { signatureOf } from '../../kit/drawing/json.ts';
import { type Markup, markup } from '../../kit/drawing/markup.ts';
import { writePreference } from '../../kit/local-preferences.ts';
import { busy, press } from '../../kit/pressing/press.ts';
import { confirmed } from '../../kit/pressing/question.ts';
import { redraw, revise } from '../../kit/drawing/redraw.ts';
import { translate } from '../../language/i18n.ts';
import { compareItemCategories } from '../common/items/item-category-order.ts';
import { bindMaterialCraftUses, inventoryCard, itemColor, itemTitle } from '../common/items/item-ui.ts';
import { redrawSteadily } from '../../kit/drawing/focus.ts';
import { equipmentPreviewEntity } from './equipment-preview.ts';
import { setSummary } from '../common/items/set-summary.ts';
import { bindOwnEquipment, bindTakingOff, changeGear, equipmentSlots } from './worn-gear.ts';

/** The player's bag: a grid of stacks, and one of them in detail with all its actions. */

const NARROW = '(max-width: 760px)';
/**
 * The rule is in milliseconds: 300 000 would read as 5 minutes.
 */
const MINUTES_ON_GROUND = RULES.discardLife / 60_000;

/**
 * The containers are empty because draw fills them. The limits and the time on the ground come
 * from the shared rules, so the texts follow when a rule changes.
 */
const FRAME = markup`
  <div class="bag">
    <header class="panel-head"><div><small class="eyebrow" translate="no">SURVIVOR / INVENTORY</small>
      <h2>สัมภาระ</h2></div><div class="bag-figures"></div></header>
    <div class="list-detail">
      <section class="bag-slots" aria-label="ช่องเก็บของ">
        <header><h3>ช่องเก็บของ</h3> <span class="badge"></span>
          <button type="button" class="button-quiet" data-consolidate>รวมไอเทม</button></header>
        <div class="bag-grid"></div>
        <p class="muted">รวมของคุณสมบัติเดียวกัน · กองละ ${STACK_LIMIT} ชิ้น · ปลา ${FISH_STACK_LIMIT} ตัว · อุปกรณ์แยกชิ้น</p>
      </section>
      <section class="bag-detail chosen" aria-label="รายละเอียดไอเทมที่เลือก">
        <header><h3>รายละเอียดไอเทม</h3>
          <button type="button" class="button-quiet" data-back>← กลับช่องกระเป๋า</button></header>
        <div class="bag-card"></div>
      </section>
    </div>
    <details class="bag-gear"><summary>อุปกรณ์ที่สวมใส่และภาพตัวละคร</summary>
      <canvas width="200" height="220" role="img" aria-label="ตัวละครสวมอุปกรณ์ มุมหน้า"></canvas>
      <div class="bag-worn"></div>
      <p class="muted">รูปไอเท็มแสดงครบทุกช่องที่สวม · ภาพบนตัวแสดงเฉพาะอุปกรณ์ที่มีชุดภาพพร้อมแล้ว</p></details>
    <details class="bag-more"><summary>ข้อมูลความจุ โบนัสเซ็ต และทางลัด</summary>
      <div class="bag-sets"></div>
      <p class="muted">ทอง ${amount(1000 / GOLD_PER_GRAM)} เหรียญ = 1 กก. · ของใช้และวัสดุรวมกองละ ${STACK_LIMIT} ชิ้น · ปลาไม่นับน้ำหนักและซ้อนได้ ${FISH_STACK_LIMIT} ตัวต่อช่อง · อุปกรณ์แยกชิ้น</p>
      <p class="muted">ทิ้ง 1 ชิ้น หรือทิ้งทั้งหมดของชนิดนั้นเมื่อรวมกองได้ · ยกเว้นของที่สวมและไอเท็มภารกิจอื่น · เวชภัณฑ์ของหมอนิดทิ้งแล้วกลับไปเก็บใหม่ได้ · ของปกติอยู่บนพื้น ${MINUTES_ON_GROUND} นาที ทุกคนเก็บได้ · ของกิจกรรมลบถาวรหลังยืนยัน</p>
      <button type="button" class="button-quiet" data-wardrobe>แต่ง Avatar / ออร่า / สัตว์เลี้ยง →</button>
      <button type="button" class="button-quiet" data-stats>ดูสเตตัสและโบนัสทั้งหมด ↗</button></details>
  </div>`;

/** The first item of the selected stack. When it is gone, nothing is selected. */
let selectedId: string | undefined;

export const BAG: Panel = {
  remembered: true,
  casual: true,
  render,
  // Any item of a stack will do, as showSelected looks for the id among all members.
  turnTo: (id) => (selectedId = id),
  // Leaving forgets the selection, so the next visit starts with no stack chosen.
  leave: () => (selectedId = undefined),
  signature: (state) => {
    const { vehicle, quickMedicineTypes } = state.self;
    // A change of vehicle battery or of quick medicine gives another signature even when the
    // inventory part is the same.
    const batteries = [vehicle?.batteryId, vehicle?.premiumBatteryId, vehicle?.charging];
    return signatureOf([inventorySignature(state), quickMedicineTypes, ...batteries]);
  },
};

function render(root: HTMLElement, game: Game): void {
  const find = <T extends HTMLElement>(selector: string): T => root.querySelector<T>(selector)!;
  const self = (): SelfState => game.state!.self;

  // The listener is added only with a new frame, so that it doesn't pile up when the panel is
  // rendered again. It is needed because portray paints nothing while the gear section is closed.
  if (redraw(root, FRAME)) find('.bag-gear').addEventListener('toggle', portray);
  draw();
  bindOwnEquipment(root, self);
  bindItemActions(root, game, draw);
  press(root, '[data-stack]', ({ dataset }) => {
    selectedId = dataset.stack;
    showSelected();
    // On a narrow screen the panel goes back to the top, so that the detail is read from its start
    // and not from where the grid had been scrolled to.
    if (matchMedia(NARROW).matches) root.parentElement!.scrollTop = 0;
  });
  press(root, '[data-back]', () => {
    selectedId = undefined;
    showSelected();
  });
  press(root, '[data-consolidate]', (button) => busy(button, () => consolidate(game)));
  press(root, '[data-wardrobe]', () => {
    // The preference is written first so that it is already stored when the character panel opens.
    writePreference('character-tab', 'fashion');
    game.openPanel('character', { tab: 'appearance' });
  });
  press(root, '[data-stats]', () => game.openPanel('stats'));

  // The full refresh. The stacks are worked out once and handed to showSelected, so the grid and
  // the detail describe the same state.
  function draw(): void {
    const stacks = stacksOf(self());
    revise(find('.bag-figures'), figures(self()));
    find('.bag-slots .badge').textContent = `${stacks.length} กอง`;
    redrawSteadily(
      find('.bag-grid'),
      stacks.length ? markup`${stacks.map(slot)}` : markup`<p class="muted">ไม่มีสิ่งของในกระเป๋า</p>`,
    );
    showSelected(stacks);
    redrawSteadily(find('.bag-worn'), equipmentSlots(self()), '.worn-detail');
    redraw(find('.bag-sets'), setSummary(self()));
    portray();
  }

  function showSelected(stacks = stacksOf(self())): void {
    // With nothing selected the search is for undefined, which matches no member.
    const selected = stacks.find(({ memberIds }) => memberIds.includes(selectedId!));
    // The selection moves to the id of the stack itself, because the grid buttons carry that id.
    // If a stack has the id a and the members a and b, a selection of b becomes a. If no stack
    // holds the item any more, the selection is cleared.
    selectedId = selected?.id;
    find('.bag').classList.toggle('bag-detail-open', !!selected);
    // The slots are drawn without a pressed state, so it is set here, after the grid. A click can
    // then change the selection without drawing the grid again.
    for (const button of root.querySelectorAll<HTMLElement>('[data-stack]'))
      button.setAttribute('aria-pressed', String(button.dataset.stack === selectedId));
    const card = selected
      ? inventoryCard(selected, self(), {
          showCraftUses: true,
          dropTypeCount: droppable(self(), selected.type).length,
        })
      : markup`<p class="muted">เลือกไอเทมในช่องเพื่อดูรายละเอียดและใช้งาน</p>`;
    redrawSteadily(find('.bag-card'), card);
    bindMaterialCraftUses(root);
    // Comes after the card is drawn, because it binds the dye fields that are in the page at that
    // moment.
    bindDyes(root, game);
  }

  function portray(): void {
    // A closed section costs no painting; opening it fires the toggle event, which calls this
    // again.
    if (!find<HTMLDetailsElement>('.bag-gear').open) return;
    const painter = game.renderer.avatar;
    void painter?.preview?.(find<HTMLCanvasElement>('canvas'), equipmentPreviewEntity(self()), 'south').catch(() => {});
  }
}

function unitsInBag(self: SelfState): ItemUnit[] {
  // Equipment maps slots to item ids, so its values are the ids to leave out.
  const worn = new Set(Object.values(self.equipment));
  return bagInventory(self).filter(({ id }) => !worn.has(id));
}

const stacksOf = (self: SelfState): InventoryStack[] =>
  [...inventoryStacks(unitsInBag(self))].sort(compareItemCategories);

/** All items of a type that can be dropped together. */
function droppable(self: SelfState, type: string): ItemUnit[] {
  // The Set compares objects by identity, not by id. Bulk items and bag units must therefore be
  // the same objects, or nothing would count as droppable.
  const free = new Set(bulkItems(self, false, true));
  return unitsInBag(self).filter((unit) => unit.type === type && free.has(unit));
}

/**
 * The count is shown and read out only from two items up.
 */
function slot(stack: InventoryStack): Markup {
  const { id, locked, quantity } = stack;
  const title = itemTitle(stack);
  return markup`
    <button type="button" class="bag-slot" data-stack="${id}" style="--item-color: ${itemColor(stack)}" title="${title}"
      aria-label="${title}${quantity > 1 && ` จำนวน ${quantity} ชิ้น`}">
      ${itemIcon(stack, 'bag-item-image')}${locked && markup`<i aria-hidden="true">🔒</i>`}${quantity > 1 && markup`<b>×${quantity}</b>`}</button>`;
}

function figures(self: SelfState): Markup {
  const { inventory, capacity = 0, weight = 0, maxWeight = 0, coins = 0, goldWeightReduction = 0 } = self;
  const used = inventorySlots(inventory);
  return markup`
    ${gauge('ช่องกระเป๋า', `${used} / ${capacity}`, 'ช่องกระเป๋าที่ใช้', used, capacity)}
    <div><small>สิ่งของทั้งหมด</small><b>${inventory.length} ชิ้น</b></div>
    ${gauge('น้ำหนักที่พก', `${formatWeight(weight)} / ${formatWeight(maxWeight)}`, 'น้ำหนักที่พก', weight, maxWeight)}
    <div><small>ทองติดตัว</small><b>${amount(coins)} ฿</b>
      ${!!goldWeightReduction && markup`<small>ลดน้ำหนักทอง ${Math.round(goldWeightReduction * 10_000) / 100}%</small>`}</div>`;
}

const gauge = (name: string, value: string, label: string, used: number, most: number): Markup => markup`
  <div class="${used >= most && 'full'}"><small>${name}</small><b>${value}</b>
    <progress max="${Math.max(1, most)}" value="${used}" aria-label="${label}"></progress></div>`;

async function consolidate({ send, toast }: Game): Promise<void> {
  const reply = await send('inventoryConsolidate');
  if (reply?.ok) toast('รวมไอเทมแล้ว · ของที่เข้ากองได้จะรวมให้อัตโนมัติ', 'good');
  else toast(reply?.error ?? 'รวมไอเทมไม่สำเร็จ', 'bad');
}

/**
 * Binds the buttons of the detail card. Draw is passed on for the quick medicine choice, which has
 * to refresh the card itself.
 */
function bindItemActions(root: HTMLElement, game: Game, draw: () => void): void {
  const { send } = game;
  bindTakingOff(root, game);
  press(root, '[data-equip]', (button) => busy(button, () => changeGear(game, button.dataset.equip!)));
  press(root, '[data-use-item]', (button) => busy(button, () => send('use', { itemId: button.dataset.useItem })));
  press(root, '[data-use-rod]', (button) =>
    busy(button, () => send('fishing', { action: 'use', itemId: button.dataset.useRod })),
  );
  press(root, '[data-item-lock]', (button) => {
    // The button carries the state wanted next, as text. Comparing with 'true' is needed because
    // the text 'false' would count as true.
    const { itemLock: itemId, lockNext } = button.dataset;
    return busy(button, () => send('itemLock', { itemId, locked: lockNext === 'true' }));
  });
  press(root, '[data-quick-medicine]', (button) => busy(button, () => chooseQuickUse(button, game, draw)));
  press(root, '[data-drop-item]', (button) => dropOne(button, game));
  press(root, '[data-drop-type]', (button) => dropKind(button, game));
}

function bindDyes(root: HTMLElement, { send }: Game): void {
  for (const field of root.querySelectorAll<HTMLInputElement>('[data-dye]'))
    field.onchange = () => void send('dye', { itemId: field.dataset.dye, color: field.value });
}

async function chooseQuickUse(button: HTMLElement, { send, state }: Game, draw: () => void): Promise<void> {
  // The item id is taken from the use button in the same card, so a card that offers quick
  // medicine must also have that button.
  const itemId = button.closest('article')!.querySelector<HTMLElement>('[data-use-item]')!.dataset.useItem;
  const reply = await send('quickMedicine', { itemId });
  // The choice is stored on this device only after the server has accepted it.
  if (!reply?.ok) return;
  setQuickMedicineType(state!.self.id, button.dataset.quickMedicine!);
  // The card may have been replaced while the reply was on its way; a button that is no longer in
  // the page needs no redraw.
  if (button.isConnected) draw();
}

const LEFT_BEHIND = `ของจะอยู่บนพื้น ${MINUTES_ON_GROUND} นาที ทุกคนเก็บได้ และจะหายไปเมื่อหมดเวลา`;

async function dropOne(button: HTMLElement, { state, send }: Game): Promise<unknown> {
  const { inventory, paymentHold } = state!.self;
  const unit = inventory.find(({ id }) => id === button.dataset.dropItem);
  // The item may be gone since the card was drawn, and during a payment hold nothing is dropped.
  // In both cases the player isn't asked.
  if (!unit || paymentHold) return undefined;
  const warning =
    unit.type === 'supplies'
      ? 'ทิ้งเวชภัณฑ์ของหมอนิด? ไอเทมจะหายจากกระเป๋า และกลับไปค้นลังที่โรงพยาบาลเพื่อเก็บใหม่ได้'
      : `ทิ้ง ${itemTitle(unit)} 1 ชิ้น? ${LEFT_BEHIND}`;
  if (!(await confirmed(translate(`${warning} ยืนยันทิ้งหรือไม่?`)))) return undefined;
  return busy(button, () => send('drop', { itemId: unit.id, destroyBound: activityBound(unit) }));
}

async function dropKind(button: HTMLElement, { state, send }: Game): Promise<unknown> {
  const type = button.dataset.dropType!;
  // The units are fixed before the question. The number that the player confirms is therefore the
  // number of ids sent, even if the bag changes while the question is open.
  const units = droppable(state!.self, type);
  if (!units.length || state!.self.paymentHold) return undefined;
  const name = itemName(type);
  if (!(await confirmed(translate(`ทิ้ง ${name} ทั้งช่อง รวม ${units.length} ชิ้น? ${LEFT_BEHIND}`)))) return undefined;
  const itemIds = units.map(({ id }) => id);
  // One bound unit is enough to set the flag for the whole message.
  return busy(button, () => send('drop', { all: true, itemIds, destroyBound: units.some(activityBound) }));
}
