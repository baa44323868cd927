import { incomingDamage } from '../../../shared/body/toughness.ts';
import { weaponTiming } from '../../../shared/combat/weapon-balance.ts';
import { dodgeProgression, MOST_DODGES } from '../../../shared/dungeon/dodge-mastery.ts';
import { awardSkillXp } from '../../../shared/economy/skill-xp.ts';
import { pacedEnemyDamage, pacedInfectionChance } from '../../../shared/enemies/combat-pacing.ts';
import { wornUnit } from '../../../shared/items/customization.ts';
import { fortuneValue } from '../../../shared/town/fortune.ts';
import type { WorldEvent } from '../../../shared/types/events.ts';
import { isSafePosition } from '../../../shared/world/world.ts';
import { dodged, guarded, noteWound } from '../careers/guard.ts';
import { die, transform } from './death.ts';
import { gearStat } from '../figures.ts';
import type { Enemy, Game, Player } from '../game.ts';
import { groupBonus } from '../social/groups.ts';
import { happen } from '../tell.ts';

export const canBeHurt = ({ self, immortal }: Player): boolean =>
  !self.dead && !immortal && !self.warpProtected && !self.vehicle?.taxi && !self.introPending && !isSafePosition(self);

/** One blow of an enemy at a player in its reach: it may be dodged, hurt, and infect. */
export function hit(
  game: Game,
  player: Player,
  enemy: Enemy,
  attackId: string,
  damage: number = enemy.kind.damage,
  more: Partial<WorldEvent> = {},
): void {
  const { self } = player;
  const { body, kind } = enemy;
  const dodge = dodgeProgression(self.skills.dodge).chance + gearStat(self, 'zombieDodge');
  if (game.random() < Math.min(MOST_DODGES, dodge)) {
    happen(game, 'dodge', self, { target: player.id, actor: body.id });
    dodged(game, player, damage, body.id);
    return;
  }
  if (!hurt(game, player, enemy, damage, { attackId, ...more })) return;
  const chance = pacedInfectionChance(kind.chance, body) * (1 - gearStat(self, 'infectionResist'));
  if (self.dead || game.random() >= chance) return;
  self.infection = Math.min(100, self.infection + kind.infection);
  if (self.infection >= 100) transform(game, player);
}

/** A skill has fallen: whoever stood there as it began, and wasn't struck, has dodged it. */
export function dodgeSkill(game: Game, players: readonly Player[], { body, threatened }: Enemy, damage: number): void {
  for (const player of players)
    if (threatened?.has(player.id) && canBeHurt(player)) dodged(game, player, damage, body.id);
}

/** Takes the damage that armour, toughness and the enemy's pacing leave; returns false if none is left. */
export function hurt(
  game: Game,
  player: Player,
  { body, turned }: Enemy,
  damage: number,
  more: Partial<WorldEvent> = {},
): boolean {
  const { self } = player;
  const held = wornUnit(self, 'weapon');
  const { guardPercent } = weaponTiming(held?.type, { broken: held?.broken });
  const attack = damage * (1 - guardPercent);
  const cap = body.combat?.armorMitigationCap;
  const defense = cap === undefined ? self.defense : Math.min(self.defense, attack * cap);
  const { toughnessDamageReduction } = self as { toughnessDamageReduction?: number };
  const left = pacedEnemyDamage(incomingDamage(attack, { defense, toughnessDamageReduction }), body);
  const steadfast = turned ? 0 : groupBonus(player, 'endurance');
  const blow = Math.max(
    1,
    left * (1 - fortuneValue(player, 'zombieDamageTakenReduction', game.time)) * (1 - steadfast),
  );
  const taken = guarded(game, player, blow);
  if (!taken) return false;
  const lost = Math.min(self.hp, taken);
  self.hp -= lost;
  noteWound(game, player, lost);
  awardSkillXp(self, 'toughness', lost, game.clock());
  happen(game, 'hit', self, {
    source: 'enemy',
    actor: body.id,
    target: player.id,
    targetKind: 'player',
    damage: Math.round(taken * 10) / 10,
    ...more,
  });
  if (self.hp <= 0) die(game, player);
  return true;
}
