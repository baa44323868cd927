/*
 * Lets the player search the fashion catalog, try a piece on a drawn figure and wear or remove it.
 * Mounting draws a fixed frame and binds its controls, then show fills the parts that change and
 * preview paints the figure. All handlers work on one Browsing object, which they change in place
 * before drawing again. Trying on happens only in the client; wearing and taking off send a
 * message through the game. Mounting needs a game state to be present.
 */
import { COLORS, type Fashion, FASHIONS, isColor, SLOT_NAMES } from '../../../shared/items/customization.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import { assign } from '../../../shared/kit/assign.ts';
import { keysOf } from '../../../shared/kit/entries.ts';
import { own } from '../../../shared/kit/own.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { Game } from '../../core/game.ts';
import { write } from '../../kit/drawing/write.ts';
import { itemIcon } from '../../icons/item-icons.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { busy, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { matchesLocalizedText } from '../../language/i18n.ts';
import type { Direction } from '../../renderer/directions.ts';
import type { CharacterView } from '../../renderer/surface.ts';
import { redrawSteadily } from '../../kit/drawing/focus.ts';
import { pressOnly, sideButtons } from './eight-sides.ts';
import { equipmentPreviewEntity } from './equipment-preview.ts';
import { bindOwnEquipment, bindTakingOff, equipmentSlots } from './worn-gear.ts';

/** The wardrobe for fashion, which is worn over equipment without changing its stats. */

const STATUSES = { all: 'ทั้งหมด', owned: 'ที่มีแล้ว', worn: 'กำลังสวม', locked: 'ยังไม่มี' } as const;
const PAGE = 12;

type Catalog = Readonly<Record<string, Fashion>>;

/**
 * Each handler bound to the frame holds this same object, so it has to be changed in place. A new
 * object put in the map would not be seen by them.
 */
interface Browsing {
  q: string;
  /**
   * Empty for all categories.
   */
  slot: string;
  owned: keyof typeof STATUSES;
  /**
   * Counts from zero and may point past the last page until shelfOf has brought it back into
   * range.
   */
  page: number;
  /** The piece that the preview shows. */
  selected?: string;
  direction: Direction;
}

/** Search and selection, kept as long as the panel exists. */
const browsings = new WeakMap<HTMLElement, Browsing>();

export const newBrowsing = (): Browsing => ({ q: '', slot: '', owned: 'all', page: 0, direction: 'south' });

type Wardrobe = Pick<SelfState, 'wardrobe' | 'avatar'>;

/**
 * Either field may be absent, and the colour is not yet checked, so callers must test it.
 */
const savedIn = ({ avatar }: Wardrobe, slot: string): { type?: string; color?: string } | undefined =>
  own(avatar ?? {}, slot) as { type?: string; color?: string } | undefined;
/**
 * A player without a wardrobe field owns nothing.
 */
const isOwned = ({ wardrobe }: Wardrobe, id: string): boolean => !!wardrobe?.includes(id);
const isWorn = (player: Wardrobe, id: string, { slot }: Fashion): boolean => savedIn(player, slot)?.type === id;
const slotName = (slot: string): string => own(SLOT_NAMES, slot) ?? slot;

/** The colour chosen for the slot, or that of the item whose picture the piece uses. */
export function fashionColour(player: Wardrobe, { slot, sprite }: Fashion): string {
  // The colour belongs to the slot and not to the piece, so another piece tried in the same slot
  // takes over the colour saved there. If that is no valid colour and the pictured item has none
  // either, olive is used.
  const saved = savedIn(player, slot)?.color;
  return isColor(saved) ? saved : (own(ITEMS, sprite)?.color ?? COLORS.olive);
}

/**
 * The number found follows the filters, while the number owned is taken from the whole catalog.
 * The page given here is already in range.
 */
export interface Shelf {
  cards: [id: string, piece: Fashion][];
  found: number;
  owned: number;
  page: number;
  pages: number;
}

