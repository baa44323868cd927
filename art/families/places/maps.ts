/*
 * Draws two maps of the whole city and a small map for each place in PAINTED. PICTURES pairs a
 * path without its ending with a function, so a picture is made when draw asks for its path. There
 * is no table to write, so the parts return nothing.
 */
import { MAPS } from '../../../shared/world/world.ts';
import { USER_ATLAS_LAYOUT } from '../../../shared/world/user-atlas-layout.ts';
import { family } from '../../kit/output.ts';
import type { Raster } from '../../kit/raster.ts';
import { metropolitanAtlasNode } from '../../../client/map/atlas-presentation.ts';
import { chart } from '../../places/chart.ts';
import { metropolis } from '../../places/metropolis.ts';

/**
 * Ids of maps, which must exist in MAPS. The split is on any white space because the list runs
 * over two lines.
 */
const PAINTED =
  `shelter street hospital market quarantine suanluang onnut phrakhanong khlongtoei port petShop-inside inn-inside
  restaurant-inside shop-inside pharmacy-inside workshop-inside garage-inside headquarters-inside`.split(/\s+/);

/** Areas at their positions in the encyclopedia's atlas. The game's atlas shows more of the city around them. */
const AREAS = Object.values(USER_ATLAS_LAYOUT);
const spots = (areas: typeof AREAS) => areas.map(({ x, y }) => [x, y] as const);

const PICTURES: Record<string, () => Raster> = {
  'story-atlas-v1/bangkok-metropolis-v5': () => metropolis(1600, 1067, 0.455, spots(AREAS.map(metropolitanAtlasNode))),
  'bangkok-atlas/bangkok-current-v3': () => metropolis(1800, 1200, 0.385, spots(AREAS)),
  ...Object.fromEntries(PAINTED.map((id) => [`minimap-pixellab-v1/${id}`, () => chart(MAPS[id]!)])),
};

export default family<void>({
  parts: Object.keys(PICTURES),
  draw: (path, out) => void out.picture(`${path}.png`, PICTURES[path]!()),
});
