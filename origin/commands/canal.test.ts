import { expect, test } from 'vitest';
import { inFightRing } from '../../shared/districts/canal77.ts';
import { matchView } from '../simulation/fighting/ring.ts';
import { headingTo } from '../simulation/moving/steps.ts';
import type { Player } from '../simulation/game.ts';
import { enter } from '../simulation/town/newcomer.ts';
import { arrive, awaitPage } from '../simulation/moving/arrival.ts';
import { startTrial, type Trial } from '../trial.ts';
import { meet, put } from '../trial-steps.ts';

const SECOND = 1000;
const MINUTE = 60 * SECOND;

test('three favours for the people of the canal', () => {
  const trial = startTrial();
  const { player, ask, pass } = trial;
  player.immortal = true;
  const favour = (questId: string, giver: string, goal: string, turnIn: string, map = 'canal77'): void => {
    put(trial, 'canal77', 12, 13);
    meet(trial, giver);
    expect(ask('canal77', { action: 'accept', questId }), questId).toMatchObject({ ok: true });
    ask('interact', { target: goal });
    pass(MINUTE, () => !player.errand);
    if (map !== 'canal77') put(trial, map, 10, 17);
    meet(trial, turnIn);
    expect(ask('canal77', { action: 'submit', questId }), questId).toMatchObject({ ok: true });
  };
  put(trial, 'canal77', 12, 13);
  meet(trial, 'canal77-phak');
  expect(ask('canal77', { action: 'accept', questId: 'canal77-repair' }).ok).toBe(false);
  favour('canal77-light', 'canal77-bunsong', 'canal77-win', 'canal77-bunsong');
  favour('canal77-medicine', 'canal77-win', 'canal77-medical-crate', 'fight77-rin', 'fight77');
  favour('canal77-repair', 'canal77-phak', 'canal77-parts-crate', 'canal77-phak');
  expect(ask('canal77', { action: 'submit', questId: 'canal77-repair' }).ok).toBe(false);
  expect(player.self.skills.combat).toBeGreaterThanOrEqual(200);
});

/** Puts two players into the ring: the trial's own, and the returned one. */
function challenge(trial: Trial, loadingMs = 0): Player {
  const blue = trial.join('เพลิง');
  for (const player of [trial.player, blue]) {
    put(trial, 'fight77', 8, 17, player);
    meet(trial, 'fight77-sing', player);
    player.self.facing = 2;
    expect(trial.ask('fight77', { action: 'join' }, player)).toMatchObject({ ok: true });
    trial.pass(loadingMs);
  }
  return blue;
}

test('two fight in the ring until one of them is down, and both walk out whole', () => {
  const trial = startTrial();
  const { game, ask, pass } = trial;
  const blue = challenge(trial);
  expect(matchView(game, 'fight77')).toMatchObject({
    status: 'countdown',
    fighters: [{ name: 'มะลิ' }, { name: 'เพลิง' }],
  });
  for (const [self, rival] of [[trial.player.self, blue.self] as const, [blue.self, trial.player.self] as const])
    expect(self.facing, 'nobody sees behind their back').toBeCloseTo(headingTo(self, rival));
  expect(pass(11 * SECOND, () => game.match?.status === 'active')).toBe(true);
  expect(blue.self.interaction, 'the counter covers the ring').toBeNull();
  const items = blue.self.inventory;
  expect(
    pass(2 * MINUTE, () => {
      ask('attack');
      return game.match?.status === 'finished';
    }),
  ).toBe(true);
  expect(game.match).toMatchObject({ winner: 'มะลิ' });
  expect(blue.self).toMatchObject({ hp: blue.self.maxHp, inventory: items });
  expect(blue.self.dead).toBeFalsy();
  expect(pass(MINUTE, () => !game.match)).toBe(true);
});

