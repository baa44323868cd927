import type { Banner, Looks } from './appearance.ts';

/** Rankings, which pages request apart from the state. */

export interface LeaderboardRow {
  rank: number;
  name: string;
  value: number;
  /** Level in the ranked skill, or of the ranked group. */
  level?: number;
  /** Whether this is the row of the player, or of their group. */
  self?: boolean;
  /** Whether the player hides their name in this ranking. */
  anonymous?: boolean;
  /** Id for opening the public profile. */
  profileId?: string;

  detailsHidden?: boolean;
  banner?: Banner | null;
  memberCount?: number;
  members?: { name: string; level: number; leader: boolean }[];
}

/** Lists of rows by ranking, in addition to the fields named here; `weekly` has them for the week. */
export interface LeaderboardReply {
  time?: number;
  weekly?: {
    start?: number;
    end?: number;
    startedAtByKey?: Readonly<Record<string, number>>;
    [board: string]: unknown;
  };
  /** Rankings in which the player hides their name. */
  privacy?: Readonly<Record<string, boolean>>;
  /** The player's own row by ranking, also for the weekly ones; null if they have no rank. */
  selfRanks?: Readonly<Record<string, LeaderboardRow | null>>;
  onlineStartedAt?: number;
  [board: string]: unknown;
}

/** What everybody may see of a ranked player. */
export interface PublicProfile extends Looks {
  name: string;
  pets?: readonly { name: string; level?: number; type: string }[];
}
