import { EventEmitter } from 'node:events';
import type { ServerResponse } from 'node:http';
import { expect, test } from 'vitest';
import { RADIO_BOARDS } from '../shared/careers/radio-rescue.ts';
import { LEVEL_XP } from '../shared/body/town.ts';
import { FISHING_SPOTS } from '../shared/items/fishing.ts';
import { City } from './city.ts';
import { mint, receive } from './simulation/goods/bag.ts';
import { SCHOOL } from './simulation/dungeon/live.ts';
import type { Lasting, Player } from './simulation/game.ts';
import { arrive } from './simulation/moving/arrival.ts';
import { warp } from './simulation/moving/travel.ts';
import { tell } from './simulation/tell.ts';
import { sitDownToFish } from './simulation/town/fishing.ts';
import { startTrial, type Trial } from './trial.ts';

const AWAY_MS = 60_000;

/** The city as the next server reads it from its file, with the player back on their page. */
function reopen({ game, player: { id } }: Trial): { player: Player; pass(ms: number, until?: () => boolean): boolean } {
  const kept = JSON.parse(JSON.stringify({ city: game.city, players: game.everybody })) as Lasting;
  let now = game.time + AWAY_MS;
  const city = new City(kept, () => now);
  const player = kept.players[id]!;
  const line = Object.assign(new EventEmitter(), { writeHead() {}, write() {}, end() {}, destroy() {} });
  city.listen(`${id}/page`, player, line as unknown as ServerResponse);
  return {
    player,
    pass(ms, until = () => false) {
      for (let left = ms; left > 0 && !until(); left -= 100) {
        now += 100;
        city['beat']();
      }
      return until();
    },
  };
}

test('a fish that was on the line is landed after a restart', () => {
  const trial = startTrial(() => 0.5);
  const { game, player } = trial;
  receive(player.self, [mint(game, 'fishingRod')]);
  warp(game, player, FISHING_SPOTS[1]!);
  sitDownToFish(game, player, false, FISHING_SPOTS[1]!);
  const next = reopen(trial);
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
  expect(next.player.self.messages).toMatchObject([{ text: expect.stringContaining('เซิร์ฟเวอร์เปิดใหม่') }]);
  expect(next.player.career!.radio!.readyAt).toBeLessThan(game.time + AWAY_MS + 300);
});

test('whoever waited under the school’s roof for the others hears, once, that the party is gone', () => {
  const trial = startTrial();
  const { player, ask, pass } = trial;
  player.self.skills.combat = LEVEL_XP.at(-1)!;
  warp(trial.game, player, SCHOOL);
  pass(200);
  expect(ask('dungeon', { action: 'create' }).ok).toBe(true);
  const next = reopen(trial);
  next.pass(300);
  expect(next.player.self.messages).toMatchObject([{ text: expect.stringContaining('ปาร์ตี้') }]);
});

test('what ran on somebody when the server closed has as long to run when it opens', () => {
  const trial = startTrial();
  const { game, player } = trial;
  player.heardAt = game.time;
  player.self.buffs = [{ source: 'food', until: game.time + 30_000 }];
  const next = reopen(trial);
  arrive(next.player, game.time + AWAY_MS);
  next.pass(25_000);
  expect(next.player.self.buffs).toHaveLength(1);
});

test('what was said while no page listened is new on return, and the rest is as old as it is', () => {
  const trial = startTrial();
  const { game, player, pass } = trial;
  tell(game, player, 'read');
  player.heardAt = game.time;
  pass(20_000);
  tell(game, player, 'missed');
  const ages = reopen(trial).player.self.messages.map(({ at }) => game.time + AWAY_MS - at);
  expect(ages).toEqual([AWAY_MS + 20_000, 0]);
});
