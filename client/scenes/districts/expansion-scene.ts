/*
 * Loads and draws maps that carry the `expansion` flag. The loaders work out picture keys from the
 * map's data and fill `stage.images` and `stage.manifest`; the draw functions build the same keys
 * again, so both sides must agree on them. Loading has to finish first, because `paint` throws for
 * a missing picture. A draw function returns false for what it does not handle and true once it
 * has dealt with it; on the way it adds hit areas and labels. `EXPANSION` ties these functions
 * together as a painter.
 */
import { CONTAINERS, EXPANSION_ENTRY } from '../../../shared/districts/expansion-route-gate.ts';
import { holds } from '../../../shared/districts/footprint.ts';
import { own } from '../../../shared/kit/own.ts';
import type { MapBuilding, MapProp, MapRecord, Point, Rect, WorldObject } from '../../../shared/types/world.ts';
import { boundsOf, buildingBounds } from '../../../shared/world/collision.ts';
import { objectsOn } from '../../../shared/world/world.ts';
import { CHARACTER_HEIGHT } from '../../renderer/character-size.ts';
import type { Painter } from '../../renderer/painters.ts';
import { drawPortNpcNative, loadPortNpcNative } from '../../renderer/places/port-npc.ts';
import { faintKey } from '../../renderer/scene/faint.ts';
import { hidesPlayer } from '../../renderer/scene/hiding.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { DrawRecord, Stage } from '../../renderer/surface.ts';
import { BLOCKADE_ART, drawExpansionBlockade, loadCrane, takeDownCrane } from './expansion-blockade.ts';
import { muted, offer, paint } from './expansion-paint.ts';
import { EXPANSION_SCENE_ART, houseKey, sceneArt } from './expansion-scene-art.ts';
import {
  buildingKey,
  expansionBuildingDimensions,
  expansionPropBounds,
  expansionPropDimensions,
  SCALE,
  type Size,
} from './expansion-sizes.ts';
import { drawLiftOutline } from './lift-outline.ts';

export { drawExpansionBlockade, expansionBuildingDimensions, expansionPropDimensions };

/** Draws the port, the western districts, and the interiors of the shelter and the community. */

const PORT = EXPANSION_ENTRY.from;
const REST_BED = 'expansion.rest-bed';
const LIFT_WALL = 'expansion.lift-wall';
/**
 * This prefix also tells `loadArt` which pictures to grey, so another picture whose key starts
 * with it would be greyed too.
 */
const STAIRS = 'expansion.stairs-';
const WATER = 'expansion.terrain.water-river';

/** The pile of containers is taller than the ground that it blocks. */
const PILE_TOP = 23.5;

/**
 * In world pixels: 125 units against a person's 66, so the lift is nearly twice as tall as a
 * person.
 */
const LIFT_HEIGHT = 125 * SCALE;
const STAIRS_HEIGHT = 100 * SCALE;
/**
 * The bed is placed by the middle of its ground, and the offset then lowers the picture's foot to
 * its front.
 */
const BED = { width: 180, offsetY: 27.6 };

const SAND = '#b2b29a';
const CREAM = '#fff1c4';
const SAGE = '#c5d8b6';

const isLift = ({ service }: WorldObject): boolean => service === 'bangphlat-elevator';
const middleOf = ({ x, y, w, h }: Rect): Point => ({ x: x + w / 2, y: y + h / 2 });

/** Where a picture's bottom centre goes if what it shows is to stand on the ground that it closes. */
const frontOf = ({ x, y, w, h }: Rect): Point => {
  // Adding the same amount to x and y moves straight down the screen, to the level of the near
  // corner. For w = 4, h = 2 at (0, 0), `down` is 1.5 and the result (3.5, 2.5) has x + y = 6, as
  // the corner (4, 2) has.
  const down = (w + h) / 4;
  return { x: x + w / 2 + down, y: y + h / 2 + down };
};

/** The floor texture of a tile. */
export function expansionTerrainKey(map: MapRecord, x: number, y: number, road: boolean): string | undefined {
  const { expansion, id, floor, water, bridges } = map;
  if (!expansion) return undefined;
  // The order matters: an indoor floor covers every tile, and a bridge must be found before the
  // water it crosses, or it would be drawn as river.
  if (floor) return floorKey(floor);
  const bridge = bridges?.some((area) => holds(area, x, y));
  if (!bridge && water && holds(water, x, y)) return WATER;
  return terrainKey(id, road || bridge ? 'road' : 'ground');
}

