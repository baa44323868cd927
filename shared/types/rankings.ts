import type { Banner, Looks } from './appearance.ts';

/** The hall of survivors as the server tells it, apart from the state. */

export interface LeaderboardRow {
  rank: number;
  name: string;
  value: number;
  /** Of a skill, where the board has one; of a group. */
  level?: number;
  /** The player's own row, or that of their group. */
  self?: boolean;
  /** The player hides their name on this board. */
  anonymous?: boolean;
  /** Opens the public profile. */
  profileId?: string;

  detailsHidden?: boolean;
  banner?: Banner | null;
  memberCount?: number;
  members?: { name: string; level: number; leader: boolean }[];
}

/** Beside what is named here there is a list of rows under each board's key, and in `weekly` as well. */
export interface LeaderboardReply {
  time?: number;
  weekly?: {
    start?: number;
    end?: number;
    startedAtByKey?: Readonly<Record<string, number>>;
    [board: string]: unknown;
  };
  /** The boards on which the player hides their name. */
  privacy?: Readonly<Record<string, boolean>>;
  /** The player's own row by board key and by weekly key; an empty one says that there is no rank. */
  selfRanks?: Readonly<Record<string, LeaderboardRow | null>>;
  onlineStartedAt?: number;
  [board: string]: unknown;
}

/** What everybody may see of a listed player. */
export interface PublicProfile extends Looks {
  name: string;
  pets?: readonly { name: string; level?: number; type: string }[];
}
