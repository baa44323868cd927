import { own } from '../../../shared/kit/own.ts';
import type { FriendRecord, Person } from '../../../shared/types/social.ts';
import type { Game, Player } from '../game.ts';
import { lasting, without } from './lists.ts';
import { friendOf, personOf, playersOf } from './people.ts';

/** A player's friends, sent requests and received ones. */
export interface Ties {
  friends: readonly string[];
  sent: readonly string[];
  requests: readonly string[];
}

const STRANGER = Object.freeze<Ties>({ friends: lasting([]), sent: lasting([]), requests: lasting([]) });

const allTies = ({ city }: Game): Record<string, Ties> => (city.friends ??= {});

export const tiesOf = (game: Game, id: string): Ties => own(allTies(game), id) ?? STRANGER;

function tie(game: Game, id: string, kind: keyof Ties, other: string): void {
  const ties = tiesOf(game, id);
  if (!ties[kind].includes(other)) allTies(game)[id] = { ...ties, [kind]: lasting([...ties[kind], other]) };
}

function untie(game: Game, id: string, kind: keyof Ties, other: string): void {
  const ties = tiesOf(game, id);
  if (ties[kind].includes(other)) allTies(game)[id] = { ...ties, [kind]: without(ties[kind], other) };
}

export function ask(game: Game, from: string, to: string): void {
  tie(game, from, 'sent', to);
  tie(game, to, 'requests', from);
}

/** Removes a request that has been answered or withdrawn. */
export function settle(game: Game, from: string, to: string): void {
  untie(game, from, 'sent', to);
  untie(game, to, 'requests', from);
}

export function befriend(game: Game, one: string, other: string): void {
  settle(game, one, other);
  settle(game, other, one);
  tie(game, one, 'friends', other);
  tie(game, other, 'friends', one);
}

export function part(game: Game, one: string, other: string): void {
  untie(game, one, 'friends', other);
  untie(game, other, 'friends', one);
}

interface FriendsView {
  friends: FriendRecord[];
  friendRequests: Person[];
  friendSent: Person[];
}

export function friendsView(game: Game, { id }: Player): FriendsView {
  const { friends, requests, sent } = tiesOf(game, id);
  return {
    friends: playersOf(game, friends).map((friend) => friendOf(game, friend)),
    friendRequests: playersOf(game, requests).map(personOf),
    friendSent: playersOf(game, sent).map(personOf),
  };
}
