/*
 * Merges the server's build records with the shared career tables and works out what the player
 * may change. Completed builds are cached by record and shared, so edits go into a separate draft
 * made from copies. The draft combines the saved configuration with the unsaved choices in the
 * view, and rank planning, validation and rank changes all work on it. Costs are cumulative per
 * rank, which is why a single step is priced as a difference.
 */
import {
  rankCost,
  rankUnlocked,
  rankUnlockReason,
  resolveBuildSkill,
  ROLE_SKILLS,
  ROLE_SPECIALIZATIONS,
  ROLE_TALENTS,
  ROLE_TRAINING,
  SURVIVOR_BUILD_RULES,
  type ResolvedRoleSkill,
  type RoleSpecialization,
  type RoleTalent,
  type TrainingCertificate,
} from '../../../../shared/careers/survivor-builds.ts';
import { SURVIVOR_ROLES, type SurvivorRoleDefinition } from '../../../../shared/careers/survivor-roles.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { RoleBuildView, RoleCareerView, SkillbookRow, TrainingRow } from '../../../../shared/types/careers.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { signatureOf } from '../../../kit/drawing/json.ts';
import { listOf } from '../journal/journal-markup.ts';
import type { BuildDraftConfig, JournalView, ShownView } from '../journal/journal-view.ts';

/** Skill builds from the server, completed from the shared tables, and the player's unsaved changes to them. */

type Choice = { unlocked: boolean; selected: boolean };

export type CareerSkill = ResolvedRoleSkill & { tradeoff?: string };
export type CareerBranch = RoleSpecialization & Choice & { tradeoff?: string };
export type CareerTalent = RoleTalent & Choice & { tradeoff?: string };
/**
 * The objectives and paths of the shared certificate are left out of the type so that those from
 * the server's row can take their place.
 */
export type CareerTraining = Omit<TrainingCertificate, 'objectives' | 'paths'> & Omit<TrainingRow, 'id'>;

export interface CareerTier {
  tier: number;
  unlocked: boolean;
  choices: readonly CareerTalent[];
}

export interface Career
  extends
    SurvivorRoleDefinition,
    Omit<RoleCareerView, 'id' | 'skills' | 'specializations' | 'talentTiers' | 'training'> {
  skills: readonly CareerSkill[];
  specializations: readonly CareerBranch[];
  talentTiers: readonly CareerTier[];
  training: readonly CareerTraining[];
}

export interface CareerBuild extends Omit<RoleBuildView, 'roles'> {
  roles: readonly Career[];
}

/**
 * The build inside survivorRoles is preferred to the separate one.
 */
export const buildViewOf = (self?: SelfState): RoleBuildView | undefined =>
  self?.survivorRoles?.build ?? self?.survivorBuild;

/** Completed builds by record, since unchanged records keep their identity. */
const completed = new WeakMap<RoleBuildView, CareerBuild>();

export function hydrateRoleBuild(state: StateSnapshot | undefined): CareerBuild | undefined {
  const view = buildViewOf(state?.self);
  if (!view) return undefined;
  let build = completed.get(view);
  // Filled once per record. The result is handed to every caller with that record, so don't change
  // it, and a record altered in place would still return the old completion.
  if (!build) completed.set(view, (build = { ...view, roles: listOf(view.roles).map(complete) }));
  return build;
}

/** Values from the server have priority over the tables. */
function complete(row: RoleCareerView): Career {
  const { config } = row;
  // A role without training entries gets an empty list, and its rows then keep just their server
  // fields.
  const certificates = own(ROLE_TRAINING, row.id) ?? [];
  // Later spreads win, so the order sets the priority: for a skill, first the table, then the
  // values resolved from the saved configuration, then the row. A key that the row holds as
  // undefined still overwrites the earlier value.
  return {
    ...own(SURVIVOR_ROLES, row.id)!,
    ...row,
    skills: listOf(row.skills).map((skill) => ({
      ...own(ROLE_SKILLS, skill.id),
      ...resolveBuildSkill(skill.id, config),
      ...skill,
    })) as CareerSkill[],
    specializations: listOf(row.specializations).map((branch) => ({
      ...own(ROLE_SPECIALIZATIONS, branch.id),
      ...branch,
    })) as CareerBranch[],
    talentTiers: listOf(row.talentTiers).map((tier) => ({
      ...tier,
      choices: listOf(tier.choices).map((talent) => ({ ...own(ROLE_TALENTS, talent.id), ...talent })) as CareerTalent[],
    })),
    training: listOf(row.training).map((certificate) => ({
      ...certificates.find(({ id }) => id === certificate.id),
      ...certificate,
    })) as CareerTraining[],
  };
}

