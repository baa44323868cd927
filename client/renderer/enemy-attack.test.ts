import { expect, test } from 'vitest';
import { enemyAttackPose } from './enemy-attack.ts';

const action = { type: 'attack', at: 1000, strikeAt: 1600, until: 2600 };

test.each([
  ['the start', 1000, { preparing: true, progress: 0, x: -0 }],
  ['the end of the wind-up', 1599.999, { preparing: true, progress: 1, x: -6 }],
  ['a third after the blow', 1900, { preparing: false, recovery: 0.3, x: 12.6 }],
])('the body at %s', (_name, now, pose) => {
  const actual = enemyAttackPose(action, now, 'east')!;
  for (const [key, value] of Object.entries(pose))
    if (typeof value === 'number') expect(actual[key as 'x']).toBeCloseTo(value, 3);
    else expect(actual[key as 'x']).toBe(value);
});

test('no pose before, after or without a blow; without its moment it falls a little before the middle', () => {
  expect([999, 2600].map((now) => enemyAttackPose(action, now, 'east'))).toEqual([undefined, undefined]);
  expect(enemyAttackPose({ type: 'eat', at: 0, until: 9 }, 1, 'east')).toBeUndefined();
  expect(enemyAttackPose({ type: 'attack', at: 0, until: 1000 }, 449, 'nowhere')).toMatchObject({
    preparing: true,
    angle: 0,
  });
  expect(enemyAttackPose({ type: 'attack', at: 0, until: 1000 }, 450, 'south')).toMatchObject({ preparing: false });
});
