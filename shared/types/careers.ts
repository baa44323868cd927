import type { SurvivorBuildConfig } from '../careers/survivor-builds.ts';
import type { Point } from './world.ts';

/** Records of players' careers, and what pages are told of them. */

export type SurvivorRoleId = 'hunter' | 'medic' | 'engineer' | 'runner' | 'scavenger';

/** Chosen talent by tier (1, 2 or 3). */
export type TalentChoice = Partial<Record<number, string>>;

/** A player's choices for one role. Which of them are in effect is computed when they are read. */
export interface BuildChoice {
  slots: string[];
  specialization?: string | null;
  talents: TalentChoice;
  ranks: Record<string, number>;
}

export interface BuildPreset extends BuildChoice {
  name: string;
  role: SurvivorRoleId;
}

/** Practice in one role, and where its certificates started to count. */
export interface RolePractice {
  xp?: number;
  metrics?: Record<string, number>;
  /** Counters when a path opened, by certificate, path and metric. */
  trainingBaselines?: Record<string, Record<string, Record<string, number>>>;
  /** Completed certificates, with the path by which each was completed. */
  training?: Record<string, { path: string; at: number }>;
  /** Districts visited with this role. */
  visited?: string[];
  /** Latest gains, newest last. */
  recent?: PracticeGain[];
}

export interface PracticeGain {
  at: number;
  gained: number;
  label: string;
  /** Part of the experience that certificates gave. */
  bonusGained?: number;
}

type ByRole<T> = Partial<Record<SurvivorRoleId, T>>;

export interface SurvivorRoleRecord {
  version?: number;
  selected?: string;
  masteries?: ByRole<RolePractice>;
  slotsByRole?: ByRole<string[]>;
  specializationByRole?: ByRole<string | null>;
  talentsByRole?: ByRole<TalentChoice>;
  ranksByRole?: ByRole<Record<string, number>>;
  presets?: (BuildPreset | null)[];
}

/** Roles and skills as the page is told of them. */
export interface SurvivorRolesView {
  selected: SurvivorRoleId;
  slots: string[];
  skillbook: SkillbookRow[];
  /** When the wait after the last skill ends; it is the same for all skills. */
  sharedReadyAt: number;
  /** For the single ability that roles had before skills. */
  readyAt: number;
  focus: { value: number; max: number };
  /** Players whom skills for friends can reach, including the player. */
  allies: SkillAlly[];
  survey: SurveyRow[];
  effects: SkillEffect[];
  /** The same under the name that older servers use. */
  statusEffects?: SkillEffect[];
  /** Number of units from caches that the player can take back. */
  pendingSupplies: { count: number };
  available: RoleRow[];
  build: RoleBuildView;
}

export interface SkillbookRow {
  id: string;
  name: string;
  label: string;
  targetKind: string;
  targetId?: string;
  /** Tiles. */
  range?: number;
  cost: { focus: number; fatigue: number; itemType?: string; itemCount?: number };
  cooldownMs: number;
  durationMs: number;
  rank: number;
  powerMultiplier: number;
  readyAt: number;
  unlocked: boolean;
  usable: boolean;
  reason?: string;
  channelMs?: number;
  itemLimit?: number;
  itemTypes?: string[];
  allowedMaterials?: string[];
}

export interface SkillAlly {
  id: string;
  name: string;
  hp: number;
  maxHp: number;
  mapId: string;
  channel: number;
  x: number;
  y: number;
  groupMember: boolean;
}

export interface SurveyRow {
  id: string;
  name: string;
  kind: 'enemy' | 'drop';
  x: number;
  y: number;
  hp?: number;
  maxHp?: number;
  count?: number;
}

export interface SkillEffect {
  name: string;
  until: number;
  charges?: number;
  remaining?: number;
}

/** A device that a skill has placed, for everybody there. */
export interface RoleDeviceView extends Point {
  id: string;
  type: string;
  skillId?: string;
  name?: string;
  /** Tiles. */
  radius?: number;
  until: number;
}

