import type { Buff } from '../types/self.ts';

export const MASTERY_POTION_DURATION = 3_600_000;

const SOURCE = 'masteryPotionBasic';
export const MASTERY_POTION_BONUS = 0.1;

const activePotion = (buffs: readonly Buff[] | null | undefined, now: number): Buff | undefined =>
  buffs?.find(({ source, stat, until = 0 }) => source === SOURCE && stat === 'masteryXp' && until > now);

/** Added to the premium bonus in the multiplier of every mastery gain. */
export const masteryPotionBonus = (player: { buffs?: readonly Buff[] | null }, now: number): number =>
  activePotion(player.buffs, now) ? MASTERY_POTION_BONUS : 0;

/** Drinks one potion, which adds an hour to a running one; returns when the effect ends. */
export function applyMasteryPotion(player: { buffs?: Buff[] | null }, now: number): number {
  const until = Math.max(now, activePotion(player.buffs, now)?.until ?? now) + MASTERY_POTION_DURATION;
  if (!Number.isSafeInteger(until)) throw new Error('mastery potion duration overflow');
  player.buffs = [
    ...(player.buffs ?? []).filter(({ source }) => source !== SOURCE),
    {
      source: SOURCE,
      name: 'ยาบัฟความชำนาญขั้นต้น',
      stat: 'masteryXp',
      amount: MASTERY_POTION_BONUS,
      until,
      duration: until - now,
      onlineRemainingMs: until - now,
    },
  ];
  return until;
}
