import type { RadioMission, RadioPattern, RadioStage, RadioTier } from '../../../../shared/careers/radio-rescue.ts';
import type { SurvivorRoleId } from '../../../../shared/types/careers.ts';
import type { RadioContribution } from '../../../../shared/types/radio.ts';
import type { Point, Position } from '../../../../shared/types/world.ts';

/** Role experience that a round has paid already. */
export interface PaidPractice {
  byRole: Partial<Record<SurvivorRoleId, number>>;
  taskXp: number;
  completionXp: number;
}

/** What a player keeps of their radio rescues. */
export interface RadioRecord {
  /** When they may begin another round. */
  readyAt: number;
  /** Their part in the round that goes on. */
  member?: Member;
  pending?: { count: number; coins: number; combatXp: number; items: string[]; practice: PaidPractice };
  lastResult?: { status: 'complete' | 'failed' | 'left'; reason?: string; practice: PaidPractice };
}

export interface Work extends Point {
  task: string;
  until: number;
  itemId?: string;
  /** A blow ends the work. */
  hp: number;
}

export interface Member {
  id: string;
  name: string;
  /** Stands in the round's place, alive. */
  active: boolean;
  deeds: Required<RadioContribution>;
  actions: number;
  /** The last thing that they did for the team. */
  lastAt: number;
  paid: PaidPractice;
  /** Tasks that have taught them something. */
  credited: string[];
  work?: Work;
}

export interface Task extends Point {
  id: string;
  progress: number;
  goal: number;
}

/** Whoever is led or whatever is protected. */
export interface Asset extends Position {
  id: string;
  type: 'survivor' | 'device';
  name: string;
  hp: number;
  maxHp: number;
  /** The leg that they walk, and what is left of its route. */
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
  /** Milliseconds that it has waited for a team without pages. */
  waited: number;
  members: Member[];
  /** The most that they have been: what those who left have done is not there to be shared any more. */
  team: number;
  tasks: Task[];
  /** Of the whole stage: pieces of work, legs, seconds or enemies. */
  goal: number;
  progress: number;
  /** Until when somebody has looked after what is defended. */
  tendedUntil: number;
  /** When the first signal of a row was lit. */
  litAt?: number;
  /** One carries it; nobody does while its carrier is gone and everybody else too. */
  cargo?: { owner?: string; expiresAt?: number };
  asset?: Asset;
  /** Blows that supplies take in its place. */
  shield: number;
  /** Enemies that the stage still sends, and those that are there. */
  threats: { left: number; nextAt: number; ids: string[]; hitsAt: number };
  log: { text: string; at: number }[];
}

export const stageOf = ({ stages, stage }: Round): RadioStage => stages[stage]!;

export const patternOf = (round: Round): RadioPattern => stageOf(round).pattern;

export const nothingPaid = (): PaidPractice => ({ byRole: {}, taskXp: 0, completionXp: 0 });
