/*
 * Keeps all-time and weekly amounts of ranked activities in the player's `activityRanking`.
 * Recording validates the input and the old record, builds cleaned copies, and replaces the record
 * only at the end, so a refused call changes nothing. Readers clean the single amount they return
 * and never write.
 */
import { isAmount } from '../economy/amount.ts';
import { own } from '../kit/own.ts';
import { expWeek } from './exp-ranking.ts';
import { CAREER_RANKING_ROLES, RANKING_ACTIVITY_KEYS } from './ranking-categories.ts';

type Amounts = Record<string, number>;

export interface ActivityRanking {
  version: 1;
  startedAt: number;
  weekStart: number;
  totals: Amounts;
  earned: Amounts;
  startedAtByKey: Amounts;
}

const MOST = Number.MAX_SAFE_INTEGER;

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const isActivity = (key: unknown): key is string => RANKING_ACTIVITY_KEYS.includes(key as string);
const isCareer = (key: string): boolean => Object.hasOwn(CAREER_RANKING_ROLES, key);

/** Reads a saved amount. Only career experience may have fractions. */
function stored(amounts: unknown, key: string): number {
  const value = isRecord(amounts) ? own(amounts, key) : 0;
  // Other activities are not clamped: a value that fails `isAmount` counts as zero.
  if (!isCareer(key)) return isAmount(value) ? value : 0;
  return Number.isFinite(value) ? Math.min(MOST, Math.max(0, value as number)) : 0;
}

/** Multiplies only the fraction: a large amount times a million would lose digits. */
function toMillionths(value: number): number {
  const whole = Math.floor(value);
  return Math.min(MOST, whole + Math.round((value - whole) * 1e6) / 1e6);
}

function add(key: string, balance: number, amount: number): number {
  // Compares before adding, so that the sum stops at the largest safe integer instead of losing
  // precision beyond it.
  const sum = amount >= MOST - balance ? MOST : balance + amount;
  return isCareer(key) ? toMillionths(sum) : sum;
}

const clean = (amounts: unknown): Amounts =>
  Object.fromEntries(
    RANKING_ACTIVITY_KEYS.map((key): [string, number] => [key, stored(amounts, key)]).filter(([, value]) => value > 0),
  );

/**
 * The stored week must be exactly the start that `expWeek` computes; any other moment within the
 * week makes the record unsound.
 */
const isSound = (record: Record<string, unknown>): boolean =>
  record.version === 1 &&
  Number.isFinite(record.startedAt) &&
  Number.isFinite(record.weekStart) &&
  expWeek(record.weekStart as number).start === record.weekStart;

/**
 * Counts an activity and returns the amount counted. A damaged record is left unchanged, so that somebody can examine
 * it.
 */
export function recordRankingActivity(player: unknown, key: string, amount: number, now: number): number {
  const week = expWeek(now).start;
  if (!isRecord(player) || !isActivity(key) || !Number.isFinite(week)) return 0;
  if (!Number.isFinite(amount) || amount <= 0 || !(isCareer(key) || isAmount(amount))) return 0;

  const old = player.activityRanking ?? undefined;
  if (old !== undefined && !(isRecord(old) && isSound(old))) return 0;
  const startedAt = (old?.startedAt as number | undefined) ?? now;
  // Refuses a clock that is earlier than the record's start or its week, which would otherwise
  // reopen a finished week.
  if (now < startedAt || (old && week < (old.weekStart as number))) return 0;

  const totals = clean(old?.totals);
  const earned = old?.weekStart === week ? clean(old.earned) : {};
  const balance = totals[key] ?? 0;
  const total = add(key, balance, amount);
  // What the total really gained: with room for only 3 more, an amount of 10 credits 3.
  const credited = isCareer(key) ? toMillionths(total - balance) : total - balance;
  // A full total, or a career amount that rounds to nothing, ends here. The tolerance allows for
  // rounding up to a millionth.
  if (credited <= 0 || credited > amount + 1e-6) return 0;

  const since = isRecord(old?.startedAtByKey) ? old.startedAtByKey : {};
  const startedAtByKey: Amounts = {};
  for (const counted of RANKING_ACTIVITY_KEYS) {
    const at = own(since, counted);
    // Keeps a start time only if it lies between the record's start and now.
    if (Number.isFinite(at) && (at as number) >= startedAt && (at as number) <= now)
      startedAtByKey[counted] = at as number;
  }
  // Set when the activity is first counted, or again if its stored time was dropped above.
  startedAtByKey[key] ??= now;
  totals[key] = total;
  // Adds the credited part, not the requested amount, so the week does not gain more than the
  // total did.
  earned[key] = add(key, earned[key] ?? 0, credited);
  player.activityRanking = {
    version: 1,
    startedAt,
    weekStart: week,
    totals,
    earned,
    startedAtByKey,
  } satisfies ActivityRanking;
  return credited;
}

/**
 * Asks less than `isSound`: a record with damaged times can still be shown, though nothing more is
 * added to it.
 */
function readable(player: unknown, key: string): Record<string, unknown> | undefined {
  const record = isRecord(player) ? player.activityRanking : undefined;
  return isActivity(key) && isRecord(record) && record.version === 1 ? record : undefined;
}

export function rankingActivityValue(player: unknown, key: string, now: number, period = 'all'): number {
  const record = readable(player, key);
  if (!record) return 0;
  if (period === 'all') return stored(record.totals, key);
  // A tally from another week gives 0, as does an unknown period.
  return period === 'weekly' && record.weekStart === expWeek(now).start ? stored(record.earned, key) : 0;
}

export function rankingActivityStartedAt(player: unknown, key: string): number | undefined {
  const since = readable(player, key)?.startedAtByKey;
  const at = isRecord(since) ? own(since, key) : undefined;
  return Number.isFinite(at) ? (at as number) : undefined;
}
