/*
 * Draws the shared storage beside the player's own bag, and moves items or buys slots after a
 * confirmation. One cache per panel root holds the contents, the list settings and the latest
 * visit. The first drawing starts a request, later ones use what is there, and each action loads
 * the contents before and after it is sent. A cache that is no longer registered for its root is
 * stale, and its late replies are dropped. Rows keep their place in the full list, so buttons
 * still point to the right items when a search hides some.
 */
import { amount } from '../../../language/numbers.ts';
import { stackKey } from '../../../../shared/items/inventory.ts';
import { mayGive } from '../../../../shared/items/parting.ts';
import { GROUP_STORAGE, groupStorageUpgrade } from '../../../../shared/people/group-storage.ts';
import type { ActionOf, CommandResult, Fields } from '../../../../shared/types/commands.ts';
import type { ItemUnit } from '../../../../shared/types/item.ts';
import type { GroupStorageState } from '../../../../shared/types/social.ts';
import { messageOf } from '../../../core/api.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import { press } from '../../../kit/pressing/press.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import { itemTitle } from '../../common/items/item-ui.ts';
import {
  compactStorageRows,
  type IdRow,
  storageListControls,
  visibleStorageRows,
} from '../../common/items/storage-list-controls.ts';
import { type GroupTab, type GroupVisit } from './group-view.ts';
import { assign } from '../../../../shared/kit/assign.ts';

/** The group's shared storage. Its contents aren't in the snapshots, so they are requested. */

type Side = 'bag' | 'stored';

/**
 * Belongs to one root and one group. It is changed in place, because pending requests and
 * questions hold on to the same object.
 */
interface Cache {
  group: string;
  /**
   * Absent while loading anew and after a refused request; draw then shows the error or the
   * waiting text.
   */
  store?: GroupStorageState;
  /** Number of the latest request; results of older ones are ignored. */
  loads: number;
  /**
   * Empty when nothing went wrong.
   */
  error: string;
  /**
   * Kept outside the page, as the waiting and error screens remove the fields that show these
   * settings.
   */
  lists: Record<Side, { query: string; sort: string }>;
  /**
   * Renewed with body on each drawing, so late results and confirmed actions use the present
   * player state and element.
   */
  visit: GroupVisit;
  body: HTMLElement;
}

const TIMEOUT = 5_000;
/**
 * releasedSlots below is worked out from these. With a maximum of 100 and steps of 20 it asks
 * about the five upgrades that start at 0, 20, 40, 60 and 80; if three are released, it is 3 × 20
 * = 60.
 */
const { initialSlots, maxBatch, paidBonusMax, paidPrice, earnedBonusMax, earnedStep, releasedLevel, stackLimit } =
  GROUP_STORAGE;

/** Extra slots that groups can earn at present; more will be released later. */
const releasedSlots =
  earnedStep *
  Array.from({ length: earnedBonusMax / earnedStep }, (_, tier) => groupStorageUpgrade(tier * earnedStep, 1)).filter(
    (next) => next?.released,
  ).length;

/**
 * The side tells where an item lies now, so the bag's button deposits and the storage's button
 * withdraws.
 */
const VERBS: Readonly<Record<Side, string>> = { bag: 'ฝาก', stored: 'หยิบ' };

/**
 * Also the test for being current: load and refresh stop when the root no longer maps to the cache
 * they were given.
 */
const caches = new WeakMap<HTMLElement, Cache>();

/** Makes the next drawing request the contents again. */
export const invalidateGroupStorage = (root: HTMLElement): void => void caches.delete(root);

export const STORAGE: GroupTab = {
  label: 'คลังไอเท็ม',
  render: function renderGroupStorage(body, visit) {
    const { root, group } = visit;
    let cache = caches.get(root);
    if (cache?.group !== group.id) {
      // A function, so each side gets its own object; with a shared one, a search in the bag would
      // filter the storage too.
      const list = () => ({ query: '', sort: 'name' });
      cache = { group: group.id, loads: 0, error: '', lists: { bag: list(), stored: list() }, visit, body };
      caches.set(root, cache);
    }
    assign(cache, { visit, body });
    // loads is 0 only before the first request. From then on a new snapshot merely redraws,
    // instead of asking for the contents every time.
    if (cache.loads) draw(cache);
    else refresh(cache);
  },
};

