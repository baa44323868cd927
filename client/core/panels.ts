import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { Game } from './game.ts';

/** What the drawer asks of a panel. It hands over its one content element; what the panel binds there lives until the next drawing. */
export interface Panel {
  render(root: HTMLElement, game: Game): void;
  /** One text of exactly what the panel shows: it is drawn anew when the text changes. */
  signature?(state: StateSnapshot): string;
  /** Brings what is drawn up to date in place; false asks for a new drawing. */
  refresh?(root: HTMLElement, game: Game): boolean;
  /** Runs at each snapshot, drawn or not: countdowns, places, waits. */
  live?(root: HTMLElement, game: Game): void;
  /** Ends conversations, timers and voices that the panel keeps in the root. */
  leave?(root: HTMLElement): void;
  /** Draws again when the connection comes or goes. */
  followsConnection?: boolean;
}

export type PanelTable = Readonly<Record<string, Panel>>;

/** Reopened when the page is loaded again. */
export const REMEMBERED = new Set([
  'world',
  'town',
  'character',
  'group',
  'friends',
  'rankings',
  'map',
  'bag',
  'vehicles',
  'journal',
  'help',
]);

/** Closed by a press beside them, and by walking away. */
export const QUICK_CLOSE = new Set([
  'canal77',
  'fishing',
  'bag',
  'service',
  'vehicles',
  'citizen',
  'motorbike-taxi',
  'warehouse',
  'friends',
  'market',
  'city-construction',
  'news',
  'login-rewards',
]);

/** Belong to something that the server holds open for the player: leaving them is told. */
export const OF_INTERACTION = new Set([
  'canal77',
  'dojo-story',
  'fishing',
  'creator',
  'service',
  'vehicles',
  'warehouse',
  'citizen',
  'medic',
  'courage',
  'market',
  'city-construction',
  'news',
  'login-rewards',
  'motorbike-taxi',
]);

/** Of these, the ones that close when the server ends the interaction; a garage or a warehouse stays open. */
export const ENDS_WITH_INTERACTION = new Set(
  [...OF_INTERACTION].filter((name) => name !== 'vehicles' && name !== 'warehouse'),
);

const BY_KIND: Record<string, string> = {
  canal77: 'canal77',
  'dojo-story-npc': 'dojo-story',
  'sakura-keeper': 'world',
  fishing: 'fishing',
  courage: 'courage',
  creator: 'creator',
  'town-news': 'news',
  quest: 'medic',
  citizen: 'citizen',
  'motorbike-taxi': 'motorbike-taxi',
};

const BY_ID: Record<string, string> = {
  'supply-delivery': 'login-rewards',
  'city-builder': 'city-construction',
  warehouse: 'warehouse',
  'player-market': 'market',
  'vehicle-mechanic': 'vehicles',
};

/** The panel that an interaction opens: by what it is, then by who it is. */
export function panelOf({ kind, id }: { kind: string; id: string }): string {
  if (Object.hasOwn(BY_KIND, kind)) return BY_KIND[kind]!;
  return Object.hasOwn(BY_ID, id) ? BY_ID[id]! : 'service';
}
