/*
 * Ranks players and groups by score, for all time and for the current week, and writes the order
 * as rows for one viewer. Play feeds the counters on each player; `scoreOf` reads them, `boardOf`
 * sorts by them, and `cut` keeps the first rows and the viewer's own. Only the order is cached and
 * shared between viewers, for up to three seconds. Rows are written anew for each request, so
 * hiding a name works at once. Profiles pass through the same rows, which keeps hidden players out
 * of them.
 */
import { fitnessProgression } from '../../../shared/body/fitness.ts';
import { medicalProgression } from '../../../shared/body/medical.ts';
import { toughnessProgression } from '../../../shared/body/toughness.ts';
import { playerProgression } from '../../../shared/body/town.ts';
import { masteryProgress } from '../../../shared/careers/survivor-builds.ts';
import { PET_CATALOG, petProgress, selectedPets } from '../../../shared/companions/pets.ts';
import { craftingProgression } from '../../../shared/crafting/crafting-mastery.ts';
import { dodgeProgression } from '../../../shared/dungeon/dodge-mastery.ts';
import { fishingProgression } from '../../../shared/items/fishing-mastery.ts';
import { own } from '../../../shared/kit/own.ts';
import { groupProgression } from '../../../shared/people/group-progression.ts';
import {
  expWeek,
  totalProgressScore,
  weeklyProgressScore,
  weeklySkillExp,
} from '../../../shared/progress/exp-ranking.ts';
import { rankingActivityValue, recordRankingActivity } from '../../../shared/progress/ranking-activity.ts';
import {
  CAREER_RANKING_ROLES,
  PLAYER_RANKING_KEYS,
  RANKING_PLACES,
  VISIBLE_RANKING_KEYS,
  weeklyRankKey,
} from '../../../shared/progress/ranking-categories.ts';
import type { Looks } from '../../../shared/types/appearance.ts';
import type { LeaderboardReply, LeaderboardRow, PublicProfile } from '../../../shared/types/rankings.ts';
import type { SkillName } from '../../../shared/types/self.ts';
import { recordsSince } from '../../administration/play-time.ts';
import type { Enemy, Game, Player, Self } from '../game.ts';
import { type Group, groupOf, groupsOf } from './groups.ts';

/** Rankings of all time and of this week. */

export type Period = 'all' | 'weekly';

/** Time in the city, in milliseconds. */
export interface OnlineTime {
  total: number;
  /**
   * The start of the week that `week` was counted in. Once `expWeek` gives another start, `week`
   * is out of date.
   */
  weekStart: number;
  week: number;
}

/** Shown instead of a hidden name, in every language. */
const NAMELESS = '• • •';

/**
 * The keys also decide which boards `scoreOf` reads from skill experience, so a key added here has
 * to be the name of a skill as well.
 */
const LEVELS: Readonly<Record<string, (self: Self) => { level: number }>> = {
  combat: playerProgression,
  dodge: ({ skills }) => dodgeProgression(skills.dodge),
  medical: ({ skills }) => medicalProgression(skills.medical),
  toughness: ({ skills }) => toughnessProgression(skills.toughness),
  fitness: ({ skills }) => fitnessProgression(skills.fitness),
  fishing: ({ skills }) => fishingProgression(skills.fishing),
  crafting: ({ skills }) => craftingProgression(skills.crafting),
};

/** The level that a career ranking shows; it follows from the counted experience. */
const levelOn = (board: string, self: Self, score: number): number | undefined =>
  own(CAREER_RANKING_ROLES, board) ? masteryProgress(score).level : own(LEVELS, board)?.(self).level;

/**
 * Adds `ms` to the time of those in the city now. The weekly part starts over when the stored week
 * is not the current one: with 9 hours from last week and `ms` at 1000, the week becomes 1000 and
 * the total 9 hours and one second.
 */
export function countOnline(game: Game, ms: number): void {
  const { start } = expWeek(game.time);
  for (const player of game.players.values()) {
    const { total, weekStart, week } = player.onlineTime ?? { total: 0, weekStart: start, week: 0 };
    player.onlineTime = { total: total + ms, weekStart: start, week: (weekStart === start ? week : 0) + ms };
  }
}

/** Counts a kill for the player who did most of the damage. */
export function rankKill({ time }: Game, { body, turned }: Enemy, winner: Player | undefined): void {
  // Kills without a winner, of a turned enemy or of one spawned by an admin count for no ranking.
  if (!winner || turned || body.adminSpawn) return;
  recordRankingActivity(winner.self, 'zombieKills', 1, time);
  // A dungeon boss still counts as an ordinary kill above, but not as a boss win.
  if (body.bossId && !body.dungeonBoss) recordRankingActivity(winner.self, 'bossWins', 1, time);
}

/** Counts a deed for a ranking. Gold counts only if it was earned by play, not moved, traded or refunded. */
export const rankDeed = (game: Game, { self }: Player, board: 'gold' | 'dungeon' | 'rescue', amount = 1): void =>
  void recordRankingActivity(self, board, amount, game.clock());

