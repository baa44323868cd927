import { BATTERIES, batteryCycles, SCOOTER_CARGO } from '../../../shared/companions/vehicles.ts';
import { own } from '../../../shared/kit/own.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { Player } from '../game.ts';

/** A battery on one of the garage's chargers. */
export interface Charge {
  slot: number;
  item: ItemUnit;
  startAt: number;
  endAt: number;
}

/** A ride on a vehicle, from getting on to having got off. */
export interface Ride {
  id: string;
  mountEndsAt: number;
  /** When the player began to get off. */
  leftAt?: number;
}

/** A player's vehicles, with their batteries and parts. */
export interface Garage {
  owned: boolean;
  miniOwned: boolean;
  preferredId?: string;
  /** Id of the installed battery. The unit stays in the bag: the vehicle stops without it. */
  batteryId?: string;
  premiumBatteryId?: string;
  /** Tiles left in the standing scooter, and when it is fully charged. */
  miniTiles: number;
  miniChargeEndsAt?: number;
  /** Parts on the assembly table. */
  table: ItemUnit[];
  cargo: ItemUnit[][];
  slots: number;
  charging: Charge[];
  ride?: Ride;
  /** Tiles driven since the battery's charge was last updated. */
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

/** A battery with all its figures. A new one is empty and has all its charging cycles left. */
export const readBattery = (unit: ItemUnit): ItemUnit & { chargeMs: number; cyclesLeft: number } => ({
  ...unit,
  chargeMs: unit.chargeMs ?? 0,
  cyclesLeft: unit.cyclesLeft ?? batteryCycles(unit),
});
