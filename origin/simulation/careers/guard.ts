import { SURVIVOR_BUILD_RULES } from '../../../shared/careers/survivor-builds.ts';
import { distance } from '../../../shared/world/world.ts';
import type { Game, Player } from '../game.ts';
import { placeOf } from '../places.ts';
import { buildOf, careerOf, roleStat } from './career.ts';
import { draw, grant, mechanicOf, spend } from './effects.ts';
import { practise } from './practice.ts';

const MOST_REDUCED = 0.6;

/** The damage that is left after barricades, friends and the player's own skills. */
export function guarded(game: Game, player: Player, damage: number): number {
  if (barricaded(game, player)) return 0;
  const reduced = damage * (1 - Math.min(MOST_REDUCED, roleStat(player, 'incomingReduction')));
  spend(player, 'bodyGuard', game.time);
  return reduced - draw(player, 'braceAllyGuard', reduced, game.clock());
}

/** Lets a barricade take the whole blow, which uses up one of its charges. */
function barricaded(game: Game, { self }: Player): boolean {
  const wall = placeOf(game, self).devices?.find(
    (device) => device.type === 'barricade' && device.left > 0 && distance(device, self) <= device.radius,
  );
  if (!wall) return false;
  wall.left -= 1;
  if (!wall.left) wall.until = 0;
  const maker = game.players.get(wall.owner);
  if (maker) practise(game, maker, { kind: 'device', effect: 'absorb' });
  return true;
}

/** Remembers a wound by an enemy: healing it gives role experience for a while. */
export function noteWound(game: Game, player: Player, lost: number): void {
  const career = careerOf(player);
  const stale = game.time - career.wound.at > 60_000;
  career.wound = { hp: (stale ? 0 : career.wound.hp) + lost, at: game.time };
}

/** Records that the player has avoided a blow that would have hurt. */
export function dodged(game: Game, player: Player, damage: number, enemyId: string): void {
  const now = game.clock();
  const career = careerOf(player);
  career.dodgedAt = now;
  career.dodgedFrom = enemyId;
  practise(game, player, { kind: 'avoid', amount: damage });
  const counter = mechanicOf(buildOf(player).mechanic, 'dodgePrecisionHit');
  if (counter)
    grant(player, {
      name: 'dodgePrecisionHit',
      until: now + counter.durationMs,
      charges: counter.charges,
      amount: counter.powerPercent,
    });
  const dash = spend(player, 'dashAvoidRefund', now);
  career.focus = Math.min(SURVIVOR_BUILD_RULES.focusMax, career.focus + (dash?.amount ?? 0));
}
