import { expect, test } from 'vitest';
import { LEVEL_XP } from '../../../shared/body/town.ts';
import { EXPANSION_ENTRY } from '../../../shared/districts/expansion-route-gate.ts';
import { FISHING_SPOTS } from '../../../shared/items/fishing.ts';
import { MOTORBIKE_TAXIS } from '../../../shared/town/motorbike-taxi.ts';
import {
  blocked,
  distance,
  isInside,
  isSafePosition,
  OBJECTS,
  objectsOn,
  sameMap,
} from '../../../shared/world/world.ts';
import { startTrial, type Trial } from '../../trial.ts';
import type { Player } from '../game.ts';
import { mintMany, receive } from '../goods/bag.ts';
import { arrive } from './arrival.ts';
import { pass, warp } from './travel.ts';

const APART = 0.75;

/** Eight players who do the same thing at the same place. */
function together({ player, join }: Trial, act: (who: Player) => void): Player[] {
  const friends = [player, ...Array.from({ length: 7 }, (_, i) => join(`เพื่อน ${i}`))];
  friends.forEach(act);
  return friends;
}

/** Players who stand so close that they would look like one. */
const asOne = (people: readonly Player[], apart = APART): string[] =>
  people.flatMap((one, i) =>
    people
      .slice(i + 1)
      .filter((other) => sameMap(one.self, other.self) && distance(one.self, other.self) < apart)
      .map((other) => `${one.self.name} and ${other.self.name}`),
  );

function expectRoom(people: readonly Player[], apart = APART): void {
  expect(asOne(people, apart)).toEqual([]);
  for (const { self } of people) {
    const inSomebody = objectsOn(self.mapId).some((object) => object.npc && distance(object, self) < 0.5);
    expect([blocked(self.x, self.y, self.mapId), inSomebody]).toEqual([false, false]);
  }
}

test('four friends who begin together see each other beside the uncle', () => {
  const { player, join, pass } = startTrial();
  const friends = [player, join('ก้อง'), join('ฟ้า'), join('โอม')];
  for (const { self } of friends) self.introEscort = true;
  expect(pass(30_000, () => friends.every(({ self }) => !!self.introQuestLock))).toBe(true);
  expectRoom(friends);
});

test('eight friends eat at tables of their own', () => {
  const trial = startTrial();
  const { game, ask, pass } = trial;
  const cook = objectsOn('shelter').find(({ id }) => id === 'restaurant')!;
  const friends = together(trial, (friend) => {
    warp(game, friend, { ...cook, y: cook.y + 1 });
    arrive(friend, game.time);
    expect(ask('service', { target: cook.id, action: 'freeMeal' }, friend)).toMatchObject({ ok: true });
  });
  expect(pass(9000, () => friends.every(({ self }) => self.restaurantMeal?.phase === 'eating'))).toBe(true);
  expectRoom(friends, 1.2);
});

test.each(FISHING_SPOTS.map(({ id }) => id))('eight friends fish side by side at %s', (id) => {
  const trial = startTrial();
  const { game, ask } = trial;
  const spot = FISHING_SPOTS.find((one) => one.id === id)!;
  const friends = together(trial, (friend) => {
    warp(game, friend, spot);
    arrive(friend, game.time);
    receive(friend.self, mintMany(game, ['fishingRod']));
    friend.self.interaction = { id, kind: 'fishing', revision: 1 };
    expect(ask('fishing', { action: 'cast', useBait: false, auto: true }, friend)).toMatchObject({ ok: true });
  });
  expectRoom(friends);
});

