import { CONTAINERS, EXPANSION_ENTRY } from '../districts/expansion-route-gate.ts';
import { POND } from '../items/fishing.ts';
import { assign } from '../kit/assign.ts';
import { stepLength } from '../kit/distance.ts';
import { CITY_BUILDER, CITY_CONSTRUCTION_ENABLED } from '../progress/city-construction.ts';
import { SUPPLY_TRUCK } from '../town/supply-delivery.ts';
import type { MapBuilding, MapRecord, Point, Position, Rect, WorldObject } from '../types/world.ts';
import { DUNGEON_RUN, mapOf, type WorldTables } from './tables.ts';

/** An obstacle in tiles, without its right and bottom edge. */
export interface Bounds {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

export const within = ({ left, right, top, bottom }: Bounds, x: number, y: number): boolean =>
  x >= left && x < right && y >= top && y < bottom;

export const boundsOf = ({ x, y, w, h }: Rect, padding = 0): Bounds => ({
  left: x - padding,
  right: x + w + padding,
  top: y - padding,
  bottom: y + h + padding,
});

/** An obstacle with a margin, so that figures don't overlap walls or sleepers. */
export const buildingBounds = (building: MapBuilding): Bounds =>
  building.collision ? boundsOf(building.collision) : boundsOf(building, building.sprite === 'bed' ? 0.3 : 0.12);

/** The free way from the ground in front of a door to the door itself. */
interface Passage {
  from: Point;
  to: Point;
  halfWidth: number;
}

/** Everything that blocks or frees points of one map. */
export interface Ground {
  map: MapRecord;
  buildings: readonly Bounds[];
  passages: readonly Passage[];
  pond?: Bounds;
  truck?: Bounds;
  water?: Bounds;
  bridges: readonly Bounds[];
  builder?: Point;
}

const EDGE = 0.3;
const BUILDER_REACH = 0.9;

const passageOf = ({ x, y, factoryDoorway }: WorldObject): Passage[] =>
  factoryDoorway ? [{ from: factoryDoorway.from, to: { x, y }, halfWidth: factoryDoorway.halfWidth }] : [];

function inPassage({ from, to, halfWidth }: Passage, x: number, y: number): boolean {
  const dx = to.x - from.x;
  const dy = to.y - from.y;
  const length = dx * dx + dy * dy;
  const along = length && Math.min(1, Math.max(0, ((x - from.x) * dx + (y - from.y) * dy) / length));
  return stepLength(x - from.x - along * dx, y - from.y - along * dy) <= halfWidth;
}

/** Whether a doorway passes through this point: doors are painted on buildings that otherwise block. */
export function portalClearance({ passages }: Ground, x: number, y: number): boolean {
  for (const passage of passages) if (inPassage(passage, x, y)) return true;
  return false;
}

function anyWithin(areas: readonly Bounds[], x: number, y: number): boolean {
  for (const area of areas) if (within(area, x, y)) return true;
  return false;
}

/** Whether a point is blocked. Route searches pass buildings with a larger margin. */
export function closedAt(
  ground: Ground,
  x: number,
  y: number,
  buildings: readonly Bounds[] = ground.buildings,
  ignoreCityBuilder = false,
): boolean {
  const { map, pond, truck, water, bridges, builder } = ground;
  if (pond && within(pond, x, y)) return true;
  if (!(x >= EDGE && x < map.width - EDGE && y >= EDGE && y < map.height - EDGE)) return true;
  if (portalClearance(ground, x, y)) return false;
  if (water && within(water, x, y) && !anyWithin(bridges, x, y)) return true;
  if (builder && !ignoreCityBuilder && stepLength(x - builder.x, y - builder.y) < BUILDER_REACH) return true;
  return (truck !== undefined && within(truck, x, y)) || anyWithin(buildings, x, y);
}

export interface Collision {
  /** Obstacles of a map; an unknown map only has the town's walls. */
  groundOf: (mapId: string) => Ground;
  blocked: (x: number, y: number, mapId?: string | null, ignoreCityBuilder?: boolean) => boolean;
  nearestOpen: (position: Position) => Position | undefined;
  moveWithCollision: (
    entity: Position,
    dx: number,
    dy: number,
    cannotEnter?: (x: number, y: number) => boolean,
    recover?: (entity: Position) => Partial<Position> | null | undefined,
  ) => void;
}

const STEP = 0.15;

/**
 * Direction in which a player looks who holds a direction: along a wall that blocks the way. It is tested with a whole
 * step, as a short one may still get closer to the wall.
 */
export function headingOf(at: Position, way: Point, move: (body: Position, dx: number, dy: number) => void): number {
  const ahead = { mapId: at.mapId, x: at.x, y: at.y };
  const share = (STEP - 1e-6) / stepLength(way.x, way.y);
  move(ahead, way.x * share, way.y * share);
  const [dx, dy] = [ahead.x - at.x, ahead.y - at.y];
  return dx || dy ? Math.atan2(dy, dx) : Math.atan2(way.y, way.x);
}

/** Collision by the world's tables, read when asked, as they still grow while the world is built. */
export function collisionIn({ maps, objects }: Pick<WorldTables, 'maps' | 'objects'>): Collision {
  const grounds = new Map<string, Ground>();
  let surveyed = -1;

  /** Dungeon rooms are all alike, and so are unknown maps: one survey serves for each of the two. */
  const surveyId = (mapId: string): string =>
    Object.hasOwn(maps, mapId) ? mapId : mapId.startsWith(DUNGEON_RUN) ? DUNGEON_RUN : '';

  function survey(mapId: string): Ground {
    const map = mapOf(maps, mapId);
    const town = mapId === 'shelter';
    const containers = mapId === EXPANSION_ENTRY.from ? [boundsOf(CONTAINERS)] : [];
    return {
      map,
      buildings: [...map.buildings.map(buildingBounds), ...containers],
      passages: objects.filter((object) => object.mapId === mapId).flatMap(passageOf),
      pond: town ? boundsOf(POND) : undefined,
      truck: town ? SUPPLY_TRUCK.bounds : undefined,
      water: map.water && boundsOf(map.water),
      bridges: (map.bridges ?? []).map((bridge) => boundsOf(bridge)),
      builder: CITY_CONSTRUCTION_ENABLED && mapId === CITY_BUILDER.mapId ? CITY_BUILDER : undefined,
    };
  }

  function groundOf(mapId: string): Ground {
    // Objects may have been added since: the world is still being built.
    if (surveyed !== objects.length) {
      grounds.clear();
      surveyed = objects.length;
    }
    const known = grounds.get(mapId);
    if (known) return known;
    const id = surveyId(mapId);
    const ground = grounds.get(id) ?? survey(id);
    grounds.set(id, ground);
    return ground;
  }

  const blocked: Collision['blocked'] = (x, y, mapId, ignoreCityBuilder = false) => {
    const ground = groundOf(mapId ?? 'shelter');
    return closedAt(ground, x, y, ground.buildings, ignoreCityBuilder);
  };

  /** The nearest free point for somebody inside an obstacle, as when a map has changed since the player saved. */
  function nearestOpen(position: Position): Position | undefined {
    const { id: mapId, width, height } = mapOf(maps, position.mapId);
    const { x, y } = position;
    if (!blocked(x, y, mapId)) return { mapId, x, y };
    let nearest: Position | undefined;
    let least = Infinity;
    for (let row = 0; row < height; row++) {
      for (let column = 0; column < width; column++) {
        const away = stepLength(column + 0.5 - x, row + 0.5 - y);
        if ((nearest && !(away < least)) || blocked(column + 0.5, row + 0.5, mapId)) continue;
        nearest = { mapId, x: column + 0.5, y: row + 0.5 };
        least = away;
      }
    }
    return nearest;
  }

  /** Tries each axis alone, so that players slide along walls. */
  const moveWithCollision: Collision['moveWithCollision'] = (
    entity,
    dx,
    dy,
    cannotEnter = (x, y) => blocked(x, y, entity.mapId),
    recover = nearestOpen,
  ) => {
    if (cannotEnter(entity.x, entity.y)) assign(entity, recover(entity) ?? {});
    const steps = Math.max(1, Math.ceil(stepLength(dx, dy) / STEP));
    if (!Number.isFinite(steps)) return;
    for (let i = 0; i < steps; i++) {
      if (!cannotEnter(entity.x + dx / steps, entity.y)) entity.x += dx / steps;
      if (!cannotEnter(entity.x, entity.y + dy / steps)) entity.y += dy / steps;
    }
  };

  return { groundOf, blocked, nearestOpen, moveWithCollision };
}
