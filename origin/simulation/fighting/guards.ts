import { GUARD_COMBAT } from '../../../shared/town/khlongtoei-camp.ts';
import { MOTORBIKE_TAXIS } from '../../../shared/town/motorbike-taxi.ts';
import { distance } from '../../../shared/world/world.ts';
import { enemyHere, isAlive } from './fight.ts';
import { livelyPlaces, type Enemy, type Game, type Place } from '../game.ts';
import { headingTo } from '../moving/steps.ts';
import { wound } from './wounds.ts';

const { maxHp, regenPerSecond, damage, range, impactRange, cooldown, windup, recovery } = GUARD_COMBAT;

type Guard = Place['guards'][number];

const DRIVERS = new Set(MOTORBIKE_TAXIS.map(({ id }) => id));

/** Guards strike enemies that come too near, but not bosses. Drivers leave alone whatever is after a player. */
const fights = ({ id }: Guard, { body }: Enemy): boolean => !body.bossId && !(DRIVERS.has(id) && body.zombieMemory);

export function liveGuards(game: Game, ms: number): void {
  for (const place of livelyPlaces(game)) {
    for (const guard of place.guards) {
      guard.hp = Math.min(maxHp, guard.hp! + (regenPerSecond * ms) / 1000);
      if (guard.action && !guard.action.resolved) strike(game, place, guard);
      if (game.time >= (guard.action?.at ?? 0) + cooldown) swing(game, place, guard);
    }
  }
}

function swing(game: Game, { enemies }: Place, guard: Guard): void {
  const enemy = enemies.find((each) => isAlive(each) && fights(guard, each) && distance(guard, each.body) <= range);
  if (!enemy) return;
  const strikeAt = game.time + windup;
  guard.facing = headingTo(guard, enemy.body);
  guard.action = { type: 'attack', at: game.time, strikeAt, until: strikeAt + recovery, target: enemy.body.id };
}

/** Lands the guard's blow if the enemy is still there, and still the guard's to fight. */
function strike(game: Game, place: Place, guard: Guard): void {
  const action = guard.action!;
  if (game.time < action.strikeAt!) return;
  guard.action = { ...action, resolved: true };
  const enemy = enemyHere(place, action.target);
  if (enemy && fights(guard, enemy) && distance(guard, enemy.body) <= impactRange)
    wound(game, place, enemy, damage, undefined, { source: 'guard', actor: guard.id });
}
