/*
 * Checks how `nearestThing` ranks a pile that belongs to somebody else.
 */
import { expect, test } from 'vitest';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import { nearestThing } from './nearby.ts';

test('one’s own loot is picked up although a friend’s body lies nearer', () => {
  const corpse = { id: 'corpse', x: 10, y: 21, canLoot: false };
  const loot = { id: 'loot', x: 9.6, y: 22.2, canLoot: true };
  const near = (...drops: object[]): string | undefined =>
    nearestThing({ self: { mapId: 'street', x: 10, y: 21 }, drops } as unknown as StateSnapshot)?.id;
  // The corpse is at distance 0 but ranks as 2.4, behind the loot at about 1.26.
  expect(near(corpse, loot)).toBe('loot');
  expect(near(corpse)).toBe('corpse');
});