test.each([
  ['stays away', 120, [16]],
  ['comes and goes', 120, [8, 8]],
  ['is away when the round ends', 8, [10]],
])('who is ahead in the ring and %s has lost', (_how, roundSeconds, absences) => {
  const trial = startTrial();
  const { game, player: red, ask, pass } = trial;
  const blue = challenge(trial);
  pass(11 * SECOND, () => game.match?.status === 'active');
  for (const player of [red, blue]) ask('arrived', {}, player);
  pass(5 * SECOND, () => (ask('attack'), blue.self.hp < blue.self.maxHp));
  game.match!.until = game.time + roundSeconds * SECOND;
  for (const seconds of absences) {
    awaitPage(red, game.time);
    game.players.delete(red.id);
    expect(ask('attack', {}, blue).error).toContain('กำลังกลับเข้าลาน');
    pass(seconds * SECOND);
    enter(game, red);
    ask('arrived');
  }
  expect(game.match).toMatchObject({ status: 'finished', winner: 'เพลิง' });
});

test('a page that loads slowly loses no fight in the ring, and hides nobody twice', () => {
  const trial = startTrial();
  const { game, player: red, pass } = trial;
  challenge(trial);
  pass(11 * SECOND);
  const loadAnew = (seconds: number): void => {
    awaitPage(red, game.time);
    pass(5 * SECOND);
    red.expectedAt = game.time;
    pass((seconds - 5) * SECOND, () => {
      red.heardAt = game.time;
      awaitPage(red, game.time);
      return false;
    });
    arrive(red, game.time);
    pass(SECOND);
  };
  loadAnew(30);
  expect(game.match!.status).toBe('active');
  loadAnew(6);
  expect(game.match).toMatchObject({ status: 'finished', winner: 'เพลิง' });
});

test('whoever waits for a rival keeps their place while the page loads', () => {
  const trial = startTrial();
  challenge(trial, 18 * SECOND);
  expect(trial.game.match!.status).toBe('active');
});

test('two who are gone from the ring together have both not won', () => {
  const trial = startTrial();
  const { game, player: red, pass } = trial;
  const blue = challenge(trial);
  pass(11 * SECOND);
  for (const { id } of [red, blue]) game.players.delete(id);
  pass(16 * SECOND);
  expect(game.match).toMatchObject({ status: 'finished', reason: expect.stringContaining('หลุดเกม') });
  expect(game.match!.winner).toBeUndefined();
});

test.each([
  ['waiting alone', 1, false],
  ['in the middle of a fight', 2, false],
  ['as the server opens anew', 2, true],
])('who leaves the ring %s finds themselves outside the fence', (_when, fighters, restarted) => {
  const trial = startTrial();
  const { game, player, ask, pass } = trial;
  const friend = trial.join('เพลิง');
  for (const fighter of [player, friend].slice(0, fighters)) {
    put(trial, 'fight77', 8, 17, fighter);
    meet(trial, 'fight77-sing', fighter);
    fighter.self.hp = 5;
    ask('fight77', { action: 'join' }, fighter);
    expect(fighter.self.hp).toBe(5);
  }
  pass(11 * SECOND);
  game.players.delete(player.id);
  if (restarted) Object.assign(game, { match: undefined, run: 'next-' });
  else pass(16 * SECOND);
  enter(game, player);
  pass(SECOND);
  expect(inFightRing(player.self)).toBe(false);
  expect(player.self.hp > 50, 'only a fight makes whole').toBe(fighters > 1);
  meet(trial, 'fight77-sing');
  expect(ask('fight77', { action: 'join' })).toMatchObject({ ok: true });
});

test('who waits in the ring can give up with its host, over the fence', () => {
  const trial = startTrial();
  const { player, ask, pass } = trial;
  put(trial, 'fight77', 8, 17);
  meet(trial, 'fight77-sing');
  ask('fight77', { action: 'join' });
  expect(player.self).toMatchObject({ interaction: { id: 'fight77-sing' }, canal77: { participant: true } });
  ask('closeInteraction');
  meet(trial, 'fight77-sing');
  expect(inFightRing(player.self)).toBe(true);
  expect(ask('fight77', { action: 'surrender' })).toMatchObject({ ok: true });
  pass(SECOND);
  expect(inFightRing(player.self)).toBe(false);
});
