import { incomingDamage } from '../../../shared/body/toughness.ts';
import { attackDistance, type AttackTarget, damageAgainstArmor } from '../../../shared/combat/combat-reach.ts';
import { fortuneBoss, fortuneDamageMultiplier, fortuneValue } from '../../../shared/town/fortune.ts';
import type { CommandResult } from '../../../shared/types/commands.ts';
import type { Point } from '../../../shared/types/world.ts';
import { remove } from '../goods/bag.ts';
import { roleStat } from '../careers/career.ts';
import { armorOpening, nextBlow } from '../careers/effects.ts';
import { gearOf, gearStat } from '../figures.ts';
import { refuse, type Enemy, type Game, type Player, type Self } from '../game.ts';
import { petStrength } from '../pets/help.ts';
import { groupBonus } from '../social/groups.ts';
import { inSight } from '../moving/steps.ts';
import { counter } from './tactics.ts';
import { nameOf } from '../tell.ts';

/** Reach and damage of a player's blow or shot, for ordinary attacks, techniques and the fight ring. */

const CRITICAL = 1.5;
/** Share of a weapon's damage that counts between players. */
const SPARRING = 0.3;

export interface Blow {
  damage: number;
  critical: boolean;
}

export const inReach = (self: Self, target: Point & AttackTarget): boolean =>
  attackDistance(self, target) <= self.attackRange && inSight(self.mapId, self, target);

/** Refuses if the weapon in hand needs rounds and the player has none. */
export function outOfAmmo(self: Self): CommandResult | undefined {
  const ammoType = gearOf(self).weapon?.ammoType;
  if (!ammoType || self.inventory.some(({ type }) => type === ammoType)) return undefined;
  return refuse(`กระสุนหมด · ไม่มี${nameOf(ammoType)}`);
}

/** Loads a round for the weapon in hand, or refuses if the player has none. */
export function load(self: Self): CommandResult | undefined {
  const ammoType = gearOf(self).weapon?.ammoType;
  const round = ammoType && self.inventory.find(({ type }) => type === ammoType);
  if (!round) return outOfAmmo(self);
  remove(self, [round.id]);
  return undefined;
}

/** `share` scales the weapon's damage; techniques do more or less than an ordinary blow. */
export function blowAgainst(game: Game, player: Player, enemy: Enemy, share = 1): Blow {
  const { self } = player;
  const { body, turned } = enemy;
  const ammoType = gearOf(self).weapon?.ammoType;
  const prepared = nextBlow(game, player);
  const luck = fortuneValue(player, 'zombieCriticalChance', game.time);
  const chance = gearStat(self, 'critChance') + roleStat(player, 'critChance') + luck;
  const critical = prepared.critical || game.random() < chance;
  const boss = fortuneBoss(body) ? gearStat(self, 'bossDamagePercent') : 0;
  const melee = ammoType ? 0 : gearStat(self, 'meleeDamagePercent');
  const group = turned ? 0 : groupBonus(player, 'hunter');
  const armor = damageAgainstArmor(body, ammoType);
  const damage =
    self.damage *
    share *
    (1 + boss + melee + group + prepared.power + counter(game, player, enemy)) *
    fortuneDamageMultiplier(player, body, !!ammoType, game.time) *
    (armor + Math.max(0, 1 - armor) * armorOpening(enemy, game.time)) *
    (critical ? CRITICAL : 1);
  return { damage: Math.max(1, Math.floor(damage + petStrength(player, damage) + game.random())), critical };
}

/** In the ring neither luck nor friends' bonuses count. */
export function blowInRing(game: Game, { self }: Player, rival: Self): Blow {
  const critical = game.random() < gearStat(self, 'critChance');
  const { defense, toughnessDamageReduction } = rival as { defense: number; toughnessDamageReduction?: number };
  const blow = self.damage * SPARRING * (critical ? CRITICAL : 1);
  const taken = incomingDamage(blow, { defense: defense * SPARRING, toughnessDamageReduction });
  return { damage: Math.max(1, Math.round(taken)), critical };
}
