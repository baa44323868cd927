/*
 * Checks which art a map asks for, using four made-up slots and one definition in place of the
 * real world.
 */
import { expect, test } from 'vitest';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { createMapEnemyArt } from './map-enemy-art.ts';

const slot = (mapId: string, kind: string, more = {}) => ({ mapId, kind, x: 0, y: 0, level: 1, ...more });
/**
 * The repeated slow slot must not add an entry, and the disabled crane still counts.
 */
const enemyArt = createMapEnemyArt(
  [
    slot('street', 'slow'),
    slot('street', 'crane', { skinId: 'boss-crane', disabled: true }),
    slot('street', 'fast'),
    slot('street', 'slow'),
  ],
  { fast: { skinId: 'zombie-runner' } },
);

test.each([
  ['all who may come', 'street', [], ['zombie-slow', 'boss-crane', 'zombie-runner']],
  [
    'whoever is there takes the place',
    'street',
    [
      { id: 'z1', kind: 'slow' },
      { id: 'z2', kind: 'boss' },
    ],
    ['z1', 'boss-crane', 'zombie-runner', 'z2'],
  ],
  ['nobody', 'shelter', [], []],
  ['nobody whom another painter draws', 'shelter', [{ id: 'z1', kind: 'slow', skinId: '' }], []],
])('%s', (_, mapId, enemies, expected) => {
  const found = enemyArt({ self: { mapId }, enemies } as unknown as StateSnapshot) as {
    id?: string;
    skinId?: string;
  }[];
  // Live enemies show their id and mere slots their skin, which reveals whose place was taken.
  // Newcomers come last.
  expect(found.map(({ id, skinId }) => id ?? skinId)).toEqual(expected);
});