/**
 * What the player holds at this moment: carried coins, the warehouse and every city warehouse.
 * Spending lowers it, unlike a count of earnings.
 */
const goldOf = ({ self, warehouse, cityWarehouses }: Player): number =>
  [warehouse, ...Object.values(cityWarehouses)].reduce((sum, { coins }) => sum + coins, self.coins);

/**
 * The raw score of a player on one board. Units differ by board (experience, milliseconds, coins,
 * deeds), so scores are comparable only within the same board and period.
 */
function scoreOf(player: Player, board: string, period: Period, now: number): number {
  const { self, onlineTime } = player;
  const weekly = period === 'weekly';
  if (board === 'exp') return weekly ? weeklyProgressScore(self, now) : totalProgressScore(self);
  if (board === 'online') {
    // `countOnline` renews the week only for players who are in the city. Somebody away since last
    // week still carries the old amount, which has to count as 0 here.
    const thisWeek = onlineTime?.weekStart === expWeek(now).start ? onlineTime.week : 0;
    return weekly ? thisWeek : (onlineTime?.total ?? 0);
  }
  if (own(LEVELS, board)) {
    // The offset belongs to combat alone, and only to the total; the weekly score is returned
    // without it.
    const before = board === 'combat' ? (self.combatXpOffset ?? 0) : 0;
    const skill = board as SkillName;
    return weekly ? weeklySkillExp(self, skill, now) : (self.skills[skill] ?? 0) + before;
  }
  // Gold of all time is present wealth, while gold of the week is what `rankDeed` recorded. The
  // remaining boards read recorded activity for both periods.
  return board === 'gold' && !weekly ? goldOf(player) : rankingActivityValue(self, board, now, period);
}

type Listed<Row> = { row: Row; score: number };

/** Players with a score, highest first; equal ones in the order in which they joined the city. */
const ranked = <Row>(rows: readonly Row[], score: (row: Row) => number): Listed<Row>[] =>
  rows
    .map((row) => ({ row, score: score(row) }))
    .filter((listed) => listed.score > 0)
    .sort((a, b) => b.score - a.score);

/** With one decimal; nobody is listed with 0. */
const told = (score: number): number => Math.round(score * 10) / 10 || 0.1;

/**
 * A player who never hid anything has no list, which means that all boards show the name.
 */
const isHidden = ({ hiddenBoards = [] }: Player, board: string): boolean => hiddenBoards.includes(board);

function playerRow(
  viewer: Player,
  board: string,
  period: Period,
  { row: player, score }: Listed<Player>,
  rank: number,
): LeaderboardRow {
  const mine = player === viewer;
  // Viewers still read their own hidden name, with `anonymous` telling them that others do not.
  // The profile id is left out even for them. The level appears only for all time, since a career
  // level is worked out from the score and a week's score would give too low a one.
  const anonymous = isHidden(player, board);
  return {
    rank,
    name: anonymous && !mine ? NAMELESS : player.self.name,
    value: told(score),
    level: period === 'all' ? levelOn(board, player.self, score) : undefined,
    self: mine,
    anonymous,
    profileId: anonymous ? undefined : player.id,
  };
}

/**
 * A group that hides its details keeps its rank, name and banner, but its value is sent as 0,
 * without level or members.
 */
function groupRow(game: Game, viewer: Player, { row: group, score }: Listed<Group>, rank: number): LeaderboardRow {
  const { name, banner, detailsHidden, members, leader } = group;
  const shown = { rank, name, banner, detailsHidden, self: groupOf(game, viewer.id) === group };
  if (detailsHidden) return { ...shown, value: 0 };
  return {
    ...shown,
    value: told(score),
    level: groupProgression(group.xp).level,
    memberCount: members.length,
    members: members.map(({ id }) => {
      // Each member id has to exist in `everybody`, here and where `boardOf` adds up the scores; a
      // missing one would throw and take the whole ranking with it.
      const { name: member, level } = game.everybody[id]!.self;
      return { name: member, level, leader: id === leader };
    }),
  };
}

const FRESH_MS = 3000;
/**
 * Keyed by game, so that several games in one process do not share orders, and an order goes away
 * with its game.
 */
const orders = new WeakMap<Game, Map<string, { at: number; rows: readonly Listed<unknown>[] }>>();

/** Caches the order of a ranking for a moment, as many ask at once. Names are always current. */
function orderOf<Row>(game: Game, key: string, find: () => readonly Listed<Row>[]): readonly Listed<Row>[] {
  const now = game.clock();
  let known = orders.get(game);
  if (!known) orders.set(game, (known = new Map()));
  const order = known.get(key);
  // The absolute difference matters when the clock is set back. An order made at 10000 and asked
  // for at 5000 is 5000 apart and sorted again; without `Math.abs` it would count as fresh until
  // the clock caught up.
  if (order && Math.abs(now - order.at) < FRESH_MS) return order.rows as readonly Listed<Row>[];
  const rows = find();
  known.set(key, { at: now, rows });
  return rows;
}

interface Board {
  rows: LeaderboardRow[];
  mine: LeaderboardRow | null;
}

