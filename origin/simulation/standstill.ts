import { groupsOf } from './social/groups.ts';
import { newId, type Game } from './game.ts';
import { moveMoments } from './moments.ts';
import { turnCounters } from './counters.ts';

/** Fields of a player that are tied to the calendar. Everything else is a duration and moves along. */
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

/** Past moments that grow older while the server is closed. */
const RECENT = ['messages', 'heardAt', 'fellAt'];

/** What players wait for comes nearer while the server is closed, as it does while they are away. */
const AWAITED = [
  'bossReturns',
  'groupMissions',
  'charging',
  'miniChargeEndsAt',
  'mealReadyAt',
  'freeMealReadyAt',
  'channelChangedAt',
  'radio',
];

/** Records of the city with durations. All others are tied to the calendar. */
const RUNNING = ['piles', 'turned', 'deals', 'bossReturns', 'groupMissions', 'craneCampaign', 'broadcast'] as const;

/**
 * Handles a jump of the city's time, because the machine slept, its clock was set, or the server was closed. Durations
 * (effects, cooldowns, charges, fights, piles) continue from where they were; dates stay.
 */
export function jump(game: Game, ms: number, dated = DATED): void {
  const met = new Set<unknown>();
  const { city, places, parties, restart, crafts, match, time } = game;
  const running = Object.fromEntries(RUNNING.map((name) => [name, city[name]]));
  moveMoments([running, parties, restart, crafts, match, groupsOf(game).invitations], ms, time, dated, met);
  for (const place of places.values()) moveMoments(place, ms, time, new Set(['players']), met);
  game.events = game.events.map((event) => Object.freeze({ ...event, at: event.at + ms }));
  for (const player of Object.values(game.everybody)) {
    moveMoments(player, ms, time, dated, met);
    turnCounters(player, time, time + ms);
  }
  game.time += ms;
  game.steadySince = game.time;
  game.era = newId(game);
}

/**
 * The server opens: nothing has run out meanwhile, and what players wait for is nearer. Dates and messages are older by
 * now.
 */
export function reopen(game: Game, closedAt = game.time): void {
  const ms = game.time - closedAt;
  game.time = closedAt;
  // Players who were in the city when it closed have been away since.
  for (const player of Object.values(game.everybody)) player.awaySince ??= player.heardAt;
  // If the clock went back meanwhile, past moments move along: nothing may lie in the future.
  jump(game, ms, ms < 0 ? DATED : new Set([...DATED, ...RECENT, ...AWAITED]));
}
