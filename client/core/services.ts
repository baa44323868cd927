import type { CommandResult } from '../../shared/types/commands.ts';
import type { PlayerMessage } from '../../shared/types/self.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { Point } from '../../shared/types/world.ts';
import type { Markup } from '../kit/markup.ts';
import type { Game } from './game.ts';

/**
 * The widgets and helpers around the world view. The core knows what it asks of each, not who they are:
 * `client/features.ts` names the module that mounts each one, and whatever has no row there is simply absent.
 */
export interface Service {
  /** A snapshot was applied. `client/core/update.ts` tells those first whose place in the order matters, then all others. */
  update?(state: StateSnapshot): void;
  /** The connection to the city came or went. */
  connection?(ok: boolean): void;
}

/**
 * What others ask of a widget, and those whose place in the update's order matters: a widget of which nobody knows has
 * no line here. One with much to offer, such as the sound, adds itself where it is written.
 */
export interface Services {
  restartNotice: Service;
  broadcastNotice: Service;
  communityNotice: Service;
  craftAnnouncements: Service;
  /** Starts one recipe again and again, at a counter that allows it. */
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
    /** The role's skill settings, which stand in the dialog of the Auto settings. */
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
  /** Keeps market commands until the server has answered them. */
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

/** A row for every widget of `Services`, and for any other; the stick comes with the input. */
export type ServiceMounts = Readonly<Record<string, (game: Game) => Service | Services[ServiceName]>> & {
  readonly [Name in Exclude<ServiceName, 'touchStick'>]: (game: Game) => Services[Name];
};

/** One part of the page that fails costs only itself: the rest of the update goes on. */
export function guarded(name: string, work: () => void): void {
  try {
    work();
  } catch (error) {
    console.error(`${name} failed`, error);
  }
}

export function mountServices(game: Game, mounts: ServiceMounts): void {
  for (const [name, mount] of Object.entries(mounts))
    guarded(name, () => {
      (game.services as Record<string, Service>)[name] = mount(game);
    });
  // A button names the widget that answers it, and is not there without it.
  for (const button of document.querySelectorAll<HTMLElement>('[data-service]'))
    if (!game.services[button.dataset.service as ServiceName]) button.hidden = true;
}

/** Asks something of one service, if it is there; its failure is its own. */
export function tell<Name extends ServiceName>(
  { services }: Game,
  name: Name,
  work: (service: NonNullable<Partial<Services>[Name]>) => void,
): void {
  const service = services[name];
  if (service) guarded(name, () => work(service));
}

/** Hands the snapshot to the named services, in their order. */
export function informAll(game: Game, state: StateSnapshot, names: readonly ServiceName[]): void {
  for (const name of names) {
    const service = game.services[name];
    if (service?.update) guarded(name, () => service.update!(state));
  }
}
