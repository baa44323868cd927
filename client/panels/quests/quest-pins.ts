/** Which quests a player keeps in sight, and whether their list is folded: remembered on this device, per character. */

export const PINS_AT_ONCE = 3;

export interface QuestPins {
  tracking: boolean;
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
  const ids = Array.isArray(pinned) ? pinned.filter((id) => typeof id === 'string') : [];
  return {
    tracking: tracking !== false,
    pinned: [...new Set(ids)].slice(0, PINS_AT_ONCE),
    folded: { wide: collapsed === true, narrow: collapsedMobile !== false },
  };
}

export function savePins(playerId: string, { tracking, pinned, folded }: QuestPins): void {
  const record = { tracking, collapsed: folded.wide, pinned, collapsedMobile: folded.narrow };
  try {
    localStorage.setItem(keyOf(playerId), JSON.stringify(record));
  } catch {
    // Then the choice lasts as long as the page.
  }
}
