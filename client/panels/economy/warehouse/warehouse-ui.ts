/*
 * Draws the warehouse panel from the game's state and from a memory of what the player has
 * searched, sorted and chosen. Handlers for the lists change that memory and draw again, while
 * handlers for moves and upgrades hand a request to the queue and then only refresh the locks. The
 * queue belongs to the game and not to the element, so it outlives a drawing, and it reports an
 * answered request through a `warehouse-settled` event. A drawing has to finish its lists before
 * it locks buttons and binds handlers, since both look up elements that the lists have just put
 * there.
 */
import { amount } from '../../../language/numbers.ts';
import { WAREHOUSE } from '../../../../shared/economy/warehouse.ts';
import type { InventoryStack } from '../../../../shared/types/item.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { OBJECTS } from '../../../../shared/world/world.ts';
import type { Game } from '../../../core/game.ts';
import { complain } from '../../../kit/complain.ts';
import { markup } from '../../../kit/drawing/markup.ts';
import { redraw, revise } from '../../../kit/drawing/redraw.ts';
import { keepInPlace } from '../../../kit/drawing/scroll.ts';
import { write } from '../../../kit/drawing/write.ts';
import { hold, press } from '../../../kit/pressing/press.ts';
import { nextGate } from '../../../map/atlas.ts';
import { bindQuantityDrafts, type QuantityDrafts, readQuantity } from '../../common/items/quantity-input.ts';
import { visibleStorageRows } from '../../common/items/storage-list-controls.ts';
import { chosenOf, dropUsedUp, lastOf, limitOf, MOVES, rowsOf, SIDES } from './warehouse-goods.ts';
import type { List, MoneyMove, Side } from './warehouse-goods.ts';
import { type WarehouseQueue, warehouseQueue } from './warehouse-queue.ts';
import { frame, listOf, partsOf, townOf } from './warehouse-view.ts';

/** The player's warehouse in town for items, gold and diamonds, which are safe there after a death. */

interface Memory {
  lists: Record<Side, List>;
  /** The list that is shown if there is room for only one. */
  side: Side;
  /**
   * One map for both lists, used when they are drawn and again when their quantity fields are
   * bound.
   */
  amounts: QuantityDrafts;
  /** The player moves single items one after another, so their button stays where it is. */
  steady?: boolean;
}

/**
 * Kept in the module, so a search or a chosen row is still there when the panel is opened again.
 */
const memories = new Map<string, Memory>();

function memoryOf({ self, warehouse }: StateSnapshot): Memory {
  // Each player has a separate memory for each town. Without a town the key ends in 'shelter', as
  // in 'nara/shelter'.
  const key = `${self.id}/${warehouse?.townId ?? 'shelter'}`;
  let memory = memories.get(key);
  if (!memory) {
    const list = { search: '', sort: 'category', rows: [], shown: [] };
    // Each side gets its own copy of the list. The empty arrays are shared by both, which does no
    // harm as they are replaced and not changed.
    memories.set(key, (memory = { lists: { bag: { ...list }, stored: { ...list } }, side: 'bag', amounts: new Map() }));
  }
  return memory;
}

/** Requests go on while the panel is drawn anew or closed. */
const queues = new WeakMap<Game, WarehouseQueue>();

function queueOf(game: Game, el: HTMLElement): WarehouseQueue {
  const settle = (): void => {
    // An element that no longer has the status line shows something else, so it gets no event.
    if (el.querySelector('.storage-status')) el.dispatchEvent(new Event('warehouse-settled'));
  };
  let queue = queues.get(game);
  if (!queue) queues.set(game, (queue = warehouseQueue(game, settle)));
  return queue;
}

/**
 * For elements that must exist: a missing one comes back as null in spite of the type and fails at
 * its first use. What may be absent is looked up with `querySelector` directly.
 */
const part = <T extends HTMLElement>(el: HTMLElement, selector: string): T => el.querySelector<T>(selector)!;

