import type { DungeonView, PartyMember, RunView } from '../../../shared/dungeon/dungeon-view.ts';
import { sakuraExchangeAllowance } from '../../../shared/dungeon/sakura-exchange.ts';
import { SAKURA_RUN } from '../../../shared/dungeon/sakura-run.ts';
import { SAKURA_STORY, SAMURAI } from '../../../shared/dungeon/samurai-dungeon.ts';
import type { Game, Player } from '../game.ts';
import { newId } from '../game.ts';
import { tell } from '../tell.ts';
import { runView, type Run } from './run.ts';

/** Players who enter the dungeon together. The first member leads. */
export interface Party {
  id: string;
  members: string[];
  /** Invited players, and until when they may answer. */
  invited: Map<string, number>;
  run?: Run;
  /** The leader as the last run ended, until their page is known to have outlived it. */
  awaited?: { leader: string; since: number };
}

export const partiesOf = (game: Game): Party[] => (game.parties ??= []);

export const partyOf = (game: Game, { id }: Player): Party | undefined =>
  partiesOf(game).find(({ members }) => members.includes(id));

/** The party that has invited this player. */
export const invitationOf = (game: Game, { id }: Player): Party | undefined =>
  partiesOf(game).find(({ invited }) => (invited.get(id) ?? 0) > game.time);

export const inSchool = ({ self }: Player): boolean => self.mapId === SAMURAI.lobby;

/** Whether the player is in the school, strong enough and free. */
export const isReady = (player: Player): boolean => {
  const { dead, level, vehicle, paymentHold } = player.self;
  return inSchool(player) && !dead && level >= SAMURAI.minLevel && !vehicle?.active && !paymentHold;
};

export function found(game: Game, player: Player): void {
  partiesOf(game).push({ id: newId(game), members: [player.id], invited: new Map() });
}

export function dissolve(game: Game, party: Party): void {
  game.parties = partiesOf(game).filter((other) => other !== party);
}

/** Removes a member. If the leader goes before the run has begun, the party ends. */
export function depart(game: Game, party: Party, id: string): void {
  const led = party.members[0] === id;
  party.members = party.members.filter((member) => member !== id);
  if (led && !party.run) dissolve(game, party);
}

export function invite(game: Game, party: Party, guest: Player): void {
  party.invited.set(guest.id, game.clock() + SAKURA_RUN.inviteMs);
}

/** Before a run, removes members who have left the school or the city. */
export function gatherParties(game: Game): void {
  const isGone = (id: string): boolean => {
    const member = game.players.get(id);
    return !member || !inSchool(member);
  };
  for (const party of partiesOf(game)) {
    if (!party.run) for (const id of party.members.filter(isGone)) depart(game, party, id);
  }
}

const WITHOUT_PARTY = 'คุณไม่ได้อยู่ในปาร์ตี้แล้ว เพราะหัวหน้าออกไปหรือการเชื่อมต่อขาด ตั้งปาร์ตี้ใหม่ได้ทันที';

/** Tells a player who had a party and has none, as after a restart, why it is gone. */
export function showDungeon(game: Game, player: Player): void {
  const before = player.self.dungeon;
  if (before?.party && inSchool(player) && !partyOf(game, player)) tell(game, player, WITHOUT_PARTY);
  player.self.dungeon = dungeonView(game, player);
}

/** What the player's page is told; undefined if neither the school nor its spoils concern them. */
function dungeonView(game: Game, player: Player): DungeonView | undefined {
  const party = partyOf(game, player);
  const invitation = party ? undefined : invitationOf(game, player);
  const rewards = player.spoils ?? [];
  if (!party && !invitation && !rewards.length && !inSchool(player)) return undefined;
  const leaderName = invitation && game.everybody[invitation.members[0]!]?.self.name;
  return {
    ...(leaderName && { invite: { leaderName } }),
    ...(party && teamView(game, party)),
    rewards,
    candidates: party?.members[0] === player.id && !party.run ? candidates(game) : [],
    story: SAKURA_STORY,
    exchange: sakuraExchangeAllowance(player.self, game.time),
  };
}

const candidates = (game: Game): DungeonView['candidates'] =>
  [...game.players.values()]
    .filter((player) => isReady(player) && !partyOf(game, player))
    .map(({ id, self }) => ({ id, name: self.name }));

function teamView(game: Game, { members, run }: Party): { party: DungeonView['party'] } | { run: RunView } {
  const leader = members[0]!;
  const row = (id: string): PartyMember => ({
    id,
    name: game.everybody[id]?.self.name ?? '',
    leader: id === leader,
    alive: !run?.fallen.has(id),
    ...(run && game.everybody[id]?.awaySince !== undefined && { away: true }),
  });
  if (!run) return { party: { members: members.map(row), leader } };
  return { run: { members: run.party.map(row), leader, ...runView(run) } };
}