const floorKey = (floor: string): string => `expansion.floor-${floor.toLowerCase()}`;
const terrainKey = (mapId: string, kind: 'road' | 'ground'): string => `expansion.terrain.${mapId}-${kind}`;

/**
 * The skin comes before the id, so people who share a skin share one picture.
 */
const stillKey = ({ skinId, id }: WorldObject): string => `expansion.npc.${skinId ?? id}`;

/** Whether there is a picture of that NPC. */
export const isExpansionNpc = (object: WorldObject): boolean => !!own(EXPANSION_SCENE_ART, stillKey(object));

function stairKey({ stairDirection = 'down', destination }: WorldObject): string {
  // True for `bangphlat-G-inside`, false for `bangphlat-B1-inside`, for other districts and for
  // stairs without a destination.
  const intoFloor = /^bangphlat-(?!B1-)/.test(destination?.mapId ?? '');
  return stairDirection === 'down' && intoFloor ? `${STAIRS}down-floor` : `${STAIRS}${stairDirection}`;
}

/** Pictures that a map needs to be recognisable. */
function placeKeys({ id, floor, water, buildings, props }: MapRecord): string[] {
  const keys = floor ? [floorKey(floor)] : [terrainKey(id, 'ground'), terrainKey(id, 'road')];
  if (water && !floor) keys.push(WATER);
  for (const building of buildings) {
    const key = building.cityRestBed ? REST_BED : houseKey(building);
    // A building without art is left out here, and `drawExpansionBuilding` later returns false for
    // it.
    if (sceneArt(key)) keys.push(key);
  }
  // Props are not filtered as buildings are: an `artKey` without art makes the whole load fail.
  for (const { artKey } of props) if (artKey) keys.push(buildingKey(artKey));
  for (const object of objectsOn(id)) {
    if (isLift(object)) keys.push(LIFT_WALL);
    if (object.stairs) keys.push(stairKey(object));
  }
  if (id === PORT) keys.push(...BLOCKADE_ART);
  return keys;
}

const loadAll = async (stage: Stage, keys: readonly string[]): Promise<void> => {
  // Repeated keys are loaded once. The first failure rejects the whole call.
  await Promise.all([...new Set(keys)].map((key) => loadArt(stage, key)));
};

async function loadArt({ manifest, images }: Stage, key: string): Promise<void> {
  const art = sceneArt(key);
  if (!art) throw new Error(`ยังไม่มีภาพพื้นที่ที่ตรวจแล้ว: ${key}`);
  // The record is set even if the picture is already there, as `paint` needs its crop.
  manifest.images[key] = art;
  // Returning here also keeps stairs from being greyed a second time.
  if (images[key]) return;
  const picture = await loadSprite(art);
  images[key] = key.startsWith(STAIRS) ? muted(picture) : picture;
}

export async function loadExpansionScene(stage: Stage, map: MapRecord): Promise<void> {
  if (map.expansion) await loadAll(stage, placeKeys(map));
}

/**
 * NPCs without art are filtered out first, since `loadArt` would throw for them. These stills are
 * loaded apart from the scene, as an optional entry of `EXPANSION`.
 */
const loadStills = (stage: Stage, { id }: MapRecord): Promise<void> =>
  loadAll(
    stage,
    objectsOn(id)
      .filter((object) => object.npc && isExpansionNpc(object))
      .map(stillKey),
  );

