/*
 * Checks the odds, the draw and the mastery levels through the exports of fishing.ts. One species
 * stands for its group, since a group's species share one chance.
 */
import { expect, test } from 'vitest';
import { FISH_TYPES, fishChance, fishingProgression, fishingSpeed, rollFishType } from './fishing.ts';

// 5110 XP is level 10 with a rare bonus of 0.1: the rare group gets 5 × 1.1 = 5.5, or 0.55 a
// species, and easy shrinks to 7 × 94.5 / 95 = 6.9632.
test.each([
  [{}, [7, 2.5, 0.5]],
  [{ useBait: false }, [10, 0, 0]],
  [{ fishingXp: 5110 }, [6.9632, 2.4868, 0.55]],
  [{ premium: true }, [6.9632, 2.4868, 0.55]],
  [{ fishingXp: 240_000, premium: true }, [6.8854, 2.4591, 0.6556]],
])('with %j the groups bite at %j percent', (options, chances) => {
  ['pondMinnow', 'pondKoi', 'pondArapaima'].forEach((id, i) =>
    expect(fishChance(id, options)).toBeCloseTo(chances[i]!, 4),
  );
  expect(FISH_TYPES.reduce((sum, id) => sum + fishChance(id, options), 0)).toBeCloseTo(100, 9);
});

test('any roll lands a fish', () => {
  // Rolls outside the range are clamped, and NaN counts as 0.
  expect([0, 0.9999, 1, -1, NaN].map((roll) => rollFishType(roll))).toEqual([
    'pondMinnow',
    'pondRoyalBetta',
    'pondRoyalBetta',
    'pondMinnow',
    'pondMinnow',
  ]);
  expect(rollFishType(0.99, { useBait: false })).toBe('pondWhiteMinnow');
  expect(fishChance('toString')).toBe(0);
});

test('mastery', () => {
  expect(fishingProgression(-5)).toEqual({ level: 1, total: 0, rareBonus: 0, xp: 0, nextXp: 10 });
  expect(fishingProgression(5110)).toMatchObject({ level: 10, rareBonus: 0.1, nextXp: 2890 });
  expect(fishingProgression(300_000)).toMatchObject({ level: 20, xp: 0, nextXp: 0 });
  expect(fishingSpeed(5110, true)).toBeCloseTo(2.2, 9);
});