async function load(cache: Cache): Promise<void> {
  // Taken before the first await, so two loads started in turn get different numbers and only the
  // later one may write its result.
  const turn = (cache.loads += 1);
  let loaded: Pick<Cache, 'store' | 'error'>;
  try {
    const reply = await fetch('/api/group-storage', {
      cache: 'no-store',
      signal: AbortSignal.timeout(TIMEOUT),
    });
    // A body that isn't JSON throws here and is handled like a failed connection.
    const { ok, storage, error } = await reply.json();
    loaded =
      reply.ok && ok === true ? { store: storage, error: '' } : { store: undefined, error: error || 'โหลดคลังไม่สำเร็จ' };
  } catch (error) {
    // Without a usable answer the old contents are kept, and draw goes on showing them. A refusal
    // that was properly answered clears them instead, since the player may no longer have access.
    loaded = { store: cache.store, error: messageOf(error) || 'โหลดคลังไม่สำเร็จ' };
  }
  // The result is out of date if the player has left the group or tab, or moved something.
  if (caches.get(cache.visit.root) !== cache || cache.loads !== turn) return;
  assign(cache, loaded);
  draw(cache);
}

/** Discards the contents and requests them again. */
function refresh(cache: Cache): void {
  if (caches.get(cache.visit.root) !== cache) return;
  // The error goes too; otherwise draw would show the old failure while the new request is
  // running.
  assign(cache, { store: undefined, error: '' });
  // Not awaited, so the waiting text appears straight away. load catches the errors of the request
  // itself.
  void load(cache);
  draw(cache);
}

/**
 * The search and sort controls are written with their starting values, never the current ones. The
 * markup thus stays the same between drawings, and a field isn't replaced while someone types in
 * it.
 */
const FRAME = markup`
  <section class="card group-store-head"></section>
  <div class="group-store">
    <section class="card"><h3>สัมภาระของคุณ</h3>${storageListControls('bag', '', 'name')}<ul data-list="bag"></ul></section>
    <section class="card"><h3>ของส่วนกลาง</h3>${storageListControls('stored', '', 'name')}<ul data-list="stored"></ul></section>
  </div>
  <section class="card group-expansion"></section>`;

function draw(cache: Cache): void {
  const { body, store, error, lists, visit } = cache;
  // Bound before the early return, because the retry button exists only on the error screen.
  press(body, '[data-retry]', () => refresh(cache));
  if (!store) {
    redraw(
      body,
      error
        ? markup`<div class="card" role="alert"><p>${error}</p><button type="button" class="button" data-retry>ลองใหม่</button></div>`
        : markup`<p role="status">กำลังเปิดคลังกลุ่ม…</p>`,
    );
    return;
  }
  // Only a newly written frame has lost the player's settings; otherwise the fields already hold
  // them.
  if (redraw(body, FRAME)) restoreControls(body, lists);
  redraw(body.querySelector<HTMLElement>('.group-store-head')!, head(store));
  // The handlers below share these arrays with the drawn lists. data-move is an index into them,
  // so the order must not change between drawing and pressing.
  const rows: Record<Side, IdRow[]> = { bag: rowsOf(shareable(visit)), stored: rowsOf(store.items) };
  for (const side of ['bag', 'stored'] as const) drawList(cache, side, rows[side]);
  redraw(body.querySelector<HTMLElement>('.group-expansion')!, expansion(store, visit));

  const listen = (event: Event): void => {
    const { storageSearch, storageSort } = (event.target as HTMLElement).dataset;
    // The attribute names the side as well as the kind of control, and events from other fields
    // give undefined and are ignored.
    const side = (storageSearch ?? storageSort) as Side | undefined;
    if (!side) return;
    const { value } = event.target as HTMLInputElement;
    assign(lists[side], storageSearch ? { query: value } : { sort: value });
    // Redraws one list from rows already at hand, without a request and without touching the field
    // in use.
    drawList(cache, side, rows[side]);
  };
  // Assigned, so each drawing replaces the listener whose rows are out of date.
  body.oninput = body.onchange = listen;
  press(body, '[data-refresh]', () => refresh(cache));
  press(body, '[data-move]', ({ dataset }) => {
    const row = rows[dataset.side as Side][Number(dataset.move)];
    if (row) move(cache, dataset.side as Side, row, Number(dataset.count));
  });
  press(body, '[data-expand]', ({ dataset }) => expand(cache, dataset.expand as ActionOf<'groupStorage'>));
}

