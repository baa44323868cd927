import type { MovementState } from './self.ts';
import type { StateSnapshot } from './snapshot.ts';

export interface CommandRequest {
  id: string;
  mapId: string;
  outdoorChannel: number;
  type: string;
  inputSession?: string;
  inputSeq?: number;
  returnState: boolean;
  [field: string]: unknown;
}

/** What the server says of a predicted movement. */
export interface Motion {
  time: number;
  self: {
    id: string;
    mapId: string;
    x: number;
    y: number;
    lastWarp?: number;
    dead?: boolean;
    resting?: unknown;
    movement: MovementState;
  };
}

export interface CommandResult {
  ok: boolean;
  error?: string;
  code?: string;
  message?: string;
  state?: StateSnapshot;
  motion?: Motion;
  serverTime?: number;
  retryAfterMs?: number;
  duplicate?: boolean;
  /** Said by the page itself while the introduction holds the player. */
  introLocked?: boolean;
  pending?: boolean;
  [extra: string]: unknown;
}

/** The one road on which a panel asks the server for anything. */
export type Send = (
  type: string,
  data?: Record<string, unknown>,
  quiet?: boolean,
  travelStep?: boolean,
) => Promise<CommandResult | undefined>;

export type Toast = (message: string, kind?: string) => void;
