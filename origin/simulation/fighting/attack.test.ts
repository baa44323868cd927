import { expect, test } from 'vitest';
import { COURAGE_DUMMY } from '../../../shared/story/courage-yard.ts';
import type { Position } from '../../../shared/types/world.ts';
import { startTrial } from '../../trial.ts';
import { arrive } from '../moving/arrival.ts';
import { warp } from '../moving/travel.ts';
import { placeOf } from '../places.ts';

const STREET = { mapId: 'street', x: 20, y: 7.5 };

/** Somebody with bare hands, and enemies who stay where they are, so many tiles away from the start. */
function fight(tiles: readonly number[], start: Position = STREET) {
  const { game, player, ask, pass } = startTrial();
  const { self } = player;
  const come = (to: Position): void => {
    warp(game, player, to);
    arrive(player, game.clock());
  };
  come(start);
  player.immortal = true;
  const place = placeOf(game, self);
  const foes = place.enemies.slice(0, tiles.length);
  place.enemies = [...foes];
  const blows = new Set([self.lastAttack]);
  const hold = (): void =>
    foes.forEach(({ body }, i) => Object.assign(body, { x: start.x + tiles[i]!, y: start.y, hp: 1e6, maxHp: 1e6 }));
  hold();
  return {
    self,
    come,
    ask,
    place,
    ids: foes.map(({ body }) => body.id),
    press(): void {
      ask('attack');
      blows.add(self.lastAttack);
    },
    pass(ms: number): void {
      for (let left = ms; left > 0; left -= 100) {
        pass(100);
        hold();
        blows.add(self.lastAttack);
      }
    },
    blows: () => blows.size - 1,
  };
}

test.each([
  ['a zombie', fight([1])],
  ['the man on the post', fight([], { ...COURAGE_DUMMY, x: COURAGE_DUMMY.x + 1.25 })],
])('whoever strikes %s a little faster than they can loses no time by it', (_, { press, pass, blows }) => {
  press();
  pass(3000);
  for (let i = 0; i < 20; i += 1) {
    press();
    pass(900);
  }
  expect(blows()).toBeGreaterThan(17);
});

test.each<[string, (one: ReturnType<typeof fight>) => void]>([
  ['steps back', ({ self }) => (self.x -= 1.5)],
  ['loses the enemy to a friend', ({ place }) => place.enemies.shift()],
  ['leaves by a gate', ({ come }) => come({ ...STREET, x: STREET.x + 0.5 })],
])('an early press leads nobody anywhere who then %s', (_, change) => {
  const one = fight([1, 4]);
  const { self, press, pass, blows } = one;
  press();
  pass(700);
  press();
  change(one);
  const { x } = self;
  pass(2000);
  expect([blows(), self.x]).toEqual([1, x]);
});

test.each<[string, (one: ReturnType<typeof fight>) => void, number]>([
  ['has fallen is not led to the next one', ({ place }) => place.enemies.shift(), 1],
  ['has stepped back follows', ({ self }) => (self.x -= 1.5), 2],
])('whoever still presses when the enemy %s', (_, change, struck) => {
  const one = fight([1, 4]);
  one.press();
  change(one);
  one.pass(700);
  one.press();
  one.pass(2000);
  expect(one.blows()).toBe(struck);
});

test('one press too many after a fight picks the next enemy, and the press after it walks there', () => {
  const { self, ids, place, press, pass } = fight([1, 6, -7]);
  press();
  place.enemies.shift();
  pass(1500);
  press();
  pass(500);
  expect([self.target, self.x]).toEqual([ids[1], STREET.x]);
  // Another one may be nearer by now.
  self.x -= 3;
  press();
  expect(self.movement.approachTarget).toBe(ids[1]);
});

test('whoever goes on in the rhythm of their weapon picks the next enemy, and then walks there', () => {
  const { self, ids, place, press, pass } = fight([1, 6]);
  press();
  place.enemies.shift();
  pass(900);
  press();
  expect([self.target, self.movement.approachTarget]).toEqual([ids[1], null]);
  pass(900);
  press();
  expect(self.movement.approachTarget).toBe(ids[1]);
});

test('a press picks anew when the last one was long ago', () => {
  const { self, ids, press, pass } = fight([6, -7]);
  press();
  pass(60_000);
  self.x -= 3;
  press();
  expect([self.target, self.path]).toEqual([ids[1], []]);
});

test('whoever presses just before an enemy is in reach strikes them then', () => {
  const { self, press, pass, blows } = fight([3]);
  press();
  self.x += 2;
  pass(600);
  expect(blows()).toBe(1);
});

test('whoever clicks on the man on the post a little early strikes him, too', () => {
  const { ask, pass, blows } = fight([], { ...COURAGE_DUMMY, x: COURAGE_DUMMY.x + 1 });
  for (let i = 0; i < 10; i += 1) {
    ask('interact', { target: COURAGE_DUMMY.id });
    pass(900);
  }
  expect(blows()).toBeGreaterThan(7);
});

test('a blow is for somebody in reach, unless the player chose another one', () => {
  const { self, ids, ask, press, pass } = fight([1, 4]);
  press();
  self.x += 3.2;
  pass(1000);
  press();
  expect([self.target, self.path]).toEqual([ids[1], []]);
  self.x -= 3.2;
  ask('target', { target: ids[1] });
  press();
  expect([self.target, self.movement.approachTarget]).toEqual([ids[1], ids[1]]);
  ask('target', { target: ids[0] });
  expect(self.path).toEqual([]);
});

test.each([
  ['gets up to strike', [1], 1],
  ['stays where nobody is after them', [8], 0],
])('whoever sits outdoors %s', (_, tiles, struck) => {
  const { self, ask, press, blows } = fight(tiles);
  ask('sitRest');
  press();
  expect([blows(), !self.resting]).toEqual([struck, struck === 1]);
});
