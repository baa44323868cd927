/*
 * Drives the city's clock with a machine clock set by hand.
 */
import { expect, test } from 'vitest';
import { onward } from './onward.ts';

test('the city goes on when the clock of its machine is set back, also over a restart, until both agree again', () => {
  let machine = 1_000_000;
  let city = onward(undefined, () => machine);
  expect(city()).toBe(1_000_000);
  machine -= 10_000;
  expect(city()).toBe(1_000_000);
  machine += 1000;
  // While the city is ahead, 1000 ms of the machine count as 990.
  expect(city()).toBe(1_000_990);

  machine -= 10_000;
  city = onward(city(), () => machine);
  machine += 1000;
  // The restart keeps 1,000,990, and another 990 follow.
  expect(city()).toBe(1_001_980);
  machine += 10_000_000;
  expect(city()).toBe(machine);
});
