import type { Point, Position, WorldObject } from '../../../shared/types/world.ts';
import { distance, objectsOn } from '../../../shared/world/world.ts';
import type { Game, Player } from '../game.ts';
import { pass } from './travel.ts';

/** Gates take whoever steers into their light; routes lead over it. */

/** Tiles from the middle of a light at which it takes somebody. */
const REACH = 0.6;
/** How long whoever has just come is left alone. */
const REST_MS = 1500;
/** Tiles around the arrival within which no light takes those who steer on as they came, with the thumb still down. */
const BEHIND = 5;

/** Whether the gate says that one walks through. Stairs and the doors of missions are pressed. */
const isLight = ({ kind, stairs, factoryStoryEntrance }: WorldObject): boolean =>
  kind === 'portal' && !stairs && !factoryStoryEntrance;

const lightAt = (at: Position): WorldObject | undefined =>
  objectsOn(at.mapId).find((object) => isLight(object) && distance(object, at) <= REACH);

/** Whether the player still steers as on their way through the last gate. */
function goesOn({ self, came }: Player, { x, y }: Point): boolean {
  return !!came && came.way.x * x + came.way.y * y > 0 && distance(came, self) < BEHIND;
}

/** Looks after each step whether a light takes the player; `way` is the direction they hold. */
export function stepIntoLight(game: Game, player: Player, way: Point | null | undefined): void {
  const { self } = player;
  if (way && !goesOn(player, way)) player.came = undefined;
  const light = lightAt(self);
  if (!light) player.outOfLight = true;
  else if (!way) player.outOfLight &&= !self.walking;
  else if (player.outOfLight && !player.came && game.time >= (self.lastWarp ?? 0) + REST_MS) {
    player.outOfLight = false;
    const from = self.mapId;
    pass(game, player, light);
    if (self.mapId !== from) player.came = { x: self.x, y: self.y, way: { x: way.x, y: way.y } };
  }
}
