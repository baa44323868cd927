import { expect, test } from 'vitest';
import { BOSS_SPAWNS } from '../../../shared/enemies/bosses.ts';
import { startTrial } from '../../trial.ts';
import { pilesOf } from '../goods/piles.ts';
import { placeOf } from '../places.ts';
import { wound } from './wounds.ts';

test.each([
  { hits: { strong: 0.5, guards: 0.4, weak: 0.1 }, leaver: undefined, owner: 'strong' },
  { hits: { strong: 0.5, guards: 0.4, weak: 0.1 }, leaver: 'strong', owner: 'weak' },
  { hits: { strong: 0.3, guards: 0.6, weak: 0.1 }, leaver: undefined, owner: undefined },
  { hits: { strong: 0.3, guards: 0.45, weak: 0.25 }, leaver: undefined, owner: 'strong' },
])('a boss hit by $hits leaves its things to $owner when $leaver has left the game', ({ hits, leaver, owner }) => {
  const { game, join } = startTrial();
  const fighters = { strong: join('strong'), weak: join('weak'), guards: undefined };
  const { mapId, bossId } = BOSS_SPAWNS[0]!;
  const place = placeOf(game, { mapId, x: 9, y: 9, channel: 1 });
  const boss = place.enemies.find(({ body }) => body.bossId === bossId)!;
  const { strong, guards } = hits;
  wound(game, place, boss, boss.body.maxHp * strong, fighters.strong);
  wound(game, place, boss, boss.body.maxHp * guards, fighters.guards);
  if (leaver) game.players.delete(fighters.strong.id);
  wound(game, place, boss, boss.body.maxHp, fighters.weak);
  expect(pilesOf(game).map((pile) => game.everybody[pile.owner!]!.self.name)).toEqual(owner ? [owner] : []);
});
