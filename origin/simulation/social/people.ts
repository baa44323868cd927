import { own } from '../../../shared/kit/own.ts';
import type { FriendRecord, Person } from '../../../shared/types/social.ts';
import { hasOutdoorChannels, selectedChannel } from '../../../shared/world/channels.ts';
import { standsBeside, placeBeside } from '../../../shared/world/beside.ts';
import { areaAt } from '../../../shared/world/world.ts';
import type { Game, Player } from '../game.ts';

export const personOf = ({ id, self: { name } }: Player): Person => ({ id, name });

export const playersOf = ({ everybody }: Game, ids: readonly string[]): Player[] =>
  ids.map((id) => own(everybody, id)).filter((player) => player !== undefined);

/** The player with exactly this name. */
export function playerNamed({ everybody }: Game, name: unknown): Player | undefined {
  const wanted = String(name ?? '').trim();
  return Object.values(everybody).find(({ self }) => self.name === wanted);
}

/** The name of the place, with the channel where there are two: whoever walks there in the other one meets nobody. */
const whereIs = (self: Player['self']): string =>
  areaAt(self.mapId).label + (hasOutdoorChannels(self.mapId) ? ` · CH ${selectedChannel(self)}` : '');

const known = new WeakMap<Player, FriendRecord>();

/**
 * A player as their friends see them, with a place beside them where friends are led. While that still is beside them,
 * it is the same record as before.
 */
export function friendOf({ players }: Game, player: Player): FriendRecord {
  const { id, self } = player;
  const { name, mapId } = self;
  const online = players.has(id);
  const label = whereIs(self);
  const before = known.get(player);
  const there = before?.location;
  const unmoved = online ? there?.mapId === mapId && there.label === label && standsBeside(there, self) : !there;
  if (before?.name === name && before.online === online && unmoved) return before;
  const location = online && { location: { mapId, ...placeBeside(self), label } };
  const record = Object.freeze<FriendRecord>({ id, name, online, ...location });
  known.set(player, record);
  return record;
}
