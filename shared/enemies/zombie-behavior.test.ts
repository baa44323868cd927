/*
 * Checks which saved sightings survive a restore and how an enemy's kind sets its speed.
 */
import { expect, test } from 'vitest';
import { ordinaryZombieSpeed, restoreZombieMemory } from './zombie-behavior.ts';
import type { RoamingEnemy, ZombieMemory } from './zombie-behavior.ts';

const NOW = 100_000;
/**
 * A valid sighting made `ago` milliseconds before `NOW`; `more` replaces single fields.
 */
const seen = (ago: number, more: Partial<ZombieMemory> = {}): ZombieMemory => ({
  mapId: 'street',
  channel: 1,
  id: 'p1',
  x: 3,
  y: 4,
  seenAt: NOW - ago,
  ...more,
});

// A sighting counts as fresh for 250 ms. One of 300 ms ago is thus unseen since 50 ms ago, and one
// of 5250 ms ago has reached exactly 5000, which already ends the search.
test.each<[string, ZombieMemory, Partial<RoamingEnemy>, ZombieMemory | undefined]>([
  ['still sees', seen(100), {}, seen(100)],
  ['searches', seen(300), {}, seen(300, { unseenSince: NOW - 50 })],
  ['has searched long enough', seen(5250), {}, undefined],
  ['saw the future', seen(-1), {}, undefined],
  ['is in another channel', seen(100), { channel: 2 }, undefined],
  ['saw nobody by name', seen(100, { id: 7 as unknown as string }), {}, undefined],
  ['is a boss', seen(100), { bossId: 'crashBoss' }, undefined],
])('a saved zombie that %s', (_, zombieMemory, more, kept) => {
  const enemy: RoamingEnemy = { kind: 'walker', mapId: 'street', zombieMemory, ...more };
  restoreZombieMemory(enemy, NOW);
  expect(enemy.zombieMemory).toEqual(kept);
});

// Speeds are 2.5 times the pace: 0.88 for a runner gives the courier 2.2.
test('a kind without a pace of its own runs like its profile', () => {
  expect(
    ['walker', 'dog', 'courier', 'gigi', 'zombie-tollCollector'].map((kind) => ordinaryZombieSpeed({ kind })),
  ).toEqual([2, 2.25, 2.2, 2.05, 2.05]);
});
