import { SAMURAI } from '../../shared/dungeon/samurai-dungeon.ts';
import { own } from '../../shared/kit/own.ts';
import type { MapRecord, Point, Rect, WorldLink } from '../../shared/types/world.ts';
import { DUNGEON_RUN } from '../../shared/world/tables.ts';
import { MAPS, objectsOn } from '../../shared/world/world.ts';
import type { AtlasRegion } from './bangkok-atlas-data.ts';

/** The areas of the atlas and their connections by portals. */

export interface AtlasNode extends AtlasRegion {
  id: string;
  /** Whether players can go there. */
  open: boolean;
}

/** A connection between two areas, by one or more portals. */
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

/** Maps that the atlas shows as another area. The shelter of Bang Phlat has floors but no map of its own. */
const SHOWN_AS: Readonly<Record<string, string>> = { 'bangphlat-haven': 'nonthaburi' };

/** The area of a map: itself, or the one that contains its building. */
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

/** The area in which the atlas shows the player. For rooms outside all areas it follows the exit. */
export function areaAround(mapId: string, areas: ReadonlySet<string>): string {
  const room = mapId.startsWith(DUNGEON_RUN) ? SAMURAI.lobby : mapId;
  const door = objectsOn(room).find(({ destination }) => destination);
  const [area] = [room, door?.destination!.mapId].flatMap((id) => (id && areaOf(id, MAPS, areas)) || []);
  return area ?? 'shelter';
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

export interface PinLabel extends Point {
  id: string;
  width: number;
}

export interface PlacedPinLabel extends Rect {
  id: string;
  /** Offset from the pin's centre to the label's. */
  dx: number;
  dy: number;
}

const PIN = 34;
const LABEL = 26;
const GAP = 4;

/** Possible places of a label in order of preference: below its pin, above, beside, farther away. */
const offsets = (width: number): [dx: number, dy: number][] => {
  const beside = width / 2 + 24;
  return [
    [0, 32],
    [0, -32],
    [beside, 0],
    [-beside, 0],
    [0, 58],
    [0, -58],
    [beside, 34],
    [-beside, -34],
    [beside, -34],
    [-beside, 34],
  ];
};

const roomOf = ({ x, y }: Point): Rect => ({ x: x - PIN / 2, y: y - PIN / 2, w: PIN, h: PIN });

/** Places each label at the first free place, or where it overlaps least. */
export function placeAtlasLabels(items: readonly PinLabel[], obstacles: readonly Point[] = items): PlacedPinLabel[] {
  const taken: Rect[] = obstacles.map(roomOf);
  return items.map(({ id, x, y, width }) => {
    const places = offsets(width).map(([dx, dy]) => {
      const box = { x: x + dx - width / 2, y: y + dy - LABEL / 2, w: width, h: LABEL };
      return { id, dx, dy, ...box, covered: taken.reduce((sum, other) => sum + covering(box, other), 0) };
    });
    const { covered: _, ...best } = places.reduce((one, other) => (other.covered < one.covered ? other : one));
    taken.push(best);
    return best;
  });
}

/** All labels directly below their pins, even if they overlap. */
export const labelsBelow = (items: readonly PinLabel[]): PlacedPinLabel[] =>
  items.map(({ id, x, y, width }) => {
    const dy = (PIN + LABEL) / 2 + GAP;
    return { id, dx: 0, dy, x: x - width / 2, y: y + dy - LABEL / 2, w: width, h: LABEL };
  });

/** The labels that overlap nothing, in order. */
export function clearOf(obstacles: readonly Point[], labels: readonly PlacedPinLabel[]): PlacedPinLabel[] {
  const taken: Rect[] = obstacles.map(roomOf);
  return labels.filter((label) => {
    const free = taken.every((other) => !covering(label, other, 0));
    if (free) taken.push(label);
    return free;
  });
}

/** The overlap of two boxes, including a small distance between them. */
function covering(a: Rect, b: Rect, gap = GAP): number {
  const wide = Math.min(a.x + a.w, b.x + b.w) - Math.max(a.x, b.x) + gap;
  const high = Math.min(a.y + a.h, b.y + b.h) - Math.max(a.y, b.y) + gap;
  return Math.max(0, wide) * Math.max(0, high);
}
