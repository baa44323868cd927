import { expect, test } from 'vitest';
import { LEVEL_XP } from '../../../shared/body/town.ts';
import { EXPANSION_ENTRY } from '../../../shared/districts/expansion-route-gate.ts';
import type { Position } from '../../../shared/types/world.ts';
import { blocked, distance, OBJECTS } from '../../../shared/world/world.ts';
import { startTrial } from '../../trial.ts';
import { warp } from './travel.ts';
import { walkEverybody } from './walking.ts';

const WAYS = [-1, 0, 1].flatMap((x) => [-1, 0, 1].flatMap((y) => (x || y ? [{ x, y }] : [])));

function walker() {
  const { game, player, ask } = startTrial();
  const { self } = player;
  self.skills.combat = LEVEL_XP.at(-1)!;
  game.clock = () => game.time;
  /** Lets people walk, and nothing else: there are hundreds of ways. */
  const pass = (ms: number, until = () => false): void => {
    for (let left = ms; left > 0 && !until(); left -= 100) {
      game.time += 100;
      walkEverybody(game);
    }
  };
  return {
    player,
    self,
    ask,
    pass,
    /** The page shows the place after a while. */
    goTo(at: Position): void {
      ask('keys', { x: 0, y: 0 });
      warp(game, player, at);
      pass(2000);
      ask('arrived');
    },
    /** Holds a direction, until the player is on another map if they get there. */
    steer(way: { x: number; y: number }, ms: number): void {
      const { mapId } = self;
      for (let left = ms; left > 0 && self.mapId === mapId; left -= 500) {
        ask('keys', way);
        pass(500, () => self.mapId !== mapId);
      }
    },
  };
}

test('whoever steers into the light of any gate travels, and is not thrown back by the thumb that still steers', () => {
  const { self, ask, pass, goTo, steer } = walker();
  self.quest = { [EXPANSION_ENTRY.questId]: { opened: true } };
  const lights = OBJECTS.filter((gate) => gate.kind === 'portal' && !gate.stairs && !gate.factoryStoryEntrance);
  expect(lights.length).toBeGreaterThan(50);
  for (const { id, mapId, x, y, destination } of lights) {
    let ways = 0;
    for (const way of WAYS) {
      const from = { mapId, x: x - way.x * 1.3, y: y - way.y * 1.3 };
      if (blocked(from.x, from.y, mapId)) continue;
      goTo(from);
      steer(way, 1500);
      // A wall may lie between.
      if (self.mapId === mapId) continue;
      ways += 1;
      expect(self.mapId, id).toBe(destination!.mapId);
      pass(3000);
      ask('arrived');
      pass(100);
      steer(way, 500);
      ask('keys', { x: 0, y: 0 });
      pass(500);
      // On a slow line the page may be late to say that the thumb still steers.
      for (const held of [1000, 1700, 1000, 1000]) {
        ask('keys', way);
        pass(held);
      }
      expect(self.mapId, `${id} by ${way.x}, ${way.y}`).toBe(destination!.mapId);
    }
    expect(ways, id).toBeGreaterThan(0);
  }
});

test('a light takes nobody on a route, but who steers for its wall afterwards, nor who stands in it since they came', () => {
  const { self, ask, pass, goTo, steer } = walker();
  const gate = OBJECTS.find(({ id }) => id === 'gate-street')!;
  const [west, east] = [
    { x: -1, y: 0 },
    { x: 1, y: 0 },
  ];
  goTo({ ...gate, x: gate.x - 2 });
  ask('move', { x: gate.x, y: gate.y });
  pass(3000);
  expect(distance(self, gate)).toBeLessThan(0.1);
  steer(west, 100);
  ask('keys', { x: 0, y: 0 });
  pass(2000);
  expect(self.mapId).toBe(gate.mapId);
  steer(east, 500);
  expect(self.mapId).toBe(gate.destination!.mapId);
});

test('whoever has come through a gate may let go in the next light, and steers back through their own', () => {
  const { self, ask, pass, goTo, steer } = walker();
  const [still, south] = [
    { x: 0, y: 0 },
    { x: 0, y: 1 },
  ];
  const leaveBy = (id: string): string => {
    const gate = OBJECTS.find((object) => object.id === id)!;
    goTo({ ...gate, y: gate.y - 1.3 });
    steer(south, 1500);
    expect(self.mapId).toBe(gate.destination!.mapId);
    pass(500);
    ask('arrived');
    return self.mapId;
  };
  const outside = leaveBy('pharmacy-exit');
  steer(south, 1000);
  ask('keys', still);
  pass(3000);
  expect(self.mapId).toBe(outside);

  const street = leaveBy('dojo-lantern-exit');
  ask('keys', still);
  pass(2000);
  expect(self.mapId).toBe(street);
  steer(south, 1000);
  expect(self.mapId).not.toBe(street);
});

