import { EventEmitter } from 'node:events';
import type { ServerResponse } from 'node:http';
import { expect, test } from 'vitest';
import { DEFAULT_LOOK } from '../shared/items/customization.ts';
import { City } from './city.ts';
import type { Player } from './simulation/game.ts';
import { placeOf } from './simulation/places.ts';
import { newcomer } from './simulation/town/newcomer.ts';
import { dice, NOON } from './trial.ts';

const SECOND = 1000;

/** Somebody who left the city on a street, with one of the dead an arm's length away. */
function street() {
  let now = NOON;
  const player = newcomer('a', 'ฟ้า', DEFAULT_LOOK, now);
  const { self } = player;
  Object.assign(self, { introPending: false, mapId: 'street', x: 15, y: 9 });
  const city = new City({ city: {}, players: { [player.id]: player } }, () => now);
  city.game.random = dice(1);
  const place = placeOf(city.game, self);
  place.enemies.splice(1);
  Object.assign(place.enemies[0]!.body, { x: 16, y: 9 });
  const say = (type: string, fields = {}) =>
    city.command(player, {
      id: crypto.randomUUID(),
      mapId: 'street',
      outdoorChannel: 1,
      type,
      returnState: false,
      ...fields,
    });
  /** Health that so many seconds cost. */
  const pass = (seconds: number): number => {
    const { hp } = self;
    for (let left = seconds * SECOND; left > 0; left -= 100) {
      now += 100;
      city['beat']();
    }
    return hp - self.hp;
  };
  return { city, player, say, pass, here: () => city.game.players.has(player.id) };
}

/** Opens the stream of one page; gives what breaks its line. */
function follow(city: City, player: Player, page: string): () => void {
  const line = Object.assign(new EventEmitter(), { writeHead() {}, write() {}, end() {}, destroy() {} });
  city.listen(`${player.id}/${page}`, player, line as unknown as ServerResponse);
  return () => line.emit('close');
}

test.each([
  ['their page shows the place', 'arrived', {}],
  ['they move', 'move', { x: 15.5, y: 9 }],
])('whoever enters is neither noticed nor struck until %s', (_, type, fields) => {
  const { city, player, say, pass } = street();
  follow(city, player, 'page');
  say('keys', { x: 0, y: 0 });
  expect(pass(15)).toBe(0);
  expect(placeOf(city.game, player.self).enemies[0]!.body.zombieMemory).toBeUndefined();
  say(type, fields);
  expect(pass(10)).toBeGreaterThan(0);
});

test('no page takes longer than twenty seconds', () => {
  const { city, player, pass } = street();
  follow(city, player, 'page');
  expect(pass(19)).toBe(0);
  expect(pass(6)).toBeGreaterThan(0);
});

test('a fight waits for a page that is loaded anew, once', () => {
  const { city, player, say, pass, here } = street();
  follow(city, player, 'first');
  say('arrived');
  expect(pass(5)).toBeGreaterThan(0);
  Object.assign(player.self, {
    hp: player.self.maxHp,
    buffs: [{ kind: 'poison', damage: 3, interval: 1000, remaining: 2, until: city.game.time + 2000 }],
  });

  say('move', { x: 12, y: 9 });
  const { x } = player.self;
  city.leave(`${player.id}/first`);
  expect([pass(30), here()]).toEqual([0, true]);
  follow(city, player, 'second');
  expect([pass(12), player.self.x]).toEqual([0, x]);
  say('arrived');
  expect(pass(5), 'the same enemy, and the poison').toBeGreaterThan(6);

  player.self.hp = player.self.maxHp;
  city.leave(`${player.id}/second`);
  follow(city, player, 'third');
  expect(pass(5)).toBeGreaterThan(0);
});

test('nobody gets out of a fight by closing the page, breaking the line or opening another page', () => {
  const { city, player, say, pass, here } = street();
  const breakLine = follow(city, player, 'first');
  say('arrived');
  pass(5);
  const heal = (): unknown => (player.self.hp = player.self.maxHp);

  heal();
  follow(city, player, 'second');
  expect(pass(5), 'the first page still shows the place').toBeGreaterThan(0);
  city.leave(`${player.id}/second`);
  expect(pass(5)).toBeGreaterThan(0);

  heal();
  breakLine();
  expect(pass(5)).toBeGreaterThan(0);

  heal();
  city.leave(`${player.id}/first`);
  expect(pass(39)).toBe(0);
  expect(pass(10)).toBeGreaterThan(0);
  heal();
  pass(12);
  expect(here()).toBe(false);
});
