import { thaiDay } from '../../../../shared/economy/thai-day.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { signatureOf } from '../../../kit/drawing/json.ts';
import type { Customer } from '../../common/counter.ts';
import { supportsAutoCraft } from './auto-craft-service.ts';

/**
 * A text of all that a crafting counter shows, without the worker's remaining time, which the buttons show by
 * themselves.
 */
export function craftServiceSignature({ self, warehouse, time }: StateSnapshot): string {
  const { mapId, interaction, level, inventory, equipment, coins, activityGold } = self;
  const held = [mapId, interaction?.id, interaction?.revision, level, inventory, equipment, coins, activityGold];
  const stored = [warehouse?.townId, warehouse?.revision, warehouse?.items, warehouse?.coins];
  if (supportsAutoCraft(interaction)) {
    const rationed = interaction!.id === 'pharmacy-crafter' && [self.energyDaily, thaiDay(time)];
    return signatureOf([...held, self.capacity, self.maxWeight, rationed, ...stored]);
  }
  const { diamonds, vehicle, paymentHold, skills, premiumUntil = 0, workshopSupplierAllowance } = self;
  const standing = [diamonds, vehicle, paymentHold, skills, premiumUntil > time];
  const rationed = [workshopSupplierAllowance, self.workshopSupplierDaily, thaiDay(time)];
  return signatureOf([...held, ...standing, ...stored, ...rationed]);
}

interface Drawn {
  visit: string;
  update(customer: Customer): void;
}

/** The workshop drawn in each element, and how to update it. */
const drawings = new WeakMap<Element, Drawn>();

/** A workshop is drawn anew if any of these changes. */
const visitOf = ({ level, mapId, interaction }: Customer): string =>
  signatureOf([level, mapId, interaction?.id, interaction?.revision]);

export function followPlayer(root: Element, customer: Customer, update: Drawn['update']): void {
  drawings.set(root, { visit: visitOf(customer), update });
}

/** Updates a drawn workshop in place. Returns false if it must be drawn anew. */
export function refreshWorkshop(root: Element, customer: Customer): boolean {
  const drawn = root.childElementCount ? drawings.get(root) : undefined;
  if (drawn?.visit !== visitOf(customer)) return false;
  drawn.update(customer);
  return true;
}
