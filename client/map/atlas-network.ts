import { own } from '../../shared/kit/own.ts';
import type { MapRecord, WorldLink } from '../../shared/types/world.ts';
import type { AtlasRegion } from './bangkok-atlas-data.ts';

/** The areas of the atlas, and which of them a portal joins. */

export interface AtlasNode extends AtlasRegion {
  id: string;
  /** There is a map to walk on. */
  open: boolean;
}

/** Two areas that border on each other, by one link or by several. */
export interface AtlasEdge {
  id: string;
  a: string;
  b: string;
  routeIds: string[];
}

export interface AtlasNetwork {
  nodes: AtlasNode[];
  edges: AtlasEdge[];
}

/** The shelter of Bang Phlat has floors but no map of its own: the atlas shows it as the district around it. */
const SHOWN_AS: Readonly<Record<string, string>> = { 'bangphlat-haven': 'nonthaburi' };

/** The area that a map belongs to: itself, or the one that its building stands in. */
export function areaOf(
  mapId: string,
  maps: Readonly<Record<string, MapRecord>>,
  areas: ReadonlySet<string>,
): string | undefined {
  const passed = new Set<string>();
  let at = mapId;
  while (!areas.has(at) && !passed.has(at)) {
    passed.add(at);
    at = own(maps, at)?.parent ?? at;
  }
  at = own(SHOWN_AS, at) ?? at;
  return areas.has(at) ? at : undefined;
}

const isOutdoors = (map: MapRecord | undefined): boolean => !!map && !map.indoor;

export function buildAtlasNetwork(
  regions: Readonly<Record<string, AtlasRegion>>,
  maps: Readonly<Record<string, MapRecord>>,
  links: readonly WorldLink[],
): AtlasNetwork {
  const nodes = Object.entries(regions)
    .filter(([, { x, y }]) => Number.isFinite(x) && Number.isFinite(y))
    .map(([id, region]) => ({ ...region, id, open: isOutdoors(own(maps, id)) }));
  const areas = new Set(nodes.filter(({ open }) => open).map(({ id }) => id));
  const edges: AtlasEdge[] = [];
  for (const { a, b, ids } of links) {
    const [from, to] = [areaOf(a, maps, areas), areaOf(b, maps, areas)];
    if (!from || !to || from === to) continue;
    const known = edges.find((edge) => (edge.a === from && edge.b === to) || (edge.a === to && edge.b === from));
    if (known) known.routeIds.push(ids[0]);
    else edges.push({ id: ids[0], a: from, b: to, routeIds: [ids[0]] });
  }
  return { nodes, edges };
}

export type AreaKind = 'planned' | 'safe' | 'beginner' | 'pve';

export function atlasAreaKind(map: MapRecord | undefined): AreaKind {
  if (!map) return 'planned';
  if (map.zone === 'safe') return 'safe';
  return map.levelRange && map.levelRange[1] <= 2 ? 'beginner' : 'pve';
}
