/*
 * Builds the fenced camp in the east of the district and tells whether a position lies in it.
 * `CAMP` gives the bounds for `inCamp` and for the district's `safeAreas`, while the fences and
 * roads repeat the same coordinates as plain numbers, so moving the camp means changing them
 * together. `installKhlongtoei` applies everything to the world's maps and objects.
 */
import { type Box, rect } from '../districts/footprint.ts';
import { removeCitizensWearing } from './citizens.ts';
import type { MapBuilding, MapRecord, Position, Rect, WorldObject } from '../types/world.ts';

/** The community's fenced camp, a safe area within a district with enemies. */
export const CAMP = Object.freeze<Rect & { mapId: string }>({
  mapId: 'khlongtoei',
  x: 44,
  y: 19,
  w: 7.5,
  h: 15,
});

/** Combat values of the camp's guards: tiles, milliseconds and health. */
export const GUARD_COMBAT = Object.freeze({
  maxHp: 1000,
  regenPerSecond: 500,
  damage: 120,
  range: 1.45,
  impactRange: 1.65,
  cooldown: 1200,
  windup: 300,
  recovery: 500,
});

/**
 * They stand at x 43, one tile west of the fence, so `inCamp` is false for the guards themselves.
 */
const guard = (id: string, y: number, name: string, skinId: string): Readonly<WorldObject> =>
  Object.freeze({
    id,
    mapId: CAMP.mapId,
    x: 43,
    y,
    name,
    label: name,
    skinId,
    kind: 'camp-guard',
    npc: true,
    facing: Math.PI,
    action: 'เฝ้าทางเข้าค่าย',
  });

/** One guard on each side of the gate. */
export const CAMP_GUARDS = Object.freeze<readonly Readonly<WorldObject>[]>([
  guard('khlongtoei-guard-north', 24, 'ยามชุมชน · สมชาย', 'npc-19'),
  guard('khlongtoei-guard-south', 28, 'ยามชุมชน · วิภา', 'npc-24'),
]);

/**
 * The west and north edges belong to the camp, the east and south edges don't: x 44 is inside,
 * 51.5 is outside. A missing coordinate becomes NaN, which fails every comparison and so counts as
 * outside.
 */
export function inCamp(position: Partial<Position> | null | undefined): boolean {
  if (position?.mapId !== CAMP.mapId) return false;
  const { x = NaN, y = NaN } = position;
  return x >= CAMP.x && x < CAMP.x + CAMP.w && y >= CAMP.y && y < CAMP.y + CAMP.h;
}

const ROADS: readonly Box[] = [
  [40, 10, 12, 5],
  [40, 24, 12, 3],
  [47, 0, 3, 36],
];

const building = (box: Box, style: string, art: string, label = ''): MapBuilding => ({
  ...rect(box),
  style,
  sprite: `khlongtoei.${art}`,
  label,
});

const fence = (...box: Box): MapBuilding => building(box, 'camp-fence', 'fence');

/**
 * The west fence covers y 19–25 and 27–34, which leaves a gate two tiles high on the road from x
 * 40.
 */
const campBuildings = (): MapBuilding[] => [
  building([44.7, 3, 4.5, 3], 'shop', 'market', 'ตลาดคลองเตย · ผักและเสบียง'),
  building([44.7, 10, 4.5, 3], 'shop', 'market', 'ตลาดคลองเตย'),
  building([46, 20, 3, 2.5], 'shelter', 'tent', 'เต็นท์พักชุมชน'),
  building([46, 29, 3, 2.5], 'shelter', 'tent', 'เต็นท์พักชุมชน'),
  // The west fence has a gap for the gate.
  fence(44, 19, 0.15, 6),
  fence(44, 27, 0.15, 7),
  fence(44, 19, 7.5, 0.15),
  fence(44, 33.8, 7.5, 0.15),
  fence(51.3, 19, 0.15, 15),
];

/** Widens the district to the east and places the camp there. */
export function installKhlongtoei(maps: Record<string, MapRecord>, objects: WorldObject[]): void {
  // Run this once per world: roads, buildings and guards are appended without a check for earlier
  // ones.
  const district = maps[CAMP.mapId]!;
  district.width = 52;
  district.description = 'ตลาดคลองเตยและโกดังร้าง · ค่ายเต็นท์ชุมชนมีรั้วและยาม เป็นพื้นที่ปลอดภัย';
  district.roads.push(...ROADS.map(rect));
  district.buildings.push(...campBuildings());
  district.safeAreas = [CAMP];
  // Clears the guards' faces from the street before the guards, who wear the same skins, join the
  // list.
  removeCitizensWearing(
    objects,
    CAMP_GUARDS.map(({ skinId }) => skinId),
  );
  // The constants are frozen, so the world gets copies that it can change.
  objects.push(...CAMP_GUARDS.map((campGuard) => ({ ...campGuard })));
}