test('friends who walk through any gate together arrive side by side, and may go back', () => {
  const trial = startTrial();
  const friends = together(trial, () => {});
  const gates = OBJECTS.filter(
    ({ kind, destination, expansionEntry }) => kind === 'portal' && destination && !expansionEntry,
  );
  expect(gates.length).toBeGreaterThan(50);
  for (const gate of gates) {
    for (const friend of friends) {
      Object.assign(friend.self, { mapId: gate.mapId, x: gate.x, y: gate.y });
      pass(trial.game, friend, gate);
    }
    expect(asOne(friends), `${gate.id} to ${gate.destination!.mapId}`).toEqual([]);
    const safe = isSafePosition(gate.destination!);
    for (const { self } of friends)
      expect([isSafePosition(self), blocked(self.x, self.y, self.mapId)]).toEqual([safe, false]);
  }
});

test('whoever enters a room sees its people beside their own figure and name, and is served by the nearest', () => {
  const { game, player, ask, pass: wait } = startTrial();
  const { self } = player;
  const rooms = OBJECTS.filter(({ destination }) => destination && isInside(destination.mapId));
  for (const door of rooms) {
    const people = objectsOn(door.destination!.mapId).filter(({ npc }) => npc);
    if (!people.length) continue;
    const arrival = `${door.id} to ${door.destination!.mapId}`;
    Object.assign(self, { mapId: door.mapId, x: door.x, y: door.y, facing: Math.PI / 4 });
    pass(game, player, door);
    for (const person of people) {
      // The middle of the body, in pixels of the screen from the player's feet.
      const [dx, dy] = [person.x - self.x, person.y - self.y];
      const [x, y] = [(dx - dy) * 36, (dx + dy) * 18 - 47];
      expect(Math.abs(x) < 60 && y < 0 && y > -130, `${person.id} is covered, from ${arrival}`).toBe(false);
      const turn = Math.cos(Math.atan2(dy, dx) - self.facing!);
      expect(distance(self, person) <= 3 || turn > -0.5, `${person.id} is behind, from ${arrival}`).toBe(true);
    }
    const [nearest] = people.sort((a, b) => distance(a, self) - distance(b, self));
    const exits = objectsOn(self.mapId).filter(({ kind }) => kind === 'portal');
    const leaves = exits.some((exit) => distance(exit, self) < Math.min(2.4, distance(nearest!, self)));
    // The ring's people are far from its door.
    expect(leaves, `"Interact" leads out again, from ${arrival}`).toBe(self.mapId === 'fight77');
    arrive(player, game.time);
    ask('interact', { target: nearest!.id });
    expect(
      wait(20_000, () => self.interaction?.id === nearest!.id),
      `${nearest!.id}, from ${arrival}`,
    ).toBe(true);
  }
});

test.each(MOTORBIKE_TAXIS.map(({ id, destinations }) => [id, destinations[0]!.id]))(
  'eight friends ride from %s to %s one behind the other, and each gets off at their own place',
  (id, destination) => {
    const trial = startTrial();
    const { game, ask, pass } = trial;
    const driver = MOTORBIKE_TAXIS.find((one) => one.id === id)!;
    const friends = together(trial, (friend) => {
      Object.assign(friend.self, { coins: 1000, channel: 2 });
      friend.self.skills.combat = LEVEL_XP.at(-1)!;
      friend.self.quest = { [EXPANSION_ENTRY.questId]: { inspected: true, threatsCleared: 5, opened: true } };
      warp(game, friend, driver);
      pass(100);
      arrive(friend, game.time);
      friend.self.interaction = { id, kind: 'motorbike-taxi', revision: 1 };
      expect(ask('motorbikeTaxi', { destination }, friend).error).toBeUndefined();
    });
    const moments: Record<string, number> = {};
    const look = (): boolean => {
      for (const pair of asOne(friends)) moments[pair] = (moments[pair] ?? 0) + 1;
      return friends.every(({ taxi }) => !taxi);
    };
    expect(pass(600_000, look)).toBe(true);
    expect(Math.max(0, ...Object.values(moments)), 'they pass each other at most').toBeLessThan(10);
    expectRoom(friends);
    const safe = isSafePosition(driver.destinations.find((one) => one.id === destination)!);
    for (const { self } of friends) expect(isSafePosition(self)).toBe(safe);
  },
);
