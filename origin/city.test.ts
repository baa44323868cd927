import { EventEmitter } from 'node:events';
import type { ServerResponse } from 'node:http';
import { expect, test } from 'vitest';
import { DEFAULT_LOOK } from '../shared/items/customization.ts';
import { City } from './city.ts';
import { Presence } from './presence.ts';
import type { RoleDevice } from './simulation/careers/record.ts';
import { die } from './simulation/fighting/death.ts';
import { wound } from './simulation/fighting/wounds.ts';
import type { Player } from './simulation/game.ts';
import { pilesOf } from './simulation/goods/piles.ts';
import { placeOf } from './simulation/places.ts';
import { tell } from './simulation/tell.ts';
import { newcomer } from './simulation/town/newcomer.ts';
import { dice, NOON } from './trial.ts';

const SECOND = 1000;

/** A player who left the city on a street, with a zombie an arm's length away and far from its home. */
function street() {
  let now = NOON;
  const stroller = (name: string) => {
    const player = newcomer(name, name, DEFAULT_LOOK, now);
    Object.assign(player.self, { introPending: false, mapId: 'street', x: 15, y: 9 });
    return player;
  };
  const [player, friend] = [stroller('ฟ้า'), stroller('ต้น')];
  const { self } = player;
  const city = new City({ city: {}, players: { [player.id]: player, [friend.id]: friend } }, () => now);
  city.game.random = dice(1);
  const place = placeOf(city.game, self);
  place.enemies.splice(1);
  Object.assign(place.enemies[0]!.body, { x: 16, y: 9 });
  place.enemies[0]!.home = { x: 3, y: 9 };
  const say = (type: string, fields = {}) =>
    city.command(player, {
      id: crypto.randomUUID(),
      mapId: 'street',
      outdoorChannel: 1,
      type,
      returnState: false,
      ...fields,
    });
  const pages = new Map<string, Player>();
  /** Lets so many seconds pass; returns the health lost meanwhile. */
  const pass = (seconds: number): number => {
    const { hp } = self;
    for (let left = seconds * SECOND; left > 0; left -= 100) {
      now += 100;
      for (const [page, who] of pages) city.renew(page, who);
      city['beat']();
    }
    return hp - self.hp;
  };
  /** Lets time pass without a tick. */
  const wait = (ms: number): void => void (now += ms);
  return { city, player, friend, pages, say, pass, wait, here: () => city.game.players.has(player.id) };
}

/** Opens the stream of one page, which keeps giving signs of life; returns the ways in which it can end. */
function follow({ city, player, pages }: ReturnType<typeof street>, name: string, who = player) {
  const page = `${who.id}/${name}`;
  const line = Object.assign(new EventEmitter(), { writeHead() {}, write() {}, end() {}, destroy() {} });
  city.listen(page, who, line as unknown as ServerResponse);
  pages.set(page, who);
  const falls = (): boolean => pages.delete(page);
  return {
    closed() {
      if (!falls()) return;
      city.leave(page);
      // A sign of life that was sent before the page closed arrives after it.
      city.renew(page, who);
    },
    broken: () => falls() && line.emit('close'),
    silent: falls,
  };
}

test.each([
  ['their page shows the place', 'arrived', {}],
  ['they move', 'move', { x: 15.5, y: 9 }],
])('whoever enters is neither noticed nor struck until %s', (_, type, fields) => {
  const trial = street();
  const { city, player, say, pass } = trial;
  follow(trial, 'page');
  say('keys', { x: 0, y: 0 });
  expect(say('attack', { mapId: 'shelter' }), 'meant for the place before').toMatchObject({ ok: false });
  expect(pass(15)).toBe(0);
  expect(placeOf(city.game, player.self).enemies[0]!.body.zombieMemory).toBeUndefined();
  say(type, fields);
  expect(pass(10)).toBeGreaterThan(0);
});

