/*
 * Tests what a jump of the clock does to a running city. Two cities are set up alike and one clock
 * is moved by a year; both games are then flattened into numbers by path and compared. A number
 * that differs by a year has moved along, one that does not has kept its date. A second test moves
 * the clock ahead and back on several evenings and checks that the experience of the week stays
 * complete.
 */
import { expect, test } from 'vitest';
import { LEVEL_XP } from '../../shared/body/town.ts';
import { RADIO_BOARDS } from '../../shared/careers/radio-rescue.ts';
import { thaiDay } from '../../shared/economy/thai-day.ts';
import { FISHING_SPOTS } from '../../shared/items/fishing.ts';
import { expWeek, recordEarnedExp, weeklyPlayerExp } from '../../shared/progress/exp-ranking.ts';
import { startTrial, type Trial } from '../trial.ts';
import { careerOf } from './careers/career.ts';
import { SCHOOL } from './dungeon/live.ts';
import { transform } from './fighting/death.ts';
import { wound } from './fighting/wounds.ts';
import type { Player } from './game.ts';
import { garageOf } from './garage/record.ts';
import { mint, receive } from './goods/bag.ts';
import { marketOf } from './goods/market.ts';
import { drop } from './goods/piles.ts';
import { warp } from './moving/travel.ts';
import { placeOf } from './places.ts';
import { tell } from './tell.ts';
import { sitDownToFish } from './town/fishing.ts';

const SECOND = 1000;
const HOUR = 3600 * SECOND;
const DAY = 24 * HOUR;
const YEAR = 365 * DAY;

/** A city in which something of every kind is going on. */
function busyEvening(): Trial {
  const trial = startTrial();
  const { game, player, ask, join, pass } = trial;
  const { time } = game;
  // Warps the player and confirms the arrival on their behalf, before anything is asked of them at
  // the new place.
  const put = (who: Player, mapId: string, x: number, y: number): Player => {
    warp(game, who, { mapId, x, y });
    ask('arrived', {}, who);
    return who;
  };
  // Stops the setup when a command is refused. Otherwise the comparison would pass on a city that
  // lacks the very thing it is meant to cover.
  const must = (...asked: Parameters<typeof ask>): void => expect(ask(...asked)).toMatchObject({ ok: true });

  // One each in the dungeon, at a radio and in a taxi, two in the ring, two trading, and one fishing.
  player.self.skills.combat = LEVEL_XP[10]!;
  receive(player.self, [mint(game, 'sakuraKey')]);
  put(player, SCHOOL.mapId, SCHOOL.x, SCHOOL.y);
  pass(200);
  must('dungeon', { action: 'create' });
  must('dungeon', { action: 'start' });
  const { mapId, x, y } = RADIO_BOARDS.street!;
  const runner = put(join('runner'), mapId, x, y);
  runner.immortal = true;
  pass(200);
  must('radioRescue', { action: 'start', missionId: 'streetCourier', tier: 'scout' }, runner);
  for (const name of ['red', 'blue']) {
    const fighter = put(join(name), 'fight77', 8, 17);
    ask('interact', { target: 'fight77-sing' }, fighter);
    pass(20 * SECOND, () => fighter.self.interaction?.id === 'fight77-sing');
    must('fight77', { action: 'join' }, fighter);
  }
  const [seller, buyer] = [7, 8].map((at) => put(join(`trader ${at}`), 'headquarters-inside', at, 9)) as [
    Player,
    Player,
  ];
  pass(100);
  must('tradeInvite', { target: buyer.id }, seller);
  const angler = join('angler');
  receive(angler.self, [mint(game, 'fishingRod')]);
  put(angler, FISHING_SPOTS[1]!.mapId, FISHING_SPOTS[1]!.x, FISHING_SPOTS[1]!.y);
  sitDownToFish(game, angler, false, FISHING_SPOTS[1]!);
  game.match!.away = { [player.id]: SECOND };

  // A player on the street with enemies, wounds, cooldowns, a charging battery, and things with a date.
  const walker = put(join('walker'), 'street', 15, 9);
  walker.immortal = true;
  walker.self.buffs = [
    { kind: 'poison', damage: 1, interval: 2000, remaining: 30, until: time + 60 * SECOND },
    { source: 'food', stat: 'hp', amount: 0.1, until: time + 10 * 60 * SECOND },
  ];
  // Two kinds of moment side by side: the meal and the crafting are waited for and move with the
  // clock, while the premium time ends on a date and has to stay.
  Object.assign(walker.self, { mealReadyAt: time + HOUR, craftReadyAt: time + HOUR, premiumUntil: time + 10 * DAY });
  careerOf(walker).readyAt = { trap: time + HOUR };
  careerOf(walker).loginRewards = { day: thaiDay(time), milliseconds: 2 * HOUR, claimed: [5] };
  walker.onlineTime = { total: 9 * HOUR, week: 9 * HOUR, weekStart: expWeek(time).start };
  Object.assign(garageOf(walker), {
    miniOwned: true,
    miniChargeEndsAt: time + HOUR,
    charging: [{ slot: 0, item: mint(game, 'scooterBatteryRare'), startAt: time, endAt: time + 2 * HOUR }],
  });
  const place = placeOf(game, walker.self);
  wound(game, place, place.enemies[0]!, 1e6, walker);
  const trap = { id: 'trap', type: 'trap', skillId: '', name: '', owner: walker.id, radius: 1, power: 1, left: 1 };
  place.devices = [{ ...trap, mapId: 'street', x: 3, y: 3, until: time + HOUR, pulseAt: time, done: [] }];
  const pile = { kind: 'loot', label: '', owner: walker.id, locked: 60 * SECOND, life: HOUR } as const;
  drop(game, walker.self, { ...pile, items: [mint(game, 'scrap')] });
  transform(game, put(join('victim'), 'street', 30, 9));
  const offer = { id: 'sale', item: mint(game, 'vest'), sellerId: walker.id, price: 1, diamondPrice: 0, at: time };
  // The offer lies three days ahead but is tied to the calendar, so the test below expects
  // `market` among what stays.
  marketOf(game).listings = [{ ...offer, expiresAt: time + 3 * DAY, currency: 'mixed' }] as never;
  tell(game, walker, 'hello');
  pass(SECOND);
  return trial;
}

