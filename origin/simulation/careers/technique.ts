import { TACTICAL_COMBAT } from '../../../shared/combat/weapon-tactics.ts';
import {
  WEAPON_SKILL_RULES,
  WEAPON_SKILLS,
  weaponProfile,
  type WeaponSkill,
} from '../../../shared/combat/weapon-skills.ts';
import { inFightRing, PLAIN_BLOWS_ONLY } from '../../../shared/districts/canal77.ts';
import { wornUnit } from '../../../shared/items/customization.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import type { TechniqueView } from '../../../shared/types/careers.ts';
import type { Point } from '../../../shared/types/world.ts';
import { distance, isSafePosition, moveWithCollision } from '../../../shared/world/world.ts';
import { blowAgainst, inReach, load } from '../fighting/blow.ts';
import { enemyHere } from '../fighting/fight.ts';
import { gearOf } from '../figures.ts';
import { awake, newId, type Enemy, type Game, type Player } from '../game.ts';
import { placeOf } from '../places.ts';
import { closedToEnemies, headingTo } from '../moving/steps.ts';
import { happen, nameOf } from '../tell.ts';
import { wound } from '../fighting/wounds.ts';
import { achieve } from './achievements.ts';
import { careerOf } from './career.ts';
import { canBeStopped, grant, ordinary, stop, weaken } from './effects.ts';
import { practise } from './practice.ts';

/** The special move of the weapon in hand. */

/** A technique that is being wound up; its blow falls at `at`. */
export interface Swing extends Point {
  skillId: string;
  target: string;
  at: number;
}

export function techniqueOf({ self }: Player): Readonly<WeaponSkill> | undefined {
  const profile = weaponProfile(wornUnit(self, 'weapon'), ITEMS);
  return profile && WEAPON_SKILLS[profile.skillId];
}

export function whyNoTechnique(
  game: Game,
  player: Player,
  skill: Readonly<WeaponSkill>,
  target = player.self.target,
): string | undefined {
  const { self } = player;
  const career = careerOf(player);
  const { ammoType } = gearOf(self).weapon ?? {};
  if (inFightRing(self)) return PLAIN_BLOWS_ONLY;
  if (self.level < skill.minCombat) return `ต้องมีระดับต่อสู้ Lv.${skill.minCombat}`;
  if (self.dead || self.resting || self.training || self.restaurantMeal || self.vehicle?.active)
    return 'ตอนนี้ใช้วิชาอาวุธไม่ได้';
  if (isSafePosition(self)) return 'ใช้วิชาอาวุธได้ในพื้นที่ต่อสู้';
  if (career.focus < skill.cost.focus) return 'สมาธิไม่พอ';
  if (self.fatigue + skill.cost.fatigue > 100) return 'เหนื่อยเกินไป พักก่อน';
  if (ammoType && !self.inventory.some(({ type }) => type === ammoType)) return `ขาดกระสุน · ${nameOf(ammoType)}`;
  const theirs = !target || target === career.dodgedFrom;
  const dodged = theirs && game.time - (career.dodgedAt ?? 0) <= TACTICAL_COMBAT.counterMs;
  return skill.profile === 'sword' && !dodged ? 'หลบท่าโจมตีก่อนจึงสวนได้' : undefined;
}

/** The state of the technique's button. */
export function techniqueView(game: Game, player: Player): TechniqueView {
  const skill = techniqueOf(player);
  if (!skill) return {};
  const { self } = player;
  const { ammoType } = gearOf(self).weapon ?? {};
  const reason = whyNoTechnique(game, player, skill);
  const weapon = wornUnit(self, 'weapon');
  return {
    skill: {
      id: skill.id,
      readyAt: careerOf(player).readyAt[skill.id] ?? 0,
      unlocked: self.level >= skill.minCombat,
      usable: !reason,
      reason,
      range: self.attackRange,
      cost: { ...skill.cost, ...(ammoType && { ammoType, ammoCount: 1 }) },
    },
    weapon: { name: weapon ? nameOf(weapon.type) : 'มือเปล่า' },
  };
}

