import { expect, test } from 'vitest';
import { rememberUnanswered } from './unanswered.ts';

test('a request that never gets an answer is a new one a minute after the first attempt', () => {
  let now = 0;
  const attempt = rememberUnanswered(() => now);
  const ids = [0, 30_000, 59_000, 61_000, 90_000].map((at) => {
    now = at;
    const { id, lost } = attempt('the same');
    now += 4000;
    lost();
    return id;
  });
  expect(ids.map((id) => ids.indexOf(id))).toEqual([0, 0, 0, 3, 3]);
});
