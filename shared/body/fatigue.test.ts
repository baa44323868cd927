/*
 * Checks the fatigue rules, and the sprinting and damage rules next to them, against figures
 * worked out by hand.
 */
import { expect, test } from 'vitest';
import { RULES } from '../items/rules.ts';
import { fatigueDebuff, fatiguePercentLabel, fatigueSpeedMultiplier, walkingFatigueCost } from './fatigue.ts';
import { onFootSpeed, sprintFatigueMultiplier } from './sprint-rules.ts';
import { incomingDamage } from './toughness.ts';

// 5110 XP is level 10, so the cost keeps 0.90 / 0.99 of a beginner's 100, which is 90.909. A drain
// of −0.9 stops at the floor of 0.3 and leaves 30.
test.each([
  [500, 0, 0, 100],
  [500, 5110, 0, 90.909],
  [500, 0, -0.9, 30],
  [-5, 0, 0, 0],
])('%d tiles at %d fitness XP with %d drain cost %d', (tiles, xp, drain, cost) => {
  expect(walkingFatigueCost(tiles, xp, drain)).toBeCloseTo(cost, 2);
});

// 80.001 is a severity of 0.00005, whose loss rounds to 0 and is raised to 0.1; 85 is a severity
// of 0.25, half of which is the 12.5 % shown.
test.each([
  [NaN, 1, undefined],
  [80, 1, undefined],
  [80.001, 0.999975, { name: 'เหนื่อยมาก', effect: 'ความเร็วเดิน / HP สูงสุด −0.1%' }],
  [85, 0.875, { name: 'เหนื่อยมาก', effect: 'ความเร็วเดิน / HP สูงสุด −12.5%' }],
  [100, 0.5, { name: 'เหนื่อยล้าเต็ม 100%', effect: 'ความเร็วเดิน / HP สูงสุด −50%' }],
])('fatigue %d slows to × %d', (fatigue, factor, debuff) => {
  expect(fatigueSpeedMultiplier(fatigue)).toBeCloseTo(factor, 8);
  expect(fatigueDebuff(fatigue)).toEqual(debuff);
});

test('a trace of fatigue is never shown as none', () => {
  expect([0, 0.04, 0.46, 0.96, 1.4, 100].map(fatiguePercentLabel)).toEqual([
    '0%',
    '0.1%',
    '0.5%',
    '1.0%',
    '1%',
    '100%',
  ]);
});

test('sprinting costs 1.4 times the fatigue of a second’s walk, and who rests does not sprint', () => {
  const runner = { sprinting: true };
  // A sprinter pays 1.4 × 2.5 / 4 = 0.875 per tile but covers 4 / 2.5 times the tiles, which gives
  // 1.4 again.
  expect((sprintFatigueMultiplier(runner) * onFootSpeed(runner)) / RULES.speed).toBeCloseTo(1.4);
  // `held` is spread last, so its `sprinting: false` wins; the empty `resting` object holds the
  // runner back because any object is truthy.
  for (const held of [{ resting: {} }, { vehicle: { active: true } }, { introQuestLock: true }, { sprinting: false }])
    expect([onFootSpeed({ ...runner, ...held }), sprintFatigueMultiplier({ ...runner, ...held })]).toEqual([2.5, 1]);
});

test.each([
  [10, { defense: 12 }, 1],
  [20, { defense: 5, toughnessDamageReduction: 0.09 }, 13.65],
  [1.5, { toughnessDamageReduction: 0.19 }, 1.215],
])('a hit of %d on %j takes %d', (attack, stats, damage) => {
  expect(incomingDamage(attack, stats)).toBe(damage);
});
