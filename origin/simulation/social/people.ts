import { ARENA_MAP, inFightRing, RING } from '../../../shared/districts/canal77.ts';
import { own } from '../../../shared/kit/own.ts';
import { asRead } from '../../../shared/people/name-change.ts';
import type { FriendRecord, Person } from '../../../shared/types/social.ts';
import type { Position } from '../../../shared/types/world.ts';
import { hasOutdoorChannels, selectedChannel } from '../../../shared/world/channels.ts';
import { standsBeside, placeBeside } from '../../../shared/world/beside.ts';
import { areaAt } from '../../../shared/world/world.ts';
import type { Game, Player } from '../game.ts';

export const personOf = ({ id, self: { name } }: Player): Person => ({ id, name });

export const playersOf = ({ everybody }: Game, ids: readonly string[]): Player[] =>
  ids.map((id) => own(everybody, id)).filter((player) => player !== undefined);

/** The player with this name. Capitals count only between names that differ by them alone. */
export function playerNamed({ everybody }: Game, name: unknown): Player | undefined {
  const wanted = String(name ?? '').trim();
  const lowered = wanted.toLowerCase();
  const alike = Object.values(everybody).filter(({ self }) => self.name.toLowerCase() === lowered);
  return alike.length === 1 ? alike[0] : alike.find(({ self }) => self.name === wanted);
}

/** Whether another player has a name that reads the same. */
export function isNameTaken(everybody: Game['everybody'], name: string, by?: Player): boolean {
  const wanted = asRead(name);
  return Object.values(everybody).some((other) => other !== by && asRead(other.self.name) === wanted);
}

/** The name of the place, with the channel where there are two: whoever walks there in the other one meets nobody. */
const whereIs = (self: Player['self']): string =>
  areaAt(self.mapId).label + (hasOutdoorChannels(self.mapId) ? ` · CH ${selectedChannel(self)}` : '');

/** The fight ring has no gate, so friends of a fighter are led to its fence. */
const RINGSIDE: Position = { mapId: ARENA_MAP, x: RING.x + RING.w / 2, y: RING.y + RING.h + 2 };

const known = new WeakMap<Player, FriendRecord>();

/**
 * A player as their friends see them, with a place beside them where friends are led. While that still is beside them,
 * it is the same record as before.
 */
export function friendOf({ players }: Game, player: Player): FriendRecord {
  const { id, self } = player;
  const { name, mapId, channel } = self;
  const goal = inFightRing(self) ? RINGSIDE : self;
  const online = players.has(id);
  const label = whereIs(self);
  const before = known.get(player);
  const there = before?.location;
  const unmoved = online ? there?.mapId === mapId && there.label === label && standsBeside(there, goal) : !there;
  if (before?.name === name && before.online === online && unmoved) return before;
  const copy = hasOutdoorChannels(mapId) && { channel };
  const location = online && { location: { mapId, ...copy, ...placeBeside(goal), label } };
  const record = Object.freeze<FriendRecord>({ id, name, online, ...location });
  known.set(player, record);
  return record;
}
