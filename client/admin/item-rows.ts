/*
 * Builds the parts from which the administrators' forms are put together. `fillChoices` writes a
 * list into a select, and `amount` makes a number field. `mountItemRows` manages rows made of
 * both, and remembers the offered items so that rows added later get the same list.
 */
import { asWritten } from '../../shared/kit/as-written.ts';
import { own } from '../../shared/kit/own.ts';
import { MAPS } from '../../shared/world/world.ts';
import { type Markup, markup } from '../kit/drawing/markup.ts';
import { press } from '../kit/pressing/press.ts';

/** Shared parts of administrators' forms: lists from the server, amounts and rows of items. */

export interface Choice {
  id: string;
  name: string;
  mapId?: string;
}

const MOST_ROWS = 20;

/** Replaces the options and keeps the selected one if it still exists. */
export function fillChoices(select: HTMLSelectElement, rows: readonly Choice[]): void {
  // Must be read first, as replacing the options loses the selection. If the old id is gone, the
  // browser selects the first option.
  const { value } = select;
  select.innerHTML =
    markup`${rows.map(({ id, name, mapId }) => markup`<option value="${id}">${mapId ? `${asWritten(name)} · ${own(MAPS, mapId)?.label ?? mapId}` : name}</option>`)}`.text;
  if (rows.some(({ id }) => id === value)) select.value = value;
}

export const amount = (name: string, label: string, most: number, value: number): Markup => markup`
  <label class="field">${label}<input type="number" name="${name}" min="1" max="${most}" value="${value}" required /></label>`;

export interface ItemRows {
  /** The items to choose from. */
  fill(items: readonly Choice[]): void;
  add(): void;
  read(): { type: string; quantity: number }[];
}

export function mountItemRows(box: HTMLElement): ItemRows {
  let items: readonly Choice[] = [];
  // The last row can't be removed, so a form that has had a row keeps one.
  press(box, '[data-remove-row]', (button) => box.children.length > 1 && button.closest('.admin-row')!.remove());
  return {
    fill(offered) {
      items = offered;
      for (const select of box.querySelectorAll('select')) fillChoices(select, items);
    },
    add() {
      // Further rows are silently left out once the limit is reached.
      if (box.children.length >= MOST_ROWS) return;
      const row = document.createElement('div');
      row.className = 'admin-row';
      row.innerHTML = markup`<label class="field">ไอเทม<select name="type" required></select></label>
        ${amount('quantity', 'จำนวน', 100, 1)}
        <button type="button" class="button-quiet" data-remove-row aria-label="ลบรายการ">ลบ</button>`.text;
      fillChoices(row.querySelector('select')!, items);
      box.append(row);
    },
    // Takes the first select and the first input of each row, so the row's markup must keep just
    // these in front. Two rows with the same item stay two entries.
    read: () =>
      Array.from(box.children, (row) => ({
        type: row.querySelector('select')!.value,
        quantity: Number(row.querySelector('input')!.value),
      })),
  };
}
