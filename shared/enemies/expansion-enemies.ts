/*
 * Turns the district rows of zombies and bosses into full enemy definitions while the module
 * loads. Zombie strength is calculated from level, whereas bosses keep the numbers of their rows
 * and gain a skill, a kind and a place in their map's arena. Both results are frozen tables keyed
 * by id.
 */
import { EXPANSION_BOSSES, EXPANSION_LAYOUTS, EXPANSION_ZOMBIES } from '../districts/expansion-11-20.ts';
import type { ExpansionBoss, ExpansionZombie } from '../districts/expansion-11-20.ts';
import type { BossDefinition, EnemyCombat, EnemyKind } from '../types/enemies.ts';
import { EXPANSION_BOSS_SPECIALS } from './expansion-boss-specials.ts';

/** Attack values that an enemy can have of its own. */
export type AttackRhythm = Pick<EnemyCombat, 'attackCooldown' | 'attackWindup' | 'attackRange' | 'attackRecovery'>;

/** Whether the values are the default of district enemies; these attack at the pace of their level. */
export const hasPlainRhythm = (combat: AttackRhythm): boolean =>
  combat.attackCooldown === 2100 && combat.attackWindup === 650 && combat.attackRange === 1.3;

/**
 * The highest step is tested first: level 18 gives 1.14, level 19 gives 1.3.
 */
const lateFactor = (level: number): number => (level >= 19 ? 1.3 : level >= 14 ? 1.14 : 1);

/**
 * Level 11 is the base of all formulas. At level 20 without multipliers, health is (460 + 828) *
 * 1.3 = 1674 and damage is 68 * 1.3 = 88, both rounded. The ordinaryTempo mark lets the attack
 * timing follow the level, so mini-bosses and enemies with their own rhythm do not get it.
 */
export function expansionZombieDefinition(row: ExpansionZombie): EnemyKind {
  const { level } = row;
  const combat: EnemyCombat = row.combat;
  const late = lateFactor(level);
  return {
    ...row,
    combat: !combat.miniBoss && hasPlainRhythm(combat) ? { ...combat, ordinaryTempo: true } : combat,
    baseLevel: level,
    hp: Math.round((460 + 92 * (level - 11)) * late * (combat.hpMultiplier ?? 1)),
    damage: Math.round((32 + 4 * (level - 11)) * late * (combat.damageMultiplier ?? 1)),
    speed: 1.08 + 0.01 * (level - 11),
    chance: 0.25,
    infection: 3,
    expansion: true,
  };
}

function expansionBossDefinition(row: ExpansionBoss): BossDefinition {
  // Bosses of one map share the arena's width in row order: a single boss stands in the middle,
  // two stand at one and two thirds.
  const peers = EXPANSION_BOSSES.filter(({ mapId }) => mapId === row.mapId);
  const arena = EXPANSION_LAYOUTS[row.mapId].openSpace;
  // Each boss id needs a skill entry, since the description reads its name; a missing one would
  // throw on load. The boss's map likewise needs at least one zombie, whose id becomes the kind.
  const specialSkill = EXPANSION_BOSS_SPECIALS[row.id]!;
  return {
    ...row,
    specialSkill,
    combat: { ...row.combat, expansionBoss: true },
    kind: EXPANSION_ZOMBIES.find(({ mapId }) => mapId === row.mapId)!.id,
    x: arena.x + (arena.w * (peers.indexOf(row) + 1)) / (peers.length + 1),
    y: arena.y + arena.h / 2,
    speed: 1.16,
    expansion: true,
    description: `บอสเมืองชั้นใน · ${specialSkill.name} · มีท่าเตือนก่อนโจมตี · เกราะลดดาเมจได้สูงสุด ${100 * row.combat.armorMitigationCap!}% ก่อนคิดความทนทาน · ควรใช้ของ Lv.20`,
  };
}

export const EXPANSION_ZOMBIE_DEFINITIONS: Readonly<Record<string, Readonly<EnemyKind>>> = Object.freeze(
  Object.fromEntries(EXPANSION_ZOMBIES.map((row) => [row.id, Object.freeze(expansionZombieDefinition(row))])),
);

/**
 * Health is still unpaced here; the general boss table applies the encounter factor.
 */
export const EXPANSION_BOSS_DEFINITIONS: Readonly<Record<string, Readonly<BossDefinition>>> = Object.freeze(
  Object.fromEntries(EXPANSION_BOSSES.map((row) => [row.id, Object.freeze(expansionBossDefinition(row))])),
);
