import { sakuraRoomMap } from '../dungeon/samurai-dungeon.ts';
import { own } from '../kit/own.ts';
import type {
  Edge,
  InteriorRecord,
  MapRecord,
  SpawnSlot,
  WorldBlock,
  WorldLink,
  WorldObject,
  ZoneId,
} from '../types/world.ts';

/** All places of the game. Except for the grid, tables only grow: their indices are saved. */
export interface WorldTables {
  maps: Record<string, MapRecord>;
  interiors: Record<string, InteriorRecord>;
  objects: WorldObject[];
  spawns: SpawnSlot[];
  links: WorldLink[];
  /** Cells of the outdoor maps: x to the east, y to the south. */
  grid: Record<string, WorldBlock>;
}

export const ZONES: Readonly<Record<ZoneId, { tag: string; color: string }>> = {
  safe: { tag: 'SAFE ZONE', color: '#a9d6a3' },
  pve: { tag: 'PvE', color: '#d4b77a' },
  pvp: { tag: 'PvPvE', color: '#d87263' },
};

/** Step on the grid of outdoor maps for each edge. */
export const EDGE_VECTORS: Readonly<Record<Edge, readonly [dx: number, dy: number]>> = {
  north: [0, -1],
  east: [1, 0],
  south: [0, 1],
  west: [-1, 0],
};

export const EDGE_NAMES: Readonly<Record<Edge, string>> = {
  north: 'เหนือ',
  east: 'ตะวันออก',
  south: 'ใต้',
  west: 'ตะวันตก',
};

/** Beginning of the ids of dungeon rooms, which are made when needed and are in no table. */
export const DUNGEON_RUN = 'sakura-run-';

/** The map with this id; the town if there is none. */
export const mapOf = (maps: Readonly<Record<string, MapRecord>>, id?: string | null): MapRecord =>
  own(maps, id) ?? (id?.startsWith(DUNGEON_RUN) ? sakuraRoomMap(id) : maps.shelter!);
