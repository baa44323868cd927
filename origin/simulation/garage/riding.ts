import {
  batteryCapacityMs,
  batteryRange,
  MINI_SCOOTER,
  ownsVehicle,
  PREMIUM_CAR,
  vehicleDefinition,
} from '../../../shared/companions/vehicles.ts';
import { premiumActive } from '../../../shared/economy/trade.ts';
import type { VehicleState } from '../../../shared/types/actors.ts';
import type { CommandResult } from '../../../shared/types/commands.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import { isInside } from '../../../shared/world/world.ts';
import { standUp } from '../town/activities.ts';
import { replace, unitOf } from '../goods/bag.ts';
import { achieve } from '../careers/achievements.ts';
import { refuse, type Game, type Player } from '../game.ts';
import { tell } from '../tell.ts';
import { garageOf } from './record.ts';
import { assign } from '../../../shared/kit/assign.ts';

/** Tiles after which the battery's charge is updated: about one percent of the smallest. */
const RECKONED_TILES = 10;

/** The vehicles that a player has, and the chosen one. The car comes with Premium. */
export function vehiclesOf(player: Player, now: number): VehicleState {
  const { owned, miniOwned, preferredId } = garageOf(player);
  return { owned, miniOwned, premiumAvailable: premiumActive(player.self, now), preferredId };
}

export const hasVehicle = (player: Player, id: unknown, now: number): boolean =>
  ownsVehicle(vehiclesOf(player, now), id);

export const batteryField = (vehicleId: unknown): 'batteryId' | 'premiumBatteryId' =>
  vehicleId === PREMIUM_CAR.id ? 'premiumBatteryId' : 'batteryId';

/** The battery installed in a vehicle, if it is still in the bag. */
export const batteryOf = (player: Player, vehicleId: unknown): ItemUnit | undefined =>
  unitOf(player.self, garageOf(player)[batteryField(vehicleId)]);

function hasPower(player: Player, id: string): boolean {
  const { miniTiles, miniChargeEndsAt } = garageOf(player);
  if (id === MINI_SCOOTER.id) return miniTiles > 0 && !miniChargeEndsAt;
  return (batteryOf(player, id)?.chargeMs ?? 0) > 0;
}

export function getOn(game: Game, player: Player, vehicleId: unknown): CommandResult | undefined {
  const { self, taxi } = player;
  const garage = garageOf(player);
  const now = game.clock();
  const { id, mountMs } = vehicleDefinition(vehicleId as string);
  if (self.dead || garage.ride || taxi || self.resting || self.training || self.restaurantMeal)
    return refuse('ตอนนี้ขึ้นรถไม่ได้');
  if (!hasVehicle(player, id, now)) return refuse('ยังไม่มีรถคันนี้');
  if (isInside(self.mapId)) return refuse('ขึ้นรถในอาคารไม่ได้');
  if (!hasPower(player, id)) return refuse('แบตเตอรี่หมด ชาร์จที่อู่ช่างบอยก่อน');
  standUp(game, player);
  player.errand = null;
  player.auto.enabled = false;
  assign(self, { path: [], sprinting: false, target: null });
  assign(self.movement, { keys: null, approachTarget: null });
  garage.ride = { id, mountEndsAt: now + mountMs };
  return undefined;
}

export function getOff(game: Game, player: Player): void {
  const { ride } = garageOf(player);
  if (!ride || ride.leftAt !== undefined) return;
  reckon(game, player);
  ride.leftAt = game.clock();
  player.self.path = [];
  player.self.movement.keys = null;
}

/** Tiles per second on a vehicle; effects don't matter. It is 0 while getting on or off, undefined on foot. */
export function ridingSpeed({ garage, taxi }: Player, now: number): number | undefined {
  if (taxi) return taxi.speed;
  const ride = garage?.ride;
  if (!ride) return undefined;
  return ride.leftAt !== undefined || ride.mountEndsAt > now ? 0 : vehicleDefinition(ride.id).speed;
}

/** Counts tiles driven. A taxi is paid by the ride, not by the tile. */
export function drive(game: Game, player: Player, tiles: number): void {
  if (player.taxi) return;
  const garage = garageOf(player);
  garage.driven += tiles;
  if (garage.driven < RECKONED_TILES) return;
  reckon(game, player);
  if (hasPower(player, garage.ride!.id)) return;
  getOff(game, player);
  tell(game, player, 'แบตเตอรี่หมด ลงจากรถแล้ว', 'danger');
}

/** Takes the driven tiles off the battery's charge. */
function reckon(game: Game, player: Player): void {
  const garage = garageOf(player);
  const { driven, ride } = garage;
  if (!driven || !ride) return;
  garage.driven = 0;
  achieve(game, player, 'vehicleTiles', driven);
  if (ride.id === MINI_SCOOTER.id) {
    garage.miniTiles = Math.max(0, garage.miniTiles - driven);
    return;
  }
  const battery = batteryOf(player, ride.id);
  if (!battery) return;
  const spent = (driven / batteryRange(battery, ride.id)) * batteryCapacityMs(battery.type);
  replace(player.self, { ...battery, chargeMs: Math.max(0, Math.round((battery.chargeMs ?? 0) - spent)) });
}
