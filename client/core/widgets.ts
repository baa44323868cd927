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
export interface Widget {
  /** Called after each snapshot. `client/core/update.ts` lists those whose order matters; all others follow. */
  update?(state: StateSnapshot): void;
  /** Called when the connection is lost or restored. */
  connection?(ok: boolean): void;
}

/**
 * Widgets that other code calls, that are seen first, or whose place in the update order matters. Others need no line
 * here. Large ones, such as the sound, declare themselves in their own module.
 */
export interface Widgets {
  restartNotice: Widget;
  broadcastNotice: Widget;
  communityNotice: Widget;
  craftAnnouncements: Widget;
  /** Repeats a recipe automatically at counters that allow it. */
  autoCraft: Widget & { toggle(recipe: string): void; stop(reason?: string): void; resume(): void };
  arrangement: Widget;
  chat: Widget & { suppress(on: boolean): void; focus(): void; close(): boolean };
  friendRequests: Widget;
  /** `waiting` tells whether the player has asked for Auto, or for its end, and no state knows it yet. */
  autoAttack: Widget & { waiting(): boolean };
  autoSettings: Widget & { sync(): Promise<CommandResult | undefined> };
  worldClock: Widget & { tick(): void };
  sprint: Widget;
  groundTargeting: Widget & {
    active: boolean;
    /** Lets the player pick a point for a skill; nothing when they don't. */
    request(skill: { skillId: string; range?: number }): Promise<Point | undefined>;
    preview(point: Point): void;
    choose(point: Point): void;
    cancel(): void;
  };
  survivorSheet: Widget & {
    open(tab?: string): void;
    close(): void;
    isOpen(): boolean;
    reset(): void;
    /** The role's skill settings, which are shown in the Auto settings. */
    getSkillSettingsMarkup?(): Markup;
    handleSkillSettingsChange?(event: Event): void;
  };
  channelPicker: Widget;
  /** `show` puts the scene up in silence; it begins with `speak`. */
  cutscene: Widget & { active: boolean; show(): void; speak(): void; dispose(): void };
  wallet: Widget;
  creatorReward: Widget;
  restWindow: Widget;
  consumables: Widget;
  mapTravel: Widget & { start(mapId: string, target?: string | Point): void; cancel(): void };
  quickUse: Widget;
  effectRail: Widget;
  minimap: Widget;
  portrait: Widget;
  questTracker: Widget & { open(): void; show(container: HTMLElement): void };
  playerEquipment: Widget & { open(playerId: string): void; isOpen(): boolean };
  petCollection: Widget & { open(): void; isOpen(): boolean };
  lootWindow: Widget;
  dungeonParty: Widget;
  bossBoard: Widget;
  craftResult: Widget & { show(message: PlayerMessage): boolean };
  touchStick: Widget & Pick<TouchControls, 'stop' | 'rest' | 'restDuring' | 'goOn' | 'sync'>;
  emotes: Widget;
  vehicleShortcut: Widget;
  topup: Widget & { open(product?: 'diamonds' | 'premium'): void };
  /** Stores market commands until the server has answered them. */
  market: Widget & {
    send(
      playerId: string,
      mapId: string,
      data: Record<string, unknown>,
      post: (payload: Record<string, unknown>) => Promise<CommandResult | undefined>,
    ): Promise<CommandResult | undefined>;
  };
}

export type WidgetName = keyof Widgets;

/** `touchStick` is missing since the input creates it. */
export type MountedName = Exclude<WidgetName, 'touchStick'>;

/** One row per widget: all of `Widgets` are required, others may be added. */
export type WidgetMounts = Readonly<Record<string, (game: Game) => Widget | Widgets[WidgetName]>> & {
  readonly [Name in MountedName]: (game: Game) => Widgets[Name];
};

/** Runs `work` and only logs its failure, so that one broken part doesn't stop the rest. */
export function guarded(name: string, work: () => void): void {
  try {
    work();
  } catch (error) {
    console.error(`${name} failed`, error);
  }
}

