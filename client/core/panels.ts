import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { Game } from './game.ts';

export interface Opening {
  /** Opens the panel without ending the current conversation. */
  keepInteraction?: boolean;
  /** What to show in it: one item, or the tab of a window. */
  item?: string;
  tab?: string;
}

/**
 * A panel of the drawer. All panels are drawn into the same element, and their listeners there are removed when another
 * panel opens.
 */
export interface Panel {
  render(root: HTMLElement, game: Game): void;
  /**
   * A text of all that the panel shows; it is drawn again when this text changes. Without it the long list in
   * `drawer-refresh` is used, which suits counters.
   */
  signature?(state: StateSnapshot): string;
  /** Updates the drawn panel in place. Returns false if it must be drawn again. */
  refresh?(root: HTMLElement, game: Game): boolean;
  /** Runs at each snapshot, whether the panel was drawn again or not: for countdowns and the like. */
  live?(root: HTMLElement, game: Game): void;
  /** Shows one item of the panel, as asked for by whoever opened it. */
  turnTo?(item: string): void;
  /** Called when the panel is left: ends conversations, timers and voices. */
  leave?(root: HTMLElement): void;
  /** Draws again when the connection comes or goes. */
  followsConnection?: boolean;
  /** Reopened when the page is loaded again. */
  remembered?: boolean;
  /** Closes when the player presses on the city beside it or walks away. */
  casual?: boolean;
  /** The panel belongs to a conversation on the server, which is told when the panel is left. */
  talk?: {
    /** Kinds or ids of the people and things that open it. */
    with: readonly string[];
    /** Stays open when the server ends the conversation, since it has content of the player's own. */
    stays?: boolean;
  };
  /** Extra classes of the drawer while the panel is open. */
  sheet?: string;
}

export type PanelTable = Readonly<Record<string, Panel>>;

/** Windows that menus open by name like panels. They open above the drawer and leave its panel as it is. */
export type WindowTable = Readonly<Record<string, (game: Game, tab: string) => void>>;

/** Kinds of things with a window of their own instead of a panel. */
const WITHOUT_PANEL = new Set(['sakura-keeper']);

/** The panel for an interaction, found by its kind, then by its id. All others get the counter panel. */
export function panelOf(panels: PanelTable, { kind, id }: { kind: string; id: string }): string {
  if (WITHOUT_PANEL.has(kind)) return 'world';
  const talkingWith = (who: string): string | undefined =>
    Object.keys(panels).find((name) => panels[name]!.talk?.with.includes(who));
  return talkingWith(kind) ?? talkingWith(id) ?? 'service';
}
