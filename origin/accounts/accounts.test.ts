/*
 * Drives sessions of both lengths on a clock that the test sets by hand, to show that use renews
 * them, neglect ends them, and a corrected clock costs nobody theirs.
 */
import { expect, test } from 'vitest';
import { Accounts } from './accounts.ts';

const HOUR = 3_600_000;

test.each([
  { remember: false, hours: 24, cookie: undefined },
  { remember: true, hours: 30 * 24, cookie: 30 * 24 * 3600 },
])('a session that is used goes on, and one left for $hours hours ends', async ({ remember, hours, cookie }) => {
  let now = 0;
  const ended: string[] = [];
  const state = { accounts: {}, sessions: {}, players: {}, city: {} };
  const accounts = new Accounts(
    state,
    ({ username }) => ended.push(username),
    () => now,
  );
  (await accounts.register('mali', 'secret-1', 'home'))();
  const { token } = (await accounts.login('mali', 'secret-1', 'home', remember))();
  // Registering and signing in each call ended through close, so those two entries are dropped
  // before the real count starts.
  ended.length = 0;

  for (let evening = 1; evening <= 5; evening += 1) {
    // Five rounds of 23 hours make 115, far past the first end of a 24-hour session.
    now += (hours - 1) * HOUR;
    expect(accounts.carryOn(token)).toBe(cookie);
    accounts.expire();
  }
  expect(accounts.session(token)).toBeDefined();
  // The machine's clock is set wrong by over a year, then right again.
  for (const by of [9000 * HOUR, -9000 * HOUR]) {
    now += by;
    accounts.jump(by);
    expect(accounts.session(token)).toBeDefined();
  }
  expect(ended).toEqual([]);
  now += hours * HOUR;
  accounts.expire();
  expect(() => accounts.demand(token)).toThrow('คุณออกจากระบบแล้ว');
  expect(ended).toEqual(['mali']);
});
