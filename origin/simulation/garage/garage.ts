import { spendableGold, spendGold } from '../../../shared/economy/activity-gold.ts';
import {
  BATTERY_EARLY_COLLECT_MS,
  batteryCapacityMs,
  GARAGE_CHARGE_SLOTS,
  garageBatteryAllowance,
  MECHANIC,
  MINI_SCOOTER,
  MINI_SCOOTER_PARTS,
  PREMIUM_CAR,
  SCOOTER,
  SCOOTER_PARTS,
  shownVehicle,
  vehicleDefinition,
} from '../../../shared/companions/vehicles.ts';
import { craftMaterials, enhancementGoldAvailable } from '../../../shared/crafting/craft-check.ts';
import type { VehicleState } from '../../../shared/types/actors.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import { isInside } from '../../../shared/world/world.ts';
import { remove } from '../goods/bag.ts';
import { clockIsProved, type Game, type Player } from '../game.ts';
import { objectHere } from '../places.ts';
import { holderOf, keep, noteChange, warehouseOf } from '../goods/storage.ts';
import { type Charge, type Garage, garageOf, isBattery, readBattery, type Ride } from './record.ts';
import { batteryOf, getOff, hasVehicle, vehiclesOf } from './riding.ts';
import { isBeside } from '../moving/steps.ts';
import { tell } from '../tell.ts';

/** The state of a player's garage: assembly table, chargers and vehicles. */

export function atGarage(player: Player): boolean {
  const mechanic = objectHere(player, MECHANIC);
  const talks = player.self.interaction?.id === MECHANIC;
  return !!mechanic && talks && isBeside(player.self, mechanic);
}

type Parts = Readonly<Record<string, number>>;

const countOf = (units: readonly ItemUnit[], type: string): number =>
  units.reduce((sum, unit) => sum + Number(unit.type === type), 0);

const counts = (units: readonly ItemUnit[], parts: Parts): Record<string, number> =>
  Object.fromEntries(Object.keys(parts).map((type) => [type, countOf(units, type)]));

/** Takes parts from the bag and then from the town's warehouse; takes none if one is missing. */
export function takeParts(game: Game, player: Player, parts: Parts): ItemUnit[] | undefined {
  const held = craftMaterials(holderOf(player));
  const taken = Object.entries(parts).flatMap(([type, count]) =>
    held.filter((unit) => unit.type === type).slice(0, count),
  );
  if (taken.length < Object.values(parts).reduce((sum, count) => sum + count, 0)) return undefined;
  const ids = new Set(taken.map(({ id }) => id));
  remove(player.self, ids);
  const store = warehouseOf(player);
  const stored = store.items.filter(({ id }) => ids.has(id));
  if (stored.length) {
    keep(
      store,
      store.items.filter(({ id }) => !ids.has(id)),
    );
    noteChange(store, 'craft', game.clock(), { itemIds: stored.map(({ id }) => id), amount: 0 });
  }
  return taken;
}

/** The gold that the garage's fees can be paid from: in the purse and in the town's warehouse. */
export const goldFor = (player: Player): number => enhancementGoldAvailable(holderOf(player));

/** Pays from the purse, then from the town's warehouse; says whether there was enough. */
export function payFee(game: Game, player: Player, fee: number): boolean {
  if (goldFor(player) < fee) return false;
  const carried = Math.min(fee, spendableGold(player.self));
  spendGold(player.self, carried);
  if (carried === fee) return true;
  const store = warehouseOf(player);
  store.coins -= fee - carried;
  noteChange(store, 'craft', game.clock(), { itemIds: [], amount: fee - carried });
  return true;
}

/** The charge that a battery on the charger has reached. */
export function chargedMs({ item, startAt, endAt }: Charge, now: number): number {
  const held = item.chargeMs ?? 0;
  const share = Math.min(1, Math.max(0, (now - startAt) / Math.max(1, endAt - startAt)));
  return Math.round(held + (batteryCapacityMs(item.type) - held) * share);
}

export const mayCollect = ({ startAt }: Charge, now: number): boolean => now >= startAt + BATTERY_EARLY_COLLECT_MS;

export function liveVehicles(game: Game): void {
  for (const player of game.players.values()) {
    if (player.garage) live(game, player, player.garage);
    showVehicles(game, player);
  }
}

