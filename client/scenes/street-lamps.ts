/*
 * Places lamps beside the roads of outdoor maps and draws them as standing things, sorted by depth
 * among the rest. Places are computed from the map: candidates alternate between the two sides of
 * each road, and those on closed ground or too near something are dropped. At night in the town a
 * lamp gets its lit picture and two patches of light; elsewhere, and by day, the dark one.
 */
import { holds } from '../../shared/districts/footprint.ts';
import type { MapRecord, MapRoad, Point } from '../../shared/types/world.ts';
import { worldCycle } from '../../shared/world/day-night.ts';
import { blocked, objectsOn } from '../../shared/world/world.ts';
import { makeDrawing } from '../renderer/images/canvas.ts';
import type { Painter } from '../renderer/painters.ts';
import { scenePointVisible } from '../renderer/scene/culling.ts';
import type { Stage } from '../renderer/surface.ts';
import { drawPiece, loadFurnishings, PREFIX } from './furnishings.ts';

/** Lamps along the roads. Only the town still has power for them. */

const TOWN = 'shelter';
/** In tiles. */
const SPACING = 7;
/**
 * How far outside the road's edge a lamp stands.
 */
const VERGE = 0.35;
/** Nobody puts a lamp into a doorway, or two beside each other. */
const CLEAR = 1.6;
/**
 * Lamps along one road are at least 7 tiles apart anyway, so this only thins them out where
 * different roads come close.
 */
const APART = 4;

const hasStreets = ({ indoor, floor, dungeon, canal77, flowerMarket, roads }: MapRecord): boolean =>
  !(indoor || floor || dungeon || canal77 || flowerMarket) && roads.length > 0;

/** One side after the other, from one end of the road to its other end. */
function* alongRoad({ x, y, w, h }: MapRoad): Generator<Point> {
  const alongX = w > h;
  // Starts half a spacing in: a road 20 tiles long gets lamps at 3.5, 10.5 and 17.5.
  for (let i = 0, at = SPACING / 2; at < Math.max(w, h); i++, at += SPACING) {
    const across = i % 2 ? Math.min(w, h) + VERGE : -VERGE;
    yield alongX ? { x: x + at, y: y + across } : { x: x + across, y: y + at };
  }
}

function streetLamps(map: MapRecord): Point[] {
  const { id, width, height, roads, trainingYard } = map;
  const closed = [...roads, ...(trainingYard ? [trainingYard] : [])];
  const isFar = ({ x, y }: Point, things: readonly Point[], distance: number): boolean =>
    things.every((thing) => Math.hypot(thing.x - x, thing.y - y) > distance);
  const lamps: Point[] = [];
  // Roads with a shape get no lamps, as alongRoad only knows rectangles, but they stay in closed,
  // so no lamp of another road lands on them.
  for (const lamp of roads.flatMap((road) => (road.shape ? [] : [...alongRoad(road)]))) {
    const { x, y } = lamp;
    const inside = x > 1 && y > 1 && x < width - 1 && y < height - 1;
    const free = inside && !blocked(x, y, id) && !closed.some((area) => holds(area, x, y));
    // Lamps already accepted win over later ones, so the order of the roads decides which of two
    // close candidates stays.
    if (free && isFar(lamp, objectsOn(id), CLEAR) && isFar(lamp, lamps, APART)) lamps.push(lamp);
  }
  return lamps;
}

const [HEAD, GLOW, POOL] = [112, 46, 78];
let light: HTMLCanvasElement | undefined;

/** A soft round light, made once and stretched to where it is needed. */
function roundLight(): HTMLCanvasElement {
  if (light) return light;
  const { canvas, ctx } = makeDrawing(64, 64);
  const glow = ctx.createRadialGradient(32, 32, 0, 32, 32, 32);
  glow.addColorStop(0, '#ffcf83b0');
  glow.addColorStop(1, '#ffcf8300');
  ctx.fillStyle = glow;
  ctx.fillRect(0, 0, 64, 64);
  return (light = canvas);
}

function drawLamp(stage: Stage, lamp: Point): void {
  const { ctx, zoom, state, world } = stage;
  // Without a state yet, time 0 decides between day and night.
  const lit = world.id === TOWN && worldCycle(state?.time ?? 0).night;
  drawPiece(stage, `${PREFIX}street-lamp${lit ? '' : '-dark'}`, lamp);
  if (!lit) return;
  const { x, y } = stage.project(lamp.x, lamp.y);
  const [glow, pool] = [GLOW * zoom, POOL * zoom];
  ctx.drawImage(roundLight(), x - glow - 10 * zoom, y - HEAD * zoom - glow, 2 * glow, 2 * glow);
  // The same round light drawn at half height looks like a pool lying on the ground: 156 by 78
  // pixels at zoom 1.
  ctx.drawImage(roundLight(), x - pool - 10 * zoom, y - pool / 2, 2 * pool, pool);
}

export const STREET_LAMPS: Painter = {
  art: [{ slot: 'furnishings', when: hasStreets, load: loadFurnishings, optional: true }],
  standing: (stage, map) =>
    hasStreets(map)
      ? streetLamps(map).map((lamp) => ({
          depth: lamp.x + lamp.y,
          draw: () => drawLamp(stage, lamp),
          visible: () => scenePointVisible(stage, lamp),
        }))
      : [],
};
