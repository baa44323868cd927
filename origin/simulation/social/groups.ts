import { CHAT_RULES } from '../../../shared/people/chat.ts';
import { asWritten } from '../../../shared/kit/as-written.ts';
import { own } from '../../../shared/kit/own.ts';
import { GROUP_COLOR, GROUP_EMBLEMS } from '../../../shared/people/group-appearance.ts';
import {
  GROUP_RULES,
  groupBonuses,
  groupProgression,
  type PassiveId,
} from '../../../shared/people/group-progression.ts';
import { hasUnseen, LONGEST_TYPED_NAME } from '../../../shared/people/name-change.ts';
import { maskProfanity } from '../../../shared/people/profanity.ts';
import type { Banner } from '../../../shared/types/appearance.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { ChatMessage } from '../../../shared/types/snapshot.ts';
import type {
  GroupApplication,
  GroupMember,
  GroupRecord,
  Person,
  TreasuryMovement,
} from '../../../shared/types/social.ts';
import type { Enemy, Game, Player } from '../game.ts';
import { tell } from '../tell.ts';
import { lasting, withLast } from './lists.ts';
import { friendOf } from './people.ts';

/** Groups of players. A player has at most one; it has a treasury, a store and buffs. */

export interface Member {
  id: string;
  xp: number;
  donated: number;
}

export interface GroupStore {
  revision: number;
  items: readonly ItemUnit[];
  earnedBonus: number;
  paidBonus: number;
}

/** A group as it is saved. Data of its members is looked up when it is shown. */
export interface Group extends Omit<GroupRecord, 'members' | 'history' | 'chat' | 'banner'> {
  /** In the order of joining: when the leader leaves, the next one leads. */
  members: readonly Member[];
  history: readonly TreasuryMovement[];
  chat: readonly ChatMessage[];
  banner: Banner;
  store: GroupStore;
}

interface Invitation {
  groupId: string;
  playerId: string;
  until: number;
}

interface Application {
  id: string;
  groupId: string;
  playerId: string;
}

export interface Groups {
  all: Record<string, Group>;
  /** Group id by player. */
  of: Record<string, string>;
  invitations: readonly Invitation[];
  applications: readonly Application[];
}

export const MOVEMENTS = 20;

export const groupsOf = ({ city }: Game): Groups =>
  (city.groups ??= { all: {}, of: {}, invitations: [], applications: [] });

export const groupNamed = (game: Game, id: unknown): Group | undefined => own(groupsOf(game).all, id);

export function groupOf(game: Game, playerId: string): Group | undefined {
  const { all, of } = groupsOf(game);
  return own(all, own(of, playerId));
}

const EMOJI = new RegExp('\\p{RGI_Emoji}', 'gv');

export function normalizedGroupName(value: unknown): string | undefined {
  if (typeof value !== 'string' || value.length > LONGEST_TYPED_NAME) return undefined;
  const name = value.normalize('NFC').trim().replace(/\s+/g, ' ');
  // Within an emoji, what can't be seen joins its parts.
  const letters = name.replace(EMOJI, '');
  const allowed =
    name.length <= GROUP_RULES.nameLength &&
    /[\p{L}\p{N}]/u.test(name) &&
    !/\p{C}/u.test(letters) &&
    !hasUnseen(letters);
  return allowed ? maskProfanity(name, { name: true }) : undefined;
}

export function found(game: Game, id: string, name: string, leader: Player): void {
  groupsOf(game).all[id] = {
    id,
    name,
    leader: leader.id,
    xp: 0,
    passives: {},
    treasury: 0,
    banner: { pattern: 'stripe', emblem: GROUP_EMBLEMS[0], color: GROUP_COLOR },
    description: '',
    detailsHidden: false,
    members: [],
    history: [],
    chat: [],
    store: { revision: 1, items: [], earnedBonus: 0, paidBonus: 0 },
  };
  join(game, groupNamed(game, id)!, leader.id);
}

export const isFull = ({ members, xp }: Group): boolean => members.length >= groupProgression(xp).capacity;

/** Adds a member and drops their other requests and invitations. */
export function join(game: Game, group: Group, playerId: string): void {
  const groups = groupsOf(game);
  group.members = [...group.members, { id: playerId, xp: 0, donated: 0 }];
  groups.of[playerId] = group.id;
  groups.invitations = groups.invitations.filter((one) => one.playerId !== playerId);
  groups.applications = groups.applications.filter((one) => one.playerId !== playerId);
}

