import { fitnessFatigueCost } from '../../shared/body/fitness.ts';
import { attackDistance, damageAgainstArmor } from '../../shared/combat/combat-reach.ts';
import { weaponTiming } from '../../shared/combat/weapon-balance.ts';
import { enemyPacing } from '../../shared/enemies/combat-pacing.ts';
import { wornUnit } from '../../shared/items/customization.ts';
import { RULES } from '../../shared/items/rules.ts';
import { fortuneBoss, fortuneDamageMultiplier, fortuneValue } from '../../shared/town/fortune.ts';
import type { CommandResult } from '../../shared/types/commands.ts';
import { distance, isSafePosition } from '../../shared/world/world.ts';
import { remove } from './bag.ts';
import { roleStat } from './careers/career.ts';
import { nextBlow } from './careers/effects.ts';
import { gearOf, gearStat } from './figures.ts';
import { refuse, type Enemy, type Game, type Place, type Player } from './game.ts';
import { petStrength } from './pets/help.ts';
import { groupBonus } from './social/groups.ts';
import { headingTo, inSight, routeWithin } from './steps.ts';
import { counter, followThrough } from './tactics.ts';
import { nameOf } from './tell.ts';
import { wound } from './wounds.ts';

/** How far a player picks a target from without having chosen one. */
export const AIM_RANGE = 12;
const CRITICAL = 1.5;
/** Ends a pursuit a little inside the reach, since both sides move. */
const CLOSER = 0.15;
/** How far an enemy may wander before its pursuer looks for a new way. */
const STRAYED = 0.5;

export const isAlive = ({ body, returnsAt }: Enemy): boolean => body.hp > 0 && !returnsAt;

export const enemyHere = (place: Place, id: unknown): Enemy | undefined =>
  place.enemies.find((enemy) => enemy.body.id === id && isAlive(enemy));

export function nearestEnemy(
  { enemies }: Place,
  { self }: Player,
  reach: number,
  fits = (_: Enemy): boolean => true,
): Enemy | undefined {
  let nearest: Enemy | undefined;
  for (const enemy of enemies) {
    const away = distance(self, enemy.body);
    if (away >= reach || !isAlive(enemy) || !fits(enemy)) continue;
    reach = away;
    nearest = enemy;
  }
  return nearest;
}

/** Strikes when the enemy is in reach, and walks up to it when it isn't. */
export function engage(game: Game, place: Place, player: Player, enemy: Enemy): CommandResult | undefined {
  const { self } = player;
  if (isSafePosition(self)) return refuse('ในพื้นที่ปลอดภัยโจมตีไม่ได้');
  if (self.vehicle?.active) return refuse('ลงจากรถก่อนโจมตี');
  const inReach = attackDistance(self, enemy.body) <= self.attackRange && inSight(self.mapId, self, enemy.body);
  if (inReach) return strike(game, place, player, enemy);
  const heads = self.movement.approachTarget === enemy.body.id && self.path.at(-1);
  if (!heads || distance(heads, enemy.body) > self.attackRange + STRAYED) pursue(player, enemy);
  return self.path.length ? undefined : refuse('ไปถึงเป้าหมายไม่ได้');
}

export function pursue({ self }: Player, { body }: Enemy): void {
  self.movement.approachTarget = body.id;
  self.movement.keys = null;
  self.path = routeWithin(self, body, Math.max(0.5, self.attackRange - CLOSER));
}

const NOT_READY = 'กำลังเตรียมโจมตี';

/** Whether the weapon may strike again; if not, why. */
export function readyToStrike(game: Game, { self }: Player): CommandResult | undefined {
  const wait = (self.attackReadyAt ?? 0) - game.clock();
  return wait > 0 ? refuse(NOT_READY, { code: 'ATTACK_COOLDOWN', retryAfterMs: wait }) : undefined;
}

/** One blow or shot. It counts at once; the page shows it as it lands. */
export function strike(game: Game, place: Place, player: Player, enemy: Enemy): CommandResult | undefined {
  const early = readyToStrike(game, player);
  if (early) return early;
  const { self } = player;
  const { weapon } = gearOf(self);
  const ammoType = weapon?.ammoType;
  const round = ammoType && self.inventory.find(({ type }) => type === ammoType);
  if (ammoType && !round) return refuse(`กระสุนหมด · ไม่มี${nameOf(ammoType)}`);
  if (round) remove(self, [round.id]);

  const weaponType = weapon && wornUnit(self, 'weapon')?.type;
  swing(
    game,
    player,
    enemy.body,
    weaponType,
    weapon?.magazine ? { size: weapon.magazine, ms: weapon.reloadMs ?? 0 } : undefined,
  );
  const effort = (RULES.attackFatigueCost + gearStat(self, 'attackFatigue')) * enemyPacing(enemy.body).attackCost;
  self.fatigue = Math.min(100, self.fatigue + fitnessFatigueCost(effort, self.skills.fitness));
  const appetite = (RULES.hungerAttackPerSecond * self.attackCooldown) / 1000;
  self.hunger = Math.max(0, self.hunger - appetite * (1 - groupBonus(player, 'supplies')));

  const prepared = nextBlow(game, player);
  const luck = fortuneValue(player, 'zombieCriticalChance', game.time);
  const chance = gearStat(self, 'critChance') + roleStat(player, 'critChance') + luck;
  const critical = prepared.critical || game.random() < chance;
  const boss = fortuneBoss(enemy.body) ? gearStat(self, 'bossDamagePercent') : 0;
  const melee = ammoType ? 0 : gearStat(self, 'meleeDamagePercent');
  const group = enemy.turned ? 0 : groupBonus(player, 'hunter');
  const damage =
    self.damage *
    (1 + boss + melee + group + prepared.power + counter(game, player, enemy)) *
    fortuneDamageMultiplier(player, enemy.body, !!ammoType, game.time) *
    damageAgainstArmor(enemy.body, ammoType) *
    (critical ? CRITICAL : 1);
  const more = { source: 'player', actor: player.id, weaponType, ...(critical && { critical }) };
  wound(game, place, enemy, Math.max(1, Math.round(damage + petStrength(player, damage))), player, more);
  followThrough(game, player, enemy);
  return undefined;
}

/** The motion of one attack, and the time until the next. */
export function swing(
  game: Game,
  player: Player,
  at: { x: number; y: number },
  weaponType?: string,
  magazine?: { size: number; ms: number },
): void {
  const { self } = player;
  const now = game.clock();
  const { durationMs } = weaponTiming(weaponType, { attackCooldown: self.attackCooldown });
  player.shots = magazine ? (player.shots + 1) % magazine.size : 0;
  const reload = magazine && player.shots === 0 ? magazine.ms : 0;
  self.facing = headingTo(self, at);
  self.action = { type: 'attack', at: now, until: now + durationMs };
  self.lastAttack = now;
  self.lastAttackCooldown = self.attackCooldown + reload;
  self.attackReadyAt = now + self.attackCooldown + reload;
  player.exertedAt = now;
}
