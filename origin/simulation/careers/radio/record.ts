import type { RadioMission, RadioPattern, RadioStage, RadioTier } from '../../../../shared/careers/radio-rescue.ts';
import type { SurvivorRoleId } from '../../../../shared/types/careers.ts';
import type { RadioContribution } from '../../../../shared/types/radio.ts';
import type { Point, Position } from '../../../../shared/types/world.ts';

/** Role experience that a round has already paid. */
export interface PaidPractice {
  byRole: Partial<Record<SurvivorRoleId, number>>;
  taskXp: number;
  completionXp: number;
}

/** A player's record of radio rescues. */
export interface RadioRecord {
  /** When the player may begin another round. */
  readyAt: number;
  /** The player's part in the running round. */
  member?: Member;
  pending?: { count: number; coins: number; combatXp: number; items: string[]; practice: PaidPractice };
  lastResult?: { status: 'complete' | 'failed' | 'left'; reason?: string; practice: PaidPractice };
}

export interface Work extends Point {
  task: string;
  until: number;
  itemId?: string;
  /** The member's health when the work began: losing some ends it. */
  hp: number;
}

export interface Member {
  id: string;
  name: string;
  /** Whether the member is in the round's place and alive. */
  active: boolean;
  deeds: Required<RadioContribution>;
  actions: number;
  /** When the member last did something for the team. */
  lastAt: number;
  paid: PaidPractice;
  /** Tasks for which the member already got role experience. */
  credited: string[];
  /** The last task in which the member beat an enemy. */
  fought?: string;
  work?: Work;
}

export interface Task extends Point {
  id: string;
  progress: number;
  goal: number;
}

/** The survivor who is led, or the device that is defended. */
export interface Asset extends Position {
  id: string;
  type: 'survivor' | 'device';
  name: string;
  hp: number;
  maxHp: number;
  /** Index of the current leg of the way, and what is left of its route. */
  leg: number;
  route: Point[];
}

export interface Round {
  id: string;
  mission: RadioMission;
  tier: RadioTier;
  stages: readonly RadioStage[];
  stage: number;
  endsAt: number;
  /** Milliseconds during which the round has waited because no member's page was open. */
  waited: number;
  members: Member[];
  /** The largest size of the team so far: work done by members who left is no longer there for others. */
  team: number;
  tasks: Task[];
  /** Total of the stage: pieces of work, legs, seconds or enemies. */
  goal: number;
  progress: number;
  /** Until when the defended device keeps going without being checked again. */
  tendedUntil: number;
  /** When the first of several signals was lit. */
  litAt?: number;
  /** The cargo of a delivery; it has no owner while no member is there to carry it. */
  cargo?: { owner?: string; expiresAt?: number };
  asset?: Asset;
  /** Blows that the supplies absorb instead of the protected survivor or device. */
  shield: number;
  /** Enemies that the stage still has to send, and the ids of those that it has sent. */
  threats: { left: number; nextAt: number; ids: string[]; hitsAt: number };
  log: { text: string; at: number }[];
}

export const stageOf = ({ stages, stage }: Round): RadioStage => stages[stage]!;

export const patternOf = (round: Round): RadioPattern => stageOf(round).pattern;

export const nothingPaid = (): PaidPractice => ({ byRole: {}, taskXp: 0, completionXp: 0 });