export function drawExpansionBuilding(stage: Stage, building: MapBuilding): boolean {
  const { world } = stage;
  if (!world.expansion) return false;
  const { style, cityRestBed, service, label } = building;
  // A wall counts as handled although nothing is drawn for it.
  if (style === 'wall') return true;
  if (cityRestBed) return drawRestBed(stage, building);
  const size = expansionBuildingDimensions(building);
  if (!size) return false;

  const furniture = style === 'furniture';
  // Furniture stands on the front of its ground. A house uses its own anchor if it has one, or
  // else the middle.
  const at = furniture ? frontOf(building) : (building.artAnchor ?? middleOf(building));
  const key = houseKey(building);
  const hides = !furniture && hidesPlayer(stage, buildingBounds(building), drawnAt(stage, at, size, key));
  const { p, width, height } = paint(stage, hides ? faintKey(stage, key) : key, at, {
    width: size.width,
    alpha: hides ? 0.25 : 1,
  });
  // A counter is clicked through the object at its service: a building with service `x` belongs to
  // the object with service `bangphlat-x`. Without such an object it is drawn but cannot be
  // clicked.
  const counter = service && objectsOn(world.id).find((object) => object.service === `bangphlat-${service}`);
  if (counter) offer(stage, counter.id, { x: p.x, foot: p.y, width, height }, 0.35);
  if (label && !furniture) stage.queuePlaceLabel(building, () => stage.text(label, p.x, p.y + 20, SAND, 13));
  return true;
}

/**
 * Works out where a picture will land on the screen before it is painted. It must match how
 * `paint` places a picture with the default foot and no offset. The key must have art, which
 * callers ensure by getting a size first.
 */
function drawnAt({ zoom, project }: Stage, at: Point, { width, height }: Size, key: string) {
  const { x, y } = project(at.x, at.y);
  return { x, foot: y, width: width * zoom, height: height * zoom, skyline: sceneArt(key)!.skyline };
}

function drawRestBed(stage: Stage, bed: MapBuilding): true {
  const { p, footY, width, height } = paint(stage, REST_BED, middleOf(bed), BED);
  // The bed and the inn's object are paired by `bedIndex`; a bed without a partner is drawn but
  // not clickable.
  const place = objectsOn(stage.world.id).find(
    ({ bedIndex, service }) => bedIndex === bed.bedIndex && service === 'bangphlat-inn',
  );
  // `footY` includes the bed's offset, which `p.y` does not, so the hit area covers the picture as
  // drawn.
  if (place) offer(stage, place.id, { x: p.x, foot: footY, width, height }, 0.45);
  return true;
}

export function drawExpansionProp(stage: Stage, prop: MapProp): boolean {
  const size = stage.world.expansion && expansionPropDimensions(prop);
  if (!size) return false;
  const { width, height } = size;
  const key = buildingKey(prop.artKey!);
  const ground = expansionPropBounds(prop);
  // Nothing stops a walker here: what leaves no more than their head to be seen is seen through, as a house is.
  const swallowing = { width, height: height - 0.75 * CHARACTER_HEIGHT };
  // The test uses the lowered height, the painting below the full one. A prop of 70 units counts
  // as 70 - 49.5 = 20.5 units tall here.
  const hides = ground && hidesPlayer(stage, ground, drawnAt(stage, prop, swallowing, key));
  paint(stage, hides ? faintKey(stage, key) : key, prop, { height, alpha: hides ? 0.25 : 1 });
  return true;
}

export function drawExpansionNpc(stage: Stage, object: WorldObject): boolean {
  const { world, zoom } = stage;
  const key = stillKey(object);
  if (!world.expansion || !object.npc || !isExpansionNpc(object)) return false;
  // Defenders of the port may have a native drawing. If that gives nothing, the still picture is
  // used.
  const alive = object.portDefender && drawPortNpcNative(stage, object);
  // If a picture is missing, a plain figure is drawn.
  if (!alive && !stage.images[key]) return false;
  const { p, width, height } = alive || paint(stage, key, object, { height: CHARACTER_HEIGHT });
  offer(stage, object.id, { x: p.x, foot: p.y, width, height }, 0.4);

  const { label, role, service } = object;
  // Runs later than the figure is drawn, but keeps the position worked out here.
  const name = (): void => {
    stage.text(label, p.x, p.y + 20 * zoom, CREAM, 14);
    if (role) stage.text(role, p.x, p.y + 37 * zoom, SAGE, 11);
  };
  if (service?.startsWith('bangphlat-')) stage.placeLabels.push(name);
  else stage.queuePlaceLabel(object, name);
  return true;
}

