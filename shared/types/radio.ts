import type { SurvivorRoleId } from './careers.ts';
import type { Point, Position } from './world.ts';

/** A player's radio rescue, as the server tells it. Catalogue version 2 leaves out all that the page knows itself. */
export interface RadioRescueView {
  catalogVersion?: number;
  stations?: RadioStationRow[];
  tiers?: RadioTierRow[];
  missions?: RadioMissionRow[];

  /** The player may start or join now. */
  available?: boolean;
  /** A round nearby has room. */
  joinable?: boolean;
  reason?: string | null;
  /** From when on a new round may start. */
  readyAt?: number;
  /** Of the event with a single station. */
  station?: Position | null;
  objectives?: RadioObjective[];
  run?: RadioRun | null;
  pendingRewards?: RadioPendingRewards | null;
  lastResult?: string | { status?: string; reason?: string; message?: string; practice?: unknown } | null;
}

export interface RadioStationRow {
  id?: string;
  mapId: string;
  channel?: number;
}

export interface RadioReward {
  coins: number;
  combatXp: number;
  /** The same as `combatXp`. */
  xp: number;
  roleXp: number;
  /** One entry for each item. */
  items: string[];
}

export interface RadioTierRow {
  id: string;
  reward?: RadioReward;
}

/** Why something is closed: a number of the table of reasons, or a text that has none. */
export interface RadioAvailability {
  id: string;
  available?: boolean;
  reasonCode?: number | string | null;
  reason?: string | null;
}

export interface RadioMissionRow extends RadioAvailability {
  tierAvailability?: RadioAvailability[];
}

export interface RadioObjective extends Point {
  id: string;
  name: string;
  mapId: string;
  icon?: string;
  kind?: string;
  active?: boolean;
  usable?: boolean;
  /** 0 once a point is searched out. */
  remaining?: number;
}

/** What a mission is about to save: the survivor on the way, or the device to protect. */
export interface RadioAsset extends Position {
  id: string;
  type: string;
  name: string;
  hp: number;
  maxHp: number;
  shield?: number;
}

/** A mission as everybody there sees it. */
export interface RadioActivity {
  objectives?: RadioObjective[];
  asset?: RadioAsset | null;
}

export interface RadioTask {
  id: string;
  name: string;
  kind: string;
  active?: boolean;
  completed?: boolean;
  usable?: boolean;
  reason?: string | null;
  progress?: number;
  goal?: number;
  durationMs?: number;
  mapId?: string;
  x?: number;
  y?: number;
  channel?: number;
  requiredItem?: { type: string; count: number } | null;
  practice?: { xp?: number; role?: SurvivorRoleId; credited?: boolean; maxed?: boolean } | null;
}

export interface RadioContribution {
  damage?: number;
  heal?: number;
  interrupt?: number;
  work?: number;
}

export interface RadioMember extends RadioContribution {
  id: string;
  name: string;
  active?: boolean;
  online?: boolean;
  contribution?: RadioContribution;
}

export interface RadioRun {
  id: string;
  missionId?: string;
  name?: string;
  tier?: string;
  /** From 0. */
  stageIndex?: number;
  stageCount?: number;
  endsAt: number;
  stage?: {
    name: string;
    pattern: string;
    instructions?: string;
    goal?: number;
    progress?: number;
    deadlineAt?: number | null;
  } | null;
  tasks?: RadioTask[];
  work?: { until: number } | null;
  cargo?: { owner?: string | null; expiresAt?: number | null } | null;
  /** The survivor on the way, or the device to protect. */
  asset?: ({ name: string; hp: number; maxHp: number; shield?: number; stamina?: number } & Partial<Position>) | null;
  members?: RadioMember[];
  rewardEligible?: boolean;
  eligibility?: { score?: number; minimumScore?: number; actions?: number; minimumActions?: number } | null;
  reward?: RadioReward | null;
  practice?: { byRole?: Partial<Record<SurvivorRoleId, number>>; taskXp?: number; completionXp?: number } | null;
  log?: { text: string; at?: number }[];

  /** Of the round with a single station, which has no stages. */
  phase?: 'salvage' | 'repair' | 'defend';
  progress?: Record<string, number>;
  contribution?: RadioContribution;
}

export interface RadioPendingRewards {
  count?: number;
  coins?: number;
  combatXp?: number;
  xp?: number;
  items?: { type: string; count: number }[];
  practice?: unknown;
}
