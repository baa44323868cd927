import type { Position } from '../types/world.ts';

/** Maps that run twice side by side; everywhere else all players share one copy. */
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

/** A character may change its channel again only after this time. */
export const CHANNEL_COOLDOWN_MS = 15_000;

/** Whoever stands somewhere: a player, an enemy, a drop, an authored object. */
export interface Standing extends Partial<Position> {
  kind?: string;
  npc?: boolean;
}

const AUTHORED_KINDS = new Set('portal service citizen courage-dummy motorbike-taxi supply medic warehouse'.split(' '));

export const validChannel = (channel: unknown): channel is 1 | 2 => channel === 1 || channel === 2;

export const hasOutdoorChannels = (mapId: string | undefined): boolean =>
  mapId !== undefined && OUTDOOR_CHANNEL_MAPS.includes(mapId);

export const selectedChannel = (entity: Standing | null | undefined): 1 | 2 => (entity?.channel === 2 ? 2 : 1);

/** 0 where all channels meet; the character's own choice stays stored meanwhile. */
export const instanceChannel = (entity: Standing): 0 | 1 | 2 =>
  hasOutdoorChannels(entity.mapId) ? selectedChannel(entity) : 0;

export const instanceKey = (entity: Standing): string => `${entity.mapId}|${instanceChannel(entity)}`;

/** What the world itself placed is there for everyone; what lives carries a channel of its own. */
const neutral = ({ channel, npc, kind }: Standing): boolean =>
  channel == null && (npc === true || (kind !== undefined && AUTHORED_KINDS.has(kind)));

export const sameChannel = (a: Standing, b: Standing): boolean =>
  !hasOutdoorChannels(a.mapId) || neutral(a) || neutral(b) || instanceChannel(a) === instanceChannel(b);
