import { masteryPotionBonus } from '../body/mastery-potion.ts';
import { recordEarnedExp, type RankedPlayer } from '../progress/exp-ranking.ts';
import type { Buff, SkillName, Skills } from '../types/self.ts';
import { isAmount } from './amount.ts';
import { PREMIUM } from './premium.ts';
import { premiumActive, type Membership } from './trade.ts';
import { currentWarehouse, type WarehouseOwner } from './warehouse.ts';

export { PREMIUM };

export function storageCapacity(player: Membership & WarehouseOwner, now: number): number {
  const capacity = currentWarehouse(player).capacity ?? 0;
  if (!premiumActive(player, now)) return capacity;
  const supporter = (player.supporterUntil ?? 0) > now;
  return capacity + (supporter ? PREMIUM.supporterStorageWeight : PREMIUM.storageWeight);
}

export const premiumEnemyGoldBonus = (player: Membership, amount: number, now: number): number =>
  premiumActive(player, now) && isAmount(amount) ? Math.floor(amount * PREMIUM.enemyGoldPercent) : 0;

/** Adds experience with the player's bonuses and counts it for the week's ranking; returns what was added. */
export function awardSkillXp(
  player: Membership & RankedPlayer & { skills: Skills; buffs?: readonly Buff[] | null },
  skill: SkillName,
  amount: number,
  now: number,
): number {
  if (skill === 'scavenging' || !Number.isFinite(amount) || amount <= 0) return 0;
  const premium = premiumActive(player, now) ? PREMIUM.skillXpPercent : 0;
  const earned = amount * (1 + premium + masteryPotionBonus(player, now));
  player.skills[skill] = Math.round(((player.skills[skill] ?? 0) + earned) * 1e6) / 1e6;
  recordEarnedExp(player, skill, earned, now);
  return earned;
}
