/*
 * Checks what a restart keeps, ends, gives back or moves in time. A test sets up a city with
 * `startTrial`, then `reopen` passes its state through JSON into a new city whose clock is a
 * minute ahead. The old game stands still from then on, so `game.time + AWAY_MS` is the moment of
 * opening, apart from a clock set wrong on purpose. Nothing happens in the new city until `pass`
 * moves its clock.
 */
import { EventEmitter } from 'node:events';
import type { ServerResponse } from 'node:http';
import { expect, test } from 'vitest';
import { RADIO_BOARDS } from '../shared/careers/radio-rescue.ts';
import { LEVEL_XP } from '../shared/body/town.ts';
import { RULES } from '../shared/items/rules.ts';
import { MINI_SCOOTER } from '../shared/companions/vehicles.ts';
import { BOSS_SPAWNS } from '../shared/enemies/bosses.ts';
import { FISHING_SPOTS } from '../shared/items/fishing.ts';
import { thaiDay } from '../shared/economy/thai-day.ts';
import { assign } from '../shared/kit/assign.ts';
import { City } from './city.ts';
import { careerOf } from './simulation/careers/career.ts';
import { garageOf } from './simulation/garage/record.ts';
import { marketOf } from './simulation/goods/market.ts';
import { mint, mintMany, receive } from './simulation/goods/bag.ts';
import { SCHOOL } from './simulation/dungeon/live.ts';
import type { Lasting, Player } from './simulation/game.ts';
import { drop, mayTake, pilesOf } from './simulation/goods/piles.ts';
import { arrive } from './simulation/moving/arrival.ts';
import { warp } from './simulation/moving/travel.ts';
import { placeOf } from './simulation/places.ts';
import { tell } from './simulation/tell.ts';
import { sitDownToFish } from './simulation/town/fishing.ts';
import { startTrial, type Trial } from './trial.ts';

/**
 * How long the server stays closed between the two cities.
 */
const AWAY_MS = 60_000;
const DAY = 86_400_000;

/** The city as the next server reads it from its file, with the player's page open again. */
function reopen(
  { game, player: { id } }: Pick<Trial, 'game' | 'player'>,
  wrong = 0,
): Pick<Trial, 'game' | 'player' | 'pass' | 'setClock'> {
  const { city: records, everybody, time } = game;
  // Going through JSON loses what the file would lose, such as undefined fields, and leaves the
  // new city no object in common with the old one.
  const kept = JSON.parse(JSON.stringify({ city: records, players: everybody, time })) as Lasting;
  // `wrong` is the error of the new server's clock; 0 means that it is right.
  let now = game.time + AWAY_MS + wrong;
  let set = 0;
  // Hands a correction over once and moves the clock by the same amount. It is cleared first, so
  // the next call reports 0 and nothing is shifted twice.
  const correct = (): number => {
    const by = set;
    set = 0;
    now += by;
    return by;
  };
  const city = new City(kept, () => now, correct);
  const player = kept.players[id]!;
  // Stands in for the page's open stream: it takes whatever the city writes and drops it.
  const line = Object.assign(new EventEmitter(), { writeHead() {}, write() {}, end() {}, destroy() {} });
  city.listen(`${id}/page`, player, line as unknown as ServerResponse);
  return {
    game: city.game,
    player,
    // Goes in steps of 100 ms with one beat each and stops early once `until` holds. A part of a
    // step counts as a whole one: 250 ms makes three beats.
    pass(ms, until = () => false) {
      for (let left = ms; left > 0 && !until(); left -= 100) {
        now += 100;
        city['beat']();
      }
      // Tells whether the condition came true or the time just ran out; without a condition the
      // answer is false.
      return until();
    },
    // Nothing moves yet: the new time holds once the city asks for the correction.
    setClock: (ms) => (set = ms),
  };
}