/**
 * Setting value from code fires no input or change event, so restoring doesn't run the listener or
 * redraw the lists.
 */
function restoreControls(body: HTMLElement, lists: Cache['lists']): void {
  for (const [side, { query, sort }] of Object.entries(lists)) {
    body.querySelector<HTMLInputElement>(`[data-storage-search="${side}"]`)!.value = query;
    body.querySelector<HTMLSelectElement>(`[data-storage-sort="${side}"]`)!.value = sort;
  }
}

/**
 * Used for the list and again when a deposit is sent, so an item that may no longer be given isn't
 * picked as a replacement.
 */
const shareable = ({ self }: GroupVisit): ItemUnit[] => self.inventory.filter((unit) => mayGive(self, unit));

/** Groups identical items; each piece of equipment has its own row. */
const rowsOf = (units: readonly ItemUnit[]): IdRow[] =>
  compactStorageRows(units.map((item): IdRow => ({ item, ids: [item.id] })));

/**
 * The bar's width is used slots as a share of capacity: 45 of 60 gives 75%. It stops at 100% if
 * more is used than there is room for.
 */
const head = ({ used, capacity }: GroupStorageState): Markup => markup`
  <small class="eyebrow" translate="no">ALLIANCE STORAGE</small><h3>คลังไอเท็มกลุ่ม</h3>
  <p class="muted">สมาชิกทุกคนฝากและหยิบได้ · คลังไม่มีน้ำหนัก · ของทั่วไปช่องละ ${stackLimit} ชิ้น อุปกรณ์ช่องละ 1 ชิ้น</p>
  <p><b>${amount(used)} / ${amount(capacity)}</b> <small class="muted">ช่องที่ใช้</small>
    <button type="button" class="button-quiet" data-refresh>ดูข้อมูลล่าสุด</button></p>
  <div class="bar"><span style="width: ${Math.min(100, (used * 100) / capacity)}%"></span></div>`;

function drawList({ body, lists }: Cache, side: Side, rows: readonly IdRow[]): void {
  const { query, sort } = lists[side];
  // Filtering and sorting keep each row's index in the unfiltered array, which row writes into its
  // buttons.
  const shown = visibleStorageRows(rows, query, sort);
  // The search is considered first, so a list that is merely filtered down to nothing isn't called
  // empty.
  const empty = query ? 'ไม่พบไอเทมที่ค้นหา' : side === 'bag' ? 'ไม่มีของที่ฝากได้' : 'ยังไม่มีของในคลังกลุ่ม';
  redraw(
    body.querySelector<HTMLElement>(`[data-list="${side}"]`)!,
    shown.length
      ? markup`${shown.map(({ entry, index }) => row(side, entry, index))}`
      : markup`<li class="muted">${empty}</li>`,
  );
}

/**
 * A stack gets a second button for as many as one command may move: with a limit of 20, a row of
 * 30 offers 1 and 20, and a row of 5 offers 1 and 5. A single piece gets one button, as both would
 * say 1.
 */
