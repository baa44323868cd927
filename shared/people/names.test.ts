/*
 * Checks which player names are kept and in what form, when the monthly name ticket returns, and
 * which client a user agent stands for.
 */
import { expect, test } from 'vitest';
import { clientPlatformFromUserAgent } from './client-platform.ts';
import { nameChangeAllowance, normalizedPlayerName } from './name-change.ts';

// Length is counted after NFC, so twelve decomposed é still fit, while thirteen plain letters
// don't.
test.each([
  ['  ลุงมั่น_99 ', 'ลุงมั่น_99'],
  ['é'.repeat(12).normalize('NFD'), 'é'.repeat(12)],
  ['abcdefghijklm', undefined],
  ['...', undefined],
  ['<b>', undefined],
  ['🙂ok', undefined],
  [12, undefined],
  // A masked name must not become longer than allowed.
  ['หีหีหีหีหีหี', 'xx'.repeat(6)],
  ['Som   Chai', 'Som Chai'],
  ['MrFuckface', 'Mrxxxxface'],
  ['Dickinson', 'Dickinson'],
  // Nobody takes another player's name with a letter that isn't drawn, or a name of nothing.
  ['Good\u3164', undefined],
  ['Good\u{e0100}', undefined],
  ['\u115f', undefined],
  ['น้ำผึ้งหวานๆ', 'น้ำผึ้งหวานๆ'],
])('the name %s is kept as %s', (value, name) => {
  expect(normalizedPlayerName(value)).toBe(name);
});

test('half a megabyte of marks is no name, and takes no time', () => {
  // These 250,000 characters exceed LONGEST_TYPED_NAME, so the name is refused before the slow
  // normalisation starts.
  expect(normalizedPlayerName('\u0f74\u0301'.repeat(125_000))).toBeUndefined();
});

test('the ticket of a month ends at midnight in Bangkok', () => {
  // Months count from 0: this is 31 October 17:00 UTC, already 1 November in Bangkok.
  const now = Date.UTC(2026, 9, 31, 17);
  const resetAt = Date.UTC(2026, 10, 30, 17);
  expect(nameChangeAllowance({ nameChangeMonth: '2026-10' }, now)).toEqual({ month: '2026-11', remaining: 1, resetAt });
  expect(nameChangeAllowance({ nameChangeMonth: '2026-10' }, now - 1).remaining).toBe(0);
  // In December, month 12 rolls over to January of the next year.
  expect(nameChangeAllowance({}, Date.UTC(2026, 11, 31)).resetAt).toBe(Date.UTC(2026, 11, 31, 17));
});

// Case is ignored, but the version needs three numbers. The older name counts only beside
// VesperunRuntime, and text after 2048 characters is cut off.
test.each([
  ['Mozilla/5.0 vesperunpc/0.7.4 Safari', 'pc'],
  ['VesperunPC/0.7', 'browser'],
  ['Vesperun/0.4.9 Mozilla/5.0', 'browser'],
  ['Vesperun-PC/0.4.9 VesperunRuntime/1', 'pc'],
  ['x VesperunAndroid/1.0.0', 'android'],
  ['ZuravadizOZ/1.0.0', 'ios'],
  [`${' '.repeat(2048)}VesperunPC/0.7.4`, 'browser'],
  [undefined, 'browser'],
])('%s is the client %s', (agent, platform) => {
  expect(clientPlatformFromUserAgent(agent)).toBe(platform);
});