test('a kept unit is replaced, never changed, as no page would hear of it', () => {
  const trial = startTrial();
  const { game, player } = trial;
  receive(player.self, [mint(game, 'rope')]);
  // Parsed JSON is never frozen, so units read from the file need freezing again; hence the check
  // on both players.
  for (const { self } of [player, reopen(trial).player])
    expect(() => assign(self.inventory.at(-1)!, { locked: true })).toThrow(TypeError);
});

test('a fish that was on the line is landed after a restart', () => {
  const trial = startTrial(() => 0.5);
  const { game, player } = trial;
  receive(player.self, [mint(game, 'fishingRod')]);
  warp(game, player, FISHING_SPOTS[1]!);
  sitDownToFish(game, player, false, FISHING_SPOTS[1]!);
  const next = reopen(trial);
  // A minute is the limit, not the wait: `pass` ends with the beat that lands the fish.
  expect(next.pass(60_000, () => next.player.self.fishing?.phase === 'done')).toBe(true);
  expect(next.player.self.fishing!.result).toContain('ตกได้');
});

test('whoever was in a radio rescue hears what became of it, and may begin another at once', () => {
  const trial = startTrial();
  const { game, player, ask, pass } = trial;
  player.immortal = true;
  warp(game, player, RADIO_BOARDS.street!);
  player.protectedUntil = 0;
  pass(200);
  expect(ask('radioRescue', { action: 'start', missionId: 'streetCourier', tier: 'scout' }).ok).toBe(true);
  const next = reopen(trial);
  next.pass(300);
  // The match includes the array's length, so a second message would fail it.
  expect(next.player.self.messages).toMatchObject([{ text: expect.stringContaining('เซิร์ฟเวอร์เปิดใหม่') }]);
  // The right side is the new city's time after the 300 ms, so the wait must be over by now.
  expect(next.player.career!.radio!.readyAt).toBeLessThan(game.time + AWAY_MS + 300);
});

test('whoever waited under the school’s roof for the others hears, once, that the party is gone', () => {
  const trial = startTrial();
  const { player, ask, pass } = trial;
  // The last entry of the table puts the player at the highest level, so that the level can't bar
  // the way into the dungeon.
  player.self.skills.combat = LEVEL_XP.at(-1)!;
  warp(trial.game, player, SCHOOL);
  pass(200);
  // The party is made but the run never started, so the message is all that the restart owes the
  // player.
  expect(ask('dungeon', { action: 'create' }).ok).toBe(true);
  const next = reopen(trial);
  next.pass(300);
  expect(next.player.self.messages).toMatchObject([{ text: expect.stringContaining('ปาร์ตี้') }]);
});

test('the key of a run that a restart has ended comes back, once, and no other', () => {
  const trial = startTrial();
  const { game, player, ask, pass } = trial;
  const keys = ({ self }: Player): number => self.inventory.filter(({ type }) => type === 'sakuraKey').length;
  player.self.skills.combat = LEVEL_XP.at(-1)!;
  receive(player.self, mintMany(game, ['sakuraKey', 'sakuraKey']));
  // Two runs take two keys. The first run is left and its key is spent for good; the second is
  // still going when the server closes.
  for (const action of ['leave', 'stay']) {
    warp(game, player, SCHOOL);
    arrive(player, game.time);
    pass(200);
    ask('dungeon', { action: 'create' });
    expect(ask('dungeon', { action: 'start' }).ok).toBe(true);
    pass(200);
    if (action === 'leave') ask('dungeon', { action });
    pass(200);
  }
  // Both keys are gone before the restart, so a key found afterwards was given back.
  expect(keys(player)).toBe(0);
  const next = reopen(trial);
  next.pass(1000);
  // One and not two: the key of the run that was left stays spent. The ten beats before this leave
  // time for a wrong second return to show.
  expect(keys(next.player)).toBe(1);
  expect(next.player.self.messages.map(({ text }) => text)).toEqual([expect.stringContaining('กุญแจของคุณกลับมา')]);
});

