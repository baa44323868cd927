import { EXPANSION_CURRENT_SYSTEMS } from '../../../shared/districts/expansion-content.ts';
import type { TaxiDestination, TaxiDriver } from '../../../shared/town/motorbike-taxi.ts';
import type { VehicleState } from '../../../shared/types/actors.ts';
import type { Position } from '../../../shared/types/world.ts';
import { distance, findPortalRoute, pathfind, sameMap } from '../../../shared/world/world.ts';
import { standUp } from '../town/activities.ts';
import type { Game, Player } from '../game.ts';
import { tell } from '../tell.ts';
import { abreast } from './abreast.ts';
import { warp } from './travel.ts';
import { assign } from '../../../shared/kit/assign.ts';

/** A ride on a motorbike taxi, along the roads and through every district on the way. */
export interface TaxiRide {
  goal: Position & { label: string };
  /** Tiles per second; 0 while the passenger gets on or off. */
  speed: number;
  /** The vehicle as everybody sees it. */
  seat: VehicleState;
}

const { speed: SPEED, boardingMs: BOARDING_MS, alightingMs: ALIGHTING_MS } = EXPANSION_CURRENT_SYSTEMS.taxi;

/** Tiles between two motorbikes. */
const APART = 1.6;

const seat = (driverId: string | undefined, phase: string, at: number, until?: number): VehicleState => ({
  active: true,
  taxi: true,
  driverId,
  phase,
  phaseStartedAt: at,
  phaseEndsAt: until,
});

export function board(game: Game, player: Player, driver: TaxiDriver, destination: TaxiDestination): void {
  const { self } = player;
  const { mapId, x, y, label } = destination;
  const at = game.clock();
  const until = at + BOARDING_MS;
  standUp(game, player);
  player.errand = null;
  player.auto.enabled = false;
  assign(self.movement, { keys: null, approachTarget: null });
  const { x: atX, y: atY } = abreast(game, player, driver, { apart: APART });
  assign(self, { x: atX, y: atY, path: [], sprinting: false, interaction: null, target: null });
  player.taxi = { goal: { mapId, x, y, label }, speed: 0, seat: seat(driver.id, 'boarding', at, until) };
}

export function liveTaxis(game: Game): void {
  for (const player of game.players.values()) {
    const { taxi, self } = player;
    if (!taxi) continue;
    const { phase, phaseEndsAt = 0 } = taxi.seat;
    if (self.dead) player.taxi = undefined;
    else if (phase === 'riding') {
      taxi.speed = isHeldUp(game, player) ? 0 : SPEED;
      rideOn(game, player, taxi);
    } else if (game.time < phaseEndsAt) continue;
    else if (phase === 'boarding') setOff(game, player, taxi);
    else {
      player.taxi = undefined;
      tell(game, player, `ถึงแล้ว · ${taxi.goal.label}`, 'good');
    }
  }
}

const lengthOf = ({ x, y, path }: Player['self']): number =>
  path.reduce((sum, to, i) => sum + distance(path[i - 1] ?? { x, y }, to), 0);

/** Whether another taxi is close ahead: of two with one goal the one with the shorter way left goes first. */
function isHeldUp({ players }: Game, player: Player): boolean {
  const left = lengthOf(player.self);
  return [...players.values()].some((other) => {
    if (other === player || other.taxi?.seat.phase !== 'riding') return false;
    if (!sameMap(other.self, player.self) || distance(other.self, player.self) >= APART) return false;
    const ahead = left - lengthOf(other.self);
    return ahead > 0 || (ahead === 0 && other.id < player.id);
  });
}

function setOff(game: Game, player: Player, taxi: TaxiRide): void {
  taxi.speed = SPEED;
  taxi.seat = seat(taxi.seat.driverId, 'riding', game.time);
  head(game, player, taxi);
}

/** Continues the ride in the next district when a gate is reached. */
function rideOn(game: Game, player: Player, taxi: TaxiRide): void {
  const { self } = player;
  if (self.path.length) return;
  const [gate] = findPortalRoute(self.mapId, taxi.goal.mapId);
  if (gate) {
    warp(game, player, gate.destination!);
    return head(game, player, taxi);
  }
  assign(self, { x: taxi.goal.x, y: taxi.goal.y });
  taxi.speed = 0;
  taxi.seat = seat(taxi.seat.driverId, 'alighting', game.time, game.time + ALIGHTING_MS);
}

/** Routes the taxi to the next gate or, in the last district, to a free place at the goal. */
function head(game: Game, player: Player, { goal }: TaxiRide): void {
  const { self } = player;
  const [gate] = findPortalRoute(self.mapId, goal.mapId);
  if (!gate) assign(goal, abreast(game, player, goal, { apart: APART }));
  self.path = pathfind(self, gate ?? goal, { smooth: true });
}
