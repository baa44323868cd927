import type { ItemUnit } from '../types/item.ts';
import type { Point } from '../types/world.ts';
import type { BossSkillShape } from './sakura-boss-skills.ts';
import type { SakuraAllowance } from './sakura-exchange.ts';
import type { SAKURA_ROOMS } from './samurai-dungeon.ts';

export type RoomKind = keyof typeof SAKURA_ROOMS;

export interface PartyMember {
  id: string;
  name: string;
  leader: boolean;
  /** Whoever falls in a run has no share in what it brings. */
  alive: boolean;
}

interface Team {
  members: PartyMember[];
  leader: string;
}

export interface RunView extends Team {
  roomName: string;
  hint: string;
  /** Rooms behind them; the boss's is the fourth. */
  index: number;
  endsAt: number;
  phase: 'room' | 'boss';
  room?: RoomKind;
  /** Milliseconds gathered in the rally circle. */
  progress?: number;
  /** Milliseconds stood on each seal. */
  seals?: number[];
  route?: 'left' | 'right';
  risk?: boolean;
  bossKilled?: boolean;
  /** The boss's skill, as it is aimed or has struck. */
  slash?: BossSkillShape & Partial<Point>;
}

/** What one player is told of the dungeon: nothing at all while it doesn't concern them. */
export interface DungeonView {
  invite?: { leaderName: string };
  party?: Team;
  run?: RunView;
  rewards: ItemUnit[];
  /** Who is in the school and could come along. */
  candidates: { id: string; name: string }[];
  readyAt?: number;
  story: string;
  rewardInfo?: string;
  exchange: SakuraAllowance;
}
