import { nextThaiMidnight, thaiDay, usedToday, type DailyRecord } from '../economy/thai-day.ts';
import type { Buff } from '../types/self.ts';

/** Each pill either helps or harms, by chance. */
export const HORSE_PILL = Object.freeze({
  item: 'horsePill',
  price: 100,
  dailyLimit: 5,
  durationMs: 300_000,
  speed: 0.15,
  attack: -0.1,
});

export function pharmacyAllowance(
  player: { pharmacyDaily?: DailyRecord | null },
  now: number,
): { day: number; used: number; remaining: number; resetAt: number } {
  const day = thaiDay(now);
  const used = usedToday(player.pharmacyDaily, day, HORSE_PILL.dailyLimit);
  return { day, used, remaining: HORSE_PILL.dailyLimit - used, resetAt: nextThaiMidnight(now) };
}

/** Whether the pill helped or harmed: everybody sees it by the aura around the player. */
export function horsePillEffect(
  player: { buffs?: readonly Buff[] | null },
  now: number,
): 'buff' | 'debuff' | undefined {
  const pill = player.buffs?.find(({ source, until = 0 }) => source === 'horsePill' && until > now);
  if (pill?.stat === 'speed') return 'buff';
  return pill?.stat === 'attack' ? 'debuff' : undefined;
}
