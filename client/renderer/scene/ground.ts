import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { MapRecord, Point, Rect } from '../../../shared/types/world.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import { distance } from '../../../shared/kit/distance.ts';
import { getMap } from '../../../shared/world/world.ts';
import { emptied } from '../images/canvas.ts';
import { inOneGo, inSlices, type SlicedWork } from '../pacing/slices.ts';
import { rowsOf } from '../painters.ts';
import type { Renderer } from '../renderer.ts';
import { withRetries } from './retries.ts';
import { type Ground, groundArea, isTileIn, paintGround } from './terrain.ts';

/** When a map opens, only the visible ground is painted. The rest follows while the player looks around. */

/** Margin around the view, in isometric pixels, which is enough until the rest is painted. */
const MARGIN = 100;

/**
 * Length in tiles of the player's route that is painted as well, as slow devices paint for seconds and taxis are fast.
 */
const AHEAD = 30;

/** If more than this fraction would be needed, all of the ground is painted at once. */
const MOST = 0.6;

const isAwaited = ({ latestState }: Renderer, map: MapRecord): boolean => latestState?.self.mapId === map.id;

const isPainted = ({ world, terrain }: Renderer, map: MapRecord): boolean => world === map && terrain !== undefined;

/** Loads the art for the ground of the next map. */
export async function loadGroundArt(renderer: Renderer, map: MapRecord): Promise<void> {
  if (!isPainted(renderer, map)) await Promise.all(rowsOf('groundArt').map((load) => load(renderer, map)));
}

/** Paints the ground of the next map. */
export async function prepareGround(renderer: Renderer, { self }: StateSnapshot): Promise<void> {
  const map = getMap(self.mapId);
  if (isPainted(renderer, map) || !isAwaited(renderer, map)) return;
  await loadGroundArt(renderer, map).catch((error: unknown) => console.error('Ground art failed', error));
  if (!isAwaited(renderer, map)) return;
  const ground = await inSlices(paintGround(renderer, map, firstSeen(renderer, map, renderer.latestState!.self)));
  /** Free the ground if the player has travelled on meanwhile. */
  if (!isAwaited(renderer, map)) return emptied(ground.canvas);
  if (renderer.nextGround) emptied(renderer.nextGround.canvas);
  renderer.nextGround = ground;
}

/** The area around a position and its route, in whole pixels, or all of the ground if that is most of it. */
function firstSeen({ width, height, zoom, outsideZoom = zoom }: Renderer, map: MapRecord, self: SelfState): Rect {
  const whole = groundArea(map);
  const places = [self, ...wayAhead(self)];
  const across = places.map(({ x, y }) => (x - y) * 36);
  const down = places.map(({ x, y }) => (x + y) * 18);
  const [aside, above] = [width / outsideZoom / 2 + MARGIN, height / outsideZoom / 2 + MARGIN];
  const left = Math.floor(Math.max(whole.x, Math.min(...across) - aside));
  const top = Math.floor(Math.max(whole.y, Math.min(...down) - above));
  const w = Math.ceil(Math.min(whole.x + whole.w, Math.max(...across) + aside)) - left;
  const h = Math.ceil(Math.min(whole.y + whole.h, Math.max(...down) + above)) - top;
  return w > 0 && h > 0 && w * h < MOST * whole.w * whole.h ? { x: left, y: top, w, h } : whole;
}

/** The corners of the next part of the route, and its end. */
function wayAhead({ x, y, path = [] }: SelfState): Point[] {
  const way: Point[] = [];
  let from: Point = { x, y };
  let left = AHEAD;
  for (const corner of path) {
    const far = distance(from, corner);
    const share = Math.min(1, left / (far || 1));
    way.push({ x: from.x + (corner.x - from.x) * share, y: from.y + (corner.y - from.y) * share });
    left -= far;
    if (left <= 0) break;
    from = corner;
  }
  return way;
}

/** Sets the ground of the current map, from what was painted before or by painting it now. */
export function buildTerrain(renderer: Renderer): void {
  const { world, nextGround } = renderer;
  renderer.nextGround = undefined;
  lay(renderer, nextGround?.mapId === world.id ? nextGround : inOneGo(paintGround(renderer, world)));
}

/** Side of a pane in isometric pixels: painting one takes no longer than a frame, however slow its memory is. */
const PANE = { w: 1024, h: 512 };
/** Panes overlap, so that no gaps are visible at any zoom. */
const OVERLAP = 2;
/** What stands on a tile reaches so far beyond it. */
const TALLEST = 160;

