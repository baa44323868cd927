/*
 * Works out which parts of a player's stored role build are in effect. `buildConfig` fills gaps in
 * the record through `buildState`, takes the mastery and combat levels, and drops each stored
 * choice whose gate isn't met. It then pays for skill ranks, fills the active slots and adds up
 * the modifiers of the specialization and talents. The record itself isn't changed, so a choice
 * that is locked now takes effect once the levels suffice.
 */
import { playerProgression, type CombatRecord } from '../../body/town.ts';
import { own } from '../../kit/own.ts';
import type { RolePractice, SurvivorRoleId, SurvivorRoleRecord, TalentChoice } from '../../types/careers.ts';
import { selectedSurvivorRole, validSurvivorRole } from '../survivor-roles.ts';
import {
  BUILD_MODIFIER_KEYS,
  SURVIVOR_BUILD_RULES,
  masteryProgress,
  rankCost,
  rankUnlocked,
  type BuildModifiers,
  type MasteryProgress,
} from './rules.ts';
import { ROLE_DEFAULT_SKILLS, skillsOf } from './skills.ts';
import { ROLE_SPECIALIZATIONS, type SpecializationMechanic } from './specializations.ts';
import { ROLE_TALENTS } from './talents.ts';

export interface Survivor extends CombatRecord {
  survivorRole?: SurvivorRoleRecord | null;
}

/** The build of one role that is in effect. */
export interface SurvivorBuildConfig {
  role: SurvivorRoleId;
  combatLevel: number;
  slots: string[];
  specialization?: string;
  mechanic?: Readonly<SpecializationMechanic>;
  /**
   * Talent id by tier; a tier without a valid choice has no entry.
   */
  talents: TalentChoice;
  /** Rank of every unlocked skill. */
  ranks: Record<string, number>;
  mastery: MasteryProgress;
  /**
   * `earned` is always `used` + `remaining`, and `remaining` never falls below 0.
   */
  points: { earned: number; used: number; remaining: number };
  modifiers: BuildModifiers;
}

/** A skill, specialization or talent: its role, and the levels that unlock it. */
export interface Gated {
  role: SurvivorRoleId;
  minMastery: number;
  minCombat: number;
}

/**
 * What mastery level 20 gives by the formula in `payRanks`: 20 + 2.
 */
const MOST_POINTS = 22;
const TIERS = [1, 2, 3] as const;

/**
 * The outer object is new, but maps that exist are the player's own, so writing into them changes
 * the record. The version is the current one, whatever was stored.
 */
export function buildState(player?: Survivor | null): Required<SurvivorRoleRecord> & { selected: SurvivorRoleId } {
  const record = player?.survivorRole;
  return {
    ...record,
    version: SURVIVOR_BUILD_RULES.version,
    selected: selectedSurvivorRole(player),
    masteries: record?.masteries || {},
    slotsByRole: record?.slotsByRole || {},
    specializationByRole: record?.specializationByRole || {},
    talentsByRole: record?.talentsByRole || {},
    ranksByRole: record?.ranksByRole || {},
    presets: record?.presets || [null, null, null],
  };
}

export const combatBuildLevel = (player?: Survivor | null): number => playerProgression(player ?? {}).level;

/**
 * A role that was never practised has no XP and so counts as level 1.
 */
const masteryOf = (player: Survivor | null | undefined, role: SurvivorRoleId): MasteryProgress =>
  masteryProgress((own(player?.survivorRole?.masteries ?? {}, role) as RolePractice | undefined)?.xp);

const gateMet = (row: Gated, role: unknown, masteryLevel: number, combatLevel: number): boolean =>
  row.role === role && masteryLevel >= row.minMastery && combatLevel >= row.minCombat;

/**
 * Without a `role` the row is tested against its own; with one, rows of other roles are refused.
 */
export const buildUnlocked = (
  player: Survivor | null | undefined,
  row: Gated | null | undefined,
  role: unknown = row?.role,
): boolean =>
  !!row && validSurvivorRole(role) && gateMet(row, role, masteryOf(player, role).level, combatBuildLevel(player));