function live(game: Game, player: Player, garage: Garage): void {
  const { time } = game;
  const { ride } = garage;
  if ((garage.miniChargeEndsAt ?? Infinity) <= time) {
    garage.miniTiles = MINI_SCOOTER.range;
    garage.miniChargeEndsAt = undefined;
  }
  if (ride && isOver(game, player, ride)) garage.ride = undefined;
  else if (ride && ride.leftAt === undefined && !hasVehicle(player, ride.id, time)) {
    getOff(game, player);
    tell(game, player, 'Premium หมดแล้ว คุณจึงลงจากรถ', 'danger');
  }
  if (clockIsProved(game)) keepOwned(player, garage, time);
}

/** When the membership ends, the car goes: its battery becomes an ordinary item, and its button another vehicle's. */
function keepOwned(player: Player, garage: Garage, now: number): void {
  const vehicles = vehiclesOf(player, now);
  if (!vehicles.premiumAvailable) garage.premiumBatteryId = undefined;
  // Nobody has chosen the car that comes by itself, so it gives way to a first scooter.
  const shown = shownVehicle(vehicles);
  if (shown !== PREMIUM_CAR.id) garage.preferredId = shown;
}

/** Whether a ride is over: the player has got off, or something such as death has ended it. */
function isOver({ time }: Game, player: Player, { id, leftAt }: Ride): boolean {
  const { self } = player;
  if (self.dead || self.resting || self.training || self.restaurantMeal || isInside(self.mapId)) return true;
  if (leftAt !== undefined) return time >= leftAt + vehicleDefinition(id).dismountMs;
  return id !== MINI_SCOOTER.id && !batteryOf(player, id);
}

export function showVehicles(game: Game, player: Player): void {
  player.self.vehicle = vehicleView(player, game.clock());
}

function vehicleView(player: Player, now: number): VehicleState {
  const { self } = player;
  const garage = garageOf(player);
  const { miniTiles, miniChargeEndsAt, table, cargo, slots, charging } = garage;
  const vehicles = vehiclesOf(player, now);
  return {
    ...vehicles,
    preferredId: shownVehicle(vehicles),
    ...seatOf(player),
    batteryId: batteryOf(player, SCOOTER.id)?.id,
    premiumBatteryId: vehicles.premiumAvailable ? batteryOf(player, PREMIUM_CAR.id)?.id : undefined,
    batteries: self.inventory.filter(isBattery).map(readBattery),
    miniRemaining: miniTiles,
    miniChargeEndsAt,
    cargo,
    slots,
    charging: charging.map(({ item, ...charge }) => ({ ...charge, item: readBattery(item) })),
    ...(atGarage(player) && { assembly: counts(table, SCOOTER_PARTS), ...stockView(player, now) }),
  };
}

/** What everybody sees of the vehicle under a player. */
function seatOf({ garage, taxi }: Player): VehicleState {
  if (taxi) return taxi.seat;
  const ride = garage?.ride;
  if (!ride) return { active: false };
  const { id, mountEndsAt, leftAt } = ride;
  if (leftAt === undefined) return { active: true, activeId: id, mountEndsAt };
  return {
    active: false,
    dismountFromId: id,
    dismountStartedAt: leftAt,
    dismountEndsAt: leftAt + vehicleDefinition(id).dismountMs,
  };
}

function stockView(player: Player, now: number): VehicleState {
  const held = craftMaterials(holderOf(player));
  return {
    assemblyAvailable: counts(held, SCOOTER_PARTS),
    miniMaterialsAvailable: counts(held, MINI_SCOOTER_PARTS),
    chargeMaterialsAvailable: counts(held, GARAGE_CHARGE_SLOTS.secondMaterials),
    goldAvailable: goldFor(player),
    shop: { remaining: garageBatteryAllowance(player.self, now).remaining },
  };
}

const SEAT = [
  'active',
  'activeId',
  'mountEndsAt',
  'dismountFromId',
  'dismountStartedAt',
  'dismountEndsAt',
  'taxi',
  'phase',
  'driverId',
  'phaseStartedAt',
  'phaseEndsAt',
] as const satisfies readonly (keyof VehicleState)[];

/** The part of a player's vehicles that others are told of. */
export function seenVehicle(vehicle: VehicleState): VehicleState | undefined {
  const known = SEAT.filter((key) => vehicle[key]);
  return known.length ? Object.fromEntries(known.map((key) => [key, vehicle[key]])) : undefined;
}
