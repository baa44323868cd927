import { ARENA_MAP, inFightRing } from '../districts/canal77.ts';
import { expansionEdgePoint, oppositeExpansionEdge } from '../districts/expansion-route-layout.ts';
import { inCamp } from '../town/khlongtoei-camp.ts';
import type { Edge, MapRecord, Point, Position, WorldObject, ZoneId } from '../types/world.ts';
import { assembleWorld } from './assembly.ts';
import { sameChannel, type Standing } from './channels.ts';
import { pathfinderOn } from './pathfind.ts';
import { findPortalRouteOn } from './portal-routes.ts';
import { DISABLED_STREET_SPAWN_INDICES } from './spawns.ts';
import { standingObjects } from './standing-objects.ts';
import { mapOf, ZONES } from './tables.ts';

/** The whole world, built once when this module loads and never changed afterwards. */
const world = assembleWorld();

export const MAPS = world.maps;
export const INTERIORS = world.interiors;
export const OBJECTS = world.objects;
export const SPAWNS = world.spawns;
/** Slots that really have an enemy; players looking for one are sent to these. */
export const LIVE_SPAWNS = SPAWNS.filter(
  ({ disabled }, index) => !disabled && !DISABLED_STREET_SPAWN_INDICES.includes(index),
);
export const WORLD_LINKS = world.links;
export const WORLD_BLOCKS = world.grid;
export { oppositeExpansionEdge as OPPOSITE_EDGE };
export { EDGE_NAMES, EDGE_VECTORS, ZONES } from './tables.ts';
export { DISABLED_STREET_SPAWN_INDICES };
export { buildingBounds } from './collision.ts';
export { distance } from '../kit/distance.ts';

export const WORLD: MapRecord = MAPS.shelter!;
export const SAFE_SPAWN = Object.freeze({ mapId: WORLD.id, x: 7.5, y: 8, name: WORLD.label });
export const BOSS_ISOLATION = Object.freeze({ mapId: 'quarantine', x: 10, y: 20 });

export const { blocked, nearestOpen, moveWithCollision } = world.collision;
export const pathfind = pathfinderOn(world.collision);

/** The map with this id. Dungeon rooms are made here; an unknown id gives the town. */
export const getMap = (id?: string | null): MapRecord => mapOf(MAPS, id);

export const zoneAt = (mapId?: string | null): ZoneId => getMap(mapId).zone;

/** Whether this map is inside a building: its people are at hand, and vehicles can't be used. */
export function isInside(mapId?: string | null): boolean {
  const { indoor, dungeon } = getMap(mapId);
  return !!indoor || !!dungeon;
}

export function areaAt(mapId?: string | null): MapRecord & { tag: string; color: string } {
  const map = getMap(mapId);
  return { ...map, ...ZONES[map.zone] };
}

export const { objectsOn, objectsInSnapshot } = standingObjects(OBJECTS);

export const findPortalRoute = (from: string, to: string): WorldObject[] =>
  findPortalRouteOn(MAPS, objectsOn, from, to);

/** The point `inset` tiles inside an edge, `along` tiles from its start. */
export const edgePoint = (mapId: string, edge: Edge, along: number, inset?: number): Point =>
  expansionEdgePoint(getMap(mapId), edge, along, inset);

export const sameMap = (a: Standing | null | undefined, b: Standing | null | undefined): boolean =>
  Boolean(a && b && a.mapId === b.mapId && sameChannel(a, b));

/** Whether nobody can be hurt there: safe zones, the camp, and the fight hall outside its ring. */
export function isSafePosition(position: Position | null | undefined): boolean {
  if (!position) return false;
  if (position.mapId === ARENA_MAP) return !inFightRing(position);
  return zoneAt(position.mapId) === 'safe' || inCamp(position);
}

/** Converts a position from old saves, in which four of today's maps were a single one. */
export function legacyPosition({ x, y }: Point): Position | undefined {
  if (x < 13 && y < 13) return nearestOpen({ mapId: 'shelter', x, y });
  if (x >= 21 && y >= 18) return nearestOpen({ mapId: 'quarantine', x: x - 16, y: y - 14 });
  if (x >= 20 && y < 12) return nearestOpen({ mapId: 'hospital', x: x - 15, y: y + 5 });
  return nearestOpen({ mapId: 'street', x, y });
}
