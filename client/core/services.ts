import type { CommandResult } from '../../shared/types/commands.ts';
import type { PlayerMessage } from '../../shared/types/self.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { Point } from '../../shared/types/world.ts';
import type { Markup } from '../kit/drawing/markup.ts';
import type { SlicedWork } from '../renderer/pacing/slices.ts';
import type { Game } from './game.ts';
import type { TouchControls } from './touch-controls.ts';

/**
 * Widgets and helpers around the world view. `client/features.ts` says which module provides each; one without a row
 * there is missing, and callers must expect that.
 */
export interface Service {
  /** Called after each snapshot. `client/core/update.ts` lists those whose order matters; all others follow. */
  update?(state: StateSnapshot): void;
  /** Called when the connection is lost or restored. */
  connection?(ok: boolean): void;
}

/**
 * Widgets that other code calls, that are seen first, or whose place in the update order matters. Others need no line
 * here. Large ones, such as the sound, declare themselves in their own module.
 */
export interface Services {
  restartNotice: Service;
  broadcastNotice: Service;
  communityNotice: Service;
  craftAnnouncements: Service;
  /** Repeats a recipe automatically at counters that allow it. */
  autoCraft: Service & { toggle(recipe: string): void; stop(reason?: string): void; resume(): void };
  arrangement: Service;
  chat: Service & { suppress(on: boolean): void; focus(): void; close(): boolean };
  friendRequests: Service;
  /** `waiting` tells whether the player has asked for Auto, or for its end, and no state knows it yet. */
  autoAttack: Service & { waiting(): boolean };
  autoSettings: Service & { sync(): Promise<CommandResult | undefined> };
  worldClock: Service & { tick(): void };
  sprint: Service;
  groundTargeting: Service & {
    active: boolean;
    /** Lets the player pick a point for a skill; nothing when they don't. */
    request(skill: { skillId: string; range?: number }): Promise<Point | undefined>;
    preview(point: Point): void;
    choose(point: Point): void;
    cancel(): void;
  };
  survivorSheet: Service & {
    open(tab?: string): void;
    close(): void;
    isOpen(): boolean;
    reset(): void;
    /** The role's skill settings, which are shown in the Auto settings. */
    getSkillSettingsMarkup?(): Markup;
    handleSkillSettingsChange?(event: Event): void;
  };
  channelPicker: Service;
  /** `show` puts the scene up in silence; it begins with `speak`. */
  cutscene: Service & { active: boolean; show(): void; speak(): void; dispose(): void };
  wallet: Service;
  creatorReward: Service;
  restWindow: Service;
  consumables: Service;
  mapTravel: Service & { start(mapId: string, target?: string | Point): void; cancel(): void };
  quickUse: Service;
  effectRail: Service;
  minimap: Service;
  portrait: Service;
  questTracker: Service & { open(): void; show(container: HTMLElement): void };
  playerEquipment: Service & { open(playerId: string): void; isOpen(): boolean };
  petCollection: Service & { open(): void; isOpen(): boolean };
  lootWindow: Service;
  dungeonParty: Service;
  bossBoard: Service;
  craftResult: Service & { show(message: PlayerMessage): boolean };
  touchStick: Service & Pick<TouchControls, 'stop' | 'rest' | 'restDuring' | 'sync'>;
  emotes: Service;
  vehicleShortcut: Service;
  topup: Service & { open(product?: 'diamonds' | 'premium'): void };
  /** Stores market commands until the server has answered them. */
  market: Service & {
    send(
      playerId: string,
      mapId: string,
      data: Record<string, unknown>,
      post: (payload: Record<string, unknown>) => Promise<CommandResult | undefined>,
    ): Promise<CommandResult | undefined>;
  };
}

export type ServiceName = keyof Services;

/** `touchStick` is missing since the input creates it. */
export type MountedName = Exclude<ServiceName, 'touchStick'>;

/** One row per widget: all of `Services` are required, others may be added. */
export type ServiceMounts = Readonly<Record<string, (game: Game) => Service | Services[ServiceName]>> & {
  readonly [Name in MountedName]: (game: Game) => Services[Name];
};

/** Runs `work` and only logs its failure, so that one broken part doesn't stop the rest. */
export function guarded(name: string, work: () => void): void {
  try {
    work();
  } catch (error) {
    console.error(`${name} failed`, error);
  }
}

