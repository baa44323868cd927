/*
 * Opens a dialog in which the player ticks item types for a pet's list and chooses whether the
 * list is on and how it works. Ticks are gathered in one Set that outlives each search, while the
 * switch and the mode stay in their form controls until the confirm button reads them. Typing
 * redraws the rows from the Set, and a tick changes the Set without redrawing the rows. Nothing
 * reaches the caller unless confirm is pressed.
 */
import { ITEMS } from '../../../shared/items/rules.ts';
import { itemIcon } from '../../icons/item-icons.ts';
import { openDialog } from '../../kit/dialog.ts';
import { flag, markup } from '../../kit/drawing/markup.ts';
import { press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { matchesLocalizedText } from '../../language/i18n.ts';
import type { Filter } from './pet-filters.ts';

/** The list for choosing the items that a pet picks up or ignores. */

type List = Pick<Filter, 'itemTypes' | 'itemFilterEnabled' | 'itemFilterMode'>;

const MOST_ROWS = 60;
const MONEY = 'cash';
const TYPES = Object.keys(ITEMS);

/**
 * Selected types come first, then the rest, and only then is the list cut. With 70 matches of
 * which 3 are selected, the rows are those 3 and 57 others. Selected types that don't match the
 * query are left out here but stay in the Set.
 */
function found(query: string, selected: ReadonlySet<string>): string[] {
  const needle = query.trim().toLocaleLowerCase('th');
  // Without a query every type but cash fits. A query can still find cash, by its name or its type
  // id.
  const fits = (type: string): boolean =>
    needle ? matchesLocalizedText(needle, ITEMS[type]!.name) || type.toLowerCase().includes(needle) : type !== MONEY;
  const types = TYPES.filter(fits);
  const chosen = types.filter((type) => selected.has(type));
  return [...chosen, ...types.filter((type) => !selected.has(type))].slice(0, MOST_ROWS);
}

export function pickItems({ itemTypes, itemFilterEnabled, itemFilterMode }: List, confirm: (list: List) => void): void {
  const selected = new Set(itemTypes);
  // On a touch screen the close button takes the focus instead of the search field, so that the
  // on-screen keyboard doesn't cover the dialog at once.
  const fingers = matchMedia('(pointer: coarse)').matches;
  const { element, close } = openDialog(
    'pet-item-picker',
    'ตั้งรายชื่อไอเทมสัตว์เลี้ยง',
    markup`
      <header class="offers-head"><div><small class="eyebrow">ตั้งค่าเฉพาะสัตว์ตัวนี้</small><h2>ตั้งรายชื่อไอเทม</h2></div>
        <button type="button" class="icon-button" data-close aria-label="ปิด"${flag('autofocus', fingers)}>×</button></header>
      <label class="field">รูปแบบรายการ<select data-mode>
        <option value="include">เก็บเฉพาะของในรายชื่อ</option>
        <option value="exclude"${flag('selected', itemFilterMode === 'exclude')}>ไม่เก็บของในรายชื่อ</option></select></label>
      <label class="pet-pick"><input type="checkbox" data-enabled${flag('checked', itemFilterEnabled)} /> เปิดใช้รายการนี้</label>
      <form class="pet-search"><input type="search" placeholder="พิมพ์ชื่อไอเทม เช่น ผ้า ยา" aria-label="ค้นหาไอเทม" maxlength="100"${flag('autofocus', !fingers)} />
        <button type="submit" class="button-quiet">ค้นหา</button></form>
      <p class="muted" role="status" data-count></p>
      <div class="pet-picks"></div>
      <footer class="dialog-foot"><button type="button" class="button" data-confirm>ยืนยันรายการ</button></footer>`,
  );
  const find = <T extends HTMLElement>(selector: string): T => element.querySelector<T>(selector)!;
  const [search, enabled] = [find<HTMLInputElement>('[type=search]'), find<HTMLInputElement>('[data-enabled]')];
  const [rows, form] = [find('.pet-picks'), find<HTMLFormElement>('form')];

  const count = (): void => {
    // The size of the Set also counts ticked types that the present search hides.
    find('[data-count]').textContent = `เลือกไว้ ${selected.size} ชนิด · ค้นหาเฉพาะชื่อที่ตรง · ล้างคำค้นเพื่อดูรายการไอเทม`;
  };
  const list = (): void => {
    const types = found(search.value, selected);
    redraw(
      rows,
      markup`${types.map(
        (type) => markup`
          <label class="pet-pick"><input type="checkbox" value="${type}"${flag('checked', selected.has(type))} />
            ${itemIcon(type)}<span>${ITEMS[type]!.name}</span></label>`,
      )}${!types.length && !!search.value.trim() && markup`<p>ไม่พบไอเทม</p>`}
        <p class="muted">ทองใช้ตัวเลือกเก็บทองในหน้าตั้งค่าเดิม · ตัวกรองประเภทและเกรดยังใช้ร่วมกัน · รายชื่อว่าง: แบบเก็บเฉพาะจะไม่เก็บไอเทม แบบยกเว้นจะเก็บทุกชนิดที่ผ่านตัวกรอง</p>`,
    );
  };
  // The handler sits on the container because change events bubble, so it keeps working when the
  // rows inside are replaced.
  rows.onchange = ({ target }) => {
    const { value, checked } = target as HTMLInputElement;
    if (checked) selected.add(value);
    else selected.delete(value);
    // Any change to a row turns the list on, even the removal of a tick.
    enabled.checked = true;
    count();
  };
  form.oninput = list;
  form.onsubmit = (event) => {
    // Without this the browser would submit the form and leave the page.
    event.preventDefault();
    list();
  };
  press(element, '[data-confirm]', () => {
    confirm({
      itemTypes: [...selected],
      itemFilterEnabled: enabled.checked,
      itemFilterMode: find<HTMLSelectElement>('[data-mode]').value,
    });
    close();
  });
  count();
  list();
}
