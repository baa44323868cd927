import { amount } from '../../language/numbers.ts';
import { itemName } from '../../../shared/items/item-name.ts';
import { BATTERIES, batteryPercent } from '../../../shared/companions/vehicles.ts';
import { spendableGold } from '../../../shared/economy/activity-gold.ts';
import { own } from '../../../shared/kit/own.ts';
import type { VehicleState } from '../../../shared/types/actors.ts';
import type { ActionOf, Fields } from '../../../shared/types/commands.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';

/** Data for the garage's sections: player, vehicles and time. */
export interface Owner {
  self: SelfState;
  vehicle: VehicleState;
  now: number;
  /** What the garage's fees can be paid from: there the town's warehouse counts, too. */
  gold: number;
}

export const ownerOf = (self: SelfState): Owner => ({
  self,
  vehicle: self.vehicle ?? {},
  now: self.serverTime ?? Date.now(),
  gold: self.vehicle?.goldAvailable ?? spendableGold(self),
});

export const isExiting = ({ vehicle, now }: Owner): boolean => (vehicle.dismountEndsAt ?? 0) > now;

export const batteryName = (type: string): string => own(BATTERIES, type)?.name ?? type;

export const materialName = (type: string): string => itemName(type);

export const meter = (label: string, value: number, most: number, role = 'meter'): Markup => markup`
  <div class="bar" role="${role}" aria-label="${label}" aria-valuemin="0" aria-valuemax="${most}" aria-valuenow="${value}">
    <span style="width: ${(value / most) * 100}%"></span></div>`;

export const chargeMeter = (battery: ItemUnit): Markup => meter('ประจุแบตเตอรี่', batteryPercent(battery), 100);

export const batteryArt = (type: string): Markup =>
  markup`<img src="/assets/vehicle-90cc-v1/batteries/${type}.png" width="64" height="64" alt="" />`;

/** A button's label, with what is missing while there isn't enough gold for it. */
export const priced = ({ gold }: Owner, fee: number, label: string): Markup | string =>
  gold < fee ? markup`${label} <small>ขาดอีก ${amount(fee - gold)} ทอง</small>` : label;

/** A button that asks the server for something about vehicles. Batteries are as dear as what costs diamonds. */
export const deed = (
  label: Markup | string,
  action: ActionOf<'vehicle'>,
  disabled: boolean,
  fields: Fields<'vehicle'> = {},
  style = 'button',
): Markup =>
  markup`<button type="button" class="${style}" data-deed="${action}" data-fields="${JSON.stringify(fields)}"${action.startsWith('buy') && markup` data-once="${action === 'buySlotGold' ? 'gold' : 'diamonds'}"`}${flag('disabled', disabled)}>${label}</button>`;