/** All numbers in the city's records, by path. Random ids are left out. */
function numbersIn(value: unknown, path = '', met = new Set<unknown>()): [path: string, value: number][] {
  if (typeof value === 'number' && Number.isFinite(value)) return [[path, value]];
  // `met` ends cycles, and lists an object that is reachable in several ways only under the path
  // found first.
  if (typeof value !== 'object' || value === null || met.has(value)) return [];
  met.add(value);
  const rows = value instanceof Map ? [...value] : Object.entries(value);
  // A key with a digit or hyphen is replaced by its position, since random ids differ between the
  // two cities while the order of entries is the same. The third entry with a key like `q-41`
  // becomes `/2`, whereas `until` stays `/until`.
  return rows.flatMap(([key, inner], i) => numbersIn(inner, `${path}/${/[-\d]/.test(String(key)) ? i : key}`, met));
}

/** Paths at which two cities differ by more than the trial itself explains. */
function differences({ game }: Trial, other: Trial): Map<string, number> {
  const others = new Map(numbersIn(other.game));
  // The other city minus this one, so a clock set ahead gives positive values. A path that is
  // absent there counts as 0 and appears with its whole value negated; a path found only there is
  // not noticed.
  const by = numbersIn(game).map(([path, value]) => [path, (others.get(path) ?? 0) - value] as const);
  // Differences of up to a minute are ignored, as the two cities need not run exactly alike.
  return new Map(by.filter(([, ms]) => Math.abs(ms) > 60 * SECOND));
}

test('a clock that is set moves what runs for a while, and leaves alone what has a date', () => {
  const [even, jumped] = [busyEvening(), busyEvening()];
  const live = (): void => [even, jumped].forEach(({ pass }) => pass(20 * SECOND));
  jumped.setClock(YEAR);
  live();
  const moved = differences(even, jumped);
  // Moments here are larger than a year, so a smaller number is an amount or a duration. If one
  // moved by a year, the jump took it for a moment: a lock of 60000 would then last a year longer.
  const amounts = numbersIn(even.game).filter(([path, value]) => value < YEAR && moved.get(path) === YEAR);
  expect(amounts).toEqual([]);
  // The reverse check: numbers large enough to be moments that did not move by exactly a year.
  const stayed = numbersIn(even.game).filter(([path, value]) => value > YEAR && moved.get(path) !== YEAR);
  // `$` matches at the end of any path, so one outside the list gives an empty name instead of a
  // failing match. The comparison below is exact: an unexpected name fails it, and so does an
  // expected one that is gone.
  const dated = new Set(
    stayed.map(([path]) => path.match(/premiumUntil|market|masteries|Ranking|onlineTime|playTime|$/)![0]),
  );
  expect([...dated].sort()).toEqual(['Ranking', 'market', 'masteries', 'onlineTime', 'playTime', 'premiumUntil']);
  // Setting the clock back has to undo the jump, so that both cities agree again.
  jumped.setClock(-YEAR);
  live();
  // Only records written meanwhile carry the date of that time.
  expect([...differences(even, jumped).keys()].filter((path) => !path.includes('/recent/'))).toEqual([]);
});

// Each row gives the shift before the first evening, then how far the clock is ahead on each of
// three evenings.
test.each([
  ['shows another day for some seconds, once', 9 * HOUR, [4 * HOUR, 0, 0]],
  ['starts hours ahead every evening', 6 * HOUR, [7 * HOUR, 7 * HOUR, 7 * HOUR]],
])('a clock that %s takes no evening out of the week', (_, evening, wrong) => {
  const { game, player, pass, setClock } = startTrial();
  const earn = (): void => recordEarnedExp(player.self, 'combat', 1000, game.time);
  setClock(evening);
  for (const ahead of wrong) {
    earn();
    setClock(ahead);
    // Nothing is earned while the clock is ahead; these seconds only let the city run under the
    // other time.
    pass(10 * SECOND);
    setClock(-ahead);
    earn();
    pass(10 * SECOND);
    // Completes the day: the two passes took 20 seconds and the shift was taken back, so the next
    // evening begins exactly 24 hours after this one.
    setClock(DAY - 20 * SECOND);
  }
  // Three evenings with two earnings of 1000 each. A day dropped from the week or counted twice
  // would change the sum.
  expect(weeklyPlayerExp(player.self, game.time)).toBe(6000);
});
