import { SCOOTER, SCOOTER_CARGO } from '../../../shared/companions/vehicles.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { Player } from '../game.ts';
import { type Garage, isBattery } from './record.ts';

/** The boxes under the scooter's seat; each holds units of one kind. */

/** Puts units that don't fit into the bag under the seat, if the player sits on it; returns those stored. */
export function stow(player: Player, units: readonly ItemUnit[]): ItemUnit[] {
  const { garage } = player;
  if (garage?.ride?.id !== SCOOTER.id || garage.ride.leftAt !== undefined) return [];
  return units.filter((unit) => stowOne(garage, unit));
}

export function stowOne(garage: Garage, unit: ItemUnit): boolean {
  if (isBattery(unit)) return false;
  const fits = (box: readonly ItemUnit[]): boolean =>
    box[0]?.type === unit.type && box.length < SCOOTER_CARGO.unitsPerSlot;
  const at = garage.cargo.findIndex(fits);
  const slot = at < 0 ? garage.cargo.findIndex((box) => !box.length) : at;
  if (slot < 0) return false;
  garage.cargo[slot] = [...garage.cargo[slot]!, unit];
  return true;
}