function row(side: Side, { item, ids }: IdRow, index: number): Markup {
  const button = (count: number): Markup =>
    markup`<button type="button" class="button-quiet" data-move="${index}" data-side="${side}" data-count="${count}">${VERBS[side]} ${count}</button>`;
  const several = ids.length > 1;
  return markup`<li>${itemIcon(item)}<div><b>${itemTitle(item)}</b> <small class="muted">${several ? `×${ids.length}` : '1 ชิ้น'}</small></div>
    ${button(1)}${several && button(Math.min(ids.length, maxBatch))}</li>`;
}

/**
 * Confirms an action and sends it for the contents as they are at that moment, since others may have changed them. It
 * is refused if the storage was expanded meanwhile, as the next expansion has another price.
 */
function asking(
  cache: Cache,
  action: ActionOf<'groupStorage'>,
  fieldsFor: (store: GroupStorageState) => Fields<'groupStorage'> = () => ({}),
) {
  // The contents the player saw when asked. They are present, because the buttons that lead here
  // are drawn only with a store.
  const asked = cache.store!;
  /** Sent without an answer: confirmed again, the same things are moved, and not more of their kind. */
  let unanswered: Fields<'groupStorage'> | undefined;
  return async (): Promise<CommandResult | undefined> => {
    // The lists stay until the new ones are there, with focus and scroll position.
    await load(cache);
    // If the reload was refused there is no store, and the one from the time of the question
    // stands in.
    const { store = asked } = cache;
    // If earnedBonus was 20 at the question and is 40 now, the old revision is sent, so the player
    // doesn't pay a price they never saw. Other changes take the new revision and go through.
    const { groupId, revision } = store.earnedBonus === asked.earnedBonus ? store : asked;
    const fields = unanswered ?? fieldsFor(store);
    // Reads visit from the cache at this moment, since a new snapshot may have replaced it while
    // the question was open.
    const result = await cache.visit.send('groupStorage', { action, groupId, revision, ...fields });
    // Any clear answer, good or bad, resets it, so the next confirmation picks its items afresh.
    unanswered = result?.unanswered ? fields : undefined;
    // After a refusal, too, as a friend who was faster has changed the lists.
    void load(cache);
    return result;
  };
}

/** What units of one row have in common; a piece of equipment has its own. */
const rowKey = (unit: ItemUnit): string => stackKey(unit) ?? unit.id;

/**
 * count comes from the button and ids from the row as drawn, so chosen holds at most that many
 * pieces, and the question names the number really chosen.
 */
function move(cache: Cache, side: Side, { item, ids }: IdRow, count: number): void {
  const chosen = ids.slice(0, count);
  const [name, pieces] = [itemTitle(item), chosen.length];
  // Friends take from the same pile, so any of its units will do.
  const itemsOf = (store: GroupStorageState): Fields<'groupStorage'> => {
    // Read when the command is sent, not when the question is asked, so it sees the freshly loaded
    // store and the latest bag.
    const units = side === 'bag' ? shareable(cache.visit) : store.items;
    const there = units.filter((unit) => rowKey(unit) === rowKey(item)).slice(0, pieces);
    // If five were asked for and only three are left, the five original ids are sent, rather than
    // quietly moving fewer than the player confirmed.
    return { itemIds: there.length < pieces ? chosen : there.map(({ id }) => id) };
  };
  const [question, action]: [string, ActionOf<'groupStorage'>] =
    side === 'bag' ? [`ฝาก ${name} ${pieces} ชิ้น?`, 'deposit'] : [`หยิบ ${name} ${pieces} ชิ้น?`, 'withdraw'];
  cache.visit.confirm(question, 'สมาชิกกลุ่มทุกคนเข้าถึงของในคลังนี้ได้', asking(cache, action, itemsOf));
}

