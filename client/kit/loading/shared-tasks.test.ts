import { expect, test } from 'vitest';
import { doneOnce, joinRunning } from './shared-tasks.ts';

test.each([
  ['done once, a thing stays done', doneOnce, 1],
  ['a running task is joined, a finished one starts anew', joinRunning, 2],
])('%s; a failed one is always tried again', async (_, share, starts) => {
  const tasks = new Map<string, Promise<number>>();
  let count = 0;
  const start = async (): Promise<number> => ++count;
  const first = [share(tasks, 'a', start), share(tasks, 'a', start)];
  expect(await Promise.all(first)).toEqual([1, 1]);
  expect(await share(tasks, 'a', start)).toBe(starts);

  await expect(share(tasks, 'b', () => Promise.reject(new Error('lost')))).rejects.toThrow('lost');
  expect(await share(tasks, 'b', async () => 7)).toBe(7);
});
