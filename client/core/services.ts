import type { CommandResult } from '../../shared/types/commands.ts';
import type { PlayerMessage } from '../../shared/types/self.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { Point } from '../../shared/types/world.ts';
import type { Markup } from '../kit/markup.ts';
import type { SlicedWork } from '../renderer/pacing/slices.ts';
import type { Game } from './game.ts';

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
 * Widgets that other code calls, or whose place in the update order matters. Others need no line here. Large ones, such
 * as the sound, declare themselves in their own module.
 */
export interface Services {
  restartNotice: Service;
  broadcastNotice: Service;
  communityNotice: Service;
  craftAnnouncements: Service;
  /** Repeats a recipe automatically at counters that allow it. */
  autoCraft: Service & { toggle(recipe: string): void; stop(reason?: string): void; resume(): void };
  chat: Service & { suppress(on: boolean): void; focus(): void; close(): boolean };
  friendRequests: Service;
  autoAttack: Service;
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
  cutscene: Service & { active: boolean; show(): void; dispose(): void };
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
  touchStick: Service & { stop(): void; sync(): void };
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

/**
 * One row per widget: all of `Services` are required, others may be added. `touchStick` is missing since the input
 * creates it.
 */
export type ServiceMounts = Readonly<Record<string, (game: Game) => Service | Services[ServiceName]>> & {
  readonly [Name in Exclude<ServiceName, 'touchStick'>]: (game: Game) => Services[Name];
};

/** Runs `work` and only logs its failure, so that one broken part doesn't stop the rest. */
export function guarded(name: string, work: () => void): void {
  try {
    work();
  } catch (error) {
    console.error(`${name} failed`, error);
  }
}

/** One that stands already: asking the services themselves puts up what doesn't. */
const standing = (services: Partial<Services>, name: string): Service | undefined =>
  Object.getOwnPropertyDescriptor(services, name)?.value;

/**
 * Puts up the widgets that are seen with the city. Each of the others comes when somebody asks for it, all of them with
 * the first press on the page, and else by the work that this returns: one after the other, once the city is seen.
 */
export function mountServices(game: Game, mounts: ServiceMounts, seenFirst: readonly string[]): SlicedWork<void> {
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
    const service = standing(services, name);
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

  for (const name of names) if (!seenFirst.includes(name)) whenAsked(name, () => mount(name));
  for (const name of seenFirst) if (mounts[name]) mount(name);
  // A button names the widget that answers it, and is not there without it.
  for (const button of document.querySelectorAll<HTMLElement>('[data-service]'))
    if (!(button.dataset.service! in services)) button.hidden = true;
  // Before the press reaches a button that nobody answers yet. A step on the ground needs none of them.
  const pressed = ({ target }: Event): void => {
    if (!(target as Element).closest?.('#world')) mountAll(game);
  };
  for (const type of ['pointerdown', 'click']) window.addEventListener(type, pressed, true);
  return others();
}

/** For whoever needs what a widget has put on the page. */
export function mountAll({ services }: Game): void {
  for (const name of Object.keys(services) as ServiceName[]) void services[name];
}

/** Tells the widgets that are there whether the page is connected. The others hear it when they are mounted. */
export function informOfConnection({ services }: Game, ok: boolean): void {
  for (const name of Object.keys(services)) guarded(name, () => standing(services, name)?.connection?.(ok));
}

/** Calls a service if it exists; a failure is only logged. */
export function tell<Name extends ServiceName>(
  { services }: Game,
  name: Name,
  work: (service: NonNullable<Partial<Services>[Name]>) => void,
): void {
  const service = services[name];
  if (service) guarded(name, () => work(service));
}

/** Hands the snapshot to the named services, in their order. Who has yet to come hears of it then. */
export function informAll(game: Game, state: StateSnapshot, names: readonly ServiceName[]): void {
  for (const name of names) {
    const service = standing(game.services, name);
    if (service?.update) guarded(name, () => service.update!(state));
  }
}
