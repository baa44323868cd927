import type { DailyRecord } from '../types/self.ts';
import { isAmount } from './amount.ts';

export type { DailyRecord };

/** Bangkok is UTC+7 all year. Daily limits reset at its midnight, whatever the machine's time zone. */
export const BANGKOK_OFFSET_MS = 25_200_000;
export const DAY_MS = 86_400_000;

export const thaiDay = (now: number): number => Math.floor((now + BANGKOK_OFFSET_MS) / DAY_MS);

export const nextThaiMidnight = (now: number): number => (thaiDay(now) + 1) * DAY_MS - BANGKOK_OFFSET_MS;

/** Bangkok's local time, to be read with the UTC getters. */
export const thaiDate = (now: number): Date => new Date(now + BANGKOK_OFFSET_MS);

/** What a daily record has counted today; a damaged one counts as unused. */
export function usedToday<Counter extends string = 'used'>(
  record: DailyRecord<Counter> | null | undefined,
  day: number,
  limit: number,
  counter = 'used' as Counter,
): number {
  const count: unknown = record?.day === day ? record[counter] : 0;
  return isAmount(count) ? Math.min(count, limit) : 0;
}
