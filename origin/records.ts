/*
 * Gathers the types of the records that the parts of the city keep, so that they can be saved as
 * one object. Each part defines its own record, and this interface only names the place for it.
 * All of them are optional, so a reader must cope with a missing one. They have to be plain data,
 * as a Map or a function would not survive JSON.
 */
import type { CraneCampaignState } from '../shared/districts/expansion-community.ts';
import type { CreatorSubmission } from '../shared/progress/content-creator.ts';
import type { StateSnapshot } from '../shared/types/snapshot.ts';
import type { TradeRecord } from '../shared/types/trade.ts';
import type { AuditEntry } from './administration/audit.ts';
import type { MonitorSample } from './administration/monitor.ts';
import type { PlayTime } from './administration/play-time.ts';
import type { Ledger } from './payments/orders.ts';
import type { GroupWork } from './simulation/careers/group-mission.ts';
import type { Match } from './simulation/fighting/ring.ts';
import type { Pile, Turned } from './simulation/game.ts';
import type { Market } from './simulation/goods/market.ts';
import type { Deal } from './simulation/goods/trades.ts';
import type { Ties } from './simulation/social/friends.ts';
import type { Hung } from './simulation/social/group-pictures.ts';
import type { Groups } from './simulation/social/groups.ts';
import type { Letters } from './simulation/social/letters.ts';
import type { News } from './simulation/social/news.ts';
import type { Talk } from './simulation/social/talk.ts';

/** What the city keeps in its file beside accounts and players. Each record is created when it is first needed. */
export interface CityRecords {
  piles?: Pile[];
  turned?: Turned[];
  /**
   * Keys join the boss and the channel, as in `bossId/1`; values are moments on the game's clock,
   * not durations.
   */
  bossReturns?: Record<string, number>;
  match?: Match;
  craneCampaign?: CraneCampaignState;

  market?: Market;
  deals?: Deal[];
  tradeHistory?: Record<string, readonly TradeRecord[]>;
  payments?: Ledger;

  talk?: Talk;
  friends?: Record<string, Ties>;
  letters?: Record<string, Letters>;
  groups?: Groups;
  groupPictures?: Record<string, Hung>;
  groupMissions?: Record<string, GroupWork>;
  news?: News;
  clips?: readonly CreatorSubmission[];

  /**
   * Takes its type from the snapshot, so the saved notice and the one in a snapshot can't drift
   * apart.
   */
  broadcast?: StateSnapshot['broadcastNotice'];
  audit?: readonly AuditEntry[];
  samples?: readonly MonitorSample[];
  playTime?: PlayTime;
}
