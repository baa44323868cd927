import { expect, test } from 'vitest';
import { LEVEL_XP } from '../../../shared/body/town.ts';
import { distance } from '../../../shared/world/world.ts';
import { startTrial } from '../../trial.ts';
import type { Enemy } from '../game.ts';
import { arrive } from '../moving/arrival.ts';
import { warp } from '../moving/travel.ts';
import { placeOf } from '../places.ts';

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
