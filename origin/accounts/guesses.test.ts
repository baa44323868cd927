/*
 * Measures the waits that wrong passwords earn, on a clock set by hand and with the seconds read
 * out of the refusal's message, then checks which address a request's passwords are counted under.
 */
import { expect, test } from 'vitest';
import { addressOf } from '../http/exchange.ts';
import { Guesses } from './guesses.ts';

const MINUTE = 60_000;

test('each wrong password after the fifth makes whoever typed it wait, twice as long each time, and nobody else', () => {
  let now = 0;
  const guesses = new Guesses(() => now);
  const waits = (username = 'mali', address = 'café'): number => {
    try {
      guesses.begin(username, address);
      return 0;
    } catch (error) {
      return Number(/\d+/.exec((error as Error).message)![0]);
    }
  };
  const tries = Array.from({ length: 60 }, () => waits());
  // Tries 0 to 4 pass; the other 55 are all told one second, because a refused try isn't counted.
  expect([tries.indexOf(1), new Set(tries.slice(5))]).toEqual([5, new Set([1])]);
  const seconds: number[] = [];
  while (seconds.at(-1) !== 60) {
    // Waits out the refusal, lets one more wrong try through, and reads the doubled wait from the
    // next: 2 seconds after the sixth.
    now += 1000 * waits();
    waits();
    seconds.push(waits('MALI'));
  }
  expect(seconds).toEqual([2, 4, 8, 16, 32, 60]);
  expect([waits('mali', 'home'), waits('kong')]).toEqual([0, 0]);

  now += MINUTE;
  guesses.begin('mali', 'café')();
  expect([1, 2, 3, 4, 5].map(() => waits())).toEqual([0, 0, 0, 0, 0]);
  expect(waits()).toBe(1);
  now += 31 * MINUTE;
  for (let i = 0; i < 12_000; i += 1) waits(`user${i}`);
  // The oldest entries go first once there are more than 10,000.
  expect(guesses['tries'].size).toBe(10_000);
});

test.each([
  ['a browser on this machine', { host: 'localhost:8140' }, '127.0.0.1'],
  ['a proxy that says for whom', { host: 'vesperun.example', 'x-forwarded-for': '10.0.0.1' }, '10.0.0.1'],
  ['a proxy that doesn’t', { host: 'vesperun.example' }, ''],
])('passwords come from %s', (_, headers, address) => {
  const request = { socket: { remoteAddress: '127.0.0.1' }, headers } as never;
  expect(addressOf({ request })).toBe(address);
  const guesses = new Guesses(() => 0);
  const guess = (): unknown => Array.from({ length: 6 }, () => guesses.begin('mali', address));
  if (address) expect(guess).toThrow();
  else expect(guess).not.toThrow();
});
