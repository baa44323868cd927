import type { Position } from '../types/world.ts';

/** Maps with two copies (channels); all others have a single one. */
export const OUTDOOR_CHANNEL_MAPS: readonly string[] = Object.freeze([
  'street',
  'hospital',
  'quarantine',
  'suanluang',
  'onnut',
  'phrakhanong',
  'khlongtoei',
  'port',
  'canal77',
  'flowerGarden',
]);

/** Shortest time between two changes of the channel. */
export const CHANNEL_COOLDOWN_MS = 15_000;

/** Anything with a position: a player, an enemy, a pile, an object. */
export interface Standing extends Partial<Position> {
  kind?: string;
  npc?: boolean;
}

const AUTHORED_KINDS = new Set('portal service citizen courage-dummy motorbike-taxi supply medic warehouse'.split(' '));

export const validChannel = (channel: unknown): channel is 1 | 2 => channel === 1 || channel === 2;

export const hasOutdoorChannels = (mapId: string | undefined): boolean =>
  mapId !== undefined && OUTDOOR_CHANNEL_MAPS.includes(mapId);

export const selectedChannel = (entity: Standing | null | undefined): 1 | 2 => (entity?.channel === 2 ? 2 : 1);

/** The channel that applies; 0 on maps with a single copy. The player's choice stays saved. */
export const instanceChannel = (entity: Standing): 0 | 1 | 2 =>
  hasOutdoorChannels(entity.mapId) ? selectedChannel(entity) : 0;

export const instanceKey = (entity: Standing): string => `${entity.mapId}|${instanceChannel(entity)}`;

/** Fixed objects belong to all channels; living things have one of their own. */
const neutral = ({ channel, npc, kind }: Standing): boolean =>
  channel == null && (npc === true || (kind !== undefined && AUTHORED_KINDS.has(kind)));

export const sameChannel = (a: Standing, b: Standing): boolean =>
  !hasOutdoorChannels(a.mapId) || neutral(a) || neutral(b) || instanceChannel(a) === instanceChannel(b);
