/*
 * Draws and runs the form in which a player chooses what a pet picks up. filterPlace leaves an
 * empty element in a card, and drawFilters later fills each one through filterControls, which
 * needs game.state to be loaded. An edit goes into drafts and filterControls then draws again from
 * there, so the form's state lives in the map and not in the page. Saving sends the settings drawn
 * last and drops the draft if nothing changed in the meantime.
 */
import { itemName } from '../../../shared/items/item-name.ts';
import { PET_CATALOG, PET_FILTER_LEVEL, petLevel } from '../../../shared/companions/pets.ts';
import { own } from '../../../shared/kit/own.ts';
import type { PetFilterSettings } from '../../../shared/types/self.ts';
import type { Game } from '../../core/game.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { busy, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { pickItems } from './pet-item-picker.ts';

/** Settings for what a pet picks up. Changes are kept on the page until they are saved. */

const CATEGORIES = [
  ['all', 'ทั้งหมด'],
  ['material', 'วัสดุ'],
  ['consumable', 'อาหาร / ยา'],
  ['equipment', 'อุปกรณ์'],
  ['gold', 'ทอง'],
] as const;

/**
 * The values are sent to the server as they stand; the labels are for display.
 */
const GRADES = [
  ['all', 'ทุกเกรด'],
  ['Common', 'ธรรมดาขึ้นไป'],
  ['Uncommon', 'ไม่ธรรมดาขึ้นไป'],
  ['Rare', 'หายากขึ้นไป'],
  ['Epic', 'มหากาพย์ขึ้นไป'],
  ['Legendary', 'ตำนานขึ้นไป'],
  ['Divine', 'พระเจ้าขึ้นไป'],
  ['Cosmic', 'Cosmic เท่านั้น'],
] as const;

/** Complete settings. */
export type Filter = Required<PetFilterSettings>;

/**
 * Fills the gaps in saved settings, so that the form and the save work with complete ones.
 */
function settled({
  category,
  grade,
  collectGold,
  itemTypes,
  itemFilterEnabled,
  itemFilterMode,
}: PetFilterSettings): Filter {
  // Gold is collected unless it was explicitly refused. Without a stored switch, the item list is
  // on as soon as a list exists, even an empty one, since an empty array is truthy. Any mode other
  // than exclude counts as include.
  return {
    category: category ?? 'all',
    grade: grade ?? 'all',
    collectGold: collectGold !== false,
    itemTypes: itemTypes ?? null,
    itemFilterEnabled: itemFilterEnabled ?? !!itemTypes,
    itemFilterMode: itemFilterMode === 'exclude' ? 'exclude' : 'include',
  };
}

/** Unsaved changes, by the place where they were made, the player and the pet. */
const drafts = new Map<string, Filter>();
/** The server's answer to the last save, shown until the next change. */
const answers = new WeakMap<HTMLElement, string>();

/** The place for a pet's settings, which are drawn separately from its card. */
export const filterPlace = (pet: string, scope: 'shop' | 'collection'): Markup =>
  markup`<div class="pet-filter" data-pet-filter="${pet}" data-scope="${scope}"></div>`;

export function drawFilters(root: HTMLElement, game: Game): void {
  for (const place of root.querySelectorAll<HTMLElement>('[data-pet-filter]')) filterControls(place, game);
}

/**
 * Draws one place and binds its handlers anew. The handlers hold the filter and draft of this
 * drawing, which is why each edit has to end in another one.
 */
function filterControls(place: HTMLElement, game: Game): void {
  const { petFilter: pet = '', scope = '' } = place.dataset;
  const { self } = game.state!;
  // The scope keeps drafts of shop and collection apart, and the player's id keeps one character's
  // draft from appearing for another.
  const key = [scope, self.id, pet].join(':');
  const draft = drafts.get(key);
  const filter = draft ?? settled(own(self.petFilters ?? {}, pet) ?? {});
  // Premium pets have the filters regardless of level.
  const unlocked = petLevel(self, pet) >= PET_FILTER_LEVEL || !!PET_CATALOG[pet]?.premiumOnly;
  // An answer from the server takes precedence over the notice of unsaved changes, so edit must
  // delete it for that notice to return.
  const status = answers.get(place) ?? (draft ? 'ยังไม่ได้บันทึก' : '');
  redraw(place, controls(pet, scope, filter, unlocked, status));

  const edit = (change: Partial<Filter>): void => {
    // Reads the map again instead of using draft, because the item picker can answer after later
    // edits, which would otherwise be lost. It stores a new object each time; the save relies on
    // that to notice changes.
    drafts.set(key, { ...(drafts.get(key) ?? filter), ...change });
    answers.delete(place);
    // The place may have left the page while the picker was open. The draft is kept all the same
    // and appears at the next drawing.
    if (place.isConnected) filterControls(place, game);
  };
  // Assigning onchange replaces the handler of the previous drawing instead of adding a second
  // one. Both selects carry data-field; the gold radios do not, so they take the other branch,
  // where their text value becomes a boolean.
  place.onchange = ({ target }) => {
    const { value, dataset } = target as HTMLInputElement | HTMLSelectElement;
    edit(dataset.field ? { [dataset.field]: value } : { collectGold: value === 'true' });
  };
  press(place, '[data-list]', () => edit({ itemFilterEnabled: !filter.itemFilterEnabled }));
  press(place, '[data-pick]', () =>
    pickItems(filter, (picked) => {
      // If another character was loaded while the picker was open, the choice is dropped.
      if (game.state?.self.id === self.id) edit(picked);
    }),
  );
  press(place, '[data-save]', async (button) => {
    // Below the unlocking level, category and grade are sent as all, whatever the filter holds;
    // gold and the item list go out unchanged.
    const sent = unlocked ? filter : { ...filter, category: 'all', grade: 'all' };
    // An edit made during this wait puts a new object into drafts, so the comparison below fails
    // and the draft survives. A missing result is treated as a failure.
    const result = await busy(button, () => game.send('pet', { action: 'filter', pet, ...sent }));
    // Changes made during the save are still unsaved.
    if (result?.ok && drafts.get(key) === draft) drafts.delete(key);
    // The panel may have been drawn anew during the wait, so the place is looked up again instead
    // of using the old element.
    const now = document.querySelector<HTMLElement>(`[data-pet-filter="${pet}"][data-scope="${scope}"]`);
    if (!now) return;
    // After a success with newer edits neither branch applies, and the status goes on to say that
    // changes are unsaved.
    if (!result?.ok) answers.set(now, result?.error ?? 'บันทึกไม่สำเร็จ');
    else if (!drafts.has(key)) answers.set(now, 'บันทึกแล้ว · จำไว้เฉพาะตัว แม้ให้พัก');
    filterControls(now, game);
  });
}

