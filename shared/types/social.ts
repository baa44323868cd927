import type { Banner } from './appearance.ts';
import type { GroupStorageQuote } from '../people/group-storage.ts';
import type { ItemUnit } from './item.ts';
import type { ChatMessage } from './snapshot.ts';

/** Friends, chat and groups. */

export interface Person {
  id: string;
  name: string;
}

export interface Whereabouts {
  mapId: string;
  /** Only on maps that have two. */
  channel?: number;
  x: number;
  y: number;
  /** Description of the place. */
  label: string;
}

export interface FriendRecord extends Person {
  online: boolean;
  location?: Whereabouts;
}

/** A message to or from a friend. */
export interface PrivateMessage extends ChatMessage {
  peerId: string;
  read: boolean;
}

export interface GroupMember extends FriendRecord {
  /** Group experience that the member earned, and gold given to the treasury. */
  xp: number;
  donated: number;
}

export interface TreasuryMovement {
  name: string;
  /** "donate", "upgrade" (a passive), "storage" (more slots) or a new group level. */
  type: string;
  at: number;
  amount?: number;
  passive?: string;
  /** The new rank of a passive, or the new level. */
  rank?: number;
}

export interface GroupRecord extends Person {
  /** Id of the leader. */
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

/** Somebody who wants to join; the leader decides. */
export interface GroupApplication {
  playerId: string;
  name: string;
  requestId: string;
}

/** The group's shared store, which pages request apart from the state. */
export interface GroupStorageState {
  groupId: string;
  revision: number;
  items: readonly ItemUnit[];
  /** Used slots, and all slots. */
  used: number;
  capacity: number;
  /** Slots earned by play, and slots bought. */
  earnedBonus: number;
  paidBonus: number;
  /** Whether the player is the group's leader. */
  leader: boolean;
  next?: GroupStorageQuote;
}

/** A page of search results for groups. Those that hide their details have neither level nor members. */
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
  /** Whether the player has applied and has no answer yet. */
  pending: boolean;
}
