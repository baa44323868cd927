/*
 * Runs askedAhead on a hand-moved clock, with a request counter as the answer to show which
 * request served.
 */
import { expect, test } from 'vitest';
import { askedAhead } from './asked-ahead.ts';

test('what was asked ahead serves once; an old answer or a failure is asked anew', async () => {
  let time = 0;
  let asked = 0;
  let broken = false;
  const question = askedAhead(
    async () => {
      // Counts before the throw, so failed request 5 is followed by answer 6.
      asked += 1;
      if (broken) throw new Error('No connection');
      return asked;
    },
    () => time,
  );
  void question.ahead();
  expect([await question(), await question()]).toEqual([1, 2]);

  void question.ahead();
  time += 60_000;
  expect(await question()).toBe(4);

  broken = true;
  expect(await question.ahead()).toBeUndefined();
  broken = false;
  expect(await question()).toBe(6);
});
