import type { Packable, WireState } from '../types/packets.ts';
import type { StateSnapshot } from '../types/snapshot.ts';

/** Lists of actors are sent as records by id, so that an update only names those that changed. */

export const unpackList = <T>(list: Packable<T>): T[] =>
  Array.isArray(list) ? list : list.order.map((id) => list.rows[id]!);

/** The state with ordinary lists; a missing list stays missing. */
export function withLists(wire: WireState, unpack: <T>(list: Packable<T>) => T[]): StateSnapshot {
  const { players, enemies, citizens, pets, drops } = wire;
  return {
    ...wire,
    players: players && unpack(players),
    enemies: enemies && unpack(enemies),
    citizens: citizens && unpack(citizens),
    pets: pets && unpack(pets),
    drops: drops && unpack(drops),
  };
}
