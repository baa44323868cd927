import type { SelfState } from '../../../shared/types/self.ts';
import type { Game, Player } from '../game.ts';
import { creatorOf } from './clips.ts';
import { friendsView } from './friends.ts';
import { followGroups, groupsView } from './groups.ts';
import { lettersOf, unreadIn } from './letters.ts';
import { countOnline } from './rankings.ts';
import { followTitles } from './titles.ts';

/** Who people are to each other, kept true while they are in the city. */
export function liveSociety(game: Game, ms: number): void {
  countOnline(game, ms);
  followGroups(game);
  followTitles(game);
}

/** What a player's own page is told of it. */
export function societyOf(game: Game, player: Player): Partial<SelfState> {
  const society = { ...friendsView(game, player), ...groupsView(game, player) };
  const letters = lettersOf(game, player.id);
  const unread = unreadIn(letters);
  const writers = [...society.friends, ...(society.group?.members ?? [])].map(({ id }) => id);
  return {
    ...society,
    friendMessages: letters,
    // What somebody wrote before they went away can't be opened any more, and so it isn't counted.
    friendChatUnread: [...new Set(writers)].reduce((sum, id) => sum + (unread.get(id) ?? 0), 0),
    creator: creatorOf(game, player),
  };
}
