import { quickConsumableSlot, type QuickSlot, quickUnit } from '../../../shared/body/quick-consumables.ts';
import { ITEMS, RULES } from '../../../shared/items/rules.ts';
import { own } from '../../../shared/kit/own.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { Game } from '../../core/game.ts';
import { readPreference, writePreference } from '../../kit/local-preferences.ts';
import type { Widget } from '../../core/widgets.ts';
import { itemIconPath } from '../../icons/item-icons.ts';
import { markup, NOTHING } from '../../kit/drawing/markup.ts';
import { hold } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { write, writeAttribute } from '../../kit/drawing/write.ts';

/** The three quick-use buttons: each stands for one kind of item that the player chose in the bag. */

export { quickConsumableSlot };

type Player = Pick<SelfState, 'id' | 'inventory' | 'pendingConsumable'> & { quickMedicineTypes?: unknown };

export const isQuickMedicine = (type: string): boolean => quickConsumableSlot(type) !== undefined;

const fits = (type: unknown, slot: QuickSlot): type is string =>
  typeof type === 'string' && quickConsumableSlot(type) === slot;

const preference = (slot: QuickSlot, playerId: string): string => `quick-${slot}:${playerId}`;

/** The choice stored on this device. Serums used to be stored under the medicine button. */
function remembered(playerId: string, slot: QuickSlot): string | undefined {
  const places: QuickSlot[] = slot === 'serum' ? ['serum', 'medicine'] : [slot];
  return places.map((place) => readPreference(preference(place, playerId))).find((type) => fits(type, slot)) as
    string | undefined;
}

/** The item type chosen for a button: from the server's record, otherwise from this device. */
export function quickMedicineType(player: Player | string, slot: QuickSlot = 'medicine'): string | undefined {
  if (typeof player === 'string') return remembered(player, slot);
  const chosen = (player.quickMedicineTypes as Partial<Record<QuickSlot, unknown>> | undefined)?.[slot];
  return fits(chosen, slot) ? chosen : remembered(player.id, slot);
}

export function setQuickMedicineType(playerId: string, type: string): void {
  const slot = quickConsumableSlot(type);
  if (slot) writePreference(preference(slot, playerId), type);
}

/** The first thing in the bag that a press would use: what is being taken is gone by then, if there is another one. */
export function availableQuick(player: Player, slot: QuickSlot): ItemUnit | undefined {
  const type = quickMedicineType(player, slot);
  if (type === undefined) return undefined;
  const rest = player.inventory.filter(({ id }) => id !== player.pendingConsumable?.itemId);
  return quickUnit(rest, type) ?? quickUnit(player.inventory, type);
}

/**
 * What could be chosen in the bag, as long as nothing ever was. Later the button never leads there: whoever presses it in
 * a fight doesn't want the bag before their eyes.
 */
const settable = (player: Player, slot: QuickSlot): ItemUnit | undefined =>
  quickMedicineType(player, slot)
    ? undefined
    : player.inventory.find(({ type, quantity = 1 }) => fits(type, slot) && quantity > 0);

interface ButtonTexts {
  name: string;
  /** Label while nothing is chosen. */
  unchosen: string;
  /** What it is called then, if its title lacks the words on it. */
  spoken?: string;
  use(name: string): string;
  none(name: string, chosen: boolean): string;
}

const useOne = (name: string): string => `ใช้ ${name} 1 ชิ้น`;
const usedUp = (name: string): string => `${name} หมด · ตั้งค่าใช้ด่วนในกระเป๋า`;

const BUTTONS: Record<QuickSlot, ButtonTexts> = {
  medicine: {
    name: 'ยา',
    unchosen: 'ตั้งค่าในกระเป๋า',
    spoken: 'ใช้ยา · ตั้งค่าในกระเป๋า',
    use: useOne,
    none: (name, chosen) => (chosen ? usedUp(name) : 'ตั้งค่าใช้ด่วนในกระเป๋า'),
  },
  serum: { name: 'เซรุ่ม', unchosen: '', use: useOne, none: usedUp },
  energy: {
    name: 'ชูกำลัง',
    unchosen: 'ตั้งค่าในกระเป๋า',
    spoken: 'ชูกำลัง · ตั้งค่าในกระเป๋า',
    use: (name) => `ใช้ ${name} 1 ขวด · ${RULES.consumingMs / 1000} วินาที`,
    none: () => 'ตั้งค่าชูกำลังใช้ด่วนในกระเป๋า · เมื่อของหมดจะข้าม',
  },
};

function updateQuickButton(button: HTMLButtonElement, player: Player, slot: QuickSlot, ready: boolean): void {
  const texts = BUTTONS[slot];
  const item = availableQuick(player, slot);
  const type = item?.type ?? quickMedicineType(player, slot);
  const name = own(ITEMS, type)?.name ?? texts.name;
  const path = type && itemIconPath(type);
  redraw(
    button.querySelector<HTMLElement>('.quick-medicine-icon')!,
    path ? markup`<img src="${path}" alt="" width="32" height="32" />` : NOTHING,
  );
  if (button.classList.contains('quick-unassigned') !== !type) button.classList.toggle('quick-unassigned', !type);
  write(button.querySelector('small')!, type ? name : texts.unchosen);
  hold(button, !ready || !(item ?? settable(player, slot)));
  const title = item ? texts.use(name) : texts.none(name, !!type);
  writeAttribute(button, 'title', title);
  writeAttribute(button, 'aria-label', (!type && texts.spoken) || title);
}

/** Binds the buttons `quick-<slot>-button` of the page and keeps them up to date. */
export function mountQuickUse(game: Pick<Game, 'state' | 'connected' | 'send' | 'openPanel'>): Widget {
  const buttons = (Object.keys(BUTTONS) as QuickSlot[]).map(
    (slot) => [slot, document.querySelector<HTMLButtonElement>(`#quick-${slot}-button`)!] as const,
  );
  const refresh = (self: SelfState | undefined, ready: boolean): void => {
    if (self) for (const [slot, button] of buttons) updateQuickButton(button, self, slot, ready);
  };
  for (const [slot, button] of buttons)
    button.addEventListener('click', () => {
      if (!game.connected || !game.state) return;
      const { self } = game.state;
      const item = availableQuick(self, slot);
      if (item) return void game.send('use', { itemId: item.id });
      const choice = settable(self, slot);
      if (choice) game.openPanel('bag', { item: choice.id });
    });
  return {
    update: ({ self }) => refresh(self, game.connected),
    connection: (ok) => refresh(game.state?.self, ok),
  };
}