test.each([
  ['says every second that it is there', 1000, 3],
  ['doesn’t say how often, as those of earlier releases', undefined, 7],
])('a page that %s is soon missed', (_, every, seconds) => {
  const presence = new Presence();
  presence.renew('page', 'me', 0, every);
  presence.hear('me', SECOND);
  const missed = (seconds + 1) * SECOND;
  expect([missed - 1, missed].map((now) => presence.present(now).get('me'))).toEqual([true, false]);
});

test('no page takes longer than twenty seconds', () => {
  const trial = street();
  follow(trial, 'page');
  expect(trial.pass(19)).toBe(0);
  expect(trial.pass(6)).toBeGreaterThan(0);
});

test('whoever loads the page anew in a fight is safe while it loads, also where its goodbye got lost', () => {
  const trial = street();
  const page = follow(trial, 'first');
  trial.say('arrived');
  expect(trial.pass(5)).toBeGreaterThan(0);
  trial.player.self.hp = trial.player.self.maxHp;
  page.broken();
  trial.wait(700);
  follow(trial, 'second');
  expect(trial.pass(15)).toBe(0);
});

test.each([
  ['closed', 'alone', 0],
  ['broken', 'alone', 2],
  ['silent', 'alone', 7],
  ['closed', 'with a friend about', 0],
] as const)('a page that is %s, %s on the street, ends no fight', (way, company, seconds) => {
  const trial = street();
  const { city, player, friend, say, pass, here } = trial;
  if (company !== 'alone') {
    follow(trial, 'friend', friend);
    Object.assign(friend, { immortal: true, protectedUntil: 0 });
  }
  const { self } = player;
  const page = follow(trial, 'first');
  say('arrived');
  expect(pass(5)).toBeGreaterThan(0);
  Object.assign(self, { hp: self.maxHp, fatigue: 50 });

  page[way]();
  pass(seconds);
  const until = city.game.time + 9000;
  self.buffs = [
    { kind: 'poison', damage: 3, interval: 1000, remaining: 9, until },
    { stat: 'speed', until },
  ];
  const left = structuredClone({ hp: self.hp, x: self.x, fatigue: self.fatigue, buffs: self.buffs });
  expect([pass(40), here()]).toEqual([0, false]);
  follow(trial, 'second');
  expect(pass(12)).toBe(0);
  expect(self).toMatchObject(left);

  say('arrived');
  expect(pass(5), 'the same enemy, and the poison').toBeGreaterThan(15);
  expect(self.buffs).toHaveLength(2);
});

test.each([
  ['waits for its maker where nobody sees it', false, [5]],
  ['runs out where others make use of it', true, []],
])('what a skill has put on the ground %s', (_, seen, left) => {
  const trial = street();
  const { city, player, friend, say, pass } = trial;
  const { game } = city;
  for (const who of [player, friend]) who.immortal = true;
  const page = follow(trial, 'first');
  if (seen) follow(trial, 'friend', friend);
  friend.protectedUntil = 0;
  say('arrived');
  pass(1);
  const place = placeOf(game, player.self);
  const trap = { type: 'trap', owner: player.id, x: 18, y: 9, radius: 1, until: game.time + 6 * SECOND, done: [] };
  place.devices = [trap as unknown as RoleDevice];
  pass(1);
  page.closed();
  pass(40);
  follow(trial, 'second');
  say('arrived');
  pass(0.1);
  expect(place.devices.map(({ until }) => Math.round((until - game.time) / SECOND))).toEqual(left);
});

test('whoever fell while their line was gone reads of it on return, and of all else that was said', () => {
  const trial = street();
  const { city, player, pages, say, pass } = trial;
  const { game } = city;
  const line = follow(trial, 'page');
  say('arrived');
  const fall = (): void => {
    player.self.coins = 100;
    die(game, player);
  };
  fall();
  pass(10);
  expect(player.self.messages).toEqual([]);
  line.silent();
  pass(1);
  fall();
  pass(10);
  tell(game, player, 'missed');
  pass(20);
  // The page's sign of life may arrive before its request for the stream.
  pages.set(`${player.id}/page`, player);
  pass(0.1);
  const news = () => player.self.messages.map(({ text, at }) => [text, game.time - at]);
  const unread = [
    ['missed', 0],
    [expect.stringContaining('คุณตายที่'), 0],
  ];
  expect(news()).toEqual(unread);
  // It closes before it shows the place: the next page tells everything once more.
  pages.clear();
  pass(30);
  follow(trial, 'next');
  expect(news()).toEqual(unread);
});

