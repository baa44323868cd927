/*
 * Checks the radio missions' tables against the world and item rules, then the goal, card, reward
 * and view functions built on them. The data comes from the real tables, so an edit to a stage, a
 * point or a tier can fail here. `toString` is used as an unknown id because plain objects inherit
 * that name, and a careless lookup would find a function.
 */
import { expect, test } from 'vitest';
import { ITEMS } from '../items/rules.ts';
import { MAPS, blocked } from '../world/world.ts';
import {
  RADIO_MISSIONS,
  RADIO_MISSION_CARDS,
  RADIO_PATHS,
  hydrateRadioView,
  radioGoals,
  radioReasonCode,
  radioTierReward,
} from './radio-rescue.ts';

test('goals grow with the team', () => {
  const goals = (members: unknown) => Object.values(radioGoals(members)).join('/');
  // The size is truncated and held to 1–4: 2.9 counts as 2 and gives 1 + 2 × 2 = 5 parts, 3 + 2 =
  // 5 repairs and 5 kills, while 9 counts as 4.
  expect([1, 0, 'many', -2, 2.9, 9].map(goals)).toEqual(['3/4/3', '3/4/3', '3/4/3', '3/4/3', '5/5/5', '9/7/9']);
});

test('every mission leads along points that somebody can stand on', () => {
  const stages = Object.values(RADIO_MISSIONS).flatMap(({ mapId, stages: rows }) =>
    rows.map((row) => ({ mapId, row })),
  );
  // The relay's empty stage list adds nothing to this sum.
  expect(stages).toHaveLength(61);
  const broken = stages.filter(
    ({ mapId, row }) =>
      !MAPS[mapId] ||
      (row.requiredItem && !ITEMS[row.requiredItem]) ||
      row.locations.some((place) => !RADIO_PATHS[mapId]![place]),
  );
  expect(broken).toEqual([]);
  const walls = Object.entries(RADIO_PATHS).flatMap(([mapId, points]) =>
    points.filter(({ x, y }) => blocked(x, y, mapId)).map(({ x, y }) => `${mapId} ${x} ${y}`),
  );
  expect(walls).toEqual([]);
});

test('a card tells what a mission trains, in the order of its work', () => {
  expect(RADIO_MISSION_CARDS['hospitalTriage']).toMatchObject({
    stageCount: 4,
    patterns: ['medicine', 'supply', 'defend', 'signal'],
    relevantRoles: ['medic', 'scavenger', 'hunter', 'engineer', 'runner'],
    durationMs: 480_000,
  });
  expect(RADIO_MISSION_CARDS['hospitalRelay']).toMatchObject({
    stageCount: 3,
    tiers: ['scout'],
    relevantRoles: ['scavenger', 'engineer', 'hunter'],
  });
});

test('the compact view is completed; what the server says of its own wins', () => {
  const old = { catalogVersion: 1 };
  expect(hydrateRadioView(old)).toBe(old);
  expect(hydrateRadioView({ catalogVersion: 2 })).toEqual({
    catalogVersion: 2,
    stations: [],
    tiers: [],
    missions: [],
  });
  const reasons = [0, 18, 2.5, 5, 'ข้อความ', undefined].map((reasonCode) => ({
    id: 'streetPatrol',
    reasonCode,
    reason: 'เดิม',
  }));
  const view = hydrateRadioView({
    catalogVersion: 2,
    stations: [{ mapId: 'port', x: 1 }, { mapId: 'toString' }],
    tiers: [{ id: 'veteran', reward: radioTierReward('scout') }, { id: 'toString' }],
    missions: reasons.map((row) => ({ ...row, tierAvailability: [row] })),
  });
  // The server's x of 1 wins over the board's 33, while y is filled in from the board.
  expect(view.stations).toEqual([
    expect.objectContaining({ id: 'radio-board-port', x: 1, y: 25 }),
    { mapId: 'toString' },
  ]);
  // The scout reward in the row is replaced, because the reward is worked out from the tier's id
  // after the row is spread.
  expect(view.tiers![0]!.reward).toEqual({
    coins: 140,
    combatXp: 180,
    xp: 180,
    roleXp: 240,
    items: ['food', 'bandage', 'scrap', 'scrap'],
  });
  expect(view.tiers![1]).toEqual({ id: 'toString', reward: undefined });
  // Code 0 means no reason, 18 is one past the last index and 2.5 is no index, so these three
  // clear the row's own text.
  const told = [undefined, undefined, undefined, 'ระดับต่อสู้ยังไม่ถึงเงื่อนไขภารกิจ', 'ข้อความ', 'เดิม'];
  expect(view.missions!.map(({ reason }) => reason)).toEqual(told);
  expect(view.missions!.map(({ tierAvailability }) => tierAvailability![0]!.reason)).toEqual(told);
  expect([undefined, '', 'อยู่ในภารกิจแล้ว', 'ข้อความ'].map(radioReasonCode)).toEqual([0, 0, 16, 'ข้อความ']);
});
