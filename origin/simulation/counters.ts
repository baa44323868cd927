import { thaiDay } from '../../shared/economy/thai-day.ts';
import { expWeek } from '../../shared/progress/exp-ranking.ts';
import { careerOf } from './careers/career.ts';
import type { Player } from './game.ts';

/**
 * Daily, weekly and monthly counters start again with each new period. When the clock was wrong for a while and is set
 * right, the counters from before are restored.
 */

type Fields = Record<string, unknown>;

/** The counters as they stood when the city's time jumped to another day. */
export interface KeptCounters {
  at: number;
  counters: Fields[];
}

const KEPT = 3;

const HOLDERS: readonly (readonly [holder: (player: Player) => object, names: readonly string[]])[] = [
  [
    ({ self }) => self,
    [
      'energyDaily',
      'pharmacyDaily',
      'workshopSupplierDaily',
      'garageBatteryDaily',
      'cashShopDaily',
      'sakuraExchangeDaily',
      'premiumTradeUsage',
      'groupAppearanceMonth',
      'nameChangeMonth',
      'expRanking',
      'activityRanking',
    ],
  ],
  [careerOf, ['loginRewards', 'dailyLoginRewards', 'fishOrders']],
  [(player) => player, ['fortune', 'onlineTime']],
];

export function turnCounters(player: Player, from: number, to: number): void {
  if (thaiDay(from) === thaiDay(to)) return;
  const now = { at: from, counters: HOLDERS.map(([holder, names]) => pick(holder(player) as Fields, names)) };
  const kept = [...(player.kept ?? []), structuredClone(now)];
  const nearest = kept.reduce((best, each) => (Math.abs(each.at - to) < Math.abs(best.at - to) ? each : best));
  const goesOn = nearest.at === from;
  HOLDERS.forEach(([holder, names], i) => {
    const record = holder(player) as Fields;
    for (const name of names) {
      if (!goesOn) record[name] = goOn(structuredClone(nearest.counters[i]![name]), record[name]);
      if (isWeekly(record[name])) record[name] = notAhead(record[name], to);
    }
  });
  player.kept = kept.slice(-KEPT);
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
