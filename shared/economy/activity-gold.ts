import { isAmount } from './amount.ts';

/** `activityGold` is what is left of a second, bound purse; it is paid out first and then joins the ordinary gold. */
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

/** Gold of every origin is one kind now, so nothing that it bought stays with its owner. */
export const bindActivityItem = <Unit>(unit: Unit): Unit => unit;

export const activityBound = (_unit?: unknown): boolean => false;
