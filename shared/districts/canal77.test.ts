/*
 * Checks the district as it stands in the finished world tables, together with the rules for the
 * ring and the quests. Several tests pin exact indices and counts, because a spawn slot's place in
 * the list identifies its enemy. A failure there can mean that slots were inserted or reordered,
 * not just that a map looks different.
 */
import { expect, test } from 'vitest';
import type { QuestProgress } from '../types/quests.ts';
import { MAPS, OBJECTS, SPAWNS } from '../world/world.ts';
import { CANAL_NPCS, canalQuestView, inFightRing } from './canal77.ts';

// The ring reaches from 5 to 15 across and from 5 to 14 down. Points on its border are outside,
// 5.001 is just inside, and the last row has a fitting point on the wrong map.
test.each([
  ['fight77', 5, 9, false],
  ['fight77', 5.001, 5.001, true],
  ['fight77', 15, 9, false],
  ['fight77', 9, 14, false],
  ['fight77', NaN, 9, false],
  ['canal77', 9, 9, false],
])('%s (%d, %d) lies in the ring: %s', (mapId, x, y, inside) => {
  expect(inFightRing({ mapId, x, y })).toBe(inside);
});

test('the market is laid out anew around the same enemies', () => {
  // The index is the place in the whole list, taken before slots of other maps are dropped.
  const market = SPAWNS.flatMap((slot, index) => (slot.mapId === 'market' ? [{ index, ...slot }] : []));
  // Slots are saved by their place, so new enemies come behind these.
  expect(market.slice(0, 12).map(({ index }) => index)).toEqual([10, 11, 12, 63, 75, 77, 81, 83, 87, 92, 114, 115]);
  expect(market[0]).toMatchObject({ x: 14.5, y: 8, level: 4 });
  // Levels run through 4, 5, 6 and 7, so the sixth slot has 4 + 5 % 4 = 5.
  expect(market[5]).toMatchObject({ x: 23, y: 13, level: 5 });
  // The canal's own enemies are appended behind all earlier slots, so this number moves if
  // anything is inserted before them.
  expect(SPAWNS.findIndex(({ mapId }) => mapId === 'canal77')).toBe(374);
});

test('the hall is closed by strips that nobody draws, and no citizen shares a canal face', () => {
  // Six of the strips are the fences and walls; the others come from the furniture.
  expect(MAPS.fight77!.buildings.map(({ style }) => style)).toEqual(Array(11).fill('fight77-collision'));
  const faces = CANAL_NPCS.map(({ skinId }) => skinId);
  expect(OBJECTS.filter(({ kind, skinId }) => kind === 'citizen' && faces.includes(skinId!))).toEqual([]);
});

test('canal quests unlock one after the other', () => {
  const rows = (canal77?: QuestProgress['canal77']) =>
    canalQuestView({ quest: { canal77 } }).map(({ status, locked }) => [status, locked]);
  expect(rows()).toEqual([
    ['available', false],
    ['available', true],
    ['available', true],
  ]);
  // Being ready doesn't unlock the next quest, so the repair stays locked here.
  expect(
    rows({ 'canal77-light': { completed: true, completedAt: 5 }, 'canal77-medicine': { accepted: true, ready: true } }),
  ).toEqual([
    ['completed', false],
    ['ready', false],
    ['available', true],
  ]);
});
