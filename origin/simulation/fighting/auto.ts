import { quickConsumableSlot, type QuickSlot, quickUnit } from '../../../shared/body/quick-consumables.ts';
import { awake, type Enemy, type Game, type Place, type Player } from '../game.ts';
import { consume } from '../goods/consumables.ts';
import { strikeLate } from './attack.ts';
import { enemyHere, engage, nearestEnemy, stop } from './fight.ts';
import { placeOf } from '../places.ts';
import { outOfAmmo } from './blow.ts';
import { tell } from '../tell.ts';
import { zoneAt } from '../../../shared/world/world.ts';

/** The key of a kind of enemy among Auto's targets. */
export const targetKey = ({ body }: Enemy): string => body.bossId ?? body.kind;

/** Continues attacks that began with a walk, and fights for players who have switched Auto on. */
export function liveFighters(game: Game): void {
  for (const player of awake(game)) {
    const { self, auto } = player;
    strikeLate(game, player);
    if (self.dead || self.resting || self.training || self.restaurantMeal) continue;
    const place = placeOf(game, self);
    if (auto.enabled) fightOn(game, place, player);
    else if (self.movement.approachTarget) goThrough(game, place, player);
  }
}

function goThrough(game: Game, place: Place, player: Player): void {
  const { movement, lastAttack } = player.self;
  const enemy = enemyHere(place, movement.approachTarget);
  const refused = enemy ? engage(game, place, player, enemy) : undefined;
  const struck = player.self.lastAttack !== lastAttack;
  if (!enemy || struck || (refused && refused.code !== 'ATTACK_COOLDOWN')) stop(player.self);
}

function fightOn(game: Game, place: Place, player: Player): void {
  const { self, auto } = player;
  takeCare(game, player);
  const wanted = auto.targets[self.mapId];
  const fits = (enemy: Enemy): boolean => !wanted || wanted.includes(targetKey(enemy));
  const current = enemyHere(place, self.target);
  const enemy = current && fits(current) ? current : nearestEnemy(place, player, Infinity, fits);
  self.target = enemy?.body.id ?? null;
  if (!enemy) {
    if (self.movement.approachTarget) stop(self);
    // Safe places have no enemies: Auto ends for a player who was brought to one.
    auto.enabled = zoneAt(self.mapId) !== 'safe';
    auto.status = 'searching';
    return;
  }
  const empty = outOfAmmo(self);
  if (empty) {
    auto.enabled = false;
    stop(self);
    tell(game, player, empty.error!, 'danger');
    return;
  }
  const refused = engage(game, place, player, enemy);
  if (refused && refused.code !== 'ATTACK_COOLDOWN') auto.status = 'blocked';
  else if (self.path.length) auto.status = 'moving';
  else {
    auto.status = 'attacking';
    self.movement.approachTarget = null;
  }
}

/** Uses the chosen medicine or food once health or hunger reach the player's limits. */
function takeCare(game: Game, player: Player): void {
  const { self, auto } = player;
  if (self.pendingConsumable) return;
  const needs: [slot: QuickSlot, needed: boolean][] = [
    ['medicine', auto.medicine && (self.hp / self.maxHp) * 100 <= auto.hp],
    ['serum', auto.serum && self.infection > 0 && self.infection >= auto.infection],
    ['energy', auto.energy && self.fatigue >= auto.fatigue],
  ];
  for (const [slot, needed] of needs) {
    const type = needed && self.quickMedicineTypes?.[slot];
    const unit = type && quickConsumableSlot(type) === slot && quickUnit(self.inventory, type);
    if (unit && !consume(game, player, unit)) return;
  }
}
