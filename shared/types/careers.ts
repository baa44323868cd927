import type { SurvivorBuildConfig } from '../careers/survivor-builds.ts';
import type { Point } from './world.ts';

/** What the server keeps of a survivor's careers, and what it tells the page of them. */

export type SurvivorRoleId = 'hunter' | 'medic' | 'engineer' | 'runner' | 'scavenger';

/** Talents by tier: 1, 2 and 3. */
export type TalentChoice = Partial<Record<number, string>>;

/** One role's build as somebody chose it; what of it is in force is worked out anew at each reading. */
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

/** One role's practice: what was done in it, and what its certificates have counted from. */
export interface RolePractice {
  xp?: number;
  metrics?: Record<string, number>;
  /** Totals at the moment a path opened: by certificate, path and metric. */
  trainingBaselines?: Record<string, Record<string, Record<string, number>>>;
  /** Completed certificates, each with the path that completed it. */
  training?: Record<string, { path: string; at: number }>;
  /** Districts seen while the role was in use. */
  visited?: string[];
  /** The latest gains, newest last. */
  recent?: PracticeGain[];
}

export interface PracticeGain {
  at: number;
  gained: number;
  label: string;
  /** What completed certificates added to it. */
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

/** What the page is told of the survivor's roles and of the skills in use. */
export interface SurvivorRolesView {
  selected: SurvivorRoleId;
  slots: string[];
  skillbook: SkillbookRow[];
  /** Until when every skill waits after the last one. */
  sharedReadyAt: number;
  /** Of the one ability that a role had before its skills. */
  readyAt: number;
  focus: { value: number; max: number };
  /** Whom skills for friends can reach, oneself among them. */
  allies: SkillAlly[];
  survey: SurveyRow[];
  effects: SkillEffect[];
  /** The same, as older servers name it. */
  statusEffects?: SkillEffect[];
  /** Things left in a cache that nobody fetched. */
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

/** A device that somebody's skill has put down, as everybody there sees it. */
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
  /** Worn pieces of the role's set, and whether they are enough for its bonus. */
  setPieces: number;
  synergy: boolean;
}

/** Every role's build. Names and texts are left out: both sides have the tables. */
export interface RoleBuildView {
  selected: SurvivorRoleId;
  /** The player is safe, and at rest. */
  canConfigure: boolean;
  presets: ({ name: string; role: SurvivorRoleId } | null)[];
  roles: RoleCareerView[];
}

export interface RoleCareerView {
  id: SurvivorRoleId;
  mastery: { level: number; total: number; xp: number; nextXp: number; remaining: number; max: boolean };
  /** The build in force, as the shared rules work it out. */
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
  /** Of every path but the first, in the order of its objectives. */
  pathProgress: Record<string, number[]>;
  completedPathId?: string;
}

/** Titles, the fish book, explored areas and a group's mission. */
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
  /** What is paid, after tax. */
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

/** The technique of the weapon in hand; whoever holds none is told nothing. */
export interface TechniqueView {
  skill?: TechniqueRecord;
  weapon?: { name: string };
}

/** What the server says of a technique; it wins over the catalogue. */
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
