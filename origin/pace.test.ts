/*
 * Simulates slow work by adding its duration to the faked time.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { steadily } from './pace.ts';

afterEach(() => void vi.useRealTimers());

test('ten beats a second, however long each takes; after a standstill others get a turn, and it is not made up for', () => {
  vi.useFakeTimers();
  let worked = 0;
  const now = (): number => performance.now() + worked;
  const start = now();
  const beats: number[] = [];
  const stop = steadily(
    () => {
      beats.push(now() - start);
      worked += beats.length === 4 ? 450 : 30;
    },
    100,
    now,
  );
  vi.advanceTimersByTime(600);
  stop();
  vi.advanceTimersByTime(1000);
  // The fourth beat ends at 750; half its 450 ms exceeds the limit of 200, so the next comes at
  // 950.
  expect(beats).toEqual([0, 100, 200, 300, 950, 1050, 1150]);
});