test('whoever left their friends for a run of their own gets its key back, though the friends have finished', () => {
  const trial = startTrial();
  const { game, player, join, ask, pass } = trial;
  const friend = join('ก้อง');
  // One key for each of the player's two runs; the friend gets none.
  receive(player.self, mintMany(game, ['sakuraKey', 'sakuraKey']));
  // The first of the party leads it: `ask` speaks for the player unless a guest is named.
  const start = (...party: Player[]): void => {
    for (const one of party) {
      one.self.skills.combat = LEVEL_XP.at(-1)!;
      warp(game, one, SCHOOL);
      arrive(one, game.time);
    }
    pass(200);
    ask('dungeon', { action: 'create' });
    for (const guest of party.slice(1)) {
      ask('dungeon', { action: 'invite', target: guest.id });
      ask('dungeon', { action: 'accept' }, guest);
    }
    expect(ask('dungeon', { action: 'start' }).ok).toBe(true);
    pass(200);
  };
  // The first key goes into the shared run, the second into the player's own. The friend then
  // leaves the shared run, and its end must not be taken for the end of the player's.
  start(player, friend);
  ask('dungeon', { action: 'leave' });
  start(player);
  ask('dungeon', { action: 'leave' }, friend);
  pass(200);
  const next = reopen(trial);
  next.pass(1000);
  expect(next.player.self.inventory.filter(({ type }) => type === 'sakuraKey')).toHaveLength(1);
});

test('two who were trading read what ended it', () => {
  const trial = startTrial();
  const { game, player, join, ask, pass } = trial;
  const friend = join('ก้อง');
  // Puts the two side by side, at x 7 and x 8.
  [player, friend].forEach((one, i) => warp(game, one, { mapId: 'headquarters-inside', x: 7 + i, y: 9 }));
  pass(100);
  expect(ask('tradeInvite', { target: friend.id }).ok).toBe(true);
  const next = reopen(trial);
  next.pass(300);
  expect(next.player.self.messages).toMatchObject([{ text: expect.stringContaining('เซิร์ฟเวอร์เปิดใหม่') }]);
});

test('what ran on somebody when the server closed has as long to run when it opens', () => {
  const trial = startTrial();
  const { game, player } = trial;
  // The effect's remaining time counts from this last sign of life, here 30 seconds.
  player.heardAt = game.time;
  player.self.buffs = [{ source: 'food', until: game.time + 30_000 }];
  const next = reopen(trial);
  arrive(next.player, game.time + AWAY_MS);
  // 25 of the 30 seconds run, so the effect is still there. Had its end not been moved, it would
  // have been over 30 seconds before the opening.
  next.pass(25_000);
  expect(next.player.self.buffs).toHaveLength(1);
});

test('what somebody waits for comes nearer while the server is closed', () => {
  const trial = startTrial();
  const { game, player } = trial;
  // Exactly the moment of opening, so these waits end while the server is closed.
  const soon = game.time + AWAY_MS;
  Object.assign(garageOf(player), { miniOwned: true, miniTiles: 0, miniChargeEndsAt: soon });
  player.self.mealReadyAt = soon;
  careerOf(player).radio = { readyAt: soon };
  const { bossId, mapId } = BOSS_SPAWNS[0]!;
  game.city.bossReturns = { [`${bossId}/1`]: soon };
  const next = reopen(trial);
  next.pass(1000);
  const { game: city, player: there } = next;
  expect(garageOf(there)).toMatchObject({ miniChargeEndsAt: undefined, miniTiles: MINI_SCOOTER.range });
  // Unlike effects, these moments stay as they were; moving them would make the player wait for
  // the closed time as well.
  expect([there.self.mealReadyAt, there.career!.radio!.readyAt]).toEqual([soon, soon]);
  // Channel 1 matches the `/1` in the key of `bossReturns`.
  const boss = placeOf(city, { mapId, channel: 1, x: 0, y: 0 }).enemies.find(({ body }) => body.bossId === bossId)!;
  expect(boss.returnsAt).toBeLessThan(city.time);
});