/** A text of all that the career page shows, except for cooldowns and focus, which are updated separately. */
export function roleTreeSignature({ self }: StateSnapshot, view: ShownView): string {
  const build = buildViewOf(self);
  if (!build) return '';
  const roles = listOf(build.roles);
  // The previewed role is shown in place of the selected one.
  const shown = roles.find(({ id }) => id === (view.rolePreview || build.selected));
  const { available, skillbook } = self.survivorRoles ?? {};
  // When the page begins to show another value, add it here, or a change in it won't alter the
  // text. Unsaved drafts and preset names are included because they change the page without any
  // new data from the server.
  return signatureOf([
    build.selected,
    build.canConfigure,
    build.presets,
    ...(shown
      ? [shown.id, shown.mastery, shown.config, shown.points, shown.skills, shown.specializations]
      : [undefined]),
    ...(shown ? [shown.talentTiers, shown.training, shown.progression] : []),
    roles.map(({ id, mastery }) => [id, mastery.level]),
    listOf(available).map(({ id, setPieces }) => [id, setPieces]),
    listOf(skillbook).map(numbersOf),
    [view.rolePreview, view.careerSection, view.selectedSkill],
    view.bindings,
    view.buildDrafts,
    [view.presetName0, view.presetName1, view.presetName2],
  ]);
}

/**
 * Picks the fields by name, so that other fields of a skillbook row can change without changing
 * the signature.
 */
const numbersOf = ({ id, rank, range, cost, cooldownMs, durationMs, powerMultiplier }: SkillbookRow): unknown[] => [
  id,
  rank,
  range,
  cost,
  cooldownMs,
  durationMs,
  powerMultiplier,
];

export interface BuildDraft {
  role: Career;
  config: BuildDraftConfig;
}

/** A copy of the shown role's build, including unsaved changes. */
export function roleConfigDraft(state: StateSnapshot | undefined, view: JournalView): BuildDraft | undefined {
  const build = hydrateRoleBuild(state);
  // The preview wins over the build's selection, and the general selection comes last.
  const id = view.rolePreview || build?.selected || state?.self.survivorRoles?.selected;
  const role = build?.roles.find((career) => career.id === id);
  if (!role) return undefined;
  const draft = own(view.buildDrafts as Record<string, BuildDraftConfig>, role.id);
  // Each part falls back separately: a draft holding nothing but ranks keeps the saved slots,
  // specialization and talents. The slots, talents and ranks are copied below so that edits can't
  // reach the cached build.
  const { slots, specialization, talents, ranks } = role.config ?? {};
  return {
    role,
    config: {
      role: role.id,
      slots: [...(draft?.slots ?? slots ?? [])],
      specialization: draft?.specialization ?? specialization,
      talents: { ...(draft?.talents ?? (talents as Record<string, string>)) },
      ranks: { ...(draft?.ranks ?? ranks) },
    },
  };
}

/** Skill points for all ranks up to this one. */
export const skillRankCost = (skill: Partial<CareerSkill> | undefined, rank: unknown): number => {
  // The skill's own price list is indexed by rank; a rank without a finite entry uses the general
  // cost.
  const cost = skill?.rankCosts?.[rank as number];
  return Number.isFinite(cost) ? cost! : rankCost(rank);
};

/**
 * The state of one skill within a whole draft: used, earned and remaining cover all its skills,
 * the other figures only the requested one.
 */
export interface RankPlan {
  skill?: CareerSkill;
  rank: number;
  maxRank: number;
  used: number;
  earned: number;
  remaining: number;
  availableRanks: readonly number[];
  nextRank: number;
  upgradeCost: number;
  refundCost: number;
  /** The reason why the next rank isn't available. */
  reason?: string;
}

export function roleRankPlan(role: Career, { ranks }: BuildDraftConfig, skillId: string): RankPlan {
  const skillOf = (id: string): CareerSkill | undefined => role.skills.find((skill) => skill.id === id);
  const skill = skillOf(skillId);
  // A skill without an entry in the draft is at rank 1.
  const rank = Number(own(ranks, skillId) ?? 1);
  const maxRank = skill?.maxRank ?? SURVIVOR_BUILD_RULES.maxRank;
  // Adds the cumulative cost of each rank in the draft, so no intermediate steps need to be
  // counted.
  const used = Object.entries(ranks).reduce((sum, [id, at]) => sum + skillRankCost(skillOf(id), at), 0);
  const earned = role.points?.earned ?? role.config.points?.earned ?? 0;
  const masteryLevel = role.mastery?.level ?? 1;
  const combatLevel = role.config.combatLevel ?? 1;
  const all = Array.from({ length: maxRank }, (_, i) => i + 1);
  // The server's list of open ranks is trusted over the one derived here from mastery and combat
  // level.
  const availableRanks = skill?.availableRanks ?? all.filter((at) => rankUnlocked(masteryLevel, combatLevel, at));
  // Held at the maximum, where the step to the next rank has the same start and end and costs 0.
  const nextRank = Math.min(maxRank, rank + 1);
  // With cumulative costs of 0, 1 and 3 for ranks 1 to 3, going from 2 to 3 costs 2, and stepping
  // back from 2 returns 1. A falling price list gives 0 rather than a negative cost.
  const step = (from: number, to: number): number => Math.max(0, skillRankCost(skill, to) - skillRankCost(skill, from));
  const upgradeCost = step(rank, nextRank);

  function reason(): string | undefined {
    // The tests run from the firmest obstacle to the softest: the maximum, then a locked rank,
    // then missing points.
    if (rank >= maxRank) return 'สกิลนี้ถึงขั้นสูงสุดแล้ว';
    if (!availableRanks.includes(nextRank))
      return (
        rankUnlockReason(masteryLevel, combatLevel, nextRank) ??
        skill?.nextRankReason ??
        'ต้องฝึกความชำนาญและระดับต่อสู้เพิ่มก่อนอัปขั้นนี้'
      );
    // With 5 points earned and 4 used, a step that costs 2 is refused, since only 1 remains.
    return earned - used < upgradeCost ? 'แต้มฝึกไม่พอ · คืนแต้มจากสกิลอื่นหรือฝึกอาชีพเพิ่ม' : undefined;
  }

  return {
    skill,
    rank,
    maxRank,
    used,
    earned,
    remaining: earned - used,
    availableRanks,
    nextRank,
    upgradeCost,
    refundCost: rank > 1 ? step(rank - 1, rank) : 0,
    reason: reason(),
  };
}