function expand(cache: Cache, action: ActionOf<'groupStorage'>): void {
  const { next } = cache.store!;
  // The paid slot comes first because it has a fixed price and needs no next step. Without a next
  // step, the earned upgrade asks nothing.
  if (action === 'upgradePaid')
    cache.visit.confirm('เพิ่มช่องเสริม 1 ช่อง?', `ใช้ ${paidPrice} เพชรจากบัญชีหัวหน้า · ช่องอยู่กับกลุ่มถาวร`, asking(cache, action));
  else if (next)
    cache.visit.confirm(
      `ขยายคลังกลุ่ม ${earnedStep} ช่อง?`,
      `ใช้ ${amount(next.coins)} ทองจากคลังกลุ่ม และเศษวัสดุ ${amount(next.scrap)} ชิ้นจากสัมภาระหัวหน้า คลังเมือง หรือคลังกลุ่ม`,
      asking(cache, action),
    );
}

function expansion(store: GroupStorageState, visit: GroupVisit): Markup {
  return markup`
    <h3>ขยายคลังร่วมกัน</h3>
    <p class="muted">เริ่ม ${initialSlots} ช่อง · เล่นสะสมเพิ่มทีละ ${earnedStep} ช่อง สูงสุดอีก ${earnedBonusMax} ช่องในอนาคต · ตอนนี้เปิดถึงกลุ่ม Lv.${releasedLevel} (+${releasedSlots} ช่อง) · ช่องเสริมซื้อได้อีก ${paidBonusMax} ช่อง ช่องละ ${paidPrice} เพชร (${paidPrice} บาท)</p>
    <div class="group-offers">${earned(store, visit)}${paid(store, visit)}</div>`;
}

/**
 * The label gives the first obstacle in order: step not released, group level too low, player not
 * the leader. A treasury of 100 against a price of 500 also disables the button, though the label
 * then still offers the upgrade and the price above explains why. With no next step the label
 * isn't used.
 */
function earned({ earnedBonus, leader, next }: GroupStorageState, { group }: GroupVisit): Markup {
  const label = !next?.released
    ? 'รอเปิดระดับต่อไป'
    : !next.available
      ? `ต้องมีกลุ่ม Lv.${next.level}`
      : leader
        ? `ขยาย +${earnedStep} ช่อง`
        : 'หัวหน้ากลุ่มเป็นผู้ขยาย';
  return markup`<article><h4>เล่นสะสม · ${earnedBonus} / ${earnedBonusMax} ช่อง</h4>${
    next
      ? markup`<p>ขั้นถัดไป +${earnedStep} ช่อง · กลุ่ม Lv.${next.level}</p>
          <p class="muted">${amount(next.coins)} ทองจากคลังกลุ่ม + เศษวัสดุ ${amount(next.scrap)} ชิ้น</p>
          <button type="button" class="button" data-expand="upgradeEarned"${flag('disabled', !leader || !next.available || group.treasury < next.coins)}>${label}</button>`
      : markup`<p>ครบทุกขั้นแล้ว</p>`
  }</article>`;
}

/**
 * The diamonds are the player's own, so their number is shown only to a leader, who is the one
 * paying. A missing balance counts as 0. Reaching the maximum is tested before the role, so
 * everyone reads that the slots are complete. A payment hold disables the button without changing
 * its label.
 */
function paid({ paidBonus, leader }: GroupStorageState, { self }: GroupVisit): Markup {
  const { diamonds = 0, paymentHold } = self;
  const complete = paidBonus >= paidBonusMax;
  const label = complete ? `ครบ ${paidBonusMax} ช่องแล้ว` : leader ? `เพิ่ม 1 ช่อง · ${paidPrice} เพชร` : 'หัวหน้ากลุ่มเป็นผู้ขยาย';
  return markup`<article><h4>ช่องเสริม · ${paidBonus} / ${paidBonusMax} ช่อง</h4>
    <p>เพิ่มทีละ 1 ช่อง · ${paidPrice} เพชรต่อช่อง</p>
    <p class="muted">${leader ? `เพชรของหัวหน้า ${amount(diamonds)}` : 'หัวหน้ากลุ่มเป็นผู้ชำระ'}</p>
    <button type="button" class="button" data-expand="upgradePaid"${flag('disabled', !leader || complete || diamonds < paidPrice || paymentHold)}>${label}</button></article>`;
}
