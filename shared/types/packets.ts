import type { CitizenActor, Drop, EnemyActor, PetActor, PlayerActor } from './actors.ts';
import type { StateSnapshot } from './snapshot.ts';

/** The server's name for a state that it sent. Pages only store it, compare it and send it back. */
export type Cursor = string | number;

export interface StateDelta {
  /** Fields with a completely new value. */
  set?: Record<string, unknown>;
  drop?: string[];
  /** Changes within the records of these fields. */
  edit?: Record<string, StateDelta>;
}

export interface PackedList<T> {
  rows: Record<string, T>;
  order: string[];
}

/** A list, or the same list packed by id. */
export type Packable<T> = T[] | PackedList<T>;

/** A state as it is sent: lists of actors may be packed by id. */
export interface WireState extends Omit<StateSnapshot, 'players' | 'enemies' | 'citizens' | 'pets' | 'drops'> {
  players: Packable<PlayerActor>;
  enemies: Packable<EnemyActor>;
  citizens: Packable<CitizenActor>;
  pets: Packable<PetActor>;
  drops: Packable<Drop>;
}

export interface StatePacket {
  protocol: 1;
  full?: WireState;
  base?: Cursor;
  delta?: StateDelta;
  cursor?: Cursor;
}
