import { expect, test } from 'vitest';
import { topupReward, topupRewardLabel } from './monthly-topup.ts';

const bangkok = (time: string): number => Date.parse(`${time}+07:00`);
const october = bangkok('2026-10-12T12:00');

test('a quantity is made up of packs, the largest first, and only their diamonds earn a bonus', () => {
  expect(topupReward(500, october)).toMatchObject({ bonusDiamonds: 50, percent: 10, unbonusedDiamonds: 0 });
  expect(topupReward(1850, october)).toEqual({
    bonusDiamonds: 150 + 50 + 24,
    percent: 12,
    potions: 7,
    wards: 4,
    packs: [1000, 500, 300].map((quantity) => ({ quantity, count: 1 })),
    unbonusedDiamonds: 50,
  });
  expect(topupRewardLabel(100, october)).toBe('โบนัส 5 เพชร');
});

test.each([
  ['2026-10-01T00:00', 100, true],
  ['2026-10-31T23:59', 100, true],
  ['2026-09-30T23:59', 100, false],
  ['2026-11-01T00:00', 100, false],
  ['2026-10-12T12:00', 99, false],
  ['2026-10-12T12:00', NaN, false],
])('at %s in Bangkok %d diamonds bring something: %s', (time, quantity, given) => {
  expect(topupReward(quantity, bangkok(time)) !== undefined).toBe(given);
});
