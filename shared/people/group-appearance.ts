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
