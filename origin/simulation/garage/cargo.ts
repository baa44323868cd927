import { PREMIUM_CAR, SCOOTER, SCOOTER_CARGO } from '../../../shared/companions/vehicles.ts';
import { own } from '../../../shared/kit/own.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import { BAG_FULL, type Player } from '../game.ts';
import { type Garage, isBattery } from './record.ts';

/** The boxes under the scooter's seat, each with units of one kind, and what else can be reached from a vehicle. */

/** From these nobody reaches their bag, and from the scooter only the boxes. */
const WHY_NOT: Readonly<Record<string, string>> = {
  [SCOOTER.id]: 'ใส่ใต้เบาะไม่ได้แล้ว ลงจากรถก่อนเพื่อเก็บใส่กระเป๋า',
  [PREMIUM_CAR.id]: 'ลงจากรถก่อนเก็บของจากพื้น',
};

const vehicleUnder = ({ garage }: Player): string => (garage?.ride?.leftAt === undefined && garage?.ride?.id) || '';

export const reachesBag = (player: Player): boolean => !own(WHY_NOT, vehicleUnder(player));

/** What a player reads when some of these units, or gold, stay on the ground. */
export const whyLeft = (player: Player, units: readonly ItemUnit[]): string =>
  (units.length && own(WHY_NOT, vehicleUnder(player))) || BAG_FULL;

/** Puts units under the seat of a player who rides the scooter, as far as there is room; returns those. */
export const stow = (player: Player, units: readonly ItemUnit[]): ItemUnit[] =>
  vehicleUnder(player) === SCOOTER.id ? units.filter((unit) => stowOne(player.garage!, unit)) : [];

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