export interface ComingWidgets {
  bring: Game['bring'];
  /** Brings all who are still missing, one after the other: work for idle moments once the city is seen. */
  others(): SlicedWork<void>;
}

/** Each widget comes once: when somebody brings it, when its button is pressed, or else in its turn among `others`. */
export function createWidgets(game: Game, mounts: WidgetMounts): ComingWidgets {
  const widgets = game.widgets as Record<string, Widget | undefined>;
  /** Who has yet to come, and how. */
  const coming = new Map<string, () => Widget | undefined>();
  for (const [name, mount] of Object.entries(mounts)) {
    coming.set(name, () => mount(game));
    // States are heard in the order of the rows, whoever comes first.
    widgets[name] = undefined;
  }

  function bring(name: string): Widget | undefined {
    const come = coming.get(name);
    if (come) {
      // While a widget is being put up, whatever it calls finds none in its place, and can't bring it a second time.
      coming.delete(name);
      guarded(name, () => (widgets[name] = come()));
      catchUp(name);
    }
    return widgets[name];
  }

  /** What all others have heard meanwhile. */
  function catchUp(name: string): void {
    const { state, connected } = game;
    const widget = widgets[name];
    if (connected) guarded(name, () => widget?.connection?.(true));
    if (state) guarded(name, () => widget?.update?.(state));
  }

  function* others(): SlicedWork<void> {
    for (const [name, come] of [...coming]) {
      if (!coming.delete(name)) continue;
      let widget: Widget | undefined;
      guarded(name, () => (widget = come()));
      // A key pressed just now must not reach a widget that knows of no city yet.
      coming.set(name, () => widget);
      yield;
      bring(name);
      yield;
    }
  }

  bringByPress(Object.keys(widgets), bring);
  return { bring: bring as Game['bring'], others };
}

/** Brings the widget that answers a button, before the press reaches it. */
function bringByPress(widgets: readonly string[], bring: (name: string) => unknown): void {
  // A button is not there without its widget. What the page itself answers names the page.
  for (const button of document.querySelectorAll<HTMLElement>('[data-widget]:not([data-widget="page"])'))
    if (!widgets.includes(button.dataset.widget!)) button.hidden = true;
  // Any widget may be meant by a button that names none. Buttons that come later are answered by whoever brings them.
  const unnamed = new Set<Element>(document.querySelectorAll('button:not([data-widget], [data-panel])'));
  const pressed = ({ target }: Event): void => {
    // Browsers allow sound from the first press or key on, whatever it is for.
    bring('audio');
    const button = (target as Element).closest?.<HTMLElement>('button, [data-widget]');
    if (!button) return;
    for (const name of unnamed.has(button) ? widgets : [button.dataset.widget!]) bring(name);
  };
  for (const type of ['pointerdown', 'keydown', 'click']) window.addEventListener(type, pressed, true);
}

/** Tells the widgets that are there whether the page is connected. The others hear it when they come. */
export function informOfConnection(game: Game, ok: boolean): void {
  for (const [name, widget] of Object.entries<Widget | undefined>(game.widgets))
    guarded(name, () => widget?.connection?.(ok));
}

type Work<Name extends WidgetName> = (widget: Widgets[Name]) => void;

/** Brings a widget and calls it; a failure is only logged. */
export function tell<Name extends WidgetName>({ bring }: Game, name: Name, work: Work<Name>): void {
  const widget = bring(name);
  if (widget) guarded(name, () => work(widget));
}

/** The same for what ends or follows something: a widget that has yet to come has nothing to end. */
export function tellPresent<Name extends WidgetName>({ widgets }: Game, name: Name, work: Work<Name>): void {
  const widget = widgets[name];
  if (widget) guarded(name, () => work(widget));
}

/** Hands the snapshot to the named widgets, in their order. Who has yet to come hears of it then. */
export function informAll({ widgets }: Game, state: StateSnapshot, names: readonly WidgetName[]): void {
  for (const name of names) {
    const widget: Widget | undefined = widgets[name];
    if (widget?.update) guarded(name, () => widget.update!(state));
  }
}
