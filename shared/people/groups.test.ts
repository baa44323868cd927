/*
 * Checks the rules of groups at their edges: levels, passive bonuses, shared storage and the
 * monthly banner ticket. The functions get plain records and explicit times, so no test depends on
 * another or on the clock.
 */
import { expect, test } from 'vitest';
import { groupAppearanceAllowance } from './group-appearance.ts';
import { groupBonuses, groupProgression, passiveRank } from './group-progression.ts';
import { groupStorageSlots, groupStorageUpgrade } from './group-storage.ts';

test('a group admits more members as it grows', () => {
  // One point short of the 100,000 for level 2; capacity is the level plus 3.
  expect(groupProgression(99_999)).toMatchObject({ level: 1, capacity: 4, remaining: 1 });
  expect(groupProgression(100_000)).toMatchObject({ level: 2, xp: 0, nextXp: 300_000 });
  // The total is cut to the last threshold, and with no next level the progress fields are 0.
  expect(groupProgression(5_000_000)).toEqual({
    total: 3_000_000,
    level: 5,
    max: true,
    capacity: 8,
    xp: 0,
    nextXp: 0,
    remaining: 0,
  });
  expect(groupProgression('x').level).toBe(1);
});

test('no passive outgrows its group', () => {
  // This xp means level 2, so hunter 4 counts as 2 and gives 2 × 0.01. Medic 1.9 is truncated to
  // 1, and -3 is raised to 0.
  const group = { xp: 100_000, passives: { hunter: 4, medic: 1.9, vitality: -3 } };
  expect(groupBonuses(group)).toEqual({ vitality: 0, hunter: 0.02, endurance: 0, supplies: 0, medic: 0.02 });
  expect(passiveRank(group, 'constructor')).toBe(0);
  expect(Object.values(groupBonuses())).toEqual([0, 0, 0, 0, 0]);
});

test('shared storage packs ten of a kind into a slot', () => {
  const bandages = Array.from({ length: 11 }, (_, i) => ({ id: `b${i}`, type: 'bandage' }));
  expect(groupStorageSlots([...bandages, { id: 'k', type: 'crowbar' }])).toBe(3);
});

// With 2 earned slots the tier is 2 / 2 + 1 = 2, which costs 50,000 × 2² coins and needs group
// level 2. Odd, negative or already full bonuses get no quote.
test.each([
  [0, 2, { tier: 1, slots: 5, level: 2, released: true, available: true, coins: 50_000, scrap: 100 }],
  [2, 1, { tier: 2, slots: 7, level: 2, released: true, available: false, coins: 200_000, scrap: 150 }],
  [18, 5, { tier: 10, slots: 23, level: 6, released: false, available: false, coins: 5_000_000, scrap: 500 }],
  [3, 5, undefined],
  [200, 5, undefined],
  [-2, 5, undefined],
])('the expansion after %s earned slots, group level %s', (earned, level, quote) => {
  expect(groupStorageUpgrade(earned, level)).toEqual(quote);
});

test('the banner ticket comes back with the month of Bangkok', () => {
  // Bangkok is seven hours ahead of UTC, so this is its midnight.
  const newYear = Date.UTC(2025, 11, 31, 17);
  const player = { groupAppearanceMonth: '2025-12' };
  expect(groupAppearanceAllowance(player, newYear - 1)).toEqual({ month: '2025-12', remaining: 0, resetAt: newYear });
  expect(groupAppearanceAllowance(player, newYear)).toMatchObject({ month: '2026-1', remaining: 1 });
});
