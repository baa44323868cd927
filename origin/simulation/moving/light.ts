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
/**
 * Whoever steers for the wall for so long flees: sooner if they let a weapon rest that could strike again, and a bit later
 * than that if they pressed in vain.
 */
const FLIGHT_MS = { least: 600, inVain: 900, most: 1500 };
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

/** Tiles to a wall that somebody pushes at, and from there back to the middle of a light that lies before it. */
const [PUSHED, BACK] = [0.15, 1.1];

/** The light before the wall that somebody pushes straight at: they have come along it, and mean its door. */
function lightBefore({ mapId, x, y }: Position, way: Point): WorldObject | undefined {
  const [dx, dy] = [Math.sign(way.x), Math.sign(way.y)];
  if ((dx && dy) || !blocked(x + dx * PUSHED, y + dy * PUSHED, mapId)) return undefined;
  return lightAt({ mapId, x: x - dx * BACK, y: y - dy * BACK });
}

/** Whether somebody heads for the wall behind a light. The few lights without one take them from anywhere. */
function entersBy({ mapId, x, y }: WorldObject, heading: number): boolean {
  // Beside a house this just misses the wall for a single key, which leads aslant: most who hold one only pass.
  const behind = isInside(mapId) ? 1.75 : 0.95;
  const isWall = (to: number): boolean => blocked(x + Math.cos(to) * behind, y + Math.sin(to) * behind, mapId);
  return isWall(heading) || [0, Math.PI / 2].every((to) => isWall(to) === isWall(to + Math.PI));
}

/** How long somebody has let go who then sets off anew. */
const STOOD_MS = 200;

/** Remembers where the player took the direction that they hold. */
function noteRun(player: Player, way: Point | null | undefined): void {
  const { self, run, walkedAt, steeredAt = 0 } = player;
  if (!way) {
    if (self.path.length) player.run = undefined;
    else if (run && walkedAt > steeredAt + STOOD_MS) run.isOver = true;
    return;
  }
  const { x, y } = way;
  const turned = x !== run?.way.x || y !== run.way.y;
  if (run && !run.isOver && !turned) return;
  const before = turned ? (run?.way ?? { x: 0, y: 0 }) : undefined;
  player.run = { x: self.x, y: self.y, way: { x, y }, before, stood: !run || !!run.isOver };
}

/** From the middle of a light into the wall of its house, by a direction that leads aslant. */
const ASLANT = 1.7;

/**
 * Whether somebody tries a door again: in its light they turn round towards its wall, or do so after standing there.
 * Whoever only goes on along the wall then passes.
 */
function triesAgain(light: WorldObject, { run }: Player, { x, y }: Point): boolean {
  if (!run?.before || distance(light, run) > REACH) return false;
  const { before, stood } = run;
  // Who walks by two keys pushes straight at a wall. One of them comes a moment before the other, and tells nothing.
  if (!before.x !== !before.y) return false;
  const isWall = (dx: number, dy: number): boolean =>
    blocked(light.x + dx * ASLANT, light.y + dy * ASLANT, light.mapId);
  const isBack = (isWall(0, y) && before.x * x <= 0) || (isWall(x, 0) && before.y * y <= 0);
  return isBack && isWall(x, y) && (stood || before.x * x + before.y * y < 0);
}

/** Tiles of a straight way up to a door, and of sliding there. Whoever comes from farther follows a street. */
const [LEAST, MOST, SLID] = [2, 4.5, 0.6];

/** Whether somebody on foot who leans on a wall means its door: they have come straight up to it, or slide back to it. */
function meansDoor({ self, run }: Player, heading: number): boolean {
  if (!run || self.vehicle?.active) return false;
  const [x, y] = [Math.abs(self.x - run.x), Math.abs(self.y - run.y)];
  const far = Math.min(x, y) * Math.SQRT2;
  // No street runs straight up the screen.
  const isUp = run.way.x + run.way.y < 0;
  if (far >= LEAST) return (far <= MOST || isUp) && Math.abs(x - y) < SLID;
  return !run.stood && !!run.before && Math.cos(heading) * run.before.x + Math.sin(heading) * run.before.y < 0;
}

/**
 * Whether the player steers for the wall behind a light. Most who lean on a house pass along it, and so past the light;
 * along the edge of a map nobody does.
 */
function headsFor(light: WorldObject, player: Player, way: Point): boolean {
  const heading = headingOf(player.self, way, moveWithCollision);
  if (entersBy(light, heading) || triesAgain(light, player, way)) return true;
  const leans = Math.cos(heading - Math.atan2(way.y, way.x)) < 0.99;
  return leans && (!!light.edge || meansDoor(player, heading));
}

/** Whether the player still steers as on their way through the last gate. */
function goesOn({ self, came }: Player, { x, y }: Point): boolean {
  return !!came && came.way.x * x + came.way.y * y > 0 && distance(came, self) < BEHIND;
}

/**
 * Whether the player steers for the wall behind a light in order to leave: for a while if they are in a fight, or have come
 * out there, where the way on may look like the way back.
 */
function leaves({ time }: Game, { self, leavesAt, foughtAt = 0, inLightSince }: Player): boolean {
  if (!leavesAt) return false;
  const { attackReadyAt = 0 } = self;
  const least = foughtAt > attackReadyAt ? FLIGHT_MS.inVain : FLIGHT_MS.least;
  return (
    (time >= foughtAt + FIGHT_MS && inLightSince !== 'came') ||
    time >= leavesAt + FLIGHT_MS.most ||
    time >= Math.max(leavesAt, attackReadyAt) + least
  );
}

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
  noteRun(player, way);
  if (way) player.steeredAt = player.walkedAt;
  const light = lightAt(self) ?? (way ? lightBefore(self, way) : undefined);
  const heads = !!light && !!way && headsFor(light, player, way);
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