test.each([
  ['the past', 'runs', -7],
  ['the future', 'runs', 8],
  ['the past', 'is closed', -7],
  ['the future', 'is closed', 8],
])('a city that opened in %s has everything as it was once the clock is right, set while it %s', (_, when, years) => {
  const trial = startTrial();
  const { game, player } = trial;
  const { time } = game;
  player.heardAt = time;
  player.self.buffs = [{ source: 'food', until: time + 60_000 }];
  player.self.premiumUntil = time + 10 * DAY;
  careerOf(player).loginRewards = { day: thaiDay(time), milliseconds: 1e7, claimed: [5] };
  const offer = { id: 'sale', sellerId: player.id, expiresAt: time + DAY };
  // The cast lets an offer with just three fields stand for a full listing.
  marketOf(game).listings = [offer] as never;

  // Years of 365 days will do, as the same number is taken back later.
  const wrong = years * 365 * DAY;
  const first = reopen(trial, wrong);
  arrive(first.player, first.game.time);
  first.pass(5000);
  // Either the running city is told of the correction, or it closes and the next one opens with
  // the opposite error, which cancels the first.
  if (when === 'runs') first.setClock(-wrong);
  const next = when === 'runs' ? first : reopen(first, -wrong);
  arrive(next.player, next.game.time);
  next.pass(5000);
  const { self, career } = next.player;
  // Effects get back the few seconds that ran since the page's last sign of life.
  expect(self.buffs.map(({ until }) => Math.floor((until! - next.game.time) / 10_000))).toEqual([5]);
  // A date that was paid for must not move with the clock in either direction.
  expect(self.premiumUntil).toBe(time + 10 * DAY);
  expect(career!.loginRewards).toMatchObject({ day: thaiDay(time), claimed: [5] });
  // A lower bound, as the seconds spent in the city may be added. The day's count must not start
  // again from zero.
  expect(career!.loginRewards!.milliseconds).toBeGreaterThanOrEqual(1e7);
  // Seen from eight years ahead the offer had long expired, yet it must not have been removed.
  expect(marketOf(next.game).listings).toEqual([offer]);
});

test('what an enemy left for somebody is still theirs when the server opens again', () => {
  const trial = startTrial();
  const { game, player } = trial;
  const items = [mint(game, 'scrap')];
  // Lock and life are as long as the closed time. If they ran on meanwhile, the pile would be gone
  // at the opening.
  drop(game, player.self, { kind: 'loot', label: '', owner: player.id, items, locked: AWAY_MS, life: AWAY_MS });
  const next = reopen(trial);
  next.pass(1000);
  expect(pilesOf(next.game)).toMatchObject([{ items, owner: player.id }]);
});

test('what somebody won waits ten minutes for them, and others may take it as soon as ever', () => {
  const { game, player, join, pass } = startTrial();
  const friend = join('ก้อง');
  const { lootLife: life, lootLock: locked } = RULES;
  drop(game, player.self, { kind: 'loot', label: '', owner: player.id, items: [mint(game, 'scrap')], locked, life });
  // Empties the city, so the winner is away for as long as the pile lies there.
  game.players.clear();
  pass(locked);
  const [pile] = pilesOf(game);
  // The winner's absence keeps the pile from vanishing but doesn't prolong the lock.
  expect(mayTake(pile!, friend, game.time)).toBe(true);
  pass(10 * 60_000);
  expect(pilesOf(game)).toEqual([pile]);
  pass(life);
  expect(pilesOf(game)).toEqual([]);
});

test('what was said while no page listened is new on return, and the rest is as old as it is', () => {
  const trial = startTrial();
  const { game, player, pass } = trial;
  tell(game, player, 'read');
  // Splits the messages: the one told before this moment counts as heard, the one told after it as
  // missed.
  player.heardAt = game.time;
  pass(20_000);
  tell(game, player, 'missed');
  const ages = reopen(trial).player.self.messages.map(({ at }) => game.time + AWAY_MS - at);
  // The first message keeps its true age, 20 seconds before closing and 60 while closed. The
  // missed one is dated to the opening, so its age is 0.
  expect(ages).toEqual([AWAY_MS + 20_000, 0]);
});
