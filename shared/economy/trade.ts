/*
 * Works out what a trade costs and who may trade what. Membership is read against a time passed
 * in, giving a tax rate in basis points, which is the unit tradeTax divides by, and the premium
 * trades left for the Thai day. Both the rate and the allowance hang on premiumActive, so a
 * payment hold ends the discount and the allowance together. Nothing here stores state or changes
 * its arguments: the caller keeps the returned remainder and passes it to the next call.
 */
import { own } from '../kit/own.ts';
import type { Equipment, ItemDefinition, ItemUnit } from '../types/item.ts';
import type { TradeRules } from '../types/trade.ts';
import { isAmount } from './amount.ts';
import { nextThaiMidnight, thaiDate } from './thai-day.ts';

export const TRADE_RULES = Object.freeze<TradeRules>({
  range: 2.4,
  reviewDelay: 5000,
  inviteTimeout: 30_000,
  sessionTimeout: 180_000,
  inviteCooldown: 5000,
  maxItems: 100,
  maxCoins: 1_000_000_000,
  taxBps: 1000,
  premiumTradesPerDay: 0,
  premiumTaxBps: 500,
  supporterTaxBps: 300,
});

/** The map on which players trade with each other. */
export const TRADING_HALL = 'headquarters-inside';

export interface Membership {
  paymentHold?: unknown;
  premiumUntil?: number | null;
  supporterUntil?: number | null;
}

/**
 * Missing, null, fractional or text times fail the integer check and count as expired. The end is
 * exclusive: until equal to now is over.
 */
const isLater = (until: unknown, now: number): boolean => Number.isSafeInteger(until) && (until as number) > now;

export const premiumActive = (player: Membership, now: number): boolean =>
  !player.paymentHold && isLater(player.premiumUntil, now);

/**
 * Membership can only lower the rate, as each step takes the smaller value: rules with a taxBps of
 * 200 give 200 to everybody. Supporter time counts only while premium is active. The defaults give
 * 1000, 500 or 300.
 */
export function salesTaxBps(player: Membership, now: number, rules?: Partial<TradeRules> | null): number {
  const { taxBps = TRADE_RULES.taxBps, premiumTaxBps = 500, supporterTaxBps = 300 } = rules ?? TRADE_RULES;
  if (!premiumActive(player, now)) return taxBps;
  const premium = Math.min(taxBps, premiumTaxBps);
  return isLater(player.supporterUntil, now) ? Math.min(premium, supporterTaxBps) : premium;
}

/**
 * Returns the tax and its fraction of a coin, which is carried to the next sale, so that splitting a payment saves
 * nothing. Multiplying whole blocks of 10,000 apart keeps large amounts exact.
 */
export function tradeTax(
  gross: number,
  bps: number,
  remainder?: number | null,
): { fee: number; net: number; remainder: number } {
  const carried = remainder ?? 0;
  // The carried fraction passes through, so an untaxed sale in between doesn't lose it.
  if (!bps || !gross) return { fee: 0, net: gross, remainder: carried };
  // For 12,345 at 500 bps with nothing carried, rest is 2345 × 500 = 1,172,500; the fee is 500 +
  // 117 = 617, and 2500 is carried.
  const rest = (gross % 10_000) * bps + carried;
  const fee = Math.floor(gross / 10_000) * bps + Math.floor(rest / 10_000);
  return { fee, net: gross - fee, remainder: rest % 10_000 };
}

export interface TradeAllowance {
  day: string;
  limit: number;
  used: number;
  remaining: number;
  resetsAt: number;
}

export function premiumTradeAllowance(
  player: Membership & { premiumTradeUsage?: { day?: unknown; used?: unknown } | null },
  now: number,
  rules?: Partial<TradeRules> | null,
): TradeAllowance {
  const limit = rules?.premiumTradesPerDay ?? TRADE_RULES.premiumTradesPerDay;
  const day = thaiDate(now).toISOString().slice(0, 10);
  const used = tradesUsed(player.premiumTradeUsage, day, limit);
  const remaining = premiumActive(player, now) ? Math.max(0, limit - used) : 0;
  return { day, limit, used, remaining, resetsAt: nextThaiMidnight(now) };
}

/** A damaged record counts as used up, so that it can't give free trades. */
function tradesUsed(usage: { day?: unknown; used?: unknown } | null | undefined, today: string, limit: number): number {
  if (!usage) return 0;
  if (usage.day === today) return isAmount(usage.used) ? Math.min(usage.used, limit) : limit;
  // Days in this form sort as text in date order. A future day isn't past, so it counts as used
  // up.
  const past = typeof usage.day === 'string' && /^\d{4}-\d{2}-\d{2}$/.test(usage.day) && usage.day < today;
  return past ? 0 : limit;
}

/** Whether a unit may be given to anybody else. */
export function tradableItem(
  item: Partial<ItemUnit> & { type: string },
  equipment: Equipment | null | undefined,
  definitions: Readonly<Record<string, ItemDefinition>>,
): boolean {
  const definition = own(definitions, item.type);
  if (!definition || definition.kind === 'quest' || definition.kind === 'currency' || item.type === 'cash')
    return false;
  if (item.questOwner || item.bound || item.boundTo || item.soulbound) return false;
  if (item.tradable === false || definition.tradable === false) return false;
  return !Object.values(equipment ?? {}).some((worn) => worn === item.id);
}
