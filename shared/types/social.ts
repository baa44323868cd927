import type { Banner } from './appearance.ts';
import type { GroupStorageQuote } from '../people/group-storage.ts';
import type { ItemUnit } from './item.ts';
import type { ChatMessage } from './snapshot.ts';

/** Whom players know, talk to and stand together with. */

export interface Person {
  id: string;
  name: string;
}

export interface Whereabouts {
  mapId: string;
  x: number;
  y: number;
  /** The place in words. */
  label: string;
}

export interface FriendRecord extends Person {
  online: boolean;
  location?: Whereabouts;
}

/** What was said to one friend or by them. */
export interface PrivateMessage extends ChatMessage {
  peerId: string;
  read: boolean;
}

export interface GroupMember extends FriendRecord {
  /** Group experience that the member helped to earn, and gold given to the treasury. */
  xp: number;
  donated: number;
}

export interface TreasuryMovement {
  name: string;
  /** "donate", "upgrade", or the group rose by a level. */
  type: string;
  at: number;
  amount?: number;
  passive?: string;
  /** The rank reached by an upgrade, or the level. */
  rank?: number;
}

export interface GroupRecord extends Person {
  /** The leader's id. */
  leader: string;
  xp: number;
  passives: Readonly<Record<string, number>>;
  treasury: number;
  banner?: Banner | null;
  description?: string;
  detailsHidden?: boolean;
  members: readonly GroupMember[];
  history?: readonly TreasuryMovement[];
  chat?: readonly ChatMessage[];
}

/** Somebody who wants to join; the leader answers. */
export interface GroupApplication {
  playerId: string;
  name: string;
  requestId: string;
}

/** The group's shared store, which is told apart from the state. */
export interface GroupStorageState {
  groupId: string;
  revision: number;
  items: readonly ItemUnit[];
  /** Slots in use, and slots in all. */
  used: number;
  capacity: number;
  /** Slots earned by play, and slots bought. */
  earnedBonus: number;
  paidBonus: number;
  /** Whether the one who asks leads the group. */
  leader: boolean;
  next?: GroupStorageQuote;
}

/** One page of the groups that were looked for. Who hides their details tells neither level nor members. */
export interface GroupDirectoryPage {
  page: number;
  pages: number;
  total: number;
  groups: readonly GroupDirectoryRow[];
}

export interface GroupDirectoryRow extends Person {
  description?: string;
  banner?: Banner | null;
  detailsHidden?: boolean;
  level?: number;
  members?: number;
  capacity?: number;
  /** The player has applied and waits. */
  pending: boolean;
}
