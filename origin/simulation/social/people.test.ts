/*
 * Checks the place to which a player's friends are led. From random free spots on the maps it has
 * to be on the same map, reachable on foot and about a step away; from inside the fight ring it
 * has to lie outside and be reachable from the portal.
 */
import { expect, test } from 'vitest';
import { inFightRing } from '../../../shared/districts/canal77.ts';
import { blocked, distance, MAPS, objectsOn, pathfind } from '../../../shared/world/world.ts';
import { dice, startTrial } from '../../trial.ts';
import { friendOf } from './people.ts';

test('friends are led to a place beside each other, wherever one of them stands', () => {
  const { game, player } = startTrial();
  const random = dice(2);
  for (const { id: mapId, width, height } of Object.values(MAPS))
    for (let i = 0; i < 40; i += 1) {
      const at = { mapId, x: random() * width, y: random() * height };
      // A spot in the ring is skipped because its friends are led to the fence, where the distance
      // checked below need not hold.
      if (blocked(at.x, at.y, mapId) || inFightRing(at)) continue;
      Object.assign(player.self, at);
      const { location } = friendOf(game, player);
      const away = distance(location!, at);
      const walks = pathfind(at, location!).length > 0;
      expect([location!.mapId, walks, away > 0.8 && away < 2], JSON.stringify([at, location])).toEqual([
        mapId,
        true,
        true,
      ]);
      // `toBe` compares identity: a new record with equal content would fail here.
      expect(friendOf(game, player), 'the record of somebody who stands still').toBe(friendOf(game, player));
    }
});

test('friends of a fighter are led to where one can walk, outside the ring', () => {
  const { game, player } = startTrial();
  const [door] = objectsOn('fight77').filter(({ kind }) => kind === 'portal');
  Object.assign(player.self, { mapId: 'fight77', x: 7, y: 9.5 });
  const { location } = friendOf(game, player);
  expect([inFightRing(location), pathfind(door!, location!).length > 0]).toEqual([false, true]);
});
