/*
 * Opens a dialog in which a player picks an item type, narrows the list by searching, sets the
 * terms and posts them to the sales channel as a wish to buy. The picked type is kept in a
 * variable rather than in a form field, and both the controls for grade and level and the request
 * sent follow from it. Picking a type therefore has to run once before the dialog is usable.
 */
import { isCityEquipment } from '../../../../shared/items/cosmic-progression.ts';
import { isGradedEquipment, RARITIES } from '../../../../shared/items/item-progression.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { HIGHEST_PRICE } from '../../../../shared/people/chat.ts';
import { chatBuyTypes } from '../../../../shared/people/chat-buy.ts';
import type { Send } from '../../../../shared/types/commands.ts';
import { write } from '../../../kit/drawing/write.ts';
import { markup } from '../../../kit/drawing/markup.ts';
import { press } from '../../../kit/pressing/press.ts';
import { matchesLocalizedText } from '../../../language/i18n.ts';
import { inThaiOrder } from '../../../language/thai-order.ts';
import { CURRENCY_FIELD, idByRequest, onSubmit, socialDialog, STATUS } from '../social-dialog.ts';

/** Posts a request to buy an item in the sales channel. */

const MOST = 9999;
/**
 * Only for types that exist in ITEMS; an unknown one throws.
 */
const nameOf = (type: string): string => ITEMS[type]!.name;

/**
 * The top enhancement level: +20 for city equipment, +10 for the rest.
 */
const highestOf = (type: string): number => (isCityEquipment(ITEMS[type]!) ? 20 : 10);

export function announceBuy({ send }: { send: Send }): void {
  const types = chatBuyTypes().sort((a, b) => inThaiOrder(nameOf(a), nameOf(b)));
  // Relies on there being at least one type that can be bought.
  let chosen = types[0]!;
  const dialog = socialDialog(
    'ซื้อ/ขาย',
    markup`<form class="buy-request">
        <label class="field">ค้นหาสินค้าที่รับซื้อ<input type="search" autocomplete="off" placeholder="พิมพ์ชื่อสินค้า…" data-search /></label>
        <p role="status"><span>สินค้าที่เลือก:</span> <b data-chosen></b></p>
        <div class="buy-types" role="group" aria-label="สินค้าที่รับซื้อ"><p class="muted" hidden>ไม่พบสินค้าที่ค้นหา</p>
          ${types.map((type) => markup`<button type="button" data-type="${type}">${nameOf(type)}</button>`)}</div>
        <div class="field-row">
          <label class="field">เกรด<select name="rarity">${Object.entries(RARITIES).map(
            ([id, { name }]) => markup`<option value="${id}">${name}</option>`,
          )}</select></label>
          <label class="field">ระดับตีบวก<select name="enhancement"></select></label>
          <label class="field">จำนวนรับซื้อ<input type="number" name="quantity" min="1" max="${MOST}" step="1" value="1" required /></label>
          <label class="field">ราคาต่อชิ้น<input type="number" name="price" min="1" max="${HIGHEST_PRICE}" step="1" required /></label>
          ${CURRENCY_FIELD}
        </div>
        <p class="muted">ประกาศให้ผู้ขายกระซิบติดต่อ · ไม่มีการกันเงินหรือซื้ออัตโนมัติ</p>
        <button class="button">ส่งประกาศรับซื้อ</button>
      </form>${STATUS}`,
  );
  const form = dialog.element.querySelector('form')!;
  const list = form.querySelector<HTMLElement>('.buy-types')!;
  const buttons = Array.from(list.querySelectorAll<HTMLButtonElement>('[data-type]'));
  // Also used for the inputs: the cast holds only because they share the properties read here,
  // such as value.
  const field = (name: string): HTMLSelectElement => form.elements.namedItem(name) as HTMLSelectElement;

  function choose(type: string): void {
    chosen = type;
    write(form.querySelector('[data-chosen]')!, nameOf(type));
    for (const button of buttons) button.setAttribute('aria-pressed', String(button.dataset.type === type));
    const graded = isGradedEquipment(ITEMS[type]!);
    const [grade, level] = [field('rarity'), field('enhancement')];
    const highest = highestOf(type);
    // Keeps the level across a change of item where it can: +15 on city equipment becomes +10 on
    // an item that ends there. On the first call the select is empty, so its value '' counts as 0.
    const before = Math.min(Number(level.value), highest);
    // One more option than the highest level, as +0 counts too: a limit of 10 gives 11 options.
    level.replaceChildren(
      ...Array.from({ length: highest + 1 }, (_, i) => new Option(`+${i}`, String(i), false, i === before)),
    );
    // Items without grades lose both controls, labels included, since each control's parent is its
    // label.
    for (const control of [grade, level]) control.disabled = control.parentElement!.hidden = !graded;
  }

  press(list, '[data-type]', ({ dataset }) => choose(dataset.type!));
  const search = form.querySelector<HTMLInputElement>('[data-search]')!;
  search.addEventListener('input', () => {
    // Buttons are hidden, not removed, so the chosen item stays chosen even when the search leaves
    // it out.
    for (const button of buttons) button.hidden = !matchesLocalizedText(search.value, nameOf(button.dataset.type!));
    // The list's only paragraph says that nothing was found, and shows when no button is left
    // visible.
    list.querySelector('p')!.hidden = buttons.some(({ hidden }) => !hidden);
    list.scrollTop = 0;
  });
  // Fills the level options, which the markup leaves empty, and marks the first item as pressed.
  choose(chosen);

  const idOf = idByRequest();
  onSubmit(dialog, () => {
    const graded = isGradedEquipment(ITEMS[chosen]!);
    // Spreading false adds nothing, so an item without grades is sent with neither rarity nor
    // enhancement.
    const fields = {
      itemType: chosen,
      quantity: Number(field('quantity').value),
      price: Number(field('price').value),
      currency: field('currency').value,
      ...(graded && { rarity: field('rarity').value, enhancement: Number(field('enhancement').value) }),
    };
    return send('chat', { id: idOf(fields), channel: 'sales', intent: 'buy', text: 'รับซื้อ', ...fields }, true);
  });
}