export function drawExpansionLift(stage: Stage, lift: WorldObject): boolean {
  const { world, zoom, manifest } = stage;
  if (!world.expansion || !isLift(lift)) return false;
  const at = lift.artAnchor ?? lift;
  const crop = manifest.images[LIFT_WALL]?.crop;
  if (crop) {
    const p = stage.project(at.x, at.y);
    // The width is the one `paint` will reach from the same height and crop, so outline and
    // picture fit. The outline is drawn first and lies beneath.
    drawLiftOutline(stage, LIFT_WALL, p.x, p.y, ((LIFT_HEIGHT * crop[2]) / crop[3]) * zoom);
  }
  const { p, width, height } = paint(stage, LIFT_WALL, at, { height: LIFT_HEIGHT });
  offer(stage, lift.id, { x: p.x, foot: p.y, width, height }, 0.45);
  return true;
}

export function drawExpansionStairs(stage: Stage, stairs: WorldObject): boolean {
  if (!stage.world.expansion || !stairs.stairs) return false;
  const key = stairKey(stairs);
  // The pivot marks where the steps meet the ground, above the picture's lower edge. For a picture
  // 100 pixels tall, `footY` is 13 pixels below the stairs' position going up and 18 going down.
  const { centerX, footY, width, height } = paint(stage, key, stairs, {
    height: STAIRS_HEIGHT,
    groundPivot: [0.5, key === `${STAIRS}up` ? 0.87 : 0.82],
  });
  offer(stage, stairs.id, { x: centerX, foot: footY, width, height }, 0.4);
  stage.placeLabels.push(() => stage.text(stairsLabel(stairs), centerX, footY + 20 * stage.zoom, SAGE, 13));
  return true;
}

function stairsLabel({ label, stairDirection, destination }: WorldObject): string {
  // `bangphlat-3-inside` gives `bangphlat` and `3`. Without a destination both are undefined and
  // the object's own label is used.
  const [city, floor] = destination?.mapId.split('-') ?? [];
  if (city !== 'bangphlat') return label;
  if (stairDirection === 'up') return floor === 'roof' ? 'ขึ้นดาดฟ้าตึกจุดเซฟ' : `ขึ้นชั้น ${floor}`;
  return floor === 'roof' ? 'ลงดาดฟ้าตึกจุดเซฟ' : `ลงชั้น ${floor}`;
}

const isPort = ({ id, expansion }: MapRecord): unknown => id === PORT && expansion;

export const EXPANSION: Painter = {
  art: [
    { when: (map) => map.expansion, load: loadExpansionScene },
    { when: (map) => map.expansion, load: loadStills, optional: true },
    { slot: 'portNpcNative', when: isPort, load: loadPortNpcNative, optional: true },
    { slot: 'craneNative', when: isPort, load: loadCrane, release: takeDownCrane, optional: true },
  ],
  texture: expansionTerrainKey,
  building: drawExpansionBuilding,
  prop: drawExpansionProp,
  propBounds: (map, prop) => (map.expansion ? expansionPropBounds(prop) : undefined),
  // Lifts are not handled here; `standing` draws them.
  object: (stage, object) => drawExpansionNpc(stage, object) || drawExpansionStairs(stage, object),
  // A bed is sorted by the middle of its ground: at (3, 5) with w = 2 and h = 4 its depth is 8 + 3
  // = 11.
  buildingDepth: ({ cityRestBed, x, y, w, h }) => (cityRestBed ? x + y + (w + h) / 2 : undefined),
  standing(stage, map) {
    if (!map.expansion) return [];
    // A lift's depth is one less than its own x + y, which sorts it behind somebody standing at
    // that spot.
    const draws: DrawRecord[] = objectsOn(map.id)
      .filter(isLift)
      .map((lift) => ({
        depth: lift.x + lift.y - 1,
        alwaysVisible: true,
        draw: () => void drawExpansionLift(stage, lift),
      }));
    const { inspectAt } = EXPANSION_ENTRY;
    // The blockade belongs to no building or prop of the map, so the port adds it as a record of
    // its own, sorted by the place from which it is inspected.
    if (map.id === PORT)
      draws.push({
        depth: inspectAt.x + inspectAt.y,
        occluder: { ...boundsOf(CONTAINERS), top: PILE_TOP },
        alwaysVisible: true,
        draw: () => drawExpansionBlockade(stage),
      });
    return draws;
  },
};
