/*
 * Steps a faked clock up to and past the retry time to see when Failures runs a task again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Failures } from './failures.ts';

// Only Date is faked, since attempt waits on a real setTimeout.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: 0 }));
afterEach(() => void vi.useRealTimers());

test('what failed is tried again after three seconds, and forgotten once it has come', async () => {
  const failures = new Failures();
  const tries: number[] = [];
  const attempt = async (now: number, comes: boolean): Promise<void> => {
    vi.setSystemTime(now);
    failures.attempt('a', async () => {
      tries.push(now);
      if (!comes) throw new Error('lost');
    });
    // The timer fires after the promise callbacks, so the key is added or deleted by then.
    await new Promise((settled) => setTimeout(settled));
  };
  await attempt(0, false);
  await attempt(2999, false);
  expect(failures.has('a')).toBe(true);
  await attempt(3000, true);
  expect(failures.has('a')).toBe(false);
  await attempt(3001, true);
  expect(tries).toEqual([0, 3000, 3001]);
});