test('whoever pushes at a door gets in, not who slides past it, and who leans on the edge of a map leaves', () => {
  const { self, goTo, steer } = walker();
  const object = (id: string) => OBJECTS.find((one) => one.id === id)!;
  const [exit, shop, gate] = [object('pharmacy-exit'), object('shop-entry'), object('gate-shelter')];
  goTo({ ...exit, x: exit.x + 2, y: exit.y + 1.1 });
  steer({ x: -1, y: 0 }, 700);
  expect(self.mapId).toBe(exit.mapId);
  steer({ x: 0, y: 1 }, 500);
  expect(self.mapId).toBe(exit.destination!.mapId);

  // Single keys lead aslant. Along the houses they lead past a door, straight up to it they lead in.
  const [still, up, right, down] = [
    { x: 0, y: 0 },
    { x: -0.5, y: -0.5 },
    { x: 0.5, y: -0.5 },
    { x: 0.5, y: 0.5 },
  ];
  const walks = [
    { from: { x: 2.5, y: -0.2 }, keys: [up], enters: false },
    { from: { x: -6.5, y: 6 }, keys: [right], enters: false },
    { from: { x: -0.9, y: -0.9 }, keys: [down, still, right], enters: false },
    { from: { x: 2, y: 1.6 }, keys: [up], enters: true },
    { from: { x: 0.9, y: -0.6 }, keys: [up, right], enters: true },
    { from: { x: -0.6, y: -0.6 }, keys: [down, up], enters: true },
  ];
  for (const { from, keys, enters } of walks) {
    goTo({ ...shop, x: shop.x + from.x, y: shop.y + from.y });
    for (const key of keys) steer(key, key === keys.at(-1) ? 3500 : 500);
    expect(self.mapId !== shop.mapId, JSON.stringify({ from, keys })).toBe(enters);
  }

  goTo({ ...gate, x: 0.5, y: gate.y - 2 });
  steer({ x: -0.5, y: 0.5 }, 1500);
  expect(self.mapId).toBe(gate.destination!.mapId);
});

test('a closed road says why once, and its containers are solid', () => {
  const { self, goTo, steer } = walker();
  const west = { x: -1, y: 0 };
  goTo({ mapId: EXPANSION_ENTRY.from, x: 3, y: 30 });
  steer(west, 4000);
  const { inspect } = EXPANSION_ENTRY.story;
  expect(self.messages.map(({ text }) => text === inspect)).toEqual([true, false]);
  goTo({ mapId: EXPANSION_ENTRY.from, x: 3, y: 27 });
  steer(west, 4000);
  expect(self.x).toBeGreaterThanOrEqual(1.5);
});

test('a light takes whoever stops in it, and nobody who leans on the wall beside it, changes keys or fights', () => {
  const { player, self, ask, pass, goTo, steer } = walker();
  const door = OBJECTS.find(({ id }) => id === 'workshop-entry')!;
  const [still, south, west] = [
    { x: 0, y: 0 },
    { x: 0, y: 1 },
    { x: -1, y: 0 },
  ];
  const enter = (): void => {
    goTo({ ...door, y: door.y - 1 });
    ask('keys', south);
    pass(1400, () => distance(self, door) < 0.3);
  };
  goTo({ ...door, x: door.x + 1.2, y: door.y - 1.2 });
  steer({ x: -0.5, y: 0.5 }, 1500);
  expect([self.mapId, self.y > door.y]).toEqual([door.mapId, true]);

  enter();
  ask('keys', still);
  pass(200);
  ask('keys', south);
  pass(100);
  expect(self.mapId).toBe(door.mapId);
  ask('keys', still);
  pass(1000);
  expect(self.mapId).toBe(door.destination!.mapId);

  enter();
  ask('keys', still);
  pass(100);
  ask('lootOpen', { target: 'pile' });
  pass(2000);
  expect(self.mapId).toBe(door.mapId);

  enter();
  player.foughtAt = player.walkedAt;
  steer(west, 500);
  ask('keys', still);
  pass(4000);
  expect(self.mapId).toBe(door.mapId);
  player.foughtAt = player.walkedAt;
  steer(west, 1000);
  expect(self.mapId).toBe(door.destination!.mapId);

  goTo({ ...door, y: door.y - 1 });
  player.foughtAt = player.walkedAt;
  ask('keys', south);
  pass(1400, () => distance(self, door) < 0.3);
  ask('keys', still);
  pass(1000);
  expect(self.mapId).toBe(door.mapId);
  pass(2000);
  expect(self.mapId).toBe(door.destination!.mapId);
});
