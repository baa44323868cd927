import type { MapRecord, SpawnSlot, WorldBlock, WorldLink, WorldObject } from '../../types/world.ts';

/** The registry's own tables: installers change them in place. */
export interface WorldTables {
  maps: Record<string, MapRecord>;
  objects: WorldObject[];
  /** Only append: a slot's index is its enemy's saved identity. */
  spawns: SpawnSlot[];
  links: WorldLink[];
  /** Cells of the outdoor maps; missing if the registry has no grid. */
  grid?: Record<string, WorldBlock>;
}

/** How every map of the Lv.11–20 world is drawn. */
export const EXPANSION_TILES = { tileWidth: 72, tileHeight: 36, expansion: true };

export const INDOOR_PALETTE = { ground: '#504b43', road: '#504b43', ambient: '#8c754008' };