/**
 * If the chosen value is not among the choices nothing is marked, and the browser shows the first
 * option.
 */
const options = (choices: readonly (readonly [string, string])[], chosen: string): Markup[] =>
  choices.map(
    ([value, label]) => markup`<option value="${value}"${flag('selected', value === chosen)}>${label}</option>`,
  );

function controls(pet: string, scope: string, filter: Filter, unlocked: boolean, status: string): Markup {
  const { name } = PET_CATALOG[pet]!;
  const { category, grade, collectGold, itemTypes, itemFilterEnabled, itemFilterMode } = filter;
  // Radios with the same name form one group, so the scope is part of it: the same pet in shop and
  // collection would otherwise share one selection.
  const group = `pet-gold-${pet}-${scope}`;
  const gold = (value: boolean, label: string): Markup => markup`
    <label><input type="radio" name="${group}" value="${String(value)}"${flag('checked', value === collectGold)} /> ${label}</label>`;
  const mode = itemFilterMode === 'exclude' ? 'ไม่เก็บของในรายชื่อ' : 'เก็บเฉพาะของในรายชื่อ';
  // The data attributes here are what filterControls binds to, and data-field must equal a key of
  // Filter because it becomes the key of the change.
  return markup`
    <p class="muted">ตั้งค่าเฉพาะ ${name} · บันทึกได้แม้ให้พัก และจำไว้เมื่อเรียกกลับมา</p>
    <strong>การเก็บทอง <small class="muted">เลือกแยกตามสัตว์แต่ละตัว</small></strong>
    <div class="pet-gold" role="radiogroup" aria-label="การเก็บทองของ ${name}">${gold(true, '◆ เก็บทอง')}${gold(false, 'ไม่เก็บทอง')}</div>
    ${
      unlocked
        ? markup`<div class="pet-filter-kinds">
            <label class="field">เก็บประเภท<select data-field="category">${options(CATEGORIES, category)}</select></label>
            <label class="field">เกรดขั้นต่ำ<select data-field="grade">${options(GRADES, grade)}</select></label></div>`
        : markup`<p class="muted">ตัวกรองประเภทและเกรดปลดล็อก Lv.${PET_FILTER_LEVEL}</p>`
    }
    <div class="pet-filter-list">
      <button type="button" class="button-quiet" data-list aria-pressed="${String(itemFilterEnabled)}">${`${mode}: ${itemFilterEnabled ? 'เปิด' : 'ปิด'}`}</button>
      <button type="button" class="button-quiet" data-pick>แก้รายการที่จำไว้ · ${itemTypes?.length ?? 0} ชนิด</button></div>
    <p>${summaryOf(filter)}</p>
    <p class="muted">เกรดขั้นต่ำใช้กับไอเท็ม ส่วนทองเลือกแยกได้ตั้งแต่ Lv.1</p>
    <button type="button" class="button" data-save>บันทึกการตั้งค่า</button>
    <span role="status" class="pet-filter-status">${status}</span>`;
}

function summaryOf({ itemTypes, itemFilterEnabled, itemFilterMode }: Filter): Markup {
  const exclude = itemFilterMode === 'exclude';
  // The switch is tested before the mode: a list that is off is shown as remembered, whichever
  // mode it has.
  const prefix = !itemFilterEnabled ? 'จำไว้ (ยังไม่ใช้): ' : exclude ? 'ไม่เก็บ: ' : 'เก็บเฉพาะ: ';
  // No list and an empty list both give an empty text. The fallback then depends on the mode:
  // nothing is excluded, or nothing is selected.
  const names = (itemTypes ?? []).map((type) => itemName(type)).join(' · ');
  return markup`${prefix}<span>${names || (exclude ? 'ไม่ยกเว้นไอเทมใด' : 'ไม่ได้เลือกไอเทม')}</span>`;
}
