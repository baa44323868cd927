/*
 * Checks the rewards for time played and the calendar rewards at the edges of Bangkok days and
 * months. Fixed timestamps are passed as the clock, so the results do not depend on when the tests
 * run.
 */
import { expect, test } from 'vitest';
import { dailyLoginReward, dailyLoginView } from './daily-login.ts';
import { loginDay, loginRewardView } from './login-rewards.ts';

/** Midnight between the first two days of 1970 in Bangkok. */
const MIDNIGHT = 61_200_000;

test('a day ends at midnight in Bangkok', () => {
  expect([0, MIDNIGHT - 1, MIDNIGHT].map(loginDay)).toEqual([0, 0, 1]);
});

test('play time and claims are of today, and within the tiers', () => {
  const view = (loginRewards: object) => loginRewardView({ loginRewards }, MIDNIGHT);
  // Four hours are cut to the three of the longest tier, and 7 is dropped because no tier has that
  // many minutes.
  expect(view({ day: 1, milliseconds: 14_400_000, claimed: [5, 7, 180] })).toEqual({
    day: 1,
    milliseconds: 10_800_000,
    claimed: [5, 180],
    resetAt: MIDNIGHT + 86_400_000,
  });
  expect(view({ day: 0, milliseconds: 5, claimed: [5] })).toMatchObject({ milliseconds: 0, claimed: [] });
  expect(view({ day: 1, milliseconds: '5' })).toMatchObject({ milliseconds: 0, claimed: [] });
});

test('the calendar gives by the date alone', () => {
  const gift = (date: number) =>
    dailyLoginReward(date)
      ?.items.map((item) => item.join(' '))
      .join(', ');
  expect([1, 7, 9, 10, 21].map(gift)).toEqual([
    'bandage 1',
    'medkit 1, food 1',
    'medkit 1',
    'food 1',
    'medkit 1, food 1',
  ]);
  expect([0, 32, 2.5].map(gift)).toEqual([undefined, undefined, undefined]);
});

test('the month is that of Bangkok, and dates to come are not claimed yet', () => {
  // The repeated 3, the fraction and the 30, which is later than the 29th, must all disappear.
  const claims = { dailyLoginRewards: { month: '2028-02', claimedDates: [3, 3, 5, 30, 2.5] } };
  expect(dailyLoginView(claims, Date.UTC(2028, 1, 29, 3))).toMatchObject({
    month: '2028-02',
    date: 29,
    days: 29,
    claimedDates: [3, 5],
  });
  // At 23:00 UTC on 31 December it is already 06:00 on 1 January in Bangkok, so the February
  // claims no longer count.
  expect(dailyLoginView(claims, Date.UTC(2028, 11, 31, 23))).toMatchObject({
    month: '2029-01',
    year: 2029,
    monthNumber: 1,
    date: 1,
    days: 31,
    claimedDates: [],
  });
});
