import type { Packable, WireState } from '../types/packets.ts';
import type { StateSnapshot } from '../types/snapshot.ts';

/** Lists of actors travel packed by id, so that a change names only whom it touches. */

export const unpackList = <T>(list: Packable<T>): T[] =>
  Array.isArray(list) ? list : list.order.map((id) => list.rows[id]!);

/** A state with plain lists; one that is missing stays missing. */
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
