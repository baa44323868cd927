/*
 * Pins the scaled stats of sample kinds and the order in which a material's hunters are listed.
 */
import { expect, test } from 'vitest';
import { preferredHunters, zombieStats } from './zombies.ts';

// Level 12.7 is cut to 12 and capped at 10, and NaN counts as 1. The courtGuard's level 11 row
// sits on the lower limits: 5860 × 0.45 = 2637 hp, and 119 × 0.5 rounds to 60 damage.
test.each([
  ['walker', 1, { level: 1, hp: 104, damage: 7, speed: 0.53125 }],
  ['walker', 12.7, { level: 10, hp: 244, damage: 12, speed: 1.0625 }],
  ['walker', NaN, { level: 1, hp: 104 }],
  ['brute', 1, { hp: 115, damage: 10, speed: 0.4375 }],
  ['dog', 2, { hp: 83, damage: 6 }],
  ['zombie-courtGuard', 11, { level: 11, hp: 2637, damage: 60 }],
  ['zombie-courtGuard', 30, { level: 20, hp: 5860, damage: 119 }],
])('%s at level %d', (kind, level, stats) => {
  expect(zombieStats(kind, level)).toMatchObject(stats);
});

test('only catalogue kinds have stats', () => {
  for (const kind of ['boss', 'constructor', '']) expect(() => zombieStats(kind, 1)).toThrow('Unknown zombie kind');
});

test.each([
  ['เชือก', ['runner', 'courier', 'student', 'dog', 'rat', 'vendor', 'clerk']],
  ['ถุงมือยาง', ['nurse', 'surgeon']],
  ['สายยาง', ['runner', 'courier', 'student', 'dog', 'rat']],
])('%s is carried by the kinds that its name suggests', (name, kinds) => {
  expect(preferredHunters(name)).toEqual(kinds);
});
