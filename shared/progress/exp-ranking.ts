/*
 * Keeps each player's earned experience for the current Bangkok week and turns experience into
 * scores. Recording goes through `recordEarnedExp`, which starts a fresh tally when a new week
 * begins; the weekly readers compare the stored week with the current one and change nothing.
 * All-time figures come from `skills` and `combatXpOffset` instead, so the two sources are
 * independent.
 */
import { BANGKOK_OFFSET_MS, DAY_MS, thaiDate } from '../economy/thai-day.ts';
import type { SkillName } from '../types/self.ts';

export type ExpSkill = 'combat' | 'dodge' | 'medical' | 'toughness' | 'fitness' | 'fishing' | 'crafting';

export const EXP_SKILLS = Object.freeze<readonly ExpSkill[]>([
  'combat',
  'dodge',
  'medical',
  'toughness',
  'fitness',
  'fishing',
  'crafting',
]);

/** Experience for one progress point. Walking gives 1000 dodge experience a second, so that a minute is a point. */
export const PROGRESS_SCORE_UNITS = Object.freeze<Record<ExpSkill, number>>({
  combat: 1000,
  dodge: 60_000,
  medical: 1000,
  toughness: 1000,
  fitness: 10,
  fishing: 10,
  crafting: 10,
});

export interface ExpRanking {
  startedAt: number;
  weekStart: number;
  earned: Partial<Record<ExpSkill, number>>;
}

export interface RankedPlayer {
  skills?: Readonly<Record<string, number | undefined>> | null;
  combatXpOffset?: number | null;
  expRanking?: ExpRanking | null;
}

const isRanked = (skill: unknown): skill is ExpSkill => EXP_SKILLS.includes(skill as ExpSkill);
const positive = (value: unknown): number => (Number.isFinite(value) ? Math.max(0, value as number) : 0);

/** Start and end of the current week in Bangkok (Monday to Monday). */
export function expWeek(now: number): { start: number; end: number } {
  const today = thaiDate(now);
  // Counts the days since Monday: `getUTCDay` gives 0 for Sunday, which becomes 6, and 1 for
  // Monday, which becomes 0.
  const sinceMonday = (today.getUTCDay() + 6) % 7;
  const start =
    Date.UTC(today.getUTCFullYear(), today.getUTCMonth(), today.getUTCDate() - sinceMonday) - BANGKOK_OFFSET_MS;
  return { start, end: start + 7 * DAY_MS };
}

export function progressScore(skills?: RankedPlayer['skills'], combatOffset?: number | null): number {
  // For example, 1500 combat and 30,000 dodge experience give 1.5 + 0.5 = 2 points.
  const points = EXP_SKILLS.reduce((sum, skill) => {
    const exp = (skills?.[skill] ?? 0) + (skill === 'combat' ? (combatOffset ?? 0) : 0);
    return sum + positive(exp) / PROGRESS_SCORE_UNITS[skill];
  }, 0);
  return Math.round(points * 10_000) / 10_000;
}

export const totalProgressScore = (player: RankedPlayer): number => progressScore(player.skills, player.combatXpOffset);

/**
 * A tally from another week reads as undefined, so scores fall to zero on Monday even before
 * anything new is recorded.
 */
const earnedThisWeek = (player: RankedPlayer | null | undefined, now: number): ExpRanking['earned'] | undefined =>
  player?.expRanking?.weekStart === expWeek(now).start ? player.expRanking.earned : undefined;

export const weeklyProgressScore = (player: RankedPlayer, now: number): number =>
  progressScore(earnedThisWeek(player, now));

export const weeklySkillExp = (player: RankedPlayer | null | undefined, skill: SkillName, now: number): number =>
  isRanked(skill) ? positive(earnedThisWeek(player, now)?.[skill]) : 0;

export const totalPlayerExp = (player: RankedPlayer): number =>
  EXP_SKILLS.reduce((sum, skill) => sum + positive(player.skills?.[skill]), positive(player.combatXpOffset));

export function weeklyPlayerExp(player: RankedPlayer, now: number): number {
  const earned = earnedThisWeek(player, now);
  return EXP_SKILLS.reduce((sum, skill) => sum + positive(earned?.[skill]), 0);
}

/**
 * Returns the stored object itself, not a copy; `recordEarnedExp` relies on this when it changes
 * the record.
 */
export const initExpRanking = (player: RankedPlayer, now: number): ExpRanking =>
  (player.expRanking ??= { startedAt: now, weekStart: expWeek(now).start, earned: {} });

export function recordEarnedExp(player: RankedPlayer, skill: SkillName, amount: number, now: number): void {
  const week = expWeek(now).start;
  if (!isRanked(skill) || !Number.isFinite(amount) || amount <= 0 || !Number.isFinite(week)) return;
  const record = initExpRanking(player, now);
  // An amount for a week before the stored one is dropped, since that week's tally has already
  // been replaced.
  if (week < record.weekStart) return;
  if (week > record.weekStart) {
    record.weekStart = week;
    record.earned = {};
  }
  record.earned[skill] = Math.round((positive(record.earned[skill]) + amount) * 1e6) / 1e6;
}

/** Counts experience earned evenly over a time up to `end`; the part before Monday belongs to the last week. */
export function recordEarnedExpInterval(
  player: RankedPlayer,
  skill: SkillName,
  amount: number,
  end: number,
  durationMs: number,
): void {
  const start = end - Math.max(0, durationMs);
  const monday = expWeek(end).start;
  // Written as a negation so that a NaN start also comes here, and the whole amount is then
  // counted at `end`.
  if (!(start < monday)) return recordEarnedExp(player, skill, amount, end);
  // With 100 experience over ten minutes ending four minutes after midnight on Monday, 60 belongs
  // to the old week and 40 to the new.
  const before = Math.min(amount, Math.max(0, (amount * (monday - start)) / (end - start)));
  // The older part must go first: once the second call has moved the record to the new week, the
  // first would be dropped.
  recordEarnedExp(player, skill, before, monday - 1);
  recordEarnedExp(player, skill, amount - before, end);
}
