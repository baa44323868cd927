import type { DailyRecord } from '../types/self.ts';
import { isAmount } from './amount.ts';

export type { DailyRecord };

/** Bangkok keeps UTC+7 all year, and every limit turns over at its midnight, wherever the machine stands. */
export const BANGKOK_OFFSET_MS = 25_200_000;
export const DAY_MS = 86_400_000;

export const thaiDay = (now: number): number => Math.floor((now + BANGKOK_OFFSET_MS) / DAY_MS);

export const nextThaiMidnight = (now: number): number => (thaiDay(now) + 1) * DAY_MS - BANGKOK_OFFSET_MS;

/** The wall clock of Bangkok, to be read with the UTC getters. */
export const thaiDate = (now: number): Date => new Date(now + BANGKOK_OFFSET_MS);

/** What a day's record has counted so far; a damaged counter reads as nothing used. */
export function usedToday<Counter extends string = 'used'>(
  record: DailyRecord<Counter> | null | undefined,
  day: number,
  limit: number,
  counter = 'used' as Counter,
): number {
  const count: unknown = record?.day === day ? record[counter] : 0;
  return isAmount(count) ? Math.min(count, limit) : 0;
}
