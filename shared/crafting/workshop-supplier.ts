/*
 * Works out how many wards and stones a player may still get from the workshop on the current Thai
 * day. A single daily record holds the counters, and each stone's offer says which counter and
 * limit apply to it. The result is a snapshot for the given time; nothing is bought or recorded
 * here.
 */
import { nextThaiMidnight, thaiDay, usedToday, type DailyRecord } from '../economy/thai-day.ts';

export type StoneAction = 'buyEnhanceStone' | 'buyRareEnhanceStone';
export type StoneCounter = 'basicUsed' | 'advancedUsed';

interface StoneOffer {
  item: string;
  gold: number;
  dailyLimit: number;
  /** Field of the daily record that counts this stone. */
  counter: StoneCounter;
}

export const WORKSHOP_WARD = Object.freeze({ item: 'enhanceWard', gold: 1000, dailyLimit: 10 });

/**
 * The two stones have separate counters, so using up one limit leaves the other untouched.
 */
export const WORKSHOP_STONES = Object.freeze<Record<StoneAction, StoneOffer>>({
  buyEnhanceStone: { item: 'enhanceStone', gold: 200, dailyLimit: 5, counter: 'basicUsed' },
  buyRareEnhanceStone: { item: 'rareEnhanceStone', gold: 700, dailyLimit: 3, counter: 'advancedUsed' },
});

export interface WorkshopSupplierAllowance {
  day: number;
  used: number;
  remaining: number;
  stoneUsed: Record<StoneAction, number>;
  stoneRemaining: Record<StoneAction, number>;
  resetAt: number;
}

export function workshopSupplierAllowance(
  player: { workshopSupplierDaily?: DailyRecord<'used' | StoneCounter> | null },
  now: number,
): WorkshopSupplierAllowance {
  // Computed once, so that wards and both stones are measured against the same day.
  const day = thaiDay(now);
  const record = player.workshopSupplierDaily;
  const used = usedToday(record, day, WORKSHOP_WARD.dailyLimit);
  // Limit and counter come from the same offer, so one stone can't be measured by the other's
  // limit.
  const bought = (action: StoneAction): number => {
    const { dailyLimit, counter } = WORKSHOP_STONES[action];
    return usedToday(record, day, dailyLimit, counter);
  };
  const stoneUsed = {
    buyEnhanceStone: bought('buyEnhanceStone'),
    buyRareEnhanceStone: bought('buyRareEnhanceStone'),
  };
  // If 4 wards, 2 basic and 3 advanced stones are used, then 6, 3 and 0 remain.
  return {
    day,
    used,
    remaining: WORKSHOP_WARD.dailyLimit - used,
    stoneUsed,
    stoneRemaining: {
      buyEnhanceStone: WORKSHOP_STONES.buyEnhanceStone.dailyLimit - stoneUsed.buyEnhanceStone,
      buyRareEnhanceStone: WORKSHOP_STONES.buyRareEnhanceStone.dailyLimit - stoneUsed.buyRareEnhanceStone,
    },
    resetAt: nextThaiMidnight(now),
  };
}
