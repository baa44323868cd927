/*
 * Tests the calculations behind the statistics: chart geometry, playing time, the restart view and
 * the status ping. Times are passed in as fixed numbers, so apart from one short timeout the
 * results don't depend on the real clock.
 */
import { expect, test } from 'vitest';
import { measureAdminStatusPing } from './admin-status-ping.ts';
import { chartOf } from './charts.ts';
import { summarise } from './play-activity.ts';
import { restartView } from './restart.ts';

const MINUTE = 60_000;

test('a chart breaks where a sample is missing', () => {
  // The first gap is exactly two minutes and stays connected; the second is 1 ms longer and breaks
  // the line. The third and fifth samples are 119,999 ms apart, so only the missing value between
  // them causes the last break.
  const at = [0, 2 * MINUTE, 4 * MINUTE + 1, 5 * MINUTE, 6 * MINUTE];
  const rows = at.map((moment, i) => ({ at: moment, online: 0, cpu: i === 3 ? undefined : 10 * i }));
  const { top, strokes } = chartOf(rows, 'cpu');
  expect(strokes.map((stroke) => stroke.map(({ value }) => value))).toEqual([[0, 10], [20], [40]]);
  expect(top).toBe(40);
  // The latest sample is also the highest, so it sits in the upper right corner of the plot.
  expect(strokes[2]![0]).toMatchObject({ x: 590, y: 20 });
  expect(chartOf(rows, 'online').top).toBe(1);
  expect(chartOf(rows, 'ping')).toMatchObject({ dots: [], strokes: [] });
});

test('hours of play are shared out over the days that were counted', () => {
  // The date within the name shows which record a player's name was taken from.
  const day = (date: string, id: string, ms: number) => ({ day: date, id, name: `${id} ${date}`, ms });
  const activity = {
    today: '2026-10-07',
    // Already the 5th in Bangkok.
    startedAt: Date.parse('2026-10-04T18:00:00Z'),
    days: [
      day('2026-09-30', 'a', 100),
      day('2026-10-05', 'a', 20),
      day('2026-10-05', 'b', 30),
      day('2026-10-07', 'a', 5),
    ],
  };
  // The range begins on 2026-10-01, which leaves out the record of 100 and gives 20 + 30 + 5 = 55.
  const week = summarise(activity, 7);
  expect(week.observed).toEqual(['2026-10-07', '2026-10-06', '2026-10-05']);
  expect(week.players.map(({ id, name, total, today }) => [id, name, total, today])).toEqual([
    ['b', 'b 2026-10-05', 30, 0],
    ['a', 'a 2026-10-07', 25, 5],
  ]);
  expect(week).toMatchObject({ total: 55, visits: 3, today: 1 });
  expect(summarise(activity, 1)).toMatchObject({ total: 5, observed: ['2026-10-07'] });
});

test('only a restart that somebody called for, and that has not begun, can be cancelled', () => {
  // With the time fixed at 1000, a restart at 2001 is 1001 ms away and one at 1000 is due.
  const at = (reason: string, restartAt: number) =>
    restartView({ restart: { restartAt, reason }, enabled: true, time: 0 }, 1000);
  expect(restartView({ enabled: true, time: 0 }, 0)).toMatchObject({ canSchedule: true, canCancel: false });
  expect(at('admin', 2001)).toEqual({ text: 'จะรีสตาร์ตใน 2 วินาที', canSchedule: false, canCancel: true });
  expect(at('admin', 1000)).toEqual({ text: 'กำลังรีสตาร์ต', canSchedule: false, canCancel: false });
  for (const reason of ['daily', 'signal']) expect(at(reason, 9000).canCancel).toBe(false);
});

test('only a proper answer in time counts as a ping', async () => {
  // The clock hands out the start and then the end, so the default gives 117 − 100 = 17. Each call
  // gets a new default array, so using it up doesn't affect the next.
  const ping = (answer: (signal: AbortSignal) => Promise<Response>, times = [100, 117]) =>
    measureAdminStatusPing({
      fetchPing: (_, init) => answer(init!.signal!),
      clock: () => times.shift()!,
      timeoutMs: 20,
    });
  expect(await ping(async () => Response.json({ ok: true }))).toBe(17);
  // A clock that runs backwards gives 0, not −10.
  expect(await ping(async () => Response.json({ ok: true }), [100, 90])).toBe(0);
  expect(await ping(async () => Response.json({ ok: 1 }))).toBeUndefined();
  expect(await ping(async () => Response.json({ ok: true }, { status: 503 }))).toBeUndefined();
  // Never answers and rejects only when the signal aborts, so this case ends through the 20 ms
  // timeout.
  const silence = (signal: AbortSignal): Promise<Response> =>
    new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)));
  expect(await ping(silence)).toBeUndefined();
});
