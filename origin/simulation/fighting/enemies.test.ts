import { expect, test } from 'vitest';
import { LEVEL_XP } from '../../../shared/body/town.ts';
import { BOSSES } from '../../../shared/enemies/bosses.ts';
import { distance } from '../../../shared/world/world.ts';
import { startTrial } from '../../trial.ts';
import { careerOf } from '../careers/career.ts';
import { awaken, fightOn } from '../dungeon/akuma.ts';
import type { Enemy, Place } from '../game.ts';
import { arrive } from '../moving/arrival.ts';
import { warp } from '../moving/travel.ts';
import { placeOf } from '../places.ts';
import { enter } from '../town/newcomer.ts';

/** A player on an open street, and this many zombies in a row to the east. */
function pursuit(zombies: number) {
  const trial = startTrial();
  const { game, player } = trial;
  warp(game, player, { mapId: 'street', x: 12, y: 7.5 });
  arrive(player, game.clock());
  const place = placeOf(game, player.self);
  place.enemies = place.enemies.filter(({ body }) => !body.bossId).slice(0, zombies);
  place.enemies.forEach(({ body }, i) => Object.assign(body, { x: 15 + i, y: 7.5 }));
  const hunters = (): Enemy[] => place.enemies.filter(({ body }) => body.zombieMemory?.id === player.id);
  return { ...trial, place, hunters };
}

test('those who hunt together strike from places of their own', () => {
  const { player, place, pass } = pursuit(3);
  player.self.skills.combat = LEVEL_XP[9]!;
  pass(8000);
  const at = place.enemies.map(({ body }) => body);
  expect(at.every((body) => distance(body, player.self) < 1.4)).toBe(true);
  const gaps = at.flatMap((one) => at.filter((other) => other !== one).map((other) => distance(one, other)));
  expect(Math.min(...gaps)).toBeGreaterThan(0.4);
});

test.each([
  { beyond: -0.05, hurt: true },
  { beyond: 0.1, hurt: false },
])('who stands $beyond tiles beyond the cone of a blow is hurt: $hurt', ({ beyond, hurt }) => {
  const { player, place, pass } = pursuit(1);
  const { self } = player;
  const { body } = place.enemies[0]!;
  expect(pass(5000, () => !!body.action)).toBe(true);
  const { range = 0, facing = 0 } = body.action!;
  const { hp } = self;
  self.x = body.x + Math.cos(facing) * (range + beyond);
  self.y = body.y + Math.sin(facing) * (range + beyond);
  pass(3000, () => !!body.action?.resolved);
  expect(self.hp < hp).toBe(hurt);
});

test.each([
  { level: 1, hours: 0, struck: false, hunted: 2 },
  { level: 3, hours: 0, struck: true, hunted: 3 },
  { level: 3, hours: 0.7, struck: false, hunted: 4 },
  { level: 4, hours: 0, struck: false, hunted: 4 },
])('at Lv. $level, $hours hours after dawn, one struck: $struck, $hunted of four zombies hunt', (one) => {
  const { player, place, hunters, pass, setClock } = pursuit(4);
  setClock(one.hours * 3_600_000);
  player.self.skills.combat = LEVEL_XP[one.level - 1]!;
  if (one.struck) place.enemies.at(-1)!.wounds.set(player.id, 1);
  pass(500);
  expect(hunters().length).toBe(one.hunted);
});

test.each([
  { away: 'in town', minutes: 1, wait: false },
  { away: 'in town', minutes: 1, wait: false, friend: true },
  { away: 'in town', minutes: 0.3, wait: true },
  { away: 'on the other channel', minutes: 1, wait: false },
  { away: 'without a page', minutes: 10, wait: true },
])('whom zombies hunt is $away for $minutes minutes; they wait: $wait', ({ away, minutes, wait, friend }) => {
  const { game, player, place, ask, pass, join } = pursuit(2);
  const { x, y } = player.self;
  const goTo = (mapId: string, who = player): void => {
    warp(game, who, { mapId, x, y });
    arrive(who, game.clock());
  };
  pass(1000);
  player.immortal = true;
  if (away === 'in town') goTo('shelter');
  if (away === 'on the other channel') ask('channel', { channel: 2 });
  if (away === 'without a page') game.players.delete(player.id);
  pass(minutes * 60_000);
  if (away === 'in town') goTo('street', friend ? join('friend') : player);
  if (away === 'on the other channel') ask('channel', { channel: 1 });
  if (away === 'without a page') enter(game, player);
  arrive(player, game.clock());
  pass(100);
  expect(place.enemies.map(({ body, home }) => distance(body, home) > 1)).toEqual([wait, wait]);
});

const BARRICADE = { id: 'wall', type: 'barricade', skillId: '', name: '', owner: '', radius: 2, until: Infinity };

test.each([
  { by: 'a boss', steps: 0, walled: false, outcome: ['hurt', 'poisoned'] },
  { by: 'a boss', steps: 0, walled: true, outcome: [] },
  { by: 'a boss', steps: 2.5, walled: false, outcome: ['dodged'] },
  { by: 'the swordmaster', steps: 0, walled: false, outcome: ['hurt'] },
  { by: 'the swordmaster', steps: 2.5, walled: false, outcome: ['dodged'] },
])(
  'a skill of $by finds a player $steps tiles away, behind a barricade: $walled, who is then $outcome',
  ({ by, steps, walled, outcome }) => {
    const { game, player, pass } = startTrial(() => 0.5);
    const { self } = player;
    const { mapId, x, y } = BOSSES['boss-chemicalForeman']!;
    warp(game, player, { mapId, x: x + 1.2, y });
    arrive(player, game.clock());
    const place: Place = placeOf(game, self);
    const duel = by === 'the swordmaster' ? awaken(game, place, 'run') : undefined;
    const boss = duel?.enemy ?? place.enemies.find(({ body }) => body.bossId === 'boss-chemicalForeman')!;
    place.enemies = [boss];
    Object.assign(boss, { strikesAt: Infinity, specialAt: 0 });
    Object.assign(boss.body, { x, y });
    if (walled) place.devices = [{ ...BARRICADE, mapId, x: x + 1.2, y, power: 1, left: 9, pulseAt: 0, done: [] }];
    self.skills.combat = LEVEL_XP.at(-1)!;
    pass(100);
    const isActing = (): boolean => {
      if (duel) fightOn(game, duel, [player]);
      return !!boss.body.action;
    };
    expect(pass(5000, isActing)).toBe(true);
    const { hp } = self;
    self.y += steps;
    pass(3000, () => !isActing());
    const came = {
      hurt: self.hp < hp,
      poisoned: self.buffs.some(({ kind }) => kind === 'poison'),
      dodged: careerOf(player).dodgedFrom === boss.body.id,
    };
    expect(Object.entries(came).flatMap(([name, did]) => (did ? [name] : []))).toEqual(outcome);
  },
);
