import type { SurvivorRoleId } from './careers.ts';
import type { Point, Position } from './world.ts';

/** A player's view of radio missions. From catalogue version 2 on, everything in shared tables is left out. */
export interface RadioRescueView {
  catalogVersion?: number;
  stations?: RadioStationRow[];
  tiers?: RadioTierRow[];
  missions?: RadioMissionRow[];

  /** Whether the player may start or join one now. */
  available?: boolean;
  /** Whether a running one nearby has room. */
  joinable?: boolean;
  reason?: string | null;
  /** When the player may start a new one. */
  readyAt?: number;
  /** For the mission with a single station. */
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
  /** One entry for each unit. */
  items: string[];
}

export interface RadioTierRow {
  id: string;
  reward?: RadioReward;
}

/** Why something isn't available: an index in the table of reasons, or a text. */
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
  /** 0 once the point has been searched. */
  remaining?: number;
}

/** The survivor who is led, or the device that is defended. */
export interface RadioAsset extends Position {
  id: string;
  type: string;
  name: string;
  hp: number;
  maxHp: number;
  shield?: number;
}

/** A running mission, for everybody in the place. */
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

/** How far each phase has come, and what it asks for. */
export interface StationProgress {
  parts?: number;
  partsGoal?: number;
  repair?: number;
  repairGoal?: number;
  kills?: number;
  killsGoal?: number;
}

export interface RadioRun {
  id: string;
  missionId?: string;
  name?: string;
  tier?: string;
  /** Counted from 0. */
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
  /** Ids of the enemies that are still to be beaten, where that is the work. */
  targets?: readonly string[];
  cargo?: { owner?: string | null; expiresAt?: number | null } | null;
  /** The survivor who is led, or the device that is defended. */
  asset?: ({ name: string; hp: number; maxHp: number; shield?: number; stamina?: number } & Partial<Position>) | null;
  members?: RadioMember[];
  rewardEligible?: boolean;
  eligibility?: { score?: number; minimumScore?: number; actions?: number; minimumActions?: number } | null;
  reward?: RadioReward | null;
  practice?: { byRole?: Partial<Record<SurvivorRoleId, number>>; taskXp?: number; completionXp?: number } | null;
  log?: { text: string; at?: number }[];

  /** For the mission with a single station, which has phases instead of stages. */
  phase?: 'salvage' | 'repair' | 'defend';
  progress?: StationProgress;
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
