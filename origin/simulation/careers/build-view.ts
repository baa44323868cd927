import {
  ROLE_SPECIALIZATIONS,
  ROLE_TALENTS,
  ROLE_TRAINING,
  buildConfig,
  buildState,
  buildUnlocked,
  skillsOf,
  trainingObjectiveProgress,
  type Survivor,
  type TrainingCertificate,
  type TrainingPath,
} from '../../../shared/careers/survivor-builds.ts';
import { SURVIVOR_ROLE_IDS } from '../../../shared/careers/survivor-roles.ts';
import type {
  RoleBuildView,
  RoleCareerView,
  RolePractice,
  SurvivorRoleId,
  TrainingRow,
} from '../../../shared/types/careers.ts';

/** All careers as the journal edits them. Lists are frozen: they are long and rarely change, so views share them. */
export function buildView(survivor: Survivor, canConfigure: boolean): RoleBuildView {
  const { selected, presets } = buildState(survivor);
  return {
    selected,
    canConfigure,
    presets: frozen(presets.map((preset) => preset && { name: preset.name, role: preset.role })),
    roles: frozen(SURVIVOR_ROLE_IDS.map((role) => careerView(survivor, role))),
  };
}

const frozen = <T>(rows: T[]): T[] => Object.freeze(rows) as T[];

const SPECIALIZATIONS = Object.values(ROLE_SPECIALIZATIONS);
const TALENTS = Object.values(ROLE_TALENTS);

function careerView(survivor: Survivor, role: SurvivorRoleId): RoleCareerView {
  const config = buildConfig(survivor, role);
  const isOpen = (row: Parameters<typeof buildUnlocked>[1]): boolean => buildUnlocked(survivor, row, role);
  const practice = survivor.survivorRole?.masteries?.[role] ?? {};
  return {
    id: role,
    mastery: config.mastery,
    config: { ...config },
    points: config.points,
    skills: skillsOf(role).map((skill) => ({
      id: skill.id,
      rank: config.ranks[skill.id] ?? 1,
      unlocked: isOpen(skill),
    })),
    specializations: SPECIALIZATIONS.filter((row) => row.role === role).map((row) => ({
      id: row.id,
      unlocked: isOpen(row),
      selected: config.specialization === row.id,
    })),
    talentTiers: [1, 2, 3].map((tier) => {
      const choices = TALENTS.filter((row) => row.role === role && row.tier === tier);
      return {
        tier,
        unlocked: isOpen(choices[0]),
        choices: choices.map((row) => ({
          id: row.id,
          unlocked: isOpen(row),
          selected: config.talents[tier] === row.id,
        })),
      };
    }),
    training: ROLE_TRAINING[role].map((certificate) =>
      trainingRow(certificate, practice, config.mastery.level >= certificate.minMastery),
    ),
    progression: { recent: practice.recent ?? [] },
  };
}

function trainingRow(certificate: TrainingCertificate, practice: RolePractice, unlocked: boolean): TrainingRow {
  const { id, paths } = certificate;
  const done = practice.training?.[id];
  const [first, ...others] = paths as [TrainingPath, ...TrainingPath[]];
  const progressOn = (path: TrainingPath): number[] =>
    path.objectives.map((objective) => trainingObjectiveProgress(practice, certificate, path, objective));
  const progress = progressOn(first);
  return {
    id,
    completed: !!done,
    unlocked,
    objectives: first.objectives.map((objective, i) => ({ ...objective, progress: progress[i]! })),
    pathsVersion: 1,
    pathProgress: Object.fromEntries(others.map((path) => [path.id, progressOn(path)])),
    completedPathId: done?.path,
  };
}