/** The visible page of the wardrobe. */
export function shelfOf(player: Wardrobe, { q, slot, owned, page }: Browsing, catalog: Catalog = FASHIONS): Shelf {
  const all = Object.entries(catalog);
  const rows = all.filter(([id, piece]) => {
    // Category and text must both fit before the status is looked at. The text is compared with
    // the name of the piece and the name of its slot.
    if ((slot && piece.slot !== slot) || !matchesLocalizedText(q, piece.name, slotName(piece.slot))) return false;
    if (owned === 'worn') return isWorn(player, id, piece);
    // For 'owned' the right side is true and for 'locked' it is false, so one comparison serves
    // both.
    return owned === 'all' || isOwned(player, id) === (owned === 'owned');
  });
  // An empty result still has one page, which keeps pages - 1 from going below zero.
  const pages = Math.max(1, Math.ceil(rows.length / PAGE));
  // A filter can shorten the list under the player. With 25 rows there are 3 pages, so page 5
  // becomes 2, and the slice from 24 to 36 holds the one remaining card.
  const shown = Math.min(Math.max(0, page), pages - 1);
  return {
    cards: rows.slice(shown * PAGE, (shown + 1) * PAGE),
    found: rows.length,
    owned: all.filter(([id]) => isOwned(player, id)).length,
    page: shown,
    pages,
  };
}

/**
 * Only what stays the same is written here. The search field and the status select are part of the
 * frame, so show can refresh the empty containers without touching what the player is typing.
 */
const FRAME = markup`
  <section class="studio">
    <div class="studio-stage">
      <h3>ห้องลอง Avatar</h3>
      <canvas width="320" height="360" role="img" aria-label="ตัวอย่าง Avatar"></canvas>
      ${sideButtons('data-avatar-turn')}
      <p class="studio-fit" role="status"></p>
      <button type="button" class="button-quiet" data-current-fit>กลับไปดูชุดปัจจุบัน</button>
      <p class="muted">ลองก่อนสวมใส่ · แฟชั่นไม่มีผลต่อค่าสถานะ</p>
      <details><summary>อุปกรณ์ที่สวมอยู่</summary><div class="studio-gear"></div></details>
    </div>
    <div class="studio-editor">
      <header><div><small class="eyebrow">คลังรูปลักษณ์</small><h3>Avatar ของคุณ</h3></div>
        <span class="badge">${Object.keys(FASHIONS).length} แบบ</span></header>
      <div class="studio-filters">
        <label class="field">ค้นหา<input type="search" name="q" placeholder="ชื่อหรือประเภท Avatar" autocomplete="off" /></label>
        <label class="field">สถานะ<select name="owned">${Object.entries(STATUSES).map(
          ([id, label]) => markup`<option value="${id}">${label}</option>`,
        )}</select></label>
      </div>
      <div class="tabs" role="group" aria-label="ประเภท Avatar"></div>
      <p class="studio-count muted" role="status"></p>
      <div class="studio-cards"></div>
      <nav class="studio-pages" aria-label="หน้า Avatar"></nav>
      <div class="card studio-choice"></div>
      <div class="studio-off"></div>
    </div>
  </section>`;

/**
 * The empty slot goes first and stands for all. The others follow in the order in which the
 * catalog first names them.
 */
const categories = (chosen: string): Markup => {
  const slots = [...new Set(Object.values(FASHIONS).map(({ slot }) => slot))];
  return markup`${['', ...slots].map(
    (slot) =>
      markup`<button type="button" data-category="${slot}" aria-pressed="${String(slot === chosen)}">${slot ? slotName(slot) : 'ทั้งหมด'}</button>`,
  )}`;
};

const card = (player: Wardrobe, id: string, piece: Fashion, selected: boolean): Markup => markup`
  <button type="button" class="studio-card" data-fashion="${id}" aria-pressed="${String(selected)}">
    ${itemIcon(piece.sprite)}<small class="muted">${slotName(piece.slot)}</small><b>${piece.name}</b>
    <small>${isWorn(player, id, piece) ? 'กำลังสวม' : isOwned(player, id) ? 'เป็นเจ้าของแล้ว' : 'ยังไม่มี'}</small></button>`;

const NOTHING_FOUND = markup`
  <div class="studio-none"><p>ไม่พบ Avatar ที่ตรงกับตัวกรอง</p>
    <button type="button" class="button-quiet" data-clear-filters>ล้างตัวกรอง</button></div>`;

/**
 * The buttons carry a step of -1 or 1, not a page number. Pages count from zero, so the label adds
 * one.
 */