export function renderWarehouse(el: HTMLElement, game: Game): void {
  const { self, warehouse: view } = game.state!;
  if (!view) return void redraw(el, markup`<p>กำลังโหลดคลังเมือง</p>`);
  const memory = memoryOf(game.state!);
  // Has to be called before anything is redrawn. The function it returns runs once the lists and
  // locks are done.
  const putBack = memory.steady && keepInPlace(el, `[data-list="${memory.side}"] [data-move="one"]`, '.chosen');
  const opened = redraw(el, frame(self, view));
  for (const [place, content] of Object.entries(partsOf(self, view, !!game.bring('topup'))))
    revise(part(el, place), content);

  for (const side of SIDES) {
    const list = memory.lists[side];
    const region = part(el, `[data-list="${side}"]`);
    // The order counts: `shown` is made from the new rows, and `chosenOf` needs both. If the
    // chosen row has lost its last item, it stays with quantity 0, unless `dropUsedUp` has cleared
    // it first, and then the first shown row takes its place.
    list.rows = rowsOf(side, self, view);
    list.shown = visibleStorageRows(list.rows, list.search, list.sort).map(({ entry }) => entry);
    if (opened) dropUsedUp(list);
    list.chosen = chosenOf(list);
    redraw(region, listOf(side, list, self, view, memory.amounts));
    bindQuantityDrafts(region, memory.amounts);
    part(el, `[data-column="${side}"]`).hidden = side !== memory.side;
    part(el, `[data-side="${side}"]`).setAttribute('aria-pressed', String(side === memory.side));
  }
  // Comes after the lists, because it sets the state of the buttons they contain.
  lock(el, game);
  if (putBack) putBack();
  bindLists(el, game, memory);
  bindActions(el, game, memory);
}

/** The reason why the warehouse is closed, if it is. */
function closureOf({ connected, state }: Game): string | undefined {
  const { warehouse, trade } = state!;
  const { keeper, place } = townOf(warehouse);
  // The first reason that applies wins, so a lost connection hides the others. A trade that is
  // only an invitation doesn't close the warehouse.
  if (!connected) return 'กำลังเชื่อมต่อใหม่ รอข้อมูลล่าสุดก่อนทำรายการ';
  if (!warehouse?.available) return `พูดคุยกับ${keeper}ที่${place}เพื่อใช้คลัง`;
  return trade && trade.phase !== 'invited' ? 'จบหรือยกเลิกการเทรดก่อนใช้คลัง' : undefined;
}

/** Holds what can't be used now, and says why. */
function lock(el: HTMLElement, game: Game): void {
  const closed = closureOf(game);
  const busy = queueOf(game, el).isBusy();
  const reason = closed ?? (busy && 'กำลังบันทึกรายการ…');
  const status = part(el, '.storage-status');
  // Only what stays lies over the panel: a save is over soon, and its button may be just there.
  status.classList.toggle('idle', !closed);
  write(status, reason || `${townOf(game.state!.warehouse).keeper}พร้อมรับฝาก · บันทึกกับเซิร์ฟเวอร์`);
  for (const button of el.querySelectorAll<HTMLButtonElement>('[data-move], [data-upgrade]')) {
    // Single items are moved one after another, without waiting for the answers.
    const single = button.dataset.move === 'one';
    // A button is usable only if it was drawn with `data-allowed`, whose value may be empty. A
    // request under way holds the other buttons but not the one for single items, whose presses
    // the queue collects.
    hold(button, !!(single ? closed : reason) || button.dataset.allowed === undefined);
    button.classList.toggle('at-work', single && busy);
  }
  part<HTMLInputElement>(el, '[name="gold-amount"]').disabled = !!reason;
  part<HTMLInputElement>(el, '[name="diamond-amount"]').disabled = busy;
  const larger = el.querySelector<HTMLElement>('[data-upgrade="diamonds"]');
  // The label is read back from `data-label`, since the waiting text has overwritten it.
  if (larger) write(larger, busy ? 'รอยอดจากเซิร์ฟเวอร์…' : larger.dataset.label!);
}