export function lead(game: Game, group: Group, playerId: string): void {
  group.leader = playerId;
  const leader = game.everybody[playerId];
  if (leader) tell(game, leader, `คุณเป็นหัวหน้ากลุ่ม ${asWritten(group.name)} แล้ว`, 'good');
}

/** Removes a member; the group ends with the last one. */
export function leave(game: Game, group: Group, playerId: string): void {
  const groups = groupsOf(game);
  group.members = group.members.filter(({ id }) => id !== playerId);
  delete groups.of[playerId];
  const [next] = group.members;
  if (next) {
    if (group.leader === playerId) lead(game, group, next.id);
    return;
  }
  delete groups.all[group.id];
  groups.invitations = groups.invitations.filter(({ groupId }) => groupId !== group.id);
  groups.applications = groups.applications.filter(({ groupId }) => groupId !== group.id);
}

export function record(group: Group, movement: TreasuryMovement): void {
  group.history = lasting([movement, ...group.history].slice(0, MOVEMENTS));
}

export function sayInGroup(group: Group, message: ChatMessage): void {
  group.chat = withLast(group.chat, message, CHAT_RULES.keptPrivately);
}

/** Gives groups experience for a killed enemy, by their members' share of the damage. */
export function creditGroups(game: Game, { body, turned, wounds }: Enemy): void {
  if (turned || body.adminSpawn) return;
  const worth = body.level * (body.bossId ? GROUP_RULES.bossWorth : 1);
  const all = [...wounds.values()].reduce((sum, damage) => sum + damage, 0);
  for (const [id, damage] of wounds) {
    const group = groupOf(game, id);
    if (group && !game.players.get(id)?.immortal) earn(game, group, id, (worth * damage) / all);
  }
}

export function earn(game: Game, group: Group, playerId: string, xp: number): void {
  const { level } = groupProgression(group.xp);
  group.xp = thousandth(group.xp + xp);
  group.members = group.members.map((member) =>
    member.id === playerId ? { ...member, xp: thousandth(member.xp + xp) } : member,
  );
  const reached = groupProgression(group.xp).level;
  const { name } = game.everybody[playerId]!.self;
  if (reached > level) record(group, { name, type: 'level', rank: reached, at: game.clock() });
}

const thousandth = (value: number): number => Math.round(value * 1000) / 1000;

/** A bonus that the group's passives give this player. */
export const groupBonus = ({ groupBonuses: bonuses }: Player, id: PassiveId): number => bonuses?.[id] ?? 0;

/** Updates group name, flag and bonuses of the players in the city. */
export function followGroups(game: Game): void {
  for (const player of game.players.values()) {
    const group = groupOf(game, player.id);
    player.self.groupName = group?.name;
    player.groupBonuses = group && groupBonuses(group);
  }
}

interface GroupsView {
  group: GroupRecord | null;
  invites: Person[];
  groupDirectory: Person[];
  groupApplications: GroupApplication[];
}

export function groupsView(game: Game, { id }: Player): GroupsView {
  const { invitations, applications } = groupsOf(game);
  const group = groupOf(game, id);
  const named = (rows: readonly { groupId: string }[]): Person[] =>
    rows.map(({ groupId }) => groupNamed(game, groupId)!).map((one) => ({ id: one.id, name: one.name }));
  const incoming = group?.leader === id ? applications.filter(({ groupId }) => groupId === group.id) : [];
  return {
    group: group ? recordOf(game, group) : null,
    invites: named(invitations.filter(({ playerId, until }) => playerId === id && until > game.time)),
    groupDirectory: named(applications.filter(({ playerId }) => playerId === id)),
    groupApplications: incoming.map(({ id: requestId, playerId }) => ({
      playerId,
      name: game.everybody[playerId]!.self.name,
      requestId,
    })),
  };
}

function recordOf(game: Game, { store: _, members, history, chat, ...group }: Group): GroupRecord {
  const rows = members.map(({ id, xp, donated }): GroupMember => ({
    ...friendOf(game, game.everybody[id]!),
    xp: Math.floor(xp),
    donated,
  }));
  return { ...group, xp: Math.floor(group.xp), members: rows, history: lasting(history), chat: lasting(chat) };
}
