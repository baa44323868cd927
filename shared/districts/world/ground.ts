import { stepLength } from '../../kit/distance.ts';
import type { MapBuilding, MapRecord, Point, Rect, WorldObject } from '../../types/world.ts';
import type { ArtBuilding } from '../footprint.ts';

/** Tiles that walkers keep from an edge, and from a building. */
const EDGE = 0.3;
const MARGIN = 0.12;

const within = (area: Rect, x: number, y: number, margin = 0): boolean =>
  x >= area.x - margin && x < area.x + area.w + margin && y >= area.y - margin && y < area.y + area.h + margin;

/** Whether a point is blocked, from the map's own record: these maps aren't in the registry yet. */
export function expansionPositionBlocked(world: MapRecord, x: number, y: number): boolean {
  if (!Number.isFinite(x) || !Number.isFinite(y)) return true;
  if (x < EDGE || y < EDGE || x >= world.width - EDGE || y >= world.height - EDGE) return true;
  if (world.water && within(world.water, x, y) && !world.bridges?.some((bridge) => within(bridge, x, y))) return true;
  return world.buildings.some((building) => within(building.collision ?? building, x, y, MARGIN));
}

/** The point itself if it is free, otherwise the nearest free whole tile. */
export function openPoint(world: MapRecord, x: number, y: number): Point {
  if (!expansionPositionBlocked(world, x, y)) return { x, y };
  let best: Point | undefined;
  let nearest = Infinity;
  for (let yy = 1; yy < world.height - 1; yy++)
    for (let xx = 1; xx < world.width - 1; xx++) {
      const distance = (xx - x) ** 2 + (yy - y) ** 2;
      if (distance >= nearest || expansionPositionBlocked(world, xx, yy)) continue;
      nearest = distance;
      best = { x: xx, y: yy };
    }
  if (!best) throw new Error(`No open position in ${world.id}`);
  return best;
}

/** Every fourth tile that is free and at least four tiles from everything on the map, row by row. */
export function spawnPoints(
  world: MapRecord,
  objects: readonly WorldObject[],
  right = world.width - 4,
  bottom = world.height - 4,
): Point[] {
  const standing = objects.filter(({ mapId }) => mapId === world.id);
  const points: Point[] = [];
  for (let y = 7; y < bottom; y += 4)
    for (let x = 7; x < right; x += 4) {
      const free = standing.every((object) => stepLength(object.x - x, object.y - y) >= 4);
      if (free && !expansionPositionBlocked(world, x, y)) points.push({ x, y });
    }
  return points;
}

export const artBuilding = (row: ArtBuilding): MapBuilding => ({
  ...row,
  style: 'ruin',
  sprite: `building.${row.artKey}`,
});

/** Walls for the north, west and east side; the south side stays open to see inside. */
export const roomWalls = (width: number, height: number): MapBuilding[] =>
  [
    { x: 0, y: 0, w: width, h: 1 },
    { x: 0, y: 1, w: 1, h: height - 1 },
    { x: width - 1, y: 1, w: 1, h: height - 1 },
  ].map((wall) => ({ ...wall, style: 'wall', label: '' }));
