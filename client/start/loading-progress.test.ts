/*
 * Tests the tracker against a hand-driven clock. `pass` moves the time on and runs the timers that
 * are due, and `drawn` collects every snapshot that the tracker renders, so the tests can tell
 * both what was drawn and how often.
 */
import { beforeEach, expect, test } from 'vitest';
import { LoadingProgress, type LoadingSnapshot } from './loading-progress.ts';

let clock: number;
let timers: { run: () => void; at: number }[];
let drawn: LoadingSnapshot[];
let progress: LoadingProgress;

const pass = (ms: number): void => {
  clock += ms;
  // The list is emptied first, so timers that aren't due, or that a run adds, wait for a later
  // pass.
  for (const timer of timers.splice(0)) (timer.at <= clock ? timer.run : () => timers.push(timer))();
};
const record = (path: string, startTime: number, size: number, transferSize = size) => ({
  name: `http://localhost/assets/${path}`,
  startTime,
  transferSize,
  encodedBodySize: size,
  decodedBodySize: size,
});

beforeEach(() => {
  clock = 1000;
  timers = [];
  drawn = [];
  progress = new LoadingProgress({
    now: () => clock,
    render: (snapshot) => drawn.push(snapshot),
    schedule: (run, ms) => timers.push({ run, at: clock + ms }),
    cancel: () => timers.splice(0),
  });
});

test('counts jobs once, stays below 100 until the end, and draws bursts as one', () => {
  progress.begin();
  for (const key of ['a', 'b', 'a']) progress.queue(key);
  pass(100);
  for (const key of ['a', 'b', 'c']) progress.complete(key);
  pass(100);
  // The three calls to `queue` share one draw at 1100. `c` was never queued, so the total stays 2,
  // and 2 of 2 is held at 99 until `finish`.
  expect(drawn.map(({ completed, total, percent }) => [completed, total, percent])).toEqual([
    [0, 0, 0],
    [0, 2, 0],
    [2, 2, 99],
  ]);
  progress.finish();
  expect(drawn.at(-1)).toMatchObject({ percent: 100, done: true, message: 'พร้อมแล้ว' });
  progress.stage('late');
  expect(drawn).toHaveLength(4);
});

test('a file met before counts at once; bytes of earlier runs do not', () => {
  // It started at 500, before the run began at 1000, so only its size is noted.
  progress.resource(record('cat.png', 500, 300));
  progress.begin();
  progress.queue('/assets/cat.png');
  progress.resource(record('dog.png', 1100, 200));
  progress.resource(record('fox.png', 1100, 100, 0));
  progress.resource({ ...record('x', 1100, 900), name: 'http://localhost/app.js' });
  // 300 + 200 + 100 bytes make 600. No time has passed, so the speed is 200 bytes over the minimum
  // of 0.25 seconds.
  expect(progress.snapshot()).toMatchObject({ bytes: 600, network: 200, cached: 2, speed: 800 });
});

test.each([
  [new Error('x'.repeat(500)), 'x'.repeat(400)],
  [undefined, 'ไม่ทราบสาเหตุ'],
  ['text', 'text'],
])('a failure says why', (error, detail) => {
  progress.begin();
  progress.fail(error);
  expect(drawn.at(-1)).toMatchObject({ detail, error: detail, message: 'โหลดไม่สำเร็จ', done: false });
});
