import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { MapRecord, Point, Rect } from '../../../shared/types/world.ts';
import { getMap } from '../../../shared/world/world.ts';
import { emptied } from '../images/canvas.ts';
import { inOneGo, inSlices, type SlicedWork } from '../pacing/slices.ts';
import { rowsOf } from '../painters.ts';
import type { Renderer } from '../renderer.ts';
import { type Ground, groundArea, paintGround } from './terrain.ts';

/** A map opens on the ground that is seen at once; the rest is painted while the player looks around. */

/** Beyond the edges of the view, in isometric pixels: nobody walks further meanwhile. */
const MARGIN = 200;

/** The share of a ground from which on it is painted whole at once. */
const MOST = 0.6;

const isAwaited = ({ latestState }: Renderer, map: MapRecord): boolean => latestState?.self.mapId === map.id;

const isPainted = ({ world, terrain }: Renderer, map: MapRecord): boolean => world === map && terrain !== undefined;

/** What the ground of a map that is not shown yet is painted from. */
export async function loadGroundArt(renderer: Renderer, map: MapRecord): Promise<void> {
  if (!isPainted(renderer, map)) await Promise.all(rowsOf('groundArt').map((load) => load(renderer, map)));
}

/** Paints the ground ahead of a map that is not shown yet. */
export async function prepareGround(renderer: Renderer, { self }: StateSnapshot): Promise<void> {
  const map = getMap(self.mapId);
  if (isPainted(renderer, map) || !isAwaited(renderer, map)) return;
  await loadGroundArt(renderer, map).catch((error: unknown) => console.error('Ground art failed', error));
  const ground = await inSlices(paintGround(renderer, map, firstSeen(renderer, map, self)));
  /** Whoever has gone on meanwhile would carry it along until they travel again. */
  if (isAwaited(renderer, map)) renderer.nextGround = ground;
  else emptied(ground.canvas);
}

/** What is seen from a place, on whole pixels; all of the ground where that is most of it. */
function firstSeen({ width, height, zoom, outsideZoom = zoom }: Renderer, map: MapRecord, { x, y }: Point): Rect {
  const whole = groundArea(map);
  const [middle, level] = [(x - y) * 36, (x + y) * 18];
  const [aside, above] = [width / outsideZoom / 2 + MARGIN, height / outsideZoom / 2 + MARGIN];
  const left = Math.floor(Math.max(whole.x, middle - aside));
  const top = Math.floor(Math.max(whole.y, level - above));
  const w = Math.ceil(Math.min(whole.x + whole.w, middle + aside)) - left;
  const h = Math.ceil(Math.min(whole.y + whole.h, level + above)) - top;
  return w > 0 && h > 0 && w * h < MOST * whole.w * whole.h ? { x: left, y: top, w, h } : whole;
}

/** The ground of the map that is shown: what was painted ahead, or all of it now. */
export function buildTerrain(renderer: Renderer): void {
  const { world, nextGround } = renderer;
  renderer.nextGround = undefined;
  lay(renderer, nextGround?.mapId === world.id ? nextGround : inOneGo(paintGround(renderer, world)));
}

/** Paints what was left out when the map was opened. Tells whether its player is still there to see it. */
export async function completeGround(renderer: Renderer): Promise<boolean> {
  const { world, terrain, terrainInPart } = renderer;
  if (terrainInPart) {
    const isShown = (): boolean => renderer.terrain === terrain && isAwaited(renderer, world);
    const ground = await inSlices(whilst(isShown, paintGround(renderer, world)));
    if (ground && isShown()) lay(renderer, ground);
    else if (ground) emptied(ground.canvas);
  }
  return renderer.world === world && isAwaited(renderer, world);
}

function* whilst<Result>(isWanted: () => boolean, work: SlicedWork<Result>): SlicedWork<Result | undefined> {
  while (isWanted()) {
    const step = work.next();
    if (step.done) return step.value;
    yield;
  }
  return undefined;
}

function lay(renderer: Renderer, { canvas, origin, inPart }: Ground): void {
  renderer.dropTerrain();
  renderer.terrain = canvas;
  renderer.terrainOrigin = origin;
  renderer.terrainInPart = inPart;
  if (inPart) return;
  void renderer.terrainSurface.prepare(
    canvas,
    (prepared) => renderer.terrain === prepared,
    (bitmap) => (renderer.terrain = bitmap),
  );
}
