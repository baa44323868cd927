import { SLOT_NAMES } from '../../../shared/items/customization.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import { entriesOf, keysOf } from '../../../shared/kit/entries.ts';
import { own } from '../../../shared/kit/own.ts';
import type { EquipmentKind, ItemUnit } from '../../../shared/types/item.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { Game } from '../../core/game.ts';
import { itemIcon } from '../../icons/item-icons.ts';
import { type Markup, markup } from '../../kit/drawing/markup.ts';
import { busy, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { itemColor, itemTitle } from '../common/items/item-ui.ts';
import { equipmentDetailMarkup } from '../common/items/player-equipment-ui.ts';

/** The player's equipment, shown in bag and wardrobe with a shared selection. */

let selectedSlot: string | undefined;

function wornBy({ inventory, equipment }: SelfState): Partial<Record<EquipmentKind, ItemUnit>> {
  const units = new Map(inventory.map((unit) => [unit.id, unit]));
  return Object.fromEntries(keysOf(SLOT_NAMES).map((slot) => [slot, units.get(equipment[slot] ?? '')]));
}

const slotRow = (slot: EquipmentKind, unit?: ItemUnit): Markup =>
  unit
    ? markup`
      <div class="own-slot">
        <button type="button" class="worn-slot" data-own-slot="${slot}" aria-pressed="${String(slot === selectedSlot)}">
          ${itemIcon(unit, 'equipment-item-image')}<small>${SLOT_NAMES[slot]}</small>
          <strong style="color: ${itemColor(unit)}">${itemTitle(unit)}</strong><small>ดูรายละเอียด ›</small></button>
        <button type="button" class="button-quiet" data-take-off="${unit.id}">ถอด</button>
      </div>`
    : markup`<div class="worn-slot empty"><span aria-hidden="true">◇</span>
        <small>${SLOT_NAMES[slot]}</small> <span>ไม่ได้สวมใส่</span></div>`;

function detail(player: SelfState): Markup {
  const wornEquipment = wornBy(player) as Record<string, ItemUnit>;
  const shown = equipmentDetailMarkup({ wornEquipment }, selectedSlot, { compact: true });
  return markup`${shown.text && markup`<small class="muted">รายละเอียดอุปกรณ์ที่เลือก</small>`}${shown}`;
}

export const equipmentSlots = (player: SelfState): Markup => markup`
  <p class="muted">เลือกอุปกรณ์เพื่อดูรายละเอียดของชิ้นนั้น</p>
  <div class="own-detail">${detail(player)}</div>
  <div class="worn-slots">${entriesOf(wornBy(player)).map(([slot, unit]) => slotRow(slot, unit))}</div>`;

/** `current` returns the player's current record. */
export function bindOwnEquipment(root: HTMLElement, current: () => SelfState): void {
  press(root, '[data-own-slot]', ({ dataset }) => {
    selectedSlot = dataset.ownSlot;
    for (const button of root.querySelectorAll<HTMLElement>('[data-own-slot]'))
      button.setAttribute('aria-pressed', String(button.dataset.ownSlot === selectedSlot));
    const place = root.querySelector<HTMLElement>('.own-detail')!;
    redraw(place, detail(current()));
    place.querySelector<HTMLElement>('.worn-detail')?.focus({ preventScroll: true });
    place.scrollIntoView({ block: 'nearest' });
  });
}

/** Puts an item on or takes it off, and shows a message, since the list of equipment may be folded. */
export async function changeGear({ state, send, toast }: Game, itemId: string): Promise<void> {
  const { inventory, equipment } = state!.self;
  const unit = inventory.find(({ id }) => id === itemId);
  const worn = Object.values(equipment).includes(itemId);
  const reply = await send('equip', { itemId });
  const name = unit && own(ITEMS, unit.type)?.name;
  if (reply?.ok && name) toast(worn ? `ถอด ${name} แล้ว` : `สวม ${name} แล้ว`, 'good');
}

export const bindTakingOff = (root: HTMLElement, game: Game): void =>
  press(root, '[data-take-off]', (button) => busy(button, () => changeGear(game, button.dataset.takeOff!)));
