import type { CommandResult, CommandType, Fields, Send, Toast } from '../../shared/types/commands.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { Renderer } from '../renderer/renderer.ts';
import type { HudBindings } from './hud-work.ts';
import type { Opening } from './panels.ts';
import type { ServerPing } from './server-ping.ts';
import type { WidgetName, Widgets } from './widgets.ts';
import type { StopFeed } from './state-stream.ts';

/** Movement state: held keys, the touch stick, and what the server was told last. */
export interface Steering {
  /** Codes of the direction keys that are held. */
  keys: Set<string>;
  /** Keys that were held when a skill stopped the character. They are ignored until released. */
  ignored: Set<string>;
  touch: { x: number; y: number };
  /** The screen direction last sent, its axes joined by a comma. */
  last: string;
  refresh: ReturnType<typeof setTimeout> | undefined;
  /** The last stop was sent while offline, so it must be repeated. */
  releasedOffline: boolean;
  /**
   * Where a press on the world began that may still become a click, whether another finger steered, and whether it just
   * missed the attack button.
   */
  press: { x: number; y: number; pointer: number; steered: boolean; strikes: boolean } | undefined;
}

/** Whether the server was last told to walk, and not to stop. */
export const isUnderWay = ({ last }: Steering): boolean => last !== '' && last !== '0,0';

/** State and functions shared by all parts of the page; there is one such record. */
export interface Game {
  state: StateSnapshot | undefined;
  connected: boolean;
  /** The player is choosing a character: snapshots and commands are ignored. */
  choosingCharacter: boolean;
  steering: Steering;
  panel: string;
  renderer: Renderer;
  hud: HudBindings;
  /** The widgets that have come so far. */
  widgets: Partial<Widgets>;
  /** For a widget that is to do something: makes it come, unless it is there already. */
  bring: <Name extends WidgetName>(name: Name) => Widgets[Name] | undefined;
  feed: StopFeed | undefined;

  send: Send;
  sendCommand: <Type extends CommandType>(type: Type, data?: Fields<Type>, quiet?: boolean) => Promise<CommandResult>;
  toast: Toast;
  /** Applies a state from a command's answer like one from the feed. */
  applyState: (state: StateSnapshot) => void;
  /** Stops the player because a dialog opens, and tells the server. */
  standStill: () => void;
  /** Stops the player for a skill; keys still held are ignored until released. */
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
