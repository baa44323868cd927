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

export interface Widgets {
  bring: Game['bring'];
  /** Brings all who are still missing, one after the other: work for idle moments once the city is seen. */
  others(): SlicedWork<void>;
}

/** Each widget comes once: when somebody brings it, when its button is pressed, or else in its turn among `others`. */
export function createWidgets(game: Game, mounts: ServiceMounts): Widgets {
  const services = game.services as Record<string, Service | undefined>;
  /** Who has yet to come, and how. */
  const coming = new Map<string, () => Service | undefined>();
  for (const [name, mount] of Object.entries(mounts)) {
    coming.set(name, () => mount(game));
    // States are heard in the order of the rows, whoever comes first.
    services[name] = undefined;
  }

  function bring(name: string): Service | undefined {
    const come = coming.get(name);
    if (come) {
      // Whoever asks for a widget that is just being put up finds none.
      coming.delete(name);
      guarded(name, () => (services[name] = come()));
      catchUp(name);
    }
    return services[name];
  }

  /** What all others have heard meanwhile. */
  function catchUp(name: string): void {
    const { state, connected } = game;
    const service = services[name];
    if (connected) guarded(name, () => service?.connection?.(true));
    if (state) guarded(name, () => service?.update?.(state));
  }

  function* others(): SlicedWork<void> {
    for (const [name, come] of [...coming]) {
      if (!coming.delete(name)) continue;
      let widget: Service | undefined;
      guarded(name, () => (widget = come()));
      // A key pressed just now must not reach a widget that knows of no city yet.
      coming.set(name, () => widget);
      yield;
      bring(name);
      yield;
    }
  }

  bringByPress(Object.keys(services), bring);
  return { bring: bring as Game['bring'], others };
}

/** Brings the widget that answers a button, before the press reaches it. */
function bringByPress(services: readonly string[], bring: (name: string) => unknown): void {
  // A button is not there without its widget. What the page itself answers names the page.
  for (const button of document.querySelectorAll<HTMLElement>('[data-service]:not([data-service="page"])'))
    if (!services.includes(button.dataset.service!)) button.hidden = true;
  // Any widget may be meant by a button that names none. Buttons that come later are answered by whoever brings them.
  const unnamed = new Set<Element>(document.querySelectorAll('button:not([data-service], [data-panel])'));
  const pressed = ({ target }: Event): void => {
    // Browsers allow sound from the first press or key on, whatever it is for.
    bring('audio');
    const button = (target as Element).closest?.<HTMLElement>('button, [data-service]');
    if (!button) return;
    for (const name of unnamed.has(button) ? services : [button.dataset.service!]) bring(name);
  };
  for (const type of ['pointerdown', 'keydown', 'click']) window.addEventListener(type, pressed, true);
}

/** Tells the widgets that are there whether the page is connected. The others hear it when they come. */
export function informOfConnection(game: Game, ok: boolean): void {
  for (const [name, service] of Object.entries<Service | undefined>(game.services))
    guarded(name, () => service?.connection?.(ok));
}

type Work<Name extends ServiceName> = (service: Services[Name]) => void;

/** Brings a service and calls it; a failure is only logged. */
export function tell<Name extends ServiceName>({ bring }: Game, name: Name, work: Work<Name>): void {
  const service = bring(name);
  if (service) guarded(name, () => work(service));
}

/** The same for what ends or follows something: a widget that has yet to come has nothing to end. */
export function tellPresent<Name extends ServiceName>({ services }: Game, name: Name, work: Work<Name>): void {
  const service = services[name];
  if (service) guarded(name, () => work(service));
}

/** Hands the snapshot to the named services, in their order. Who has yet to come hears of it then. */
export function informAll({ services }: Game, state: StateSnapshot, names: readonly ServiceName[]): void {
  for (const name of names) {
    const service: Service | undefined = services[name];
    if (service?.update) guarded(name, () => service.update!(state));
  }
}