/** A ground of which only the first part is painted. It is completed once, whoever asks. */
export interface GroundInPart {
  ground: Ground;
  /** Panes that are still to be painted. */
  waiting?: Rect[];
  completion?: Promise<void>;
}

/**
 * Completes the ground, or waits for the completion that is under way. Returns whether all of it lies there and the player
 * is still on the map.
 */
export async function completeGround(renderer: Renderer): Promise<boolean> {
  const { world, terrainInPart: inPart } = renderer;
  // What was interrupted, by a failure or by a trip that was broken off, goes on where it stopped.
  if (inPart) await (inPart.completion ??= paintRest(renderer, inPart).finally(() => (inPart.completion = undefined)));
  return renderer.world === world && !renderer.terrainInPart && isAwaited(renderer, world);
}

/** Paints the rest of the ground around what is painted, the nearest pane first, until the player leaves the map. */
async function paintRest(renderer: Renderer, inPart: GroundInPart): Promise<void> {
  const { world } = renderer;
  const { canvas, origin, stamps } = inPart.ground;
  const isShown = (): boolean => renderer.terrainInPart === inPart && isAwaited(renderer, world);
  const painted = { x: -origin.x, y: -origin.y, w: canvas.width, h: canvas.height };
  const waiting = (inPart.waiting ??= panesAround(groundArea(world), painted).filter((pane) =>
    holdsGround(world, pane),
  ));
  while (waiting.length && isShown()) {
    const next = nearest(waiting, renderer.latestState!.self);
    const pane = await withRetries(
      () => inSlices(whilst(isShown, paintGround(renderer, world, waiting[next], stamps))),
      (detail) => console.warn('A pane of the ground failed', detail),
    );
    if (!pane) return;
    if (!isShown()) return emptied(pane.canvas);
    waiting.splice(next, 1);
    renderer.terrainPanes.push(pane);
  }
  if (!isShown()) return;
  renderer.terrainInPart = undefined;
  makeLasting(renderer, canvas);
}

/** All of an area but its painted part, cut into panes. */
function panesAround(whole: Rect, painted: Rect): Rect[] {
  const [right, bottom] = [painted.x + painted.w, painted.y + painted.h];
  const [end, foot] = [whole.x + whole.w, whole.y + whole.h];
  return [
    ...panesIn(whole.x, whole.y, end, painted.y),
    ...panesIn(whole.x, painted.y, painted.x, bottom),
    ...panesIn(right, painted.y, end, bottom),
    ...panesIn(whole.x, bottom, end, foot),
  ];
}

function panesIn(left: number, top: number, right: number, bottom: number): Rect[] {
  const panes: Rect[] = [];
  for (let y = top; y < bottom; y += PANE.h)
    for (let x = left; x < right; x += PANE.w) {
      const [w, h] = [Math.min(PANE.w, right - x), Math.min(PANE.h, bottom - y)];
      panes.push({ x: x - OVERLAP, y: y - OVERLAP, w: w + 2 * OVERLAP, h: h + 2 * OVERLAP });
    }
  return panes;
}

/** A map is a diamond: the corners of its area are empty. */
function holdsGround({ width, height }: MapRecord, pane: Rect): boolean {
  for (let y = 0; y < height; y++) for (let x = 0; x < width; x++) if (isTileIn(pane, x, y, TALLEST)) return true;
  return false;
}

function nearest(panes: readonly Rect[], { x, y }: Point): number {
  const [across, down] = [(x - y) * 36, (x + y) * 18];
  const far = panes.map((pane) => Math.hypot(pane.x + pane.w / 2 - across, pane.y + pane.h / 2 - down));
  return far.indexOf(Math.min(...far));
}

function* whilst<Result>(isWanted: () => boolean, work: SlicedWork<Result>): SlicedWork<Result | undefined> {
  while (isWanted()) {
    const step = work.next();
    if (step.done) return step.value;
    yield;
  }
  return undefined;
}

function lay(renderer: Renderer, ground: Ground): void {
  const { canvas, origin, inPart, stamps } = ground;
  renderer.dropTerrain();
  renderer.terrain = canvas;
  renderer.terrainOrigin = origin;
  renderer.terrainStamps = stamps;
  // Copying a part would hold back the first frame.
  if (inPart) renderer.terrainInPart = { ground };
  else makeLasting(renderer, canvas);
}

/** Called once for each ground, as it empties the canvas. */
function makeLasting(renderer: Renderer, canvas: HTMLCanvasElement): void {
  void renderer.terrainSurface.prepare(
    canvas,
    (prepared) => renderer.terrain === prepared,
    (bitmap) => (renderer.terrain = bitmap),
  );
}