/** The effective build: stored choices count as soon as they are unlocked and paid for. */
export function buildConfig(player?: Survivor | null, wanted?: unknown): SurvivorBuildConfig {
  const state = buildState(player);
  const role = validSurvivorRole(wanted) ? wanted : state.selected;
  const mastery = masteryOf(player, role);
  const combatLevel = combatBuildLevel(player);
  // Returns the row instead of a boolean, so that an unknown id and a locked row both end up as
  // `undefined`.
  const inForce = <T extends Gated>(row?: T): T | undefined =>
    row && gateMet(row, role, mastery.level, combatLevel) ? row : undefined;

  // The order of `skillsOf` is kept, and it matters: it decides which skill is paid first and
  // which fills an empty slot.
  const skills = skillsOf(role)
    .filter((skill) => inForce(skill))
    .map(({ id }) => id);
  const specialization = inForce(own(ROLE_SPECIALIZATIONS, own(state.specializationByRole, role)));
  const chosen = own(state.talentsByRole, role) ?? {};
  const talents = TIERS.flatMap((tier) => {
    const talent = inForce(own(ROLE_TALENTS, chosen[tier]));
    // A talent stored under another tier than its own is ignored, so one talent can't count in
    // several tiers.
    return talent?.tier === tier ? [talent] : [];
  });
  // Only unlocked skills are passed on, so a rank stored for a locked one uses no points.
  const { ranks, points } = payRanks(skills, own(state.ranksByRole, role) ?? {}, mastery.level, combatLevel);

  return {
    role,
    combatLevel,
    slots: fillSlots(own(state.slotsByRole, role) ?? ROLE_DEFAULT_SKILLS[role], skills),
    specialization: specialization?.id,
    mechanic: specialization?.mechanic,
    talents: Object.fromEntries(talents.map(({ tier, id }) => [tier, id])),
    ranks,
    mastery,
    points,
    modifiers: sumModifiers([specialization, ...talents]),
  };
}

export const buildModifiers = (player?: Survivor | null, role?: unknown): BuildModifiers =>
  buildConfig(player, role).modifiers;

/** Fills empty slots with unlocked skills, after the stored ones. */
function fillSlots(stored: readonly string[], skills: readonly string[]): string[] {
  const kept = Array.isArray(stored) ? stored.filter((id) => skills.includes(id)) : [];
  // The set keeps the first of each duplicate: stored [c] with skills [a, b, c, d] becomes [c, a,
  // b]. Fewer unlocked skills than slots give a shorter list.
  return [...new Set([...kept, ...skills])].slice(0, SURVIVOR_BUILD_RULES.activeSlots);
}

/** Pays for ranks in the order of the skills. A skill that the remaining points can't pay for drops to rank 1. */
function payRanks(
  skills: readonly string[],
  stored: Readonly<Record<string, number>>,
  masteryLevel: number,
  combatLevel: number,
): Pick<SurvivorBuildConfig, 'ranks' | 'points'> {
  const earned = Math.min(MOST_POINTS, masteryLevel + 2);
  const ranks: Record<string, number> = {};
  let used = 0;
  for (const id of skills) {
    const rank = own(stored, id);
    // At mastery and combat level 1 there are 3 points. With stored ranks 3, 3 and 2 the first
    // skill takes 2, the second would need 4 in all and drops to rank 1, and the third still gets
    // the last point.
    const paid = rankUnlocked(masteryLevel, combatLevel, rank) && used + rankCost(rank) <= earned;
    ranks[id] = paid ? rank : 1;
    // Charges the rank that was granted, not the stored one; rank 1 is free, so an invalid rank
    // with its infinite cost never reaches the sum.
    used += rankCost(ranks[id]);
  }
  return { ranks, points: { earned, used, remaining: earned - used } };
}

/** Adds modifiers in a fixed order, so that page and server get the same floating-point result. */
export function sumModifiers(
  rows: readonly ({ mods: Readonly<Partial<BuildModifiers>> } | undefined)[],
): BuildModifiers {
  // Starting each key at 0 means that the result has all of them, even without any rows.
  const sum = Object.fromEntries(BUILD_MODIFIER_KEYS.map((key) => [key, 0])) as BuildModifiers;
  // Callers must keep the order of rows too: 0.1 + 0.2 + 0.3 gives 0.6000000000000001, but 0.3 +
  // 0.2 + 0.1 gives 0.6.
  for (const row of rows) for (const key of BUILD_MODIFIER_KEYS) sum[key] += row?.mods[key] ?? 0;
  return sum;
}
