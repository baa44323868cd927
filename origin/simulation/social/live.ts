import type { SelfState } from '../../../shared/types/self.ts';
import type { Game, Player } from '../game.ts';
import { creatorOf } from './clips.ts';
import { friendsView } from './friends.ts';
import { followGroups, groupsView } from './groups.ts';
import { lettersOf, unreadIn } from './letters.ts';
import { countOnline } from './rankings.ts';
import { followTitles } from './titles.ts';

/** Keeps friends, groups and rankings of the players in the city up to date. */
export function liveSociety(game: Game, ms: number): void {
  countOnline(game, ms);
  followGroups(game);
  followTitles(game);
}

/** What a player's own page is told of friends, groups and messages. */
export function societyOf(game: Game, player: Player): Partial<SelfState> {
  const society = { ...friendsView(game, player), ...groupsView(game, player) };
  const letters = lettersOf(game, player.id);
  const unread = unreadIn(letters);
  const writers = [...society.friends, ...(society.group?.members ?? [])].map(({ id }) => id);
  return {
    ...society,
    friendMessages: letters,
    // A chat with somebody who is no longer a friend can't be opened, so its messages aren't counted.
    friendChatUnread: [...new Set(writers)].reduce((sum, id) => sum + (unread.get(id) ?? 0), 0),
    creator: creatorOf(game, player),
  };
}
