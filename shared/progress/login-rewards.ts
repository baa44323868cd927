import { nextThaiMidnight, thaiDay } from '../economy/thai-day.ts';

export type RewardItems = readonly (readonly [type: string, count: number])[];

/** Supplies for time played today. */
export interface LoginReward {
  minutes: number;
  items: RewardItems;
  coins: number;
}

const reward = (minutes: number, items: RewardItems, coins = 0): LoginReward =>
  Object.freeze({ minutes, items: Object.freeze(items.map((item) => Object.freeze(item))), coins });

// prettier-ignore
export const LOGIN_REWARDS = Object.freeze<readonly LoginReward[]>([
  reward(5, [['bandage', 1]]),
  reward(15, [['food', 1]]),
  reward(30, [['bandage', 2], ['food', 1]]),
  reward(60, [['medkit', 1], ['food', 2]]),
  reward(120, [['medkit', 2], ['food', 2]]),
  reward(180, [], 500),
]);

/** Gold for all of a day's rewards. */
export const MOST_DAILY_GOLD = LOGIN_REWARDS.reduce((sum, { coins }) => sum + coins, 0);

const LONGEST = LOGIN_REWARDS.at(-1)!.minutes * 60_000;

/** Claims of the day and of the month. A record with another date than today's counts as empty. */
export interface LoginRecords {
  loginRewards?: { day?: number; milliseconds?: number; claimed?: number[] } | null;
  dailyLoginRewards?: { month?: string; claimedDates?: number[] } | null;
}

export interface LoginRewardView {
  day: number;
  milliseconds: number;
  /** Rewards claimed today, by their minutes. */
  claimed: number[];
  resetAt: number;
}

export const loginDay = thaiDay;

export function loginRewardView(player: LoginRecords | null | undefined, now: number): LoginRewardView {
  const day = loginDay(now);
  const stored = player?.loginRewards?.day === day ? player.loginRewards : undefined;
  const played = Number.isFinite(stored?.milliseconds) ? stored!.milliseconds! : 0;
  return {
    day,
    milliseconds: Math.max(0, Math.min(LONGEST, played)),
    claimed: (stored?.claimed ?? []).filter((minutes) => LOGIN_REWARDS.some((tier) => tier.minutes === minutes)),
    resetAt: nextThaiMidnight(now),
  };
}