function bindLists(el: HTMLElement, game: Game, memory: Memory): void {
  const again = (): void => {
    // After a search, a sort or another choice the list may look quite different, so the button is
    // no longer kept in place.
    memory.steady = false;
    renderWarehouse(el, game);
  };
  for (const side of SIDES) {
    const list = memory.lists[side];
    const search = part<HTMLInputElement>(el, `[data-storage-search="${side}"]`);
    const sort = part<HTMLSelectElement>(el, `[data-storage-sort="${side}"]`);
    // The field that is being typed in keeps its own text.
    if (search !== document.activeElement) search.value = list.search;
    sort.value = list.sort;
    // Assigned as properties, so that a new drawing replaces the handlers and doesn't add a second
    // set.
    search.oninput = sort.onchange = () => {
      list.search = search.value;
      list.sort = sort.value;
      dropUsedUp(list);
      again();
    };
  }
  press(el, '[data-side]', ({ dataset }) => {
    memory.side = dataset.side as Side;
    dropUsedUp(memory.lists[memory.side]);
    again();
  });
  press(el, '[data-slot]', ({ dataset }) => {
    const list = memory.lists[memory.side];
    // If the row is gone by now, nothing is found, and the drawing falls back to the first shown
    // row.
    list.chosen = list.rows.find((row) => lastOf(row) === dataset.slot);
    again();
    part(el, `[data-list="${memory.side}"] .chosen`).scrollIntoView({ block: 'nearest' });
  });
}

function bindActions(el: HTMLElement, game: Game, memory: Memory): void {
  const queue = queueOf(game, el);
  // Read at the moment of the press, because each drawing sets the chosen row anew.
  const chosen = (): InventoryStack => memory.lists[memory.side].chosen!;
  const ask: WarehouseQueue['ask'] = (action, fields) => {
    // Checked again here, as the state may have changed since the button was drawn. The queue is
    // busy as soon as it sends, so `lock` already sees that.
    if (!closureOf(game)) queue.ask(action, fields);
    lock(el, game);
  };
  el.onpointerdown = ({ target }) => {
    // Set before the click arrives. A press on anything else ends the run of single moves.
    memory.steady = (target as Element).matches('[data-move="one"]');
  };
  press(el, '[data-move="one"]', () => {
    queue.askForOne(memory.side, chosen());
    lock(el, game);
  });
  press(el, '[data-move="some"]', () => {
    const { quantity, memberIds } = chosen();
    const field = part<HTMLInputElement>(el, `[data-list="${memory.side}"] [data-quantity-key]`);
    const count = readQuantity(field, Math.min(quantity, WAREHOUSE.maxBatch));
    // Items are taken from the front, so a row of a, b and c with a count of 2 sends a and b and
    // is still known by c.
    if (count) ask(MOVES[memory.side], { itemIds: memberIds.slice(0, count) });
  });
  press(el, '[data-move="all"]', () => ask('depositAll'));
  press(el, '[data-move="money"]', ({ dataset }) => {
    const { self, warehouse } = game.state!;
    const move = dataset.action as MoneyMove;
    const field = part<HTMLInputElement>(el, `[name="${dataset.field}"]`);
    // The limit comes from the state at the press, not from the one that was drawn.
    const most = limitOf(move, self, warehouse!);
    const money = Number(field.value);
    // An empty field becomes 0 and fails, as does 12.5. With a limit of 0 no amount passes.
    const valid = Number.isSafeInteger(money) && money >= 1 && money <= most;
    const unit = dataset.field === 'gold-amount' ? 'เหรียญ' : 'เพชร';
    complain(field, valid ? undefined : `ระบุจำนวนเต็มตั้งแต่ 1 ถึง ${amount(most)} ${unit}`);
    if (field.reportValidity()) ask(move, { amount: money });
  });
  for (const field of el.querySelectorAll<HTMLInputElement>('.storage-money input'))
    field.oninput = () => complain(field);
  press(el, '[data-upgrade]', ({ dataset }) => ask('upgrade', { currency: dataset.upgrade }));
  press(el, '[data-payments]', () => game.openPanel('payments'));
  press(el, '[data-to-keeper]', () => {
    const { self, warehouse } = game.state!;
    const keeper = OBJECTS.find(({ id }) => id === townOf(warehouse).keeperId)!;
    // On another map the target is the next gate on the way to the keeper. If there is none, the
    // panel stays open and nothing is sent.
    const target = self.mapId === keeper.mapId ? keeper.id : nextGate(self.mapId, keeper.mapId)?.id;
    if (!target) return;
    game.openPanel('world');
    void game.send('interact', { target });
  });
}