/** The first rows of a ranking, and the viewer's own. */
function cut<Row>(
  order: readonly Listed<Row>[],
  most: number,
  wanted: Row | undefined,
  write: (listed: Listed<Row>, rank: number) => LeaderboardRow,
): Board {
  // Ranks follow the position, so equal scores still get different ranks.
  const rows = order.slice(0, most).map((listed, i) => write(listed, i + 1));
  // `wanted` is found by identity. A viewer without a score or without a group is not in the order
  // and gets null. One below the cut gets an extra row with the true rank: with `most` at 100 and
  // a position of 119, `rows[119]` is undefined and a row with rank 120 is written.
  const at = order.findIndex(({ row }) => row === wanted);
  return { rows, mine: at < 0 ? null : (rows[at] ?? write(order[at]!, at + 1)) };
}

function boardOf(game: Game, viewer: Player, board: string, period: Period): Board {
  const now = game.clock();
  // The viewer is not part of the key, because the order is the same for everybody; what depends
  // on the viewer is added when the rows are written.
  const key = `${period} ${board}`;
  const score = (player: Player, of = board): number => scoreOf(player, of, period, now);
  if (board !== 'groups') {
    const order = orderOf(game, key, () => ranked(Object.values(game.everybody), (player) => score(player)));
    return cut(order, RANKING_PLACES[period], viewer, (listed, rank) => playerRow(viewer, board, period, listed, rank));
  }
  // A group scores the summed experience of its members for the period, hence the `of` parameter
  // of `score`. A group whose sum is 0 is not listed.
  const order = orderOf(game, key, () =>
    ranked(Object.values(groupsOf(game).all), ({ members }) =>
      members.reduce((sum, { id }) => sum + score(game.everybody[id]!, 'exp'), 0),
    ),
  );
  return cut(order, RANKING_PLACES[period], groupOf(game, viewer.id), (listed, rank) =>
    groupRow(game, viewer, listed, rank),
  );
}

export function leaderboards(game: Game, viewer: Player): LeaderboardReply {
  const since = recordsSince(game);
  const reply: LeaderboardReply = { time: game.clock(), onlineStartedAt: since };
  const weekly: NonNullable<LeaderboardReply['weekly']> = {
    ...expWeek(game.clock()),
    startedAtByKey: Object.fromEntries(VISIBLE_RANKING_KEYS.map((board) => [board, since])),
  };
  // Holds the viewer's rows of both periods in one record: the plain board name for all time,
  // `weeklyRankKey` for the week. Null means not ranked.
  const selfRanks: Record<string, LeaderboardRow | null> = {};
  for (const board of VISIBLE_RANKING_KEYS) {
    const ever = boardOf(game, viewer, board, 'all');
    const thisWeek = boardOf(game, viewer, board, 'weekly');
    reply[board] = ever.rows;
    weekly[board] = thisWeek.rows;
    selfRanks[board] = ever.mine;
    selfRanks[weeklyRankKey(board)] = thisWeek.mine;
  }
  const privacy = Object.fromEntries((viewer.hiddenBoards ?? []).map((board) => [board, true]));
  return { ...reply, weekly, privacy, selfRanks };
}

/** Hides or shows the player's name in a ranking; returns false if there is none with this id. */
export function hideName(player: Player, board: unknown, hidden: boolean): boolean {
  if (!PLAYER_RANKING_KEYS.includes(board as string)) return false;
  // The board is taken out first in either case, so hiding twice does not list it twice.
  const others = (player.hiddenBoards ?? []).filter((one) => one !== board);
  player.hiddenBoards = hidden ? [...others, board as string] : others;
  return true;
}

/**
 * An explicit list, so that nothing else of `self` gets into a profile. The type check rejects
 * names that are not in `Looks`, but does not notice one that is absent here.
 */
const LOOKS = [
  'appearance',
  'look',
  'equipmentVisuals',
  'avatar',
  'wornEquipment',
  'aura',
  'creatorAura',
  'supporterAura',
  'creatorTitle',
  'premiumName',
  'supporterName',
  'horsePillEffect',
] as const satisfies readonly (keyof Looks)[];

/** What a ranking tells of a player who shows their name. */
export function publicProfile(
  game: Game,
  viewer: Player,
  board: string,
  playerId: string,
  period: Period,
): PublicProfile | undefined {
  // Only ids that this viewer can see in the listed rows are answered. Hidden players and groups
  // have no `profileId`, so asking for them gives undefined, as does asking for somebody below the
  // cut.
  const { rows } = boardOf(game, viewer, board, period);
  const player = rows.some(({ profileId }) => profileId === playerId) && own(game.everybody, playerId);
  if (!player) return undefined;
  const { self } = player;
  const looks = Object.fromEntries(LOOKS.map((part) => [part, self[part]])) as Looks;
  const pets = selectedPets(self, game.time).map((type) => {
    const { name } = PET_CATALOG[type]!;
    return { name, level: petProgress(self, type).level, type };
  });
  return { name: self.name, ...looks, pets };
}
