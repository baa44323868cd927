import { groupsOf } from './social/groups.ts';
import { newId, type Game } from './game.ts';
import { moveMoments } from './moments.ts';
import { turnCounters } from './counters.ts';

/** What in a player's record has a date. Everything else there runs for a while. */
const DATED: ReadonlySet<string> = new Set([
  'premiumUntil',
  'supporterUntil',
  'fortune',
  'quest',
  'masteries',
  'expRanking',
  'activityRanking',
  'titles',
  'warehouse',
  'cityWarehouses',
  'answers',
  'kept',
]);

/** How long ago something was said or somebody was heard. */
const RECENT = ['messages', 'heardAt', 'fellAt'];

/** Records of the city in which everything runs for a while. In all others everything has a date. */
const RUNNING = ['piles', 'turned', 'deals', 'bossReturns', 'groupMissions', 'craneCampaign', 'broadcast'] as const;

/**
 * The city's time jumps, since its machine slept, its clock was set, or the server was closed. Whatever runs for a while
 * goes on from where it was: effects, cooldowns, charges, fights, and what lies on the ground. What has a date keeps it.
 */
export function jump(game: Game, ms: number, dated = DATED): void {
  const met = new Set<unknown>();
  const { city, places, parties, restart, crafts, match } = game;
  const running = Object.fromEntries(RUNNING.map((name) => [name, city[name]]));
  moveMoments([running, parties, restart, crafts, groupsOf(game).invitations], ms, undefined, met);
  // In the ring it is counted how long somebody was away, not since when.
  moveMoments(match, ms, new Set(['away']), met);
  for (const place of places.values()) moveMoments(place, ms, new Set(['players']), met);
  game.events = game.events.map((event) => Object.freeze({ ...event, at: event.at + ms }));
  for (const player of Object.values(game.everybody)) {
    moveMoments(player, ms, dated, met);
    turnCounters(player, game.time, game.time + ms);
  }
  game.time += ms;
  game.steadySince = game.time;
  game.era = newId(game);
}

/** The server opens: since it closed the city has stood still, and only what is dated has grown older. */
export function reopen(game: Game, closedAt = game.time): void {
  const ms = game.time - closedAt;
  game.time = closedAt;
  // Whoever was there when it closed has been away since.
  for (const player of Object.values(game.everybody)) player.awaySince ??= player.heardAt;
  // A clock that went back meanwhile makes nothing younger.
  jump(game, ms, ms < 0 ? DATED : new Set([...DATED, ...RECENT]));
}
