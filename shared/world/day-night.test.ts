import { expect, test } from 'vitest';
import { instanceKey, sameChannel } from './channels.ts';
import { worldCycle } from './day-night.ts';

test.each([
  [0, 'day', '06:00', 2_400_000],
  [1_200_000, 'day', '12:00', 1_200_000],
  [2_399_999, 'day', '17:59', 1],
  [2_400_000, 'night', '18:00', 1_200_000],
  [3_000_000, 'night', '00:00', 600_000],
  [3_599_999, 'night', '05:59', 1],
  [3_600_000, 'day', '06:00', 2_400_000],
  [-1, 'night', '05:59', 1],
  [NaN, 'day', '06:00', 2_400_000],
])('at %d it is %s, %s', (time, phase, clock, remainingMs) => {
  expect(worldCycle(time)).toMatchObject({ phase, clock, remainingMs });
});

test('channels part those who live, and only outdoors', () => {
  const on = (mapId: string, channel?: number, more = {}) => ({ mapId, channel, ...more });
  expect([on('street', 2), on('shelter', 2), on('market', 2)].map(instanceKey)).toEqual([
    'street|2',
    'shelter|0',
    'market|0',
  ]);
  expect(sameChannel(on('street', 1), on('street', 2))).toBe(false);
  expect(sameChannel(on('shelter', 1), on('shelter', 2))).toBe(true);
  expect(sameChannel(on('street', 2), on('street', undefined, { kind: 'portal' }))).toBe(true);
  expect(sameChannel(on('street', 2), on('street', 1, { npc: true }))).toBe(false);
});
