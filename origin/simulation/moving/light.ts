import type { Point, Position, WorldObject } from '../../../shared/types/world.ts';
import { headingOf } from '../../../shared/world/collision.ts';
import { blocked, distance, isInside, moveWithCollision, objectsOn } from '../../../shared/world/world.ts';
import type { Game, Player } from '../game.ts';
import { pass } from './travel.ts';

/** Gates take whoever steers into their light, and nobody who walks past it; routes lead over it. */

/** Tiles from the middle of a light at which it takes somebody. Some arrivals lie 0.8 from one, and may go back. */
const REACH = 0.79;
/** When a light takes whoever has stopped in it. Sooner they may only change keys, or lift the thumb to tap something. */
const STOPPED_MS = 800;
/** How long after a blow somebody is still there to fight. */
const FIGHT_MS = 3000;
/** Whoever steers for the wall for so long flees: sooner if they let a weapon rest that could strike again. */
const FLIGHT_MS = { least: 600, most: 1500 };
/** A thumb that points at a gate slips aside now and then, and back within this time. */
const SLIP_MS = 800;
/** How long whoever has just come is left alone. */
const REST_MS = 1500;
/** Tiles around the arrival within which no light takes those who steer on as they came. */
const BEHIND = 5;

/** Whether the gate says that one walks through. Stairs and the doors of missions are pressed. */
const isLight = ({ kind, stairs, factoryStoryEntrance }: WorldObject): boolean =>
  kind === 'portal' && !stairs && !factoryStoryEntrance;

const lightAt = (at: Position): WorldObject | undefined =>
  objectsOn(at.mapId).find((object) => isLight(object) && distance(object, at) <= REACH);

/** Whether somebody heads for the wall behind a light. The few lights without one take them from anywhere. */
function entersBy({ mapId, x, y }: WorldObject, heading: number): boolean {
  // Beside a house this just misses the wall for a single key, which leads aslant: most who hold one only pass.
  const behind = isInside(mapId) ? 1.75 : 0.95;
  const isWall = (to: number): boolean => blocked(x + Math.cos(to) * behind, y + Math.sin(to) * behind, mapId);
  return isWall(heading) || [0, Math.PI / 2].every((to) => isWall(to) === isWall(to + Math.PI));
}

/** Whether the player still steers as on their way through the last gate. */
function goesOn({ self, came }: Player, { x, y }: Point): boolean {
  return !!came && came.way.x * x + came.way.y * y > 0 && distance(came, self) < BEHIND;
}

/**
 * Whether the player steers for the wall behind a light in order to leave: for a while if they are in a fight, or have come
 * out there, where the way on may look like the way back.
 */
const leaves = ({ time }: Game, { self, leavesAt, foughtAt = 0, inLightSince }: Player): boolean =>
  !!leavesAt &&
  ((time >= foughtAt + FIGHT_MS && inLightSince !== 'came') ||
    time >= leavesAt + FLIGHT_MS.most ||
    time >= Math.max(leavesAt, self.attackReadyAt ?? 0) + FLIGHT_MS.least);

/**
 * Whether the player has stopped in a light in order to leave. Who was led into it, has fought there or done anything since
 * stands there for that.
 */
function waits({ time }: Game, player: Player): boolean {
  const { inLightSince, steeredAt = 0, actedAt = 0, foughtAt = 0 } = player;
  if (typeof inLightSince !== 'number' || foughtAt > inLightSince || actedAt > steeredAt) return false;
  return time >= Math.max(steeredAt + STOPPED_MS, foughtAt + FIGHT_MS);
}

/** Looks after each step whether a light takes the player; `way` is the direction they hold. */
export function stepIntoLight(game: Game, player: Player, way: Point | null | undefined): void {
  const { self, came } = player;
  // A thumb that was lifted while the place opened tells nothing more.
  const isOver = way ? !goesOn(player, way) : came && game.time > (came.until ??= game.time + REST_MS);
  if (isOver) player.came = undefined;
  else if (way && came) came.until = undefined;
  if (way) player.steeredAt = player.walkedAt;
  const light = lightAt(self);
  // Whoever leans on a wall on their way along it heads past the light.
  const heads = !!light && !!way && entersBy(light, headingOf(self, way, moveWithCollision));
  if (heads) {
    player.leavesAt ??= game.time;
    player.headedAt = game.time;
  } else if (!way || game.time > (player.headedAt ?? 0) + SLIP_MS) player.leavesAt = undefined;
  player.inLightSince = light && (player.inLightSince ?? (way && !player.came ? game.time : 'led'));
  if (!light || player.inLightSince === 'tried' || player.came || game.time < (self.lastWarp ?? 0) + REST_MS) return;
  if (way ? !heads || !leaves(game, player) : !waits(game, player)) return;
  player.inLightSince = 'tried';
  const from = self.mapId;
  pass(game, player, light);
  if (way && self.mapId !== from) player.came = { x: self.x, y: self.y, way: { x: way.x, y: way.y } };
}
