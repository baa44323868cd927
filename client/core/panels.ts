import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { Game } from './game.ts';

export interface Opening {
  /** The talk that the player is in goes on. */
  keepInteraction?: boolean;
  /** What of the panel is meant: one thing in it, or the tab of a window. */
  item?: string;
  tab?: string;
}

/** What the drawer asks of a panel. It hands over its one content element; what the panel binds there lives until the next drawing. */
export interface Panel {
  render(root: HTMLElement, game: Game): void;
  /**
   * One text of exactly what the panel shows: it is drawn anew when the text changes. Without it the long list of
   * `drawer-refresh` decides, which suits what serves at a counter.
   */
  signature?(state: StateSnapshot): string;
  /** Brings what is drawn up to date in place; false asks for a new drawing. */
  refresh?(root: HTMLElement, game: Game): boolean;
  /** Runs at each snapshot, drawn or not: countdowns, places, waits. */
  live?(root: HTMLElement, game: Game): void;
  /** Whoever opened it means one thing in it. */
  turnTo?(item: string): void;
  /** Ends conversations, timers and voices that the panel keeps in the root. */
  leave?(root: HTMLElement): void;
  /** Draws again when the connection comes or goes. */
  followsConnection?: boolean;
  /** Reopened when the page is loaded again. */
  remembered?: boolean;
  /** Closed by a press beside it, and by walking away. */
  casual?: boolean;
  /** It is one side of a talk that the server holds open for the player: leaving it is told. */
  talk?: {
    /** The kinds or ids of those whose talk it is. */
    with: readonly string[];
    /** Stays open when the server ends the talk: there is something of the player's own in it. */
    stays?: boolean;
  };
  /** Classes of the sheet while it lies there. */
  sheet?: string;
}

export type PanelTable = Readonly<Record<string, Panel>>;

/** A window of its own that menus know by a panel's name. It opens over the drawer, whose panel stays as it is. */
export type WindowTable = Readonly<Record<string, (game: Game, tab: string) => void>>;

/** Talks that have a window of their own, and need no panel. */
const WITHOUT_PANEL = new Set(['sakura-keeper']);

/** The panel that an interaction opens: by what it is, then by who it is. Most people stand behind a counter. */
export function panelOf(panels: PanelTable, { kind, id }: { kind: string; id: string }): string {
  if (WITHOUT_PANEL.has(kind)) return 'world';
  const talkingWith = (who: string): string | undefined =>
    Object.keys(panels).find((name) => panels[name]!.talk?.with.includes(who));
  return talkingWith(kind) ?? talkingWith(id) ?? 'service';
}
