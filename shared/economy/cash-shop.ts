import { nextThaiMidnight, thaiDay, usedToday, type DailyRecord } from './thai-day.ts';

/** Price in diamonds and gold received for one exchange, and exchanges a day. */
export const CASH_EXCHANGE = Object.freeze({ diamonds: 10, gold: 100, dailyLimit: 10 });
export const CASH_WARD = Object.freeze({ item: 'enhanceWard', diamonds: 25, dailyLimit: 4 });

export interface CashShopAllowance {
  day: number;
  used: number;
  remaining: number;
  wardUsed: number;
  wardRemaining: number;
  resetAt: number;
}

export function cashShopAllowance(
  player: { cashShopDaily?: DailyRecord<'used' | 'wardUsed'> | null },
  now: number,
): CashShopAllowance {
  const day = thaiDay(now);
  const used = usedToday(player.cashShopDaily, day, CASH_EXCHANGE.dailyLimit);
  const wardUsed = usedToday(player.cashShopDaily, day, CASH_WARD.dailyLimit, 'wardUsed');
  return {
    day,
    used,
    remaining: CASH_EXCHANGE.dailyLimit - used,
    wardUsed,
    wardRemaining: CASH_WARD.dailyLimit - wardUsed,
    resetAt: nextThaiMidnight(now),
  };
}