test('a page that went without a word takes nobody’s shelter when the next one closes', () => {
  const trial = street();
  const { player, say, pass } = trial;
  follow(trial, 'crashed').silent();
  pass(8);
  const page = follow(trial, 'next');
  say('arrived');
  expect(pass(5)).toBeGreaterThan(0);
  player.self.hp = player.self.maxHp;
  say('keys', { x: 0, y: 0 });
  page.closed();
  expect(pass(10)).toBe(0);
});

test('whoever loads their page anew as their enemy falls has won it, and finds what it left a minute later', () => {
  const trial = street();
  const { city, player, friend, say, pass, here } = trial;
  const { game } = city;
  for (const who of [player, friend]) who.immortal = true;
  follow(trial, 'friend', friend);
  const page = follow(trial, 'first');
  say('arrived');
  const place = placeOf(game, player.self);
  const [enemy] = place.enemies;
  enemy!.body.hp = enemy!.body.maxHp = 1000;
  wound(game, place, enemy!, 900, player);
  page.closed();
  pass(1);
  wound(game, place, enemy!, 900, friend);
  pass(65);
  expect(here()).toBe(false);
  expect(pilesOf(game)).toMatchObject([{ kind: 'loot', owner: player.id }]);
});

test.each(['alone', 'with a friend about'])(
  'ten seconds of a fight %s cost the same on 1 page and on 25',
  (company) => {
    const costs = [1, 25].map((pages) => {
      const trial = street();
      if (company !== 'alone') {
        follow(trial, 'friend', trial.friend);
        Object.assign(trial.friend, { immortal: true, protectedUntil: 0 });
      }
      let harm = 0;
      for (let i = 0; i < pages; i += 1) {
        const page = follow(trial, `page-${i}`);
        trial.pass(1);
        trial.say('arrived');
        harm += trial.pass(10 / pages);
        page.closed();
        trial.pass(2);
      }
      return harm;
    });
    expect(costs[0]).toBeGreaterThan(0);
    expect(costs[1]).toBeCloseTo(costs[0]!);
  },
);

test.each([
  ['without coming back lands none', false, 0],
  ['and comes back for each lands as many as ever, and takes as much for it', true, 21],
])('whoever says goodbye after every blow %s', (_, returns, landed) => {
  const trial = street();
  const { city, player, say, pass, wait } = trial;
  const [enemy] = placeOf(city.game, player.self).enemies;
  enemy!.body.hp = enemy!.body.maxHp = 1e6;
  let page = follow(trial, 'page');
  say('arrived');
  say('target', { target: enemy!.body.id });
  page.closed();
  let [harm, blows] = [0, 0];
  for (let i = 0; i < 200; i += 1) {
    wait(20);
    if (returns) page = follow(trial, `page-${i}`);
    const { lastAttack } = player.self;
    say('attack');
    if (returns) page.closed();
    harm += pass(0.1);
    blows += Number(player.self.lastAttack !== lastAttack);
  }
  expect(blows).toBe(landed);
  expect(harm > 20).toBe(returns);
});

test('a second page is no shelter while the first one shows the place', () => {
  const trial = street();
  const { player, say, pass } = trial;
  follow(trial, 'first');
  say('arrived');
  const second = follow(trial, 'second');
  expect(pass(5)).toBeGreaterThan(0);
  player.self.hp = player.self.maxHp;
  second.closed();
  expect(pass(5)).toBeGreaterThan(0);
});
