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

export const PACKED_LISTS = ['players', 'enemies', 'citizens', 'pets', 'drops'] as const;
export type PackedListName = (typeof PACKED_LISTS)[number];

type Packable<T> = T extends (infer Row)[] ? T | PackedList<Row> : T;

/** A state as it travels: its lists of actors may be packed by id. */
export type WireState = {
  [Key in keyof StateSnapshot]: Key extends PackedListName ? Packable<StateSnapshot[Key]> : StateSnapshot[Key];
};

export interface StatePacket {
  protocol: 1;
  full?: WireState;
  base?: Cursor;
  delta?: StateDelta;
  cursor?: Cursor;
}
