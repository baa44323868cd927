import { BANGKOK_OFFSET_MS, thaiDate } from '../economy/thai-day.ts';

/** Whether this month's ticket for a new group banner is still to be had. */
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

/** What a flag may bear, and its colour until its leader chooses one. */
export const GROUP_EMBLEMS: readonly string[] = Object.freeze(['★', '✚', '◆', '⚒', '☾']);
export const GROUP_COLOR = '#cbb278';

export const flagColor = (color: unknown): string =>
  typeof color === 'string' && /^#[0-9a-f]{6}$/i.test(color) ? color : GROUP_COLOR;

/** The most that a group's picture measures. */
export const GROUP_PICTURE = Object.freeze({ width: 240, height: 120 });

/** What another look of the group is paid with. */
export const GROUP_LOOK_TICKET = 'groupAppearanceTicket';
