import { BATTERIES, batteryCycles, SCOOTER_CARGO } from '../../../shared/companions/vehicles.ts';
import { own } from '../../../shared/kit/own.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { Player } from '../game.ts';

/** A battery that hangs on one of the garage's chargers. */
export interface Charge {
  slot: number;
  item: ItemUnit;
  startAt: number;
  endAt: number;
}

/** On a vehicle, from the first foot on it to the last one off. */
export interface Ride {
  id: string;
  mountEndsAt: number;
  /** When they began to get off. */
  leftAt?: number;
}

/** A player's vehicles and all that belongs to them. */
export interface Garage {
  owned: boolean;
  miniOwned: boolean;
  preferredId?: string;
  /** Installed batteries stay in the bag: once they have left it they drive nothing. */
  batteryId?: string;
  premiumBatteryId?: string;
  /** Tiles left in the standing scooter, and when its charge is done. */
  miniTiles: number;
  miniChargeEndsAt?: number;
  /** Parts that lie on the assembly table. */
  table: ItemUnit[];
  cargo: ItemUnit[][];
  slots: number;
  charging: Charge[];
  ride?: Ride;
  /** Tiles driven since the battery was last reckoned. */
  driven: number;
}

export const garageOf = (player: Player): Garage =>
  (player.garage ??= {
    owned: false,
    miniOwned: false,
    miniTiles: 0,
    table: [],
    cargo: Array.from({ length: SCOOTER_CARGO.slots }, () => []),
    slots: 1,
    charging: [],
    driven: 0,
  });

export const isBattery = ({ type }: Pick<ItemUnit, 'type'>): boolean => own(BATTERIES, type) !== undefined;

/** A battery with what it holds spelled out; a new one is empty and has all of its charges before it. */
export const readBattery = (unit: ItemUnit): ItemUnit & { chargeMs: number; cyclesLeft: number } => ({
  ...unit,
  chargeMs: unit.chargeMs ?? 0,
  cyclesLeft: unit.cyclesLeft ?? batteryCycles(unit),
});
