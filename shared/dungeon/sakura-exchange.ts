import { nextThaiMidnight, thaiDay, usedToday } from '../economy/thai-day.ts';
import type { DailyRecord } from '../economy/thai-day.ts';
import { mayGive, type Owner } from '../items/parting.ts';
import type { ItemUnit } from '../types/item.ts';
import { SAKURA_HEART, SAKURA_REWARDS } from './samurai-dungeon.ts';

/** What the keeper gives for surplus loot; rarity and enhancement don't matter. */
export const SAKURA_EXCHANGE = Object.freeze({ gearPerWard: 3, wardDailyLimit: 2, heartPerKey: 1 });

export interface SakuraAllowance {
  day: number;
  used: number;
  remaining: number;
  resetAt: number;
}

export function sakuraExchangeAllowance(
  player: { sakuraExchangeDaily?: DailyRecord | null },
  now: number,
): SakuraAllowance {
  const day = thaiDay(now);
  const used = usedToday(player.sakuraExchangeDaily, day, SAKURA_EXCHANGE.wardDailyLimit);
  return { day, used, remaining: SAKURA_EXCHANGE.wardDailyLimit - used, resetAt: nextThaiMidnight(now) };
}

/** Whether the unit can be exchanged for a ward or a key. */
export function sakuraExchangeItem(player: Owner, item: ItemUnit | null | undefined, kind: string): boolean {
  if (!item || !mayGive(player, item)) return false;
  return (kind === 'ward' && SAKURA_REWARDS.includes(item.type)) || (kind === 'key' && item.type === SAKURA_HEART);
}
