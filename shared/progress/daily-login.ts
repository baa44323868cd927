/*
 * Gives the calendar reward for a date and the player's view of this month's claims. The reward is
 * computed from the day number alone, while the view takes its dates from the Bangkok clock and
 * accepts stored claims only if their month matches.
 */
import { nextThaiMidnight, thaiDate } from '../economy/thai-day.ts';
import { twoDigits } from '../kit/numbers.ts';
import { loginDay, type LoginRecords, type RewardItems } from './login-rewards.ts';

export interface DailyLoginReward {
  date: number;
  items: RewardItems;
  coins: number;
  special: boolean;
}

/** The reward depends only on the day of the month. */
export function dailyLoginReward(date: unknown): DailyLoginReward | undefined {
  if (!Number.isInteger(date) || (date as number) < 1 || (date as number) > 31) return undefined;
  const day = date as number;
  return { date: day, items: itemsOf(day), coins: 0, special: day % 7 === 0 };
}

function itemsOf(date: number): RewardItems {
  // Sevens are tested before threes, so day 21, divisible by both, gives a medkit and food rather
  // than a medkit alone.
  if (date % 7 === 0)
    return [
      ['medkit', 1],
      ['food', 1],
    ];
  if (date % 3 === 0) return [['medkit', 1]];
  return [[date % 2 === 0 ? 'food' : 'bandage', 1]];
}

export interface DailyLoginView {
  /** Bangkok month of the claims, such as `2026-10`. */
  month: string;
  year: number;
  monthNumber: number;
  date: number;
  /** Number of days in this month. */
  days: number;
  /**
   * Day number from `loginDay`, which runs on across months, unlike `date`.
   */
  day: number;
  /**
   * Whole dates from 1 to today, without duplicates and in stored order.
   */
  claimedDates: number[];
  resetAt: number;
}

export function dailyLoginView(player: LoginRecords | null | undefined, now: number): DailyLoginView {
  const today = thaiDate(now);
  const year = today.getUTCFullYear();
  const monthNumber = today.getUTCMonth() + 1;
  const date = today.getUTCDate();
  const month = `${year}-${twoDigits(monthNumber)}`;
  const stored = player?.dailyLoginRewards?.month === month ? player.dailyLoginRewards.claimedDates : undefined;
  return {
    month,
    year,
    monthNumber,
    date,
    days: new Date(Date.UTC(year, monthNumber, 0)).getUTCDate(),
    day: loginDay(now),
    claimedDates: [...new Set(stored ?? [])].filter((day) => Number.isInteger(day) && day >= 1 && day <= date),
    resetAt: nextThaiMidnight(now),
  };
}
