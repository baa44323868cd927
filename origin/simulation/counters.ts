import { thaiDate, thaiDay } from '../../shared/economy/thai-day.ts';
import { nameChangeAllowance } from '../../shared/people/name-change.ts';
import { expWeek, type RankedPlayer } from '../../shared/progress/exp-ranking.ts';
import type { ActivityRanking } from '../../shared/progress/ranking-activity.ts';
import { careerOf } from './careers/career.ts';
import type { Player, Self } from './game.ts';

/**
 * Daily, weekly and monthly counters start again with each new period. When the clock was wrong for a while and is set
 * right, the counters from before are restored.
 */

type Fields = Record<string, unknown>;

/** The counters as they stood when the city's time jumped to another day. */
export interface KeptCounters {
  counters: Fields[];
}

const KEPT = 3;

/** The rankings keep their counters there, too. */
type Ranked = Self & RankedPlayer & { activityRanking?: ActivityRanking };

type Counters = readonly [holder: (player: Player) => object, names: readonly string[]];

const countersOf = <Holder extends object>(
  holder: (player: Player) => Holder,
  ...names: readonly (keyof Holder & string)[]
): Counters => [holder, names];

const HOLDERS: readonly Counters[] = [
  countersOf(
    ({ self }): Ranked => self,
    'energyDaily',
    'pharmacyDaily',
    'workshopSupplierDaily',
    'garageBatteryDaily',
    'cashShopDaily',
    'sakuraExchangeDaily',
    'groupAppearanceMonth',
    'nameChangeMonth',
    'expRanking',
    'activityRanking',
  ),
  countersOf(careerOf, 'loginRewards', 'dailyLoginRewards', 'fishOrders'),
  countersOf((player) => player, 'fortune', 'onlineTime'),
];

/**
 * Every counter that counts the day, week or month to which the time jumps goes on. For the others the last one kept
 * from that period takes its place; without any they start again by themselves.
 */
export function turnCounters(player: Player, from: number, to: number): void {
  if (thaiDay(from) === thaiDay(to)) return;
  const { kept = [] } = player;
  const now = structuredClone({ counters: HOLDERS.map(([holder, names]) => pick(holder(player) as Fields, names)) });
  const periods = periodsAt(to);
  const isCurrent = (counter: unknown): boolean => periods.has(periodOf(counter));
  HOLDERS.forEach(([holder, names], i) => {
    const record = holder(player) as Fields;
    for (const name of names) {
      const before = kept.map(({ counters }) => counters[i]?.[name]).findLast(isCurrent);
      if (before && !isCurrent(record[name])) record[name] = goOn(structuredClone(before), record[name]);
      if (isWeekly(record[name])) record[name] = notAhead(record[name], to);
    }
  });
  player.kept = [...kept, now].slice(-KEPT);
}

/** The day, week and month of a moment, in all the ways in which counters name them. */
function periodsAt(now: number): ReadonlySet<unknown> {
  const date = thaiDate(now).toISOString();
  const { month } = nameChangeAllowance(undefined, now);
  return new Set([thaiDay(now), date.slice(0, 10), expWeek(now).start, date.slice(0, 7), month]);
}

/** What a counter counts: a record names it, and a ticket of the month is nothing but the month. */
function periodOf(counter: unknown): unknown {
  if (typeof counter !== 'object' || counter === null) return counter;
  const { day, weekStart, month } = counter as Fields;
  return day ?? weekStart ?? month;
}

interface Weekly {
  startedAt?: number;
  weekStart: number;
}

const isWeekly = (counter: unknown): counter is Weekly =>
  typeof counter === 'object' && counter !== null && 'weekStart' in counter;

/** Totals of the rankings never start again: they are kept from the latest record. */
function goOn(before: unknown, latest: unknown): unknown {
  if (!isWeekly(latest)) return before;
  return isWeekly(before) ? { ...before, ...pick(latest as never, ['total', 'totals']) } : latest;
}

/** Moves a week that lies in the future to the present one, or nothing would count until it comes. */
function notAhead(counter: Weekly, now: number): Weekly {
  const { start } = expWeek(now);
  const { startedAt, weekStart } = counter;
  const begun = startedAt === undefined ? counter : { ...counter, startedAt: Math.min(startedAt, now) };
  if (weekStart <= start) return begun;
  return { ...begun, weekStart: start, ...('week' in counter ? { week: 0 } : { earned: {} }) };
}

const pick = (record: Fields, names: readonly string[]): Fields =>
  Object.fromEntries(names.filter((name) => record[name] !== undefined).map((name) => [name, record[name]]));