const pageRow = ({ page, pages }: Shelf): Markup => markup`
  <button type="button" class="button-quiet" data-page="-1"${flag('disabled', !page)}>ก่อนหน้า</button>
  <span>${page + 1}/${pages}</span>
  <button type="button" class="button-quiet" data-page="1"${flag('disabled', page === pages - 1)}>ถัดไป</button>`;

function choice(player: Wardrobe, id: string | undefined): Markup {
  const piece = own(FASHIONS, id);
  // An id that the catalog doesn't have is treated like no selection.
  if (!id || !piece) return markup`<p class="muted">เลือกการ์ดเพื่อดูตัวอย่างก่อนสวมใส่</p>`;
  const owned = isOwned(player, id);
  const worn = isWorn(player, id, piece);
  return markup`
    <div><small class="eyebrow">กำลังลอง · ${slotName(piece.slot)}</small><h4>${piece.name}</h4>
      <p class="muted">${owned ? 'สวมทับภาพอุปกรณ์ โดยค่าสถานะคงเดิม' : 'ยังไม่ได้เป็นเจ้าของ · หาซื้อได้จากร้านแฟชั่น'}</p></div>
    <button type="button" class="button" data-wear${flag('disabled', !owned || worn)}>${worn ? 'สวมอยู่' : 'สวมใส่'}</button>`;
}

/**
 * A button appears only for a slot that some piece in the catalog uses and for which the player
 * has something saved.
 */
const removals = (player: Wardrobe): Markup => {
  const offered = new Set(Object.values(FASHIONS).map(({ slot }) => slot));
  return markup`${keysOf(SLOT_NAMES)
    .filter((slot) => offered.has(slot) && savedIn(player, slot))
    .map(
      (slot) =>
        markup`<button type="button" class="button-quiet" data-fashion-off="${slot}">ถอดแฟชั่น${slotName(slot)}</button>`,
    )}`;
};

/** The player wearing a piece, owned or not, and the text of the preview. */
export function triedOn(self: SelfState, id: string | undefined): { figure: CharacterView; line: string } {
  const piece = own(FASHIONS, id);
  if (!id || !piece) return { figure: equipmentPreviewEntity(self), line: 'ชุดที่สวมอยู่' };
  // The figure is made from a copy in which the player owns the piece and wears it in its slot.
  // The player's own state is left alone, and the Set avoids a double entry for a piece already
  // owned.
  const figure = equipmentPreviewEntity({
    ...self,
    wardrobe: [...new Set([...(self.wardrobe ?? []), id])],
    avatar: { ...self.avatar, [piece.slot]: { type: id, color: fashionColour(self, piece) } },
  });
  // The piece may be worn and still not be seen. If the visual that the figure ends up with in
  // this slot isn't a cosmetic one, the line says that other clothing covers it.
  const hidden = !figure.equipmentVisuals?.[piece.slot]?.cosmetic;
  return { figure, line: `กำลังลอง · ${piece.name}${hidden ? ' · ถูกชุดที่สวมทับ' : ''}` };
}

/** The search is stored by `panel`, which still exists after a change of tab. */
export function mountAvatarStudio(place: HTMLElement, game: Game, panel: HTMLElement): void {
  let browsing = browsings.get(panel);
  if (!browsing) browsings.set(panel, (browsing = newBrowsing()));
  // Handlers are bound only when redraw reports a new frame. Binding on each mount would add
  // further input listeners to the same fields, and one key press would then draw several times.
  if (redraw(place, FRAME)) bind(place, game, browsing);
  show(place, game, browsing);
  preview(place, game, browsing);
}

/**
 * The selector must match something inside place, since a missing element comes back as null in
 * spite of the type.
 */
const part = <T extends HTMLElement = HTMLElement>(place: HTMLElement, selector: string): T =>
  place.querySelector<T>(selector)!;

