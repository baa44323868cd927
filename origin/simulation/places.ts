import type { Position, WorldObject } from '../../shared/types/world.ts';
import { instanceChannel, instanceKey } from '../../shared/world/channels.ts';
import { OBJECTS } from '../../shared/world/world.ts';
import type { Game, Place, Player } from './game.ts';
import { enemiesOf, guardsOf } from './fighting/population.ts';
import { citizensOf, survivorsOf } from './town/townspeople.ts';

const OBJECTS_BY_ID: ReadonlyMap<unknown, WorldObject> = new Map(OBJECTS.map((object) => [object.id, object]));

/** The map's object with this id, if the player is on its map. */
export function objectHere({ self }: Player, id: unknown): WorldObject | undefined {
  const object = OBJECTS_BY_ID.get(id);
  return object?.mapId === self.mapId ? object : undefined;
}

/** The copy of a map that a position belongs to; created when the first player gets there. */
export function placeOf(game: Game, at: Position): Place {
  const key = instanceKey(at);
  const known = game.places.get(key);
  if (known) return known;
  const [mapId, channel] = [at.mapId, instanceChannel(at)];
  const place: Place = {
    key,
    mapId,
    channel,
    players: [],
    enemies: enemiesOf(game, mapId, channel),
    citizens: citizensOf(mapId),
    survivors: survivorsOf(mapId),
    guards: guardsOf(mapId),
  };
  game.places.set(key, place);
  return place;
}

/** Updates which players are in which place. */
export function gather(game: Game): void {
  for (const place of game.places.values()) place.players = [];
  for (const player of game.players.values()) placeOf(game, player.self).players.push(player);
}
