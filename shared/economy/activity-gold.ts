import { isAmount } from './amount.ts';

/** `activityGold` is left from an older second purse; it is spent first, then merged with the ordinary gold. */
export interface Purse {
  coins?: number | null;
  activityGold?: number | null;
}

export interface GoldPayment {
  activity: number;
  coins: number;
  remainingCoins: number;
}

export const activityGold = (player: Purse): number => (isAmount(player.activityGold) ? player.activityGold : 0);

export function spendableGold(player: Purse): number {
  if (!isAmount(player.coins)) return 0;
  const gold = player.coins + activityGold(player);
  return isAmount(gold) ? gold : 0;
}

export function goldPayment(player: Purse, cost: number): GoldPayment | undefined {
  const gold = spendableGold(player);
  if (!isAmount(cost) || cost > gold) return undefined;
  const activity = Math.min(activityGold(player), cost);
  return { activity, coins: cost - activity, remainingCoins: gold - cost };
}

export function spendGold(player: Purse, cost: number): void {
  const payment = goldPayment(player, cost);
  if (!payment) throw new Error('Invalid NPC payment');
  player.activityGold = 0;
  player.coins = payment.remainingCoins;
}

/** Things bought with activity gold are no longer bound, as all gold is the same now. */
export const bindActivityItem = <Unit>(unit: Unit): Unit => unit;

export const activityBound = (_unit?: unknown): boolean => false;
