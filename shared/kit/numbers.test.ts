/*
 * Compares grouped with toLocaleString('th-TH'), for numbers it groups itself and for fallbacks.
 */
import { expect, test } from 'vitest';
import { grouped } from './numbers.ts';

test.each([0, 7, 999, 1000, 551_500, -12_345.6, 3.402, 1234.5, 0.1 + 0.2, 2 / 3, 1e15, 1e21])(
  '%d reads as a Thai page writes it',
  (value) => expect(grouped(value)).toBe(value.toLocaleString('th-TH')),
);
