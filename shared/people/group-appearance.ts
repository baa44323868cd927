import { BANGKOK_OFFSET_MS, thaiDate } from '../economy/thai-day.ts';

/** Whether the player may still buy this month's ticket for a new group banner. */
export function groupAppearanceAllowance(
  player: { groupAppearanceMonth?: string | null },
  now: number,
): { month: string; remaining: 0 | 1; resetAt: number } {
  const date = thaiDate(now);
  const [year, nextMonth] = [date.getUTCFullYear(), date.getUTCMonth() + 1];
  const month = `${year}-${nextMonth}`;
  return {
    month,
    remaining: player.groupAppearanceMonth === month ? 0 : 1,
    resetAt: Date.UTC(year, nextMonth) - BANGKOK_OFFSET_MS,
  };
}

/** Emblems of a flag; its default colour follows. */
export const GROUP_EMBLEMS: readonly string[] = Object.freeze(['★', '✚', '◆', '⚒', '☾']);
export const GROUP_COLOR = '#cbb278';

export const flagColor = (color: unknown): string =>
  typeof color === 'string' && /^#[0-9a-f]{6}$/i.test(color) ? color : GROUP_COLOR;

/** Largest size of a group's picture. */
export const GROUP_PICTURE = Object.freeze({ width: 240, height: 120 });

/** Ticket that a change of the group's look costs. */
export const GROUP_LOOK_TICKET = 'groupAppearanceTicket';
