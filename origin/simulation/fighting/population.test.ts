/*
 * Builds the enemies of each map that isn't legacy and compares them with the encyclopedia's
 * encounters. Both sides become sets of map, kind and level, so repeated enemies don't count.
 */
import { expect, test } from 'vitest';
import { encounters } from '../../../shared/encyclopedia/wiki.ts';
import { MAPS } from '../../../shared/world/world.ts';
import type { Game } from '../game.ts';
import { enemiesOf } from './population.ts';

test('the encyclopedia lists the enemies that the city makes, and no others', () => {
  // An empty city is enough, since the lists of bosses and turned players are created when first
  // read.
  const game = { city: {} } as Game;
  const made = Object.values(MAPS)
    .filter(({ legacy }) => !legacy)
    .flatMap(({ id }) => enemiesOf(game, id, 0).map(({ body }) => `${id} ${body.kind} ${body.level}`));
  const listed = encounters.map(({ mapId, kind, level }) => `${mapId} ${kind} ${level}`);
  expect([...new Set(listed)].sort()).toEqual([...new Set(made)].sort());
});
