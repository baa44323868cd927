import type { PanelTable } from '../../core/panels.ts';
import { CREATOR, MAIL } from './content-creator-ui.ts';
import { FRIENDS } from './friends-ui.ts';
import { GROUP } from './group-ui.ts';
import { RANKINGS } from './leaderboards-ui.ts';
import { NEWS } from './town-news-ui.ts';

/** The panels about other people. */
export const SOCIAL_PANELS: PanelTable = {
  friends: FRIENDS,
  group: GROUP,
  rankings: RANKINGS,
  news: NEWS,
  creator: CREATOR,
  mail: MAIL,
};
