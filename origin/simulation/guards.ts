import { GUARD_COMBAT } from '../../shared/town/khlongtoei-camp.ts';
import { distance } from '../../shared/world/world.ts';
import { isAlive } from './fight.ts';
import { livelyPlaces, type Game } from './game.ts';
import { headingTo } from './steps.ts';
import { wound } from './wounds.ts';

/** Whoever holds a post strikes what comes too near, and leaves bosses to others. */
export function liveGuards(game: Game): void {
  const { range, cooldown, windup, recovery, damage } = GUARD_COMBAT;
  for (const place of livelyPlaces(game)) {
    for (const guard of place.guards) {
      if (game.time < (guard.action?.at ?? 0) + cooldown) continue;
      const enemy = place.enemies.find(
        (each) => isAlive(each) && !each.body.bossId && distance(guard, each.body) <= range,
      );
      if (!enemy) continue;
      const strikeAt = game.time + windup;
      guard.facing = headingTo(guard, enemy.body);
      guard.action = { type: 'attack', at: game.time, strikeAt, until: strikeAt + recovery };
      wound(game, place, enemy, damage, undefined, { source: 'guard', actor: guard.id });
    }
  }
}
