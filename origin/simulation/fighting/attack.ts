import { COURAGE_DUMMY } from '../../../shared/story/courage-yard.ts';
import type { CommandResult } from '../../../shared/types/commands.ts';
import { distance, isSafePosition, sameMap } from '../../../shared/world/world.ts';
import { refuse, type Enemy, type Game, type Player } from '../game.ts';
import { arrive, goTo, isBesideDummy } from '../moving/errands.ts';
import { placeOf } from '../places.ts';
import { isBusy, standUp } from '../town/activities.ts';
import { inReach } from './blow.ts';
import { AIM_RANGE, enemyHere, engage, nearestEnemy, readyToStrike, stop, strikesSoon } from './fight.ts';
import { rivalOf, spar } from './ring.ts';

/** Time from a blow until a hand has stopped because the enemy fell. */
const SEEN_MS = 1000;

/** Strikes as the player asks, at the latest a moment later. */
export function attack(game: Game, player: Player): CommandResult | undefined {
  const refused = strikeNow(game, player);
  return refused && strikesSoon(player, refused) ? undefined : refused;
}

/** Makes up for a blow that was asked for a little early, at whoever is in reach by now: it leads nobody anywhere. */
export function strikeLate(game: Game, player: Player): void {
  const { self, strikesAt } = player;
  if (!strikesAt || game.time < strikesAt) return;
  const foe = rivalOf(game, player)?.self ?? aimedAt(game, player)?.body ?? (self.walking ? undefined : COURAGE_DUMMY);
  const isNear = foe === COURAGE_DUMMY ? isBesideDummy(self) : foe && inReach(self, foe);
  if (isNear && !isBusy(player)) strikeNow(game, player);
  player.strikesAt = undefined;
}

/** How long the enemy that a press has picked is meant by the next one, though another may be nearer by then. */
const PICKED_MS = 5000;

/**
 * The enemy that the player chose, or else one in reach, the last one first. With nobody in reach it is the one just
 * picked, or else the nearest.
 */
function aimedAt(game: Game, player: Player): Enemy | undefined {
  const { self, chosen, pickedAt = 0 } = player;
  const place = placeOf(game, self);
  const last = enemyHere(place, self.target);
  if (last && (last.body.id === chosen || inReach(self, last.body))) return last;
  const near = nearestEnemy(place, player, AIM_RANGE, ({ body }) => inReach(self, body));
  if (near) return near;
  if (last && game.clock() < Math.max(pickedAt, self.lastAttack ?? 0) + PICKED_MS) return last;
  return nearestEnemy(place, player, AIM_RANGE);
}

/** Strikes; the player first walks up to the enemy if it is out of reach. */
function strikeNow(game: Game, player: Player): CommandResult | undefined {
  const { self } = player;
  const rival = rivalOf(game, player);
  const enemy = aimedAt(game, player);
  const isMeant = !!enemy && (enemy.body.id === self.target || inReach(self, enemy.body));
  const isHunted = enemy?.body.zombieMemory?.id === player.id;
  const getsUp = self.resting?.phase === 'sitting' && !isSafePosition(self) && (!!rival || isMeant || isHunted);
  if (self.dead || (self.resting && !getsUp)) return refuse('ตอนนี้สู้ไม่ได้');
  if (getsUp || self.training) standUp(game, player);
  if (rival) return spar(game, player, rival);
  if (!enemy && sameMap(self, COURAGE_DUMMY) && distance(self, COURAGE_DUMMY) < AIM_RANGE) return punch(game, player);
  if (!enemy) return refuse('ไม่มีศัตรูอยู่ใกล้');
  // Whoever presses so soon after a blow means the one they fight, who may have fallen unseen by them.
  const { lastAttack = 0 } = self;
  const isSoon = game.clock() < lastAttack + Math.max(SEEN_MS, self.attackCooldown);
  if (!isMeant && isSoon && enemyHere(placeOf(game, self), self.target)) return readyToStrike(game, player);
  // With nobody in reach the first press only picks the nearest; the button then says that the next one walks there.
  const walks = isMeant && !(isSoon && (player.pickedAt ?? 0) > lastAttack);
  if (self.target !== enemy.body.id) player.chosen = null;
  self.target = enemy.body.id;
  player.pickedAt = inReach(self, enemy.body) ? 0 : game.clock();
  player.foughtAt = game.clock();
  const refused = engage(game, placeOf(game, self), player, enemy, walks);
  // Whoever was on their way to it has arrived.
  if ((self.lastAttack ?? 0) !== lastAttack && self.movement.approachTarget) stop(self);
  return refused;
}

/** Punches the man on the post, or walks up to him first. */
function punch(game: Game, player: Player): CommandResult | undefined {
  const { self } = player;
  const unready = isBesideDummy(self) ? readyToStrike(game, player) : undefined;
  if (unready) return unready;
  goTo(player, { to: 'use', target: COURAGE_DUMMY.id }, COURAGE_DUMMY);
  if (!self.path.length) arrive(game, player);
  return undefined;
}
