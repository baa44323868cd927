/*
 * Checks how long a reading lasts, when the next one is on offer, and what a card does to damage,
 * XP and drops. `drew` builds the readings by hand instead of going through a purchase, and the
 * clock is passed in as a number, so no result depends on the real time.
 */
import { expect, test } from 'vitest';
import { ITEMS } from '../items/rules.ts';
import {
  fortuneCard,
  fortuneDamageMultiplier,
  fortuneDay,
  fortuneMaterialEligible,
  fortuneView,
  fortuneXpMultiplier,
} from './fortune.ts';

const HOUR = 3_600_000;
/**
 * Bangkok is seven hours ahead of UTC, so 17 hours after the epoch it is midnight there.
 */
const MIDNIGHT = 17 * HOUR;

const drew = (cardId: string, at = 0) => ({ fortune: { cardId, day: fortuneDay(at), until: at + 24 * HOUR } });

test('a late reading outlives the day that it was bought on', () => {
  // Bought at 23:30 Bangkok time, the card runs until 23:30 the next day, across the reset.
  const player = drew('sun', MIDNIGHT - HOUR / 2);
  expect(fortuneView(player, MIDNIGHT - 1)).toMatchObject({
    activeCard: 'sun',
    available: false,
    nextResetAt: MIDNIGHT,
  });
  expect(fortuneView(player, MIDNIGHT)).toMatchObject({ activeCard: 'sun', available: true });
  expect(fortuneCard(player, player.fortune.until)).toBeUndefined();
  // `toEqual` ignores keys whose value is undefined, so the absent reading and card needn't be
  // listed.
  expect(fortuneView({}, 0)).toEqual({ available: true, nextResetAt: MIDNIGHT });
});

test.each([
  ['sun', 1.03, 1.03, 1, 1],
  ['magician', 1.03, 1, 1, 1],
  ['strength', 1, 1.03, 1, 1],
  ['world', 1, 1, 1.05, 1],
  ['fool', 1, 1, 1, 1.05],
  ['moon', 1, 1, 1, 1],
  ['constructor', 1, 1, 1, 1],
])('%s: shots × %d, blows × %d, boss XP × %d, other XP × %d', (card, ...factors) => {
  const player = drew(card);
  expect([
    fortuneDamageMultiplier(player, undefined, true, 1),
    fortuneDamageMultiplier(player, undefined, false, 1),
    fortuneXpMultiplier(player, { kind: 'brute', bossId: 'marketBoss' }, 1),
    fortuneXpMultiplier(player, { kind: 'brute' }, 1),
  ]).toEqual(factors);
});

test('the Wheel doubles plain unbound materials', () => {
  const doubles = [
    { type: 'scrap' },
    { type: 'scrap', rarity: 'Rare' as const },
    { type: 'scrap', boundTo: 'p1' },
    { type: 'crowbar' },
    { type: 'constructor' },
  ].map((unit) => fortuneMaterialEligible(unit, ITEMS));
  expect(doubles).toEqual([true, false, false, false, false]);
});
