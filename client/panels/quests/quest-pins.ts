/** Pinned quests and whether their card is folded, stored on this device for each character. */

export const PINS_AT_ONCE = 3;

export interface QuestPins {
  tracking: boolean;
  /** Whether the player has changed the pins. Before that the story's next quest is pinned automatically. */
  byHand: boolean;
  pinned: string[];
  /** Stored separately for wide and narrow screens. */
  folded: { wide: boolean; narrow: boolean };
}

const keyOf = (playerId: string): string => `vesperun:quests:${playerId}`;

export function readPins(playerId: string): QuestPins {
  let stored: Record<string, unknown> | null = null;
  try {
    stored = JSON.parse(localStorage.getItem(keyOf(playerId)) ?? 'null');
  } catch {
    // Ignore unreadable data.
  }
  return pinsFrom(stored);
}

export function pinsFrom(stored: unknown): QuestPins {
  const { tracking, collapsed, collapsedMobile, pinned } = Object(stored) as Record<string, unknown>;
  const byHand = Array.isArray(pinned);
  const ids = byHand ? pinned.filter((id) => typeof id === 'string') : [];
  return {
    tracking: tracking !== false,
    byHand,
    pinned: [...new Set(ids)].slice(0, PINS_AT_ONCE),
    // On phones the card is folded by default, but not before the player has changed the pins: then it guides
    // newcomers.
    folded: { wide: collapsed === true, narrow: byHand ? collapsedMobile !== false : collapsedMobile === true },
  };
}

export function savePins(playerId: string, { tracking, byHand, pinned, folded }: QuestPins): void {
  const record = {
    tracking,
    collapsed: folded.wide,
    pinned: byHand ? pinned : undefined,
    collapsedMobile: folded.narrow,
  };
  try {
    localStorage.setItem(keyOf(playerId), JSON.stringify(record));
  } catch {
    // Without storage the choice is lost when the page closes.
  }
}
