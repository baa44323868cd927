/*
 * Pins down how rankings count: where a week starts, how skills turn into points, and which
 * amounts are recorded or refused. The recording functions change the player object they are
 * given, so the order of calls inside a test is part of the case. Most times are offsets from one
 * known Monday, which makes the week borders easy to see.
 */
import { expect, test } from 'vitest';
import {
  expWeek,
  progressScore,
  recordEarnedExp,
  recordEarnedExpInterval,
  totalProgressScore,
  weeklyPlayerExp,
  type RankedPlayer,
} from './exp-ranking.ts';
import { rankingActivityStartedAt, rankingActivityValue, recordRankingActivity } from './ranking-activity.ts';
import {
  PLAYER_RANKING_KEYS,
  RANKING_ACTIVITY_KEYS,
  VISIBLE_RANKING_KEYS,
  weeklyRankKey,
} from './ranking-categories.ts';
import type { SkillName } from '../types/self.ts';

/** Monday 00:00 in Bangkok is 17:00 UTC on Sunday. */
const MONDAY = Date.UTC(2026, 0, 4, 17);
/**
 * Seven days in milliseconds: 7 × 24 × 3600 × 1000.
 */
const WEEK = 604_800_000;

test('the week turns over on Monday at midnight in Bangkok', () => {
  // Time zero was a Thursday, 07:00 in Bangkok, so its week had begun 3 days and 7 hours earlier:
  // 79 hours, or 284,400,000 ms.
  expect(expWeek(0)).toEqual({ start: -284_400_000, end: 320_400_000 });
  expect(expWeek(MONDAY)).toEqual({ start: MONDAY, end: MONDAY + WEEK });
  // The end of a week is exclusive: one millisecond before Monday still belongs to the week
  // before.
  expect(expWeek(MONDAY - 1).start).toBe(MONDAY - WEEK);
  expect(expWeek(MONDAY + WEEK - 1).start).toBe(MONDAY);
  expect(expWeek(NaN).start).toBeNaN();
});

test('skills are converted before they are added', () => {
  // At 1000 combat XP to a point, 1500 gives 1.5. Dodge and fitness make up the other 1, and the
  // negative medical amount takes nothing away.
  expect(progressScore({ combat: 1500, dodge: 30_000, fitness: 5, medical: -9 })).toBe(2.5);
  expect(progressScore({ combat: 0.4 })).toBe(0.0004);
  expect(progressScore()).toBe(0);
  // The offset is added to the combat XP before conversion: (500 + 1500) / 1000 = 2.
  expect(totalProgressScore({ skills: { combat: 500 }, combatXpOffset: 1500 })).toBe(2);
});

test('experience earned across midnight is split between the weeks', () => {
  const player: RankedPlayer = {};
  recordEarnedExp(player, 'dodge', 1, MONDAY - 5000);
  // The interval ends at the given time and lasts 1000 ms, so it runs from 500 ms before midnight
  // to 500 ms after. Half of the 10 falls in the new week, and the 1 earned earlier is dropped
  // with the old week.
  recordEarnedExpInterval(player, 'dodge', 10, MONDAY + 500, 1000);
  expect(player.expRanking).toEqual({ startedAt: MONDAY - 5000, weekStart: MONDAY, earned: { dodge: 5 } });
  // Comes too late: the record has already moved on to the new week, so these 9 must not be added
  // to it.
  recordEarnedExp(player, 'dodge', 9, MONDAY - 1);
  expect(weeklyPlayerExp(player, MONDAY + 1)).toBe(5);
  expect(weeklyPlayerExp(player, MONDAY + WEEK)).toBe(0);
});

test('nothing is recorded for what does not count', () => {
  const player: RankedPlayer = {};
  for (const [skill, amount, now] of [
    ['combat', 0, 1],
    ['combat', -1, 1],
    ['scavenging', 1, 1],
    ['combat', 1, NaN],
    ['constructor', 1, 1],
  ] as const)
    recordEarnedExp(player, skill as SkillName, amount, now);
  // Not even an empty record may be created. The name 'constructor' is among the cases because
  // plain objects inherit a property of that name.
  expect(player).toEqual({});
});

test('activities count for ever and for the week', () => {
  const player = {};
  expect(recordRankingActivity(player, 'gold', 40, MONDAY)).toBe(40);
  expect(recordRankingActivity(player, 'careerMedic', 1.5, MONDAY + 10)).toBe(1.5);
  expect(recordRankingActivity(player, 'gold', 3, MONDAY + WEEK)).toBe(3);
  const value = (key: string, period?: string): number => rankingActivityValue(player, key, MONDAY + WEEK, period);
  // All time is 40 + 3. The week holds just the 3 earned after the turn, and an unknown period
  // gives 0.
  expect([value('gold'), value('gold', 'weekly'), value('gold', 'month')]).toEqual([43, 3, 0]);
  expect([value('careerMedic'), value('careerMedic', 'weekly')]).toEqual([1.5, 0]);
  // Start times are kept per activity, so this one is later than that of gold.
  expect(rankingActivityStartedAt(player, 'careerMedic')).toBe(MONDAY + 10);
  expect(rankingActivityStartedAt(player, 'rescue')).toBeUndefined();
});

test('fractions of whole things, the past and full totals are not counted', () => {
  const player = {};
  // Kills are whole things and 1.5 is refused outright, not rounded down; career XP above does
  // take fractions.
  expect(recordRankingActivity(player, 'zombieKills', 1.5, MONDAY)).toBe(0);
  expect(recordRankingActivity(player, 'toString', 1, MONDAY)).toBe(0);
  expect(recordRankingActivity([], 'gold', 1, MONDAY)).toBe(0);
  expect(player).toEqual({});
  expect(recordRankingActivity(player, 'gold', Number.MAX_SAFE_INTEGER, MONDAY)).toBe(Number.MAX_SAFE_INTEGER);
  // The total is already at the largest integer that can be counted exactly, so nothing more fits
  // and the call reports 0 as recorded.
  expect(recordRankingActivity(player, 'gold', 1, MONDAY)).toBe(0);
  expect(recordRankingActivity(player, 'rescue', 1, MONDAY - 1)).toBe(0);
});

test('a damaged record is left as it is and counts no further', () => {
  const sound = { version: 1, startedAt: MONDAY, weekStart: MONDAY, totals: {}, earned: {}, startedAtByKey: {} };
  // Four kinds of damage: a different version, a week start 1 ms off the border, an array and a
  // plain string.
  for (const record of [{ ...sound, version: 2 }, { ...sound, weekStart: MONDAY + 1 }, [], 'x']) {
    // Cloned so that a change made to the player's record would show up against the untouched
    // original.
    const player = { activityRanking: structuredClone(record) };
    expect(recordRankingActivity(player, 'gold', 1, MONDAY + 5)).toBe(0);
    expect(player.activityRanking).toEqual(record);
  }
});

test('every board has its keys', () => {
  expect(VISIBLE_RANKING_KEYS).toHaveLength(20);
  // Equal to the number of visible boards, because one key is taken out (groups) and one is added
  // (donate).
  expect(PLAYER_RANKING_KEYS).toHaveLength(20);
  expect(VISIBLE_RANKING_KEYS).toEqual(expect.arrayContaining([...RANKING_ACTIVITY_KEYS]));
  expect(weeklyRankKey('zombieKills')).toBe('weeklyZombieKills');
});
