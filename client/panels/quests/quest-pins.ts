/** Which quests a player keeps in sight, and whether their list is folded: remembered on this device, per character. */

export const PINS_AT_ONCE = 3;

export interface QuestPins {
  tracking: boolean;
  /** Until the player has pinned or let go of something, their story's next errand is pinned by itself. */
  byHand: boolean;
  pinned: string[];
  /** On a wide screen and on a narrow one. */
  folded: { wide: boolean; narrow: boolean };
}

const keyOf = (playerId: string): string => `vesperun:quests:${playerId}`;

export function readPins(playerId: string): QuestPins {
  let stored: Record<string, unknown> | null = null;
  try {
    stored = JSON.parse(localStorage.getItem(keyOf(playerId)) ?? 'null');
  } catch {
    // Unreadable choices are no choices.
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
    // On a phone what one pins starts folded, but a newcomer's one errand says what to do.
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
    // Then the choice lasts as long as the page.
  }
}
