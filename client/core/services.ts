import type { CommandResult } from '../../shared/types/commands.ts';
import type { PlayerMessage } from '../../shared/types/self.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { Point } from '../../shared/types/world.ts';
import type { Markup } from '../kit/markup.ts';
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

export function mountServices(game: Game, mounts: ServiceMounts): void {
  for (const [name, mount] of Object.entries(mounts))
    guarded(name, () => {
      (game.services as Record<string, Service>)[name] = mount(game);
    });
  // Hide buttons whose widget is missing.
  for (const button of document.querySelectorAll<HTMLElement>('[data-service]'))
    if (!game.services[button.dataset.service as ServiceName]) button.hidden = true;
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

/** Hands the snapshot to the named services, in their order. */
export function informAll(game: Game, state: StateSnapshot, names: readonly ServiceName[]): void {
  for (const name of names) {
    const service = game.services[name];
    if (service?.update) guarded(name, () => service.update!(state));
  }
}
