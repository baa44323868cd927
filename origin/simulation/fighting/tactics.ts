import { TACTICAL_COMBAT, weaponTactics, type TacticInfo } from '../../../shared/combat/weapon-tactics.ts';
import { wornUnit } from '../../../shared/items/customization.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import { moveWithCollision } from '../../../shared/world/world.ts';
import { achieve } from '../careers/achievements.ts';
import { careerOf } from '../careers/career.ts';
import { canBeStopped, ordinary, stop, weaken, weakness } from '../careers/effects.ts';
import { practise } from '../careers/practice.ts';
import { gearOf } from '../figures.ts';
import type { Enemy, Game, Player } from '../game.ts';
import { closedToEnemies, headingTo } from '../moving/steps.ts';

/** What weapons do besides damage, without a button. */

const { blows: enough, controlCooldownMs, counterBonus, counterMs, lightMs, pushTiles, staggerMs } = TACTICAL_COMBAT;

const tacticOf = ({ self }: Player): Readonly<TacticInfo> => {
  const { weapon } = gearOf(self);
  return weaponTactics(weapon, weapon && wornUnit(self, 'weapon')?.type);
};

/** The enemy whose last blow the player avoided, while a counterblow is still stronger. */
function opening(player: Player, now: number): { enemyId: string; until: number } | undefined {
  const { dodgedAt = -Infinity, dodgedFrom } = careerOf(player);
  const until = dodgedAt + counterMs;
  if (tacticOf(player).family !== 'basic' || dodgedFrom === undefined || now > until) return undefined;
  return { enemyId: dodgedFrom, until };
}

/** Tactical state of the weapon in hand, for the player's own page. */
export function tacticsView(player: Player, now: number): NonNullable<SelfState['combatTactics']> {
  const { name, description } = tacticOf(player);
  const open = opening(player, now);
  return { opening: open ? { until: open.until } : null, weapon: { name, description } };
}

/** Damage bonus of a counterblow at the enemy whose last blow the player avoided; it counts once. */
export function counter(game: Game, player: Player, { body }: Enemy): number {
  if (opening(player, game.time)?.enemyId !== body.id) return 0;
  careerOf(player).dodgedFrom = undefined;
  return counterBonus;
}

/** Effects of a blow that landed: light weapons speed the player up, heavy and long ones in the end move the enemy. */
export function followThrough(game: Game, player: Player, enemy: Enemy): void {
  const { body } = enemy;
  const before = player.bout?.target === body.id ? player.bout.blows : 0;
  const blows = (before + 1) % enough;
  const { family } = tacticOf(player);
  player.bout = { target: body.id, blows, lightUntil: family === 'light' ? game.time + lightMs : 0 };
  if (blows || body.hp <= 0 || !ordinary(enemy) || enemy.turned || weakness(enemy, 'alert', game.time) !== undefined)
    return;
  if (family === 'heavy') stagger(game, player, enemy);
  if (family !== 'reach') return;
  const heading = headingTo(player.self, body);
  moveWithCollision(body, pushTiles * Math.cos(heading), pushTiles * Math.sin(heading), closedToEnemies(body.mapId));
  weaken(enemy, 'alert', game.time + controlCooldownMs);
}

/** Every stagger is practice; the title asks for blows that were stopped. */
function stagger(game: Game, player: Player, enemy: Enemy): void {
  if (canBeStopped(enemy, game.time)) achieve(game, player, 'controls');
  stop(enemy, game.time, staggerMs, controlCooldownMs);
  practise(game, player, { kind: 'control' });
}
