import type { CommandResult, CommandType, Fields, Send, Toast } from '../../shared/types/commands.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { Renderer } from '../renderer/renderer.ts';
import type { HudBindings } from './hud-work.ts';
import type { Opening } from './panels.ts';
import type { ServerPing } from './server-ping.ts';
import type { Services } from './services.ts';
import type { StopFeed } from './state-stream.ts';

/** How the player moves at the moment: held keys, the touch stick, and what was last said to the server. */
export interface Steering {
  /** Codes of the direction keys that are held. */
  keys: Set<string>;
  /** Codes held when a skill stopped the character: they count again after their release. */
  ignored: Set<string>;
  touch: { x: number; y: number };
  /** The screen direction last sent, its axes joined by a comma. */
  last: string;
  refresh: ReturnType<typeof setTimeout> | undefined;
  /** The last word was a stop, said while nobody heard it. */
  releasedOffline: boolean;
  /** Where a press on the world began that may still become a click. */
  press: { x: number; y: number } | undefined;
}

/** All that the parts of the page share: one record, made once when the page starts. */
export interface Game {
  state: StateSnapshot | undefined;
  connected: boolean;
  /** The player is back at the list of characters: deliveries and commands wait. */
  choosingCharacter: boolean;
  steering: Steering;
  panel: string;
  renderer: Renderer;
  hud: HudBindings;
  services: Partial<Services>;
  feed: StopFeed | undefined;

  send: Send;
  sendCommand: <Type extends CommandType>(type: Type, data?: Fields<Type>, quiet?: boolean) => Promise<CommandResult>;
  toast: Toast;
  /** Applies a state that came with an answer, as if the feed had brought it. */
  applyState: (state: StateSnapshot) => void;
  /** Stands still while a dialog is open, and tells the server. */
  standStill: () => void;
  /** Stands still for a skill: keys that are still held count again after their release. */
  stopMoving: () => void;
  returnToCharacters: () => Promise<void>;
  ping: ServerPing;
  openPanel: (name: string, how?: Opening) => void;
}

export const newSteering = (): Steering => ({
  keys: new Set(),
  ignored: new Set(),
  touch: { x: 0, y: 0 },
  last: '',
  refresh: undefined,
  releasedOffline: false,
  press: undefined,
});