export interface RoleRow {
  id: SurvivorRoleId;
  name: string;
  label: string;
  ability: string;
  description: string;
  cooldownMs: number;
  /** Number of worn pieces of the role's set, and whether its bonus applies. */
  setPieces: number;
  synergy: boolean;
}

/** Builds of all roles, without names and texts, which both sides have in tables. */
export interface RoleBuildView {
  selected: SurvivorRoleId;
  /** Whether the player is safe and idle, and so may change the build. */
  canConfigure: boolean;
  presets: ({ name: string; role: SurvivorRoleId } | null)[];
  roles: RoleCareerView[];
}

export interface RoleCareerView {
  id: SurvivorRoleId;
  mastery: { level: number; total: number; xp: number; nextXp: number; remaining: number; max: boolean };
  /** The build in effect, computed by the shared rules. */
  config: SurvivorBuildConfig;
  points: { earned: number; used: number; remaining: number };
  skills: { id: string; rank: number; unlocked: boolean }[];
  specializations: { id: string; unlocked: boolean; selected: boolean }[];
  talentTiers: { tier: number; unlocked: boolean; choices: { id: string; unlocked: boolean; selected: boolean }[] }[];
  training: TrainingRow[];
  progression: { recent: PracticeGain[] };
}

export interface TrainingRow {
  id: string;
  completed: boolean;
  unlocked: boolean;
  objectives: { metric: string; target: number; progress: number }[];
  pathsVersion: 1;
  /** For all paths except the first: progress in the order of the objectives. */
  pathProgress: Record<string, number[]>;
  completedPathId?: string;
}

/** Titles, caught fish, explored areas and the group's mission. */
export interface SurvivorProgressView {
  titles: {
    id: string;
    name: string;
    icon: string;
    description: string;
    unlocked: boolean;
    progress: number;
    target: number;
  }[];
  equippedTitle?: { id: string; name: string } | null;
  fishBook: {
    caught: number;
    total: number;
    rows: { id: string; name: string; discovered: boolean; count: number }[];
    currentOrder?: FishOrderView | null;
    ordersRemaining: number;
  };
  exploration?: { visited: number; rows: { id: string; name: string; visited: boolean }[] };
  companions?: {
    assistedKills: number;
    vehicleTiles: number;
    selected: {
      name: string;
      level: number;
      role?: string;
      roleLabel?: string;
      capped: boolean;
      xp: number;
      nextXp: number;
    }[];
  };
  groupMission?: GroupMissionView | null;
}

export interface FishOrderView {
  name: string;
  requirements: { group: string; label?: string; available: number; count: number }[];
  /** Payment after tax. */
  rewardGold: number;
  grossGold: number;
  taxGold: number;
  deliverable: boolean;
}

export interface GroupMissionView {
  leader: boolean;
  cooldownUntil: number;
  remainingToday: number;
  active: boolean;
  groupName: string;
  name?: string;
  description?: string;
  objectives?: { label: string; progress: number; target: number }[];
  contributors?: { name: string; score: number }[];
  participantsRequired?: number;
  rewardXp?: number;
  ready?: boolean;
  claimed?: boolean;
  instanceId?: string;
}

/** The technique of the weapon in hand; missing if it has none. */
export interface TechniqueView {
  skill?: TechniqueRecord;
  weapon?: { name: string };
}

/** The server's values of a technique; they take precedence over the catalogue. */
export interface TechniqueRecord {
  id: string;
  readyAt?: number;
  unlocked?: boolean;
  usable?: boolean;
  reason?: string;
  cost?: TechniqueCost;
  targetId?: string;
  /** Tiles. */
  range?: number;
}

export interface TechniqueCost {
  focus?: number;
  fatigue?: number;
  ammoType?: string;
  ammoCount?: number;
}
