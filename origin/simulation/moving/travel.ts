import type { MessageKind } from '../../../shared/types/self.ts';
import { visitExpansionJourney } from '../../../shared/districts/expansion-journey.ts';
import type { Point, Position, WorldObject } from '../../../shared/types/world.ts';
import { distance, isInside, nearestOpen, objectsOn } from '../../../shared/world/world.ts';
import { explore } from '../careers/achievements.ts';
import type { Game, Player } from '../game.ts';
import { abreast, isFree } from './abreast.ts';
import { awaitPage } from './arrival.ts';
import { inspectBlockade, mayPassBlockade } from './road.ts';
import { headingTo } from './steps.ts';
import { tell } from '../tell.ts';
import { assign } from '../../../shared/kit/assign.ts';

/** Moves a player to another place at once; `lastWarp` tells the page not to draw it as walking. */
export function warp(game: Game, player: Player, { mapId, x, y }: Position): void {
  const { self } = player;
  const open = nearestOpen({ mapId, x, y }) ?? { x, y };
  const { keys } = self.movement;
  const came = keys ? { x: open.x, y: open.y, way: { x: keys.x, y: keys.y } } : undefined;
  assign(player, { errand: null, inLightSince: 'came', came });
  assign(self, { mapId, x: open.x, y: open.y, lastWarp: game.time, path: [], interaction: null, target: null });
  assign(self.movement, { keys: null, approachTarget: null });
  awaitPage(player, game.clock());
  const journal = {
    now: game.clock,
    tell: (_: unknown, text: string, kind: MessageKind) => tell(game, player, text, kind),
  };
  visitExpansionJourney(journal, self, mapId);
  explore(game, player, mapId);
}

/** Half tiles that a figure hides with its name: to each side of it, and up the screen. */
const HIDDEN = { aside: 2, up: 7 };

/** Whether one of two people would hide the other on the screen. */
function isHiding(a: Point, b: Point): boolean {
  const [dx, dy] = [a.x - b.x, a.y - b.y];
  return Math.abs(dx - dy) < HIDDEN.aside && Math.abs(dx + dy) < HIDDEN.up;
}

/** Tiles from which a page's "Interact" takes a door, if nobody is nearer, and how far a player steps in for that. */
const DOOR_REACH = 2.4;
const STEP_IN = 2;

/**
 * Brings a player to a place that others may come to as well. In a room they stand where they see its people and can
 * press them, and rather not in the door. They look at them, as whoever is behind one's back fades.
 */
export function arriveAt(game: Game, player: Player, spot: Position): void {
  const things = isInside(spot.mapId) ? objectsOn(spot.mapId) : [];
  const people = things.filter(({ npc }) => npc);
  if (!people.length) return warp(game, player, abreast(game, player, spot));
  const doors = things.filter(({ kind }) => kind === 'portal');
  const seesAll = (at: Point): boolean => !people.some((person) => isHiding(at, person));
  const isMeant = (door: Point, at: Point): boolean =>
    distance(at, door) < Math.min(DOOR_REACH, ...people.map((person) => distance(at, person)));
  const isClearOfDoors = (at: Point): boolean =>
    seesAll(at) && distance(at, spot) < STEP_IN && !doors.some((door) => isMeant(door, at));
  const free = (reaches: (at: Point) => boolean): Position | undefined =>
    [abreast(game, player, spot, { reaches })].find((at) => reaches(at) && isFree(game, player, at));
  warp(game, player, free(isClearOfDoors) ?? free(seesAll) ?? abreast(game, player, spot));
  const middle = (axis: 'x' | 'y'): number => people.reduce((sum, at) => sum + at[axis], 0) / people.length;
  player.self.facing = headingTo(player.self, { x: middle('x'), y: middle('y') });
}

export function pass(game: Game, player: Player, { destination, expansionEntry }: WorldObject): void {
  if (expansionEntry && !mayPassBlockade(game, player)) return inspectBlockade(game, player);
  if (destination) arriveAt(game, player, destination);
}
