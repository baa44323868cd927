import { fitnessFatigueCost } from '../../../shared/body/fitness.ts';
import { weaponTiming } from '../../../shared/combat/weapon-balance.ts';
import { enemyPacing } from '../../../shared/enemies/combat-pacing.ts';
import { wornUnit } from '../../../shared/items/customization.ts';
import { RULES } from '../../../shared/items/rules.ts';
import type { CommandResult } from '../../../shared/types/commands.ts';
import type { Point } from '../../../shared/types/world.ts';
import { distance, isSafePosition, pathfind } from '../../../shared/world/world.ts';
import { blowAgainst, inReach, load } from './blow.ts';
import { gearOf, gearStat } from '../figures.ts';
import { refuse, type Enemy, type Game, type Place, type Player, type Self } from '../game.ts';
import { groupBonus } from '../social/groups.ts';
import { headingTo, inSight, routeWithin } from '../moving/steps.ts';
import { followThrough } from './tactics.ts';
import { wound } from './wounds.ts';

/** Tiles within which a target is picked if none is chosen. */
export const AIM_RANGE = 12;
/** Tiles that a pursuer comes closer than the weapon needs, since both sides move. */
const CLOSER = 0.15;
/** Tiles that an enemy may move before its pursuer looks for a new route. */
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

/** Whether a player steers away from a spot. */
const steersAway = ({ movement: { keys }, x, y }: Player['self'], at: Point): boolean =>
  !!keys && keys.x * (at.x - x) + keys.y * (at.y - y) <= 0;

export const GET_OFF_FIRST = 'ลงจากรถก่อนโจมตี';

/** Strikes if the enemy is in reach, otherwise `walks` up to it. Whoever flees from it meanwhile isn't led back. */
export function engage(
  game: Game,
  place: Place,
  player: Player,
  enemy: Enemy,
  walks = true,
): CommandResult | undefined {
  const { self } = player;
  if (isSafePosition(self)) return refuse('ในพื้นที่ปลอดภัยโจมตีไม่ได้');
  if (self.vehicle?.active) return refuse(GET_OFF_FIRST);
  if (inReach(self, enemy.body)) return strike(game, place, player, enemy);
  // Whoever comes within reach a moment later is struck then.
  if (!walks) player.strikesAt = game.clock() + EARLY_MS;
  if (!walks || steersAway(self, enemy.body)) return undefined;
  const heads = self.movement.approachTarget === enemy.body.id && self.path.at(-1);
  if (!heads || distance(heads, enemy.body) > self.attackRange + STRAYED) pursue(player, enemy);
  return self.path.length ? undefined : refuse('ไปถึงเป้าหมายไม่ได้');
}

function pursue({ self }: Player, { body }: Enemy): void {
  self.movement.approachTarget = body.id;
  self.movement.keys = null;
  const { mapId } = self;
  const seesIt = (from: Point): boolean => inSight(mapId, from, body);
  // Weapons don't reach through walls: first to the corner from which the enemy is seen.
  const route = seesIt(self) ? [] : pathfind(self, body, { smooth: true });
  const around = route.slice(0, 1 + route.findIndex(seesIt));
  const corner = around.at(-1);
  const reach = Math.max(0.5, self.attackRange - CLOSER);
  self.path = [...around, ...routeWithin(corner ? { mapId, ...corner } : self, body, reach)];
}

/** Ends a walk up to an enemy. */
export function stop(self: Self): void {
  self.movement.approachTarget = null;
  self.path = [];
}

/** Most that a blow is late because it waited for a tick, or for a hand that strikes in time. */
const LATE_MS = 150;
const NOT_READY = 'กำลังเตรียมโจมตี';

/** Refuses if the weapon can't strike yet. */
export function readyToStrike(game: Game, { self }: Player): CommandResult | undefined {
  const wait = (self.attackReadyAt ?? 0) - game.clock();
  return wait > 0 ? refuse(NOT_READY, { code: 'ATTACK_COOLDOWN', retryAfterMs: wait }) : undefined;
}

/** Whoever strikes in the rhythm of their weapon presses a little early: that blow falls as soon as it can. */
const EARLY_MS = 500;

/** Keeps a blow for which the weapon is almost ready. */
export function strikesSoon(player: Player, { code, retryAfterMs = Infinity }: CommandResult): boolean {
  if (code !== 'ATTACK_COOLDOWN' || retryAfterMs > EARLY_MS) return false;
  player.strikesAt = player.self.attackReadyAt;
  return true;
}

/** One blow or shot. Its damage counts at once; the page shows it when it lands. */
export function strike(game: Game, place: Place, player: Player, enemy: Enemy): CommandResult | undefined {
  const { self } = player;
  const unready = readyToStrike(game, player) ?? load(self);
  if (unready) return unready;
  const weaponType = swing(game, player, enemy.body);
  const effort = (RULES.attackFatigueCost + gearStat(self, 'attackFatigue')) * enemyPacing(enemy.body).attackCost;
  self.fatigue = Math.min(100, self.fatigue + fitnessFatigueCost(effort, self.skills.fitness));
  const appetite = (RULES.hungerAttackPerSecond * self.attackCooldown) / 1000;
  self.hunger = Math.max(0, self.hunger - appetite * (1 - groupBonus(player, 'supplies')));

  const { damage, critical } = blowAgainst(game, player, enemy);
  const more = { source: 'player', actor: player.id, weaponType, ...(critical && { critical }) };
  wound(game, place, enemy, damage, player, more);
  followThrough(game, player, enemy);
  return undefined;
}

/** Starts the motion of an attack and the wait until the next; returns the type of the weapon. */
export function swing(game: Game, player: Player, at: Point): string | undefined {
  const { self } = player;
  const now = game.clock();
  const { weapon } = gearOf(self);
  const weaponType = weapon && wornUnit(self, 'weapon')?.type;
  const { durationMs } = weaponTiming(weaponType, { attackCooldown: self.attackCooldown });
  player.shots = weapon?.magazine ? (player.shots + 1) % weapon.magazine : 0;
  const reload = weapon?.magazine && !player.shots ? (weapon.reloadMs ?? 0) : 0;
  const cooldown = self.attackCooldown + reload;
  self.facing = headingTo(self, at);
  self.action = { type: 'attack', at: now, until: now + durationMs };
  player.reload = reload ? { type: 'reload', at: now + durationMs, until: now + cooldown } : undefined;
  self.lastAttack = now;
  self.lastAttackCooldown = cooldown;
  // What a blow waited too long is taken off the next wait, so that nobody is faster than who strikes in time.
  const late = now - (self.attackReadyAt ?? 0);
  self.attackReadyAt = now + cooldown - (late < LATE_MS ? late : 0);
  player.exertedAt = player.foughtAt = now;
  return weaponType;
}

/** Reloads an empty gun once the motion of the last shot is over, unless the player does something else. */
export function liveReloads(game: Game): void {
  for (const player of game.players.values()) {
    const { self, reload } = player;
    if (!reload || game.time < reload.at!) continue;
    player.reload = undefined;
    if (!self.dead && (self.action?.until ?? 0) <= game.time) self.action = reload;
  }
}
