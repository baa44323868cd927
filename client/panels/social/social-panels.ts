import type { PanelTable } from '../../core/panels.ts';
import { CREATOR, MAIL } from './creators/content-creator-ui.ts';
import { FRIENDS } from './friends/friends-ui.ts';
import { GROUP } from './groups/group-ui.ts';
import { RANKINGS } from './rankings/leaderboards-ui.ts';
import { NEWS } from './news/town-news-ui.ts';

/** The panels about other people. */
export const SOCIAL_PANELS: PanelTable = {
  friends: FRIENDS,
  group: GROUP,
  rankings: RANKINGS,
  news: NEWS,
  creator: CREATOR,
  mail: MAIL,
};