/**
 * Only an explicit false locks a skill; a row that says nothing about it counts as open.
 */
const isOpen = (skill: CareerSkill | undefined): skill is CareerSkill => !!skill && skill.unlocked !== false;

/**
 * Returns the first problem found, or undefined when the draft can be saved.
 */
export function roleDraftError(draft: BuildDraft | undefined): string | undefined {
  if (!draft) return 'ยังไม่มีข้อมูลบิลด์';
  const { role, config } = draft;
  const { slots, ranks } = config;
  const { activeSlots } = SURVIVOR_BUILD_RULES;
  // Both tests are needed: the length catches empty or extra slots, and the set catches a skill
  // chosen twice.
  if (slots.length !== activeSlots || new Set(slots).size !== activeSlots) return `เลือกสกิลที่ไม่ซ้ำกัน ${activeSlots} ช่อง`;
  if (!slots.every((id) => isOpen(role.skills.find((skill) => skill.id === id)))) return 'เลือกเฉพาะสกิลที่ปลดล็อกแล้ว';
  for (const [id, rank] of Object.entries(ranks)) {
    const { skill, maxRank, availableRanks } = roleRankPlan(role, config, id);
    // Ranks may come from a stored draft, so fractions and values outside the range are refused as
    // well as locked ranks.
    const fits = Number.isInteger(rank) && rank >= 1 && rank <= maxRank && availableRanks.includes(rank);
    if (!isOpen(skill) || !fits) return 'เลือกขั้นสกิลที่ปลดล็อกแล้วของอาชีพนี้';
  }
  // The totals don't depend on the skill id, so none has to be named for this check.
  const { used, earned } = roleRankPlan(role, config, '');
  return used > earned ? 'แต้มฝึกไม่พอ · ลดขั้นสกิลหรือฝึกอาชีพเพิ่ม' : undefined;
}

/**
 * Testing error is enough to tell the two forms apart, and the role and config are then available
 * by type.
 */
export type RankChange = { error: string } | { error?: undefined; role: string; config: BuildDraftConfig };

/** Changes a rank in the draft. Nothing is sent until the build is saved. */
export function adjustRoleRankDraft(
  state: StateSnapshot | undefined,
  view: JournalView,
  skillId: string,
  delta: number,
): RankChange {
  const draft = roleConfigDraft(state, view);
  // An existing draft implies a completed build, which makes the assertion hold. Anything other
  // than true for canConfigure refuses the change.
  if (!draft || hydrateRoleBuild(state)!.canConfigure !== true) return { error: 'กลับเขตปลอดภัยและจบงานก่อนปรับขั้นสกิล' };
  const { role, config } = draft;
  const { skill, rank, maxRank, reason } = roleRankPlan(role, config, skillId);
  if (!isOpen(skill)) return { error: 'เลือกสกิลของอาชีพนี้ที่ปลดล็อกแล้ว' };
  if (Math.abs(delta) !== 1) return { error: 'ปรับได้ครั้งละ 1 ขั้น' };
  // Applies to raising only, so a rank can still be lowered when points are short or the skill is
  // at its maximum.
  if (delta === 1 && reason) return { error: reason };
  if (!Number.isInteger(rank) || rank < 1 || rank > maxRank || rank + delta < 1) return { error: 'สกิลนี้อยู่ขั้นแรกแล้ว' };
  // Returns a new configuration and leaves storing it to the caller; at rank 3, a delta of -1
  // gives 2 for this skill and keeps the other ranks.
  return { role: role.id, config: { ...config, ranks: { ...config.ranks, [skillId]: rank + delta } } };
}