export function liveTechniques(game: Game): void {
  for (const player of awake(game)) {
    const career = careerOf(player);
    const { swing } = career;
    if (!swing || swing.at > game.time) continue;
    // An enemy that steps into reach a moment later is still hit.
    if (land(game, player, swing) || game.time - swing.at >= WEAPON_SKILL_RULES.impactGraceMs) career.swing = undefined;
  }
}

/** Lets the blow fall. Returns whether the technique is over, be it that player or target have moved away. */
function land(game: Game, player: Player, swing: Swing): boolean {
  const { self } = player;
  const skill = WEAPON_SKILLS[swing.skillId]!;
  const place = placeOf(game, self);
  const enemy = enemyHere(place, swing.target);
  const strayed = distance(self, swing) > (skill.stationary ? 0 : WEAPON_SKILL_RULES.maxMoveDuringWindup);
  if (!enemy || self.dead || strayed) return true;
  if (!inReach(self, enemy.body)) return false;
  if (load(self)) return true;

  const { x, y } = enemy.body;
  const { damage, critical } = blowAgainst(game, player, enemy, skill.damageMultiplier);
  const more = { skillId: skill.id, attackId: newId(game), actor: player.id, target: enemy.body.id };
  happen(game, 'weaponTechnique', { ...self, x, y }, { ...more, fromX: self.x, fromY: self.y });
  EFFECTS[skill.profile]?.(game, player, enemy);
  wound(game, place, enemy, damage, player, { source: 'player', actor: player.id, skill: skill.id, critical });
  return true;
}

type Effect = (game: Game, player: Player, enemy: Enemy) => void;

const { controlCooldownMs } = WEAPON_SKILL_RULES;
const SLOW = { ms: 3000, share: 0.4 };

/** Pushes somebody up to the next wall; with `aside` to their left instead of straight on. */
function shift(
  body: Enemy['body'] | Player['self'],
  from: Point,
  to: Point,
  tiles: number,
  aside = false,
  closed?: ReturnType<typeof closedToEnemies>,
): void {
  const heading = headingTo(from, to) + (aside ? Math.PI / 2 : 0);
  moveWithCollision(body, tiles * Math.cos(heading), tiles * Math.sin(heading), closed);
}

/** Bosses can't be pushed: instead the player takes less damage from the next blow. */
const guard = (game: Game, player: Player): void =>
  grant(player, {
    name: 'bodyGuard',
    until: game.time + controlCooldownMs,
    charges: 1,
    mods: { incomingReduction: 0.2 },
  });

const push =
  (tiles: number, aside: boolean, otherwise: Effect): Effect =>
  (game, player, enemy) => {
    const { body } = enemy;
    if (ordinary(enemy)) shift(body, player.self, body, tiles, aside, closedToEnemies(body.mapId));
    else otherwise(game, player, enemy);
  };

const slow: Effect = (game, _player, enemy) => {
  if (ordinary(enemy)) weaken(enemy, 'slow', game.time + SLOW.ms, SLOW.share);
};
/** Half of the armour doesn't count for the next blow, whoever strikes it. */
const open: Effect = (game, _player, enemy) => weaken(enemy, 'open', game.time + controlCooldownMs, 0.5);
/** Slows the enemy, and speeds the player up for as long. */
const cover: Effect = (game, player, enemy) => {
  slow(game, player, enemy);
  grant(player, { name: 'pistolCover', until: game.time + SLOW.ms, mods: { speedPercent: 0.15 } });
};

type Effects = Readonly<Partial<Record<WeaponSkill['profile'], Effect>>>;

/** What a technique does at the press already; its damage follows with the blow. */
export const AT_ONCE: Effects = {
  blunt(game, player, enemy) {
    if (!canBeStopped(enemy, game.time)) return guard(game, player);
    stop(enemy, game.time, TACTICAL_COMBAT.staggerMs, controlCooldownMs);
    achieve(game, player, 'controls');
    practise(game, player, { kind: 'control' });
  },
};

const EFFECTS: Effects = {
  fists: push(1, false, guard),
  blade: (_game, { self }, { body }) => shift(self, self, body, 0.8, true),
  breach: open,
  reach: push(0.8, false, (_game, { self }, { body }) => shift(self, body, self, 0.8)),
  hook: push(0.9, true, guard),
  pistol: cover,
  crossbow: (game, player, enemy) => (ordinary(enemy) ? slow : open)(game, player, enemy),
};
