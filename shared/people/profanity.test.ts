/*
 * Checks that listed words are found through separators, look-alike characters and repeated
 * letters, while harmless words that contain one stay unchanged.
 */
import { expect, test } from 'vitest';
import { maskProfanity } from './profanity.ts';

test.each([
  ['what the f.u-c k', 'what the xxxxx'],
  ['$h1t happens', 'xxxx happens'],
  ['fuuuuuck', 'xxxxx'],
  ['shiitake cocktail in Scunthorpe', 'shiitake cocktail in Scunthorpe'],
  ['ค ว ย!', 'xxxxx!'],
  ['เปิดหีบแล้วเหี่ยว โหดเหี้ยม', 'เปิดหีบแล้วเหี่ยว โหดเหี้ยม'],
  ['who are you', 'who are you'],
])('%s', (text, masked) => {
  expect(maskProfanity(text)).toBe(masked);
});

test('inside a longer Latin word it counts in names alone', () => {
  expect([maskProfanity('xfuckx'), maskProfanity('xfuckx', { name: true })]).toEqual(['xfuckx', 'xxxxxx']);
});

test('a hostile message takes no longer than another', () => {
  const start = performance.now();
  // These symbols count both as letters and as gaps, and the last text is one long run of a single
  // letter.
  for (const text of ['@!$'.repeat(80), `b${'@$'.repeat(120)}`, 's'.repeat(240)]) maskProfanity(text);
  expect(performance.now() - start).toBeLessThan(1000);
});
