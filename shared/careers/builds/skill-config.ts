/*
 * Works out the values that one role skill has in one build. The skill is looked up by id first,
 * then the build is taken as prepared or built from the player, and its rank, levels and modifiers
 * scale the skill's base numbers. Each call returns a new object, so the shared definitions keep
 * their base values.
 */
import { own } from '../../kit/own.ts';
import { buildConfig, type Survivor, type SurvivorBuildConfig } from './config.ts';
import {
  RANK_COSTS,
  SURVIVOR_BUILD_RULES,
  rankOptions,
  rankUnlockReason,
  rankUnlocked,
  type BuildModifiers,
} from './rules.ts';
import { ROLE_SKILLS, type RoleSkillDefinition } from './skills.ts';
import type { SpecializationMechanic } from './specializations.ts';

/** A skill with its values in one build. */
export interface ResolvedRoleSkill extends RoleSkillDefinition {
  rank: number;
  maxRank: number;
  availableRanks: number[];
  rankCosts: Readonly<Record<number, number>>;
  /** Why the next rank isn't available, if so. */
  nextRankReason?: string;
  /**
   * A locked skill is still resolved with full values, so callers have to check this flag
   * themselves.
   */
  unlocked: boolean;
  equipped: boolean;
  powerMultiplier: number;
  modifiers: BuildModifiers;
  mechanic?: Readonly<SpecializationMechanic> | null;
}

/** The part of a build that skills depend on. The editor also passes builds that aren't saved yet. */
export type SkillBuild = Pick<SurvivorBuildConfig, 'role' | 'ranks' | 'combatLevel' | 'modifiers' | 'slots'> & {
  mastery: { level: number };
  mechanic?: Readonly<SpecializationMechanic> | null;
};

/** Steps by which each rank improves a skill. */
const RANK_STEPS: Readonly<Record<number, number>> = { 1: 0, 2: 1, 3: 2, 4: 2.5, 5: 3 };

const clamp = (value: number, low: number, high: number): number => Math.max(low, Math.min(high, value));

export function resolveBuildSkill(skillId: unknown, config?: SkillBuild | null): ResolvedRoleSkill | undefined {
  const skill = own(ROLE_SKILLS, skillId);
  // The build's role must match the skill's, so a missing build and a skill of another role both
  // give undefined.
  if (!skill || config?.role !== skill.role) return undefined;
  const { combatLevel, modifiers } = config;
  const masteryLevel = config.mastery.level;
  const wanted = own(config.ranks, skill.id) || 1;
  // A rank that isn't unlocked falls back to 1, not to the highest open one. A missing or zero
  // rank was already read as 1.
  const rank = rankUnlocked(masteryLevel, combatLevel, wanted) ? wanted : 1;
  const steps = RANK_STEPS[rank]!;
  // Modifier and rank are added before the clamp: -0.15 at rank 3 gives 1 - 0.15 - 0.08 = 0.77, so
  // 10000 ms become 7700.
  const cooldown = clamp(1 + modifiers.cooldownPercent - 0.04 * steps, 0.5, 1.8);
  const duration = clamp(1 + modifiers.durationPercent + 0.1 * steps, 0.4, 1.8);
  // At rank 3 without modifiers this is 0.9, so a focus cost of 18 gives 16.2 and is rounded up to
  // 17.
  const cost = clamp(1 + modifiers.resourceCostPercent - 0.05 * steps, 0.4, 1.8);
  return {
    ...skill,
    rank,
    maxRank: SURVIVOR_BUILD_RULES.maxRank,
    availableRanks: rankOptions(masteryLevel, combatLevel),
    rankCosts: RANK_COSTS,
    nextRankReason:
      rank < SURVIVOR_BUILD_RULES.maxRank ? rankUnlockReason(masteryLevel, combatLevel, rank + 1) : undefined,
    unlocked: masteryLevel >= skill.minMastery && combatLevel >= skill.minCombat,
    equipped: config.slots.includes(skill.id),
    powerMultiplier: 1 + 0.12 * steps,
    cooldownMs: Math.round(skill.cooldownMs * cooldown),
    durationMs: Math.round(skill.durationMs * duration),
    cost: {
      ...skill.cost,
      focus: Math.ceil(skill.cost.focus * cost),
      // Rounded with `toFixed`: multiplying by 100 first would change some costs by 0.01.
      fatigue: Number((skill.cost.fatigue * cost).toFixed(2)),
    },
    modifiers,
    mechanic: config.mechanic,
  };
}

export function skillConfig(
  player: Survivor | null | undefined,
  skillId: unknown,
  prepared?: SkillBuild | null,
): ResolvedRoleSkill | undefined {
  const skill = own(ROLE_SKILLS, skillId);
  return skill && resolveBuildSkill(skillId, prepared ?? buildConfig(player, skill.role));
}
