import { grouped } from '../kit/numbers.ts';
import type { TopupGifts } from '../types/payments.ts';
import { thaiDate } from './thai-day.ts';

/** This month's promotion: packs of diamonds with extra diamonds, potions and wards. */

const MONTH = { year: 2026, month: 10 };

interface Pack extends TopupGifts {
  quantity: number;
}

const pack = (quantity: number, bonusDiamonds: number, potions: number, wards: number): Pack => ({
  quantity,
  bonusDiamonds,
  potions,
  wards,
});

/** Largest first: a purchase is split into packs in this order. */
const PACKS: readonly Pack[] = [pack(1000, 150, 4, 3), pack(500, 50, 2, 1), pack(300, 24, 1, 0), pack(100, 5, 0, 0)];

export interface TopupReward extends TopupGifts {
  /** The bonus as a share of the paid diamonds. */
  percent: number;
  packs: readonly { quantity: number; count: number }[];
  /** Diamonds left over after splitting into packs; they get no bonus. */
  unbonusedDiamonds: number;
}

export function topupReward(quantity: number, now: number): TopupReward | undefined {
  const date = thaiDate(now);
  const running = date.getUTCFullYear() === MONTH.year && date.getUTCMonth() + 1 === MONTH.month;
  if (!running || !Number.isSafeInteger(quantity) || quantity < PACKS.at(-1)!.quantity) return undefined;
  let left = quantity;
  const taken = PACKS.map((each) => {
    const count = Math.floor(left / each.quantity);
    left -= count * each.quantity;
    return { ...each, count };
  }).filter(({ count }) => count);
  const total = (gift: keyof TopupGifts): number => taken.reduce((sum, each) => sum + each[gift] * each.count, 0);
  const bonusDiamonds = total('bonusDiamonds');
  return {
    bonusDiamonds,
    percent: Math.round((bonusDiamonds / quantity) * 100),
    potions: total('potions'),
    wards: total('wards'),
    packs: taken.map(({ quantity: size, count }) => ({ quantity: size, count })),
    unbonusedDiamonds: left,
  };
}

export function topupRewardLabel(quantity: number, now: number): string {
  const reward = topupReward(quantity, now);
  if (!reward) return '';
  const { bonusDiamonds, potions, wards } = reward;
  return [
    `โบนัส ${grouped(bonusDiamonds)} เพชร`,
    potions && `ยาความชำนาญ ${potions} ขวด`,
    wards && `ใบกันแตก ${wards} ใบ`,
  ]
    .filter(Boolean)
    .join(' · ');
}
