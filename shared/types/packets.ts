import type { CitizenActor, Drop, EnemyActor, PetActor, PlayerActor } from './actors.ts';
import type { StateSnapshot } from './snapshot.ts';

/** The server's name for one state it sent; the page only keeps it, compares it and sends it back. */
export type Cursor = string | number;

export interface StateDelta {
  /** Whole new values. */
  set?: Record<string, unknown>;
  drop?: string[];
  /** Changes within records. */
  edit?: Record<string, StateDelta>;
}

export interface PackedList<T> {
  rows: Record<string, T>;
  order: string[];
}

/** A list as it may travel. */
export type Packable<T> = T[] | PackedList<T>;

/** A state as it travels: its lists of actors may be packed by id. */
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
