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
  /** Players who fall in a run get no share of its loot. */
  alive: boolean;
  /** Whether no page shows the run to this player at the moment. */
  away?: boolean;
}

interface Team {
  members: PartyMember[];
  leader: string;
}

export interface RunView extends Team {
  roomName: string;
  hint: string;
  /** Number of finished rooms; the boss's room is the fourth. */
  index: number;
  endsAt: number;
  phase: 'room' | 'boss';
  room?: RoomKind;
  /** Milliseconds for which all have stood in the rally circle. */
  progress?: number;
  /** Milliseconds for which players have stood on each seal. */
  seals?: number[];
  route?: 'left' | 'right';
  risk?: boolean;
  bossKilled?: boolean;
  /** The boss's skill while he aims and as he strikes. */
  slash?: BossSkillShape & Partial<Point>;
}

/** What a player is told of the dungeon; missing while it doesn't concern them. */
export interface DungeonView {
  invite?: { leaderName: string };
  party?: Team;
  run?: RunView;
  rewards: ItemUnit[];
  /** Players in the school who could be invited. */
  candidates: { id: string; name: string }[];
  readyAt?: number;
  story: string;
  rewardInfo?: string;
  exchange: SakuraAllowance;
}