function show(place: HTMLElement, { state }: Game, browsing: Browsing): void {
  const { self } = state!;
  const shelf = shelfOf(self, browsing);
  // The corrected page is stored so that the next step starts from the page on view. Otherwise a
  // step back from a stale page 5 would lead to 4, which would again show the last page.
  browsing.page = shelf.page;
  const { cards, found, owned, pages } = shelf;
  redrawSteadily(part(place, '.studio-editor .tabs'), categories(browsing.slot));
  write(part(place, '.studio-count'), `${found} แบบ · เป็นเจ้าของ ${owned} / ${Object.keys(FASHIONS).length}`);
  const rows = cards.map(([id, piece]) => card(self, id, piece, id === browsing.selected));
  redrawSteadily(part(place, '.studio-cards'), found ? markup`${rows}` : NOTHING_FOUND);
  redrawSteadily(part(place, '.studio-pages'), markup`${pages > 1 && pageRow(shelf)}`);
  redrawSteadily(part(place, '.studio-choice'), choice(self, browsing.selected));
  redrawSteadily(part(place, '.studio-off'), removals(self));
  redrawSteadily(part(place, '.studio-gear'), equipmentSlots(self), '.worn-detail');
}

/**
 * Kept apart from show, as searching and paging don't change the figure. Without an avatar painter
 * in the renderer only the line of text is written.
 */
function preview(place: HTMLElement, { state, renderer }: Game, { selected, direction }: Browsing): void {
  const { figure, line } = triedOn(state!.self, selected);
  write(part(place, '.studio-fit'), line);
  const canvas = part<HTMLCanvasElement>(place, 'canvas');
  // If the preview fails, the previous picture stays.
  void renderer.avatar?.preview?.(canvas, figure, direction).catch(() => undefined);
}

function bind(place: HTMLElement, game: Game, browsing: Browsing): void {
  const search = part<HTMLInputElement>(place, '[name="q"]');
  const status = part<HTMLSelectElement>(place, '[name="owned"]');
  const look = (change: Partial<Browsing>): void => {
    assign(browsing, change);
    show(place, game, browsing);
  };
  // Called without an id to go back to the outfit now worn.
  const tryOn = (selected?: string): void => {
    look({ selected });
    preview(place, game, browsing);
  };
  // A new frame has blank controls, so the kept search, status and direction are put back into
  // them.
  search.value = browsing.q;
  status.value = browsing.owned;
  pressOnly(place, '[data-avatar-turn]', part(place, `[data-avatar-turn="${browsing.direction}"]`));
  // A changed filter starts at the first page, since the old page number would point at other
  // pieces.
  search.addEventListener('input', () => look({ q: search.value.trim(), page: 0 }));
  status.addEventListener('change', () => look({ owned: status.value as Browsing['owned'], page: 0 }));

  press(place, '[data-category]', ({ dataset }) => look({ slot: dataset.category!, page: 0 }));
  press(place, '[data-fashion]', ({ dataset }) => tryOn(dataset.fashion));
  press(place, '[data-current-fit]', () => tryOn());
  press(place, '[data-page]', ({ dataset }) => {
    look({ page: browsing.page + Number(dataset.page) });
    // The cards have just been replaced, so the first one is looked up now. There is one, because
    // the page buttons are shown only when there is more than one page.
    const first = part(place, '[data-fashion]');
    first.focus({ preventScroll: true });
    first.scrollIntoView({ block: 'nearest' });
  });
  press(place, '[data-clear-filters]', () => {
    // Show doesn't draw these two controls, so they have to be cleared by hand along with the
    // stored filters.
    search.value = '';
    status.value = 'all';
    look({ q: '', slot: '', owned: 'all', page: 0 });
  });
  press(place, '[data-avatar-turn]', (button) => {
    browsing.direction = button.dataset.avatarTurn as Direction;
    pressOnly(place, '[data-avatar-turn]', button);
    preview(place, game, browsing);
  });
  press(place, '[data-wear]', (button) => {
    // The button can be pressed only when choice has found an owned piece that isn't worn, so both
    // lookups have a result.
    const item = browsing.selected!;
    const piece = FASHIONS[item]!;
    // The same function colours the preview, so the piece is sent with the colour that was tried.
    const color = fashionColour(game.state!.self, piece);
    void busy(button, () => game.send('avatar', { slot: piece.slot, item, color }));
  });
  press(place, '[data-fashion-off]', (button) =>
    busy(button, () => game.send('avatar', { slot: button.dataset.fashionOff })),
  );
  bindOwnEquipment(place, () => game.state!.self);
  bindTakingOff(place, game);
}