/** A widget if it has come already. Asking the services themselves puts up what hasn't. */
export const present = <Name extends ServiceName>(
  { services }: Pick<Game, 'services'>,
  name: Name,
): Services[Name] | undefined => Object.getOwnPropertyDescriptor(services, name)?.value;

/**
 * Puts up the widgets that are seen with the city. Each of the others comes when somebody asks for it or presses its
 * button, and else by the work that this returns: one after the other, once the city is seen.
 */
export function mountServices(game: Game, mounts: ServiceMounts, seenFirst: readonly MountedName[]): SlicedWork<void> {
  const services = game.services as Record<string, Service | undefined>;
  const names = Object.keys(mounts);

  function mount(name: string): void {
    // Whoever asks for a widget that is just being put up finds none.
    Object.defineProperty(services, name, { value: undefined, writable: true, enumerable: true, configurable: true });
    guarded(name, () => (services[name] = mounts[name]!(game)));
  }
  /** What all others have heard meanwhile. */
  function catchUp(name: string): void {
    const { state, connected } = game;
    const service = present(game, name as ServiceName) as Service | undefined;
    if (connected) guarded(name, () => service?.connection?.(true));
    if (state) guarded(name, () => service?.update?.(state));
  }
  function whenAsked(name: string, come: () => void): void {
    const get = (): Service | undefined => {
      come();
      catchUp(name);
      return services[name];
    };
    Object.defineProperty(services, name, { get, enumerable: true, configurable: true });
  }
  function* others(): SlicedWork<void> {
    for (const name of names) {
      if (!Object.getOwnPropertyDescriptor(services, name)!.get) continue;
      mount(name);
      const value = services[name];
      // A key pressed just now must not reach a widget that knows of no city yet.
      whenAsked(name, () => Object.defineProperty(services, name, { value, writable: true }));
      yield;
      void services[name];
      yield;
    }
  }

  for (const name of names) whenAsked(name, () => mount(name));
  bringByPress(game);
  for (const name of seenFirst) mount(name);
  return others();
}

/** Puts up the widget that answers a button, before the press reaches it. */
function bringByPress({ services }: Game): void {
  // A button is not there without its widget. What the page itself answers names the page.
  for (const button of document.querySelectorAll<HTMLElement>('[data-service]:not([data-service="page"])'))
    if (!(button.dataset.service! in services)) button.hidden = true;
  // Any widget may be meant by a button that names none. Buttons that come later are answered by whoever brings them.
  const unnamed = new Set<Element>(document.querySelectorAll('button:not([data-service], [data-panel])'));
  const pressed = ({ target }: Event): void => {
    // Browsers allow sound from the first press or key on, whatever it is for.
    void services.audio;
    const button = (target as Element).closest?.<HTMLElement>('button, [data-service]');
    if (!button) return;
    const names = unnamed.has(button) ? Object.keys(services) : [button.dataset.service];
    for (const name of names) void services[name as ServiceName];
  };
  for (const type of ['pointerdown', 'keydown', 'click']) window.addEventListener(type, pressed, true);
}

/** Tells the widgets that are there whether the page is connected. The others hear it when they are mounted. */
export function informOfConnection(game: Game, ok: boolean): void {
  for (const name of Object.keys(game.services) as ServiceName[])
    guarded(name, () => (present(game, name) as Service | undefined)?.connection?.(ok));
}

type Work<Name extends ServiceName> = (service: Services[Name]) => void;

/** Calls a service if it exists; a failure is only logged. */
export function tell<Name extends ServiceName>({ services }: Game, name: Name, work: Work<Name>): void {
  const service = services[name];
  if (service) guarded(name, () => work(service));
}

/** The same for what ends or follows something: a widget that has yet to come has nothing to end. */
export function tellPresent<Name extends ServiceName>(game: Game, name: Name, work: Work<Name>): void {
  const service = present(game, name);
  if (service) guarded(name, () => work(service));
}

/** Hands the snapshot to the named services, in their order. Who has yet to come hears of it then. */
export function informAll(game: Game, state: StateSnapshot, names: readonly ServiceName[]): void {
  for (const name of names) {
    const service = present(game, name) as Service | undefined;
    if (service?.update) guarded(name, () => service.update!(state));
  }
}
