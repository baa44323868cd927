import { thaiDay } from '../economy/thai-day.ts';
import { own } from '../kit/own.ts';
import type { Buff, EnergyDaily } from '../types/self.ts';

export interface EnergyDrink {
  name: string;
  price: number;
  /** Fatigue that the drink removes at once. */
  fatigue?: number;
  /** Share of the walking fatigue that it saves for `duration` ms. */
  reduction?: number;
  duration?: number;
  /** Bottles a day that a player may buy and brew together. */
  dailyLimit?: number;
}

export const ENERGY_DRINKS = Object.freeze<Record<string, EnergyDrink>>({
  energySmall: {
    name: 'ชูกำลัง สดชื่น',
    price: 200,
    fatigue: 20,
  },
  energyLarge: {
    name: 'ชูกำลัง ฟื้นเต็มแรง',
    price: 750,
    fatigue: 60,
  },
  enduranceSmall: {
    name: 'ชูกำลัง เดินไกล',
    price: 300,
    reduction: 0.25,
    duration: 600_000,
    dailyLimit: 3,
  },
  enduranceLarge: {
    name: 'ชูกำลัง เดินอึด',
    price: 1200,
    reduction: 0.5,
    duration: 1_800_000,
    dailyLimit: 3,
  },
});

export function drinkText({ fatigue, reduction = 0, duration = 0, dailyLimit }: EnergyDrink): string {
  return fatigue
    ? `ลดความเหนื่อยทันที ${fatigue}% · ไม่จำกัดการซื้อต่อวัน`
    : `เหนื่อยจากเดินช้าลง ${reduction * 100}% นาน ${duration / 60_000} นาที · ซื้อได้วันละ ${dailyLimit} ขวด`;
}

/** Bottles that the player may still get today; undefined for a drink without a limit. */
export function energyAllowance(
  player: { energyDaily?: EnergyDaily | null },
  type: string,
  now: number,
): { day: number; used: number; remaining: number } | undefined {
  const limit = own(ENERGY_DRINKS, type)?.dailyLimit;
  if (!limit) return undefined;
  const day = thaiDay(now);
  const counts = player.energyDaily?.day === day ? player.energyDaily.used : undefined;
  const used = Math.min(limit, Math.max(0, Number(counts?.[type]) || 0));
  return { day, used, remaining: limit - used };
}

/** Drinks do not add up: the strongest one counts. */
export function energyWalkingMultiplier(player: { buffs?: readonly Buff[] | null }, now: number): number {
  const active = (player.buffs ?? []).filter(({ source, until = 0 }) => source === 'energy' && until > now);
  return 1 - Math.max(0, ...active.map(({ amount = 0 }) => amount));
}
