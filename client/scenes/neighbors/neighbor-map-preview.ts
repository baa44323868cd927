/*
 * Loads art for the maps around the current one, paints each neighbour into a canvas of its own
 * and draws those canvases faintly. Showing a map starts the loading, which runs on its own;
 * drawing uses whatever has been painted so far and requests what is missing or outdated. Both
 * sides meet in `stage.neighborArt`, which is kept from map to map. Its `mapId` tells a load
 * whether it is still wanted, so it must be compared again after each wait before anything is
 * written. Once all neighbours are painted from complete art, the source pictures are released and
 * the canvases remain.
 */
import { own } from '../../../shared/kit/own.ts';
import type { MapRecord, Rect } from '../../../shared/types/world.ts';
import type { FrameRecord } from '../../renderer/art-formats.ts';
import { emptied } from '../../renderer/images/canvas.ts';
import { sceneWorkGate } from '../../renderer/pacing/scene-work-gate.ts';
import { inSlices, othersTurn } from '../../renderer/pacing/slices.ts';
import type { Painter } from '../../renderer/painters.ts';
import { loadSceneCatalog } from '../../renderer/scene-catalog.ts';
import { pause, withRetries } from '../../renderer/scene/retries.ts';
import { traceDiamond } from '../../renderer/scene/terrain.ts';
import { assetUrl, createSpriteLoader, spriteCache } from '../../renderer/sprite-loader.ts';
import type { Gallery, Picture, Stage } from '../../renderer/surface.ts';
import { sceneArt } from '../districts/expansion-scene-art.ts';
import { expansionTerrainKey } from '../districts/expansion-scene.ts';
import { groundFrame, groundLook } from '../ground/look.ts';
import { WALL_PICTURES } from '../town/market-scene.ts';
import { DEPTH, type Layer, paintLayer } from './layer.ts';
import { edgeDistance, neighborPlacements, type Placement } from './placements.ts';
import { neighborScenery, neighborSpriteRecord } from './scenery.ts';

/** Shows neighbouring maps faintly beyond edges and doors. */

interface NeighborArt {
  images: Record<string, Picture>;
  /**
   * Outlives the pictures: `letGo` finds their addresses through these records and leaves the
   * records in place.
   */
  meta: Record<string, FrameRecord>;
  /** The map whose neighbours are loaded; those of the previous one are dropped. */
  mapId: string | undefined;
  /** When the last picture was loaded. */
  changedAt: number;
  layers: Layers;
}

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    neighborArt?: NeighborArt;
  }
}

interface BuiltLayer {
  /** Undefined if painting failed. */
  layer: Layer | undefined;
  /**
   * When the painting was requested, not when it ended. A picture that arrives during the painting
   * is therefore newer than the layer, and the layer counts as outdated.
   */
  at: number;
}

/**
 * Four bytes per pixel, so a layer of 1024 by 512 counts as 2 MiB and 32 of them reach
 * `MOST_BYTES`. A failed layer counts as nothing.
 */
const bytesOf = (layer: Layer | undefined): number => (layer ? layer.width * layer.height * 4 : 0);

/**
 * Doesn't name the current map, so the cache must be emptied when the map changes; `enter` does
 * that.
 */
const keyOf = ({ gate, mode }: Placement): string => `${gate.id}|${mode}`;

const MOST_LAYERS = 16;
const MOST_BYTES = 64 * 2 ** 20;
/** Pictures arrive one by one, so a layer is repainted only after this time. */
const PATIENCE_MS = 1500;

/** The painted neighbours of the current map, least recently seen first. */
class Layers {
  /**
   * The order of insertion is the order of use: `get` moves an entry to the end, and `trim`
   * removes from the front.
   */
  private readonly built = new Map<string, BuiltLayer>();
  private world: MapRecord | undefined;
  /**
   * Set while a neighbour is being painted. `get` starts nothing meanwhile, and `complete` waits
   * for it.
   */
  private painting: Promise<void> | undefined;

  /** The current picture of a neighbour. It is painted in slices between frames, one neighbour at a time. */
  get(stage: Stage, art: NeighborArt, placement: Placement): Layer | undefined {
    this.enter(stage.world);
    const key = keyOf(placement);
    const known = this.built.get(key);
    const now = stage.frameTime ?? 0;
    // A missing layer is painted at once, an outdated one after the delay. If it was requested at
    // 10,000 and a picture came at 10,400, the first frame after 11,500 repaints it; until then
    // the old layer is shown.
    const stale = !known || (art.changedAt > known.at && now > known.at + PATIENCE_MS);
    if (stale && !this.painting) void this.paint(stage, art, placement, now);
    if (!known) return undefined;
    // Deleting first is what moves the entry to the end, as setting an existing key would leave it
    // in its old place.
    this.built.delete(key);
    this.built.set(key, known);
    return known.layer;
  }

  /** Also paints neighbours that weren't visible yet; returns whether all are complete. */
  async complete(stage: Stage, art: NeighborArt, placements: readonly Placement[]): Promise<boolean> {
    const { world } = stage;
    // A layer without an entry gets -1, which is below even the initial `changedAt` of 0. A failed
    // painting has an entry too and counts as done.
    const isWhole = (placement: Placement): boolean => (this.built.get(keyOf(placement))?.at ?? -1) >= art.changedAt;
    this.enter(world);
    for (const placement of placements) {
      // A loop, because a frame may have started another painting before this one resumes. After
      // the last check nothing is awaited until `paint` has set the field, so two paintings can't
      // overlap.
      while (this.painting) await this.painting;
      if (this.world !== world) return false;
      if (!isWhole(placement)) await this.paint(stage, art, placement, performance.now());
    }
    // Checked again at the end, since `trim` may have removed an early layer while later ones were
    // painted. The result is then false and the source pictures stay available for repainting.
    return this.world === world && placements.every(isWhole);
  }

  private enter(world: MapRecord): void {
    // Removing entries while walking over the keys of a Map is allowed; the walk simply goes on
    // with the remaining ones.
    if (this.world !== world) for (const old of this.built.keys()) this.drop(old);
    this.world = world;
  }

  private paint(stage: Stage, art: NeighborArt, placement: Placement, at: number): Promise<void> {
    return (this.painting = this.build(stage, art, placement, at).finally(() => (this.painting = undefined)));
  }

  private async build(stage: Stage, art: NeighborArt, placement: Placement, at: number): Promise<void> {
    const { world } = stage;
    // A frame asks for it, and must not be lengthened by it.
    await othersTurn();
    const work = inSlices(paintLayer(stage, galleryOf(stage, art), placement));
    const layer = await work.catch((error: unknown) => void console.error('Neighbour failed', error));
    // The map changed during the painting and `enter` has already cleared the cache, so this
    // result would belong to no neighbour. Its canvas is emptied here because nothing else refers
    // to it.
    if (this.world !== world) return void (layer && emptied(layer.canvas));
    const key = keyOf(placement);
    this.drop(key);
    // Failures are stored as well, otherwise `get` would find nothing and start the same painting
    // again in the next frame.
    this.built.set(key, { layer, at });
    this.trim();
  }

  /**
   * Removes layers from the least recently seen until both limits hold, but keeps the last one
   * however large it is. Three layers of 30 MiB make 90, so one goes and 60 remain.
   */
  private trim(): void {
    let bytes = 0;
    for (const { layer } of this.built.values()) bytes += bytesOf(layer);
    for (const [key, { layer }] of this.built) {
      if (this.built.size <= 1 || (this.built.size <= MOST_LAYERS && bytes <= MOST_BYTES)) return;
      this.drop(key);
      bytes -= bytesOf(layer);
    }
  }

  private drop(key: string): void {
    const old = this.built.get(key);
    this.built.delete(key);
    if (old?.layer) emptied(old.layer.canvas);
  }
}

/** Pictures for a neighbour: those loaded for it and those of the current map. */
const galleryOf = ({ images, manifest }: Gallery, art: Pick<NeighborArt, 'images' | 'meta'>): Gallery => ({
  images: { ...art.images, ...images },
  manifest: { images: { ...art.meta, ...manifest.images } },
});

const CATALOGS = [
  '/assets/buildings-v3/catalog.json',
  '/assets/town-buildings-service-v1/catalog.json',
  '/assets/player-market-v1/catalog.json',
];
const WATER = 'expansion.terrain.water-river';

/** Loads pictures with low priority, only while no player is waiting for others. */
const loadSlowly = createSpriteLoader({
  limit: 2,
  timeoutMs: 8000,
  beforeLoad: () => sceneWorkGate.whenIdle(),
  cache: spriteCache,
});

/** Nobody waits for the neighbours, so there is time for a line that has dropped to come back. */
const withPatience = <T>(load: () => Promise<T>): Promise<T> =>
  withRetries(
    load,
    () => {},
    (ms) => pause(10 * ms),
  );

interface PictureList {
  productionApproved?: boolean;
  images: Record<string, FrameRecord>;
}

async function readPictures(path: string): Promise<[string, FrameRecord][]> {
  await sceneWorkGate.whenIdle();
  const { productionApproved, images } = await withPatience(() => loadSceneCatalog<PictureList>(path));
  return Object.entries(images).filter(([, { reviewed }]) => reviewed || productionApproved);
}

/** Later catalogues have priority. */
async function readCatalogs(): Promise<Record<string, FrameRecord>> {
  // A catalogue that can't be read counts as empty, so the others are still used.
  const lists = await Promise.allSettled(CATALOGS.map(readPictures));
  return Object.fromEntries(lists.flatMap((list) => (list.status === 'fulfilled' ? list.value : [])));
}

/**
 * Lists the keys of the pictures that the neighbours may need, whether loaded or not. Lookups that
 * find no key add undefined, which is removed once at the end.
 */
function wantedKeys(gallery: Gallery, map: MapRecord): Set<string> {
  const keys = new Set<string | undefined>();
  for (const { neighbor } of neighborPlacements(map.id)) {
    for (const item of neighborScenery(neighbor)) keys.add(neighborSpriteRecord(gallery, neighbor, item).key);
    for (const road of [true, false]) keys.add(expansionTerrainKey(neighbor, 0, 0, road));
    keys.add(groundLook(neighbor.id)?.key);
    if (neighbor.expansion && neighbor.water) keys.add(WATER);
    if (neighbor.id === 'shelter') for (const key of WALL_PICTURES) keys.add(key);
  }
  keys.delete(undefined);
  return keys as Set<string>;
}

/** Loads the art of the map's neighbours. Buildings without pictures are drawn as plain areas. */
export async function prepareNeighborArt(stage: Stage): Promise<void> {
  const { world, sceneReady, neighborPreviewEnabled } = stage;
  if (!neighborPreviewEnabled || !sceneReady) return;
  const art = (stage.neighborArt ??= { images: {}, meta: {}, mapId: undefined, changedAt: 0, layers: new Layers() });
  if (art.mapId === world.id) return;
  // Set before the first wait, so that a second call for the same map returns above instead of
  // loading everything twice.
  art.mapId = world.id;
  const catalog = await readCatalogs();
  const wanted = wantedKeys(galleryOf(stage, art), world);
  // Another map may have been shown while the catalogues were read. Going on would delete pictures
  // that the newer call wants.
  if (art.mapId !== world.id) return;
  for (const key of Object.keys(art.images)) if (!wanted.has(key)) delete art.images[key];
  await Promise.allSettled(
    [...wanted].map(async (key) => {
      const frame = sceneArt(key) ?? groundFrame(key) ?? own(catalog, key);
      // Pictures that the current map has loaded itself are not fetched again, as `galleryOf` adds
      // them. Those kept from the previous map are skipped too.
      if (!frame?.reviewed || art.images[key] || stage.images[key]) return;
      const image = await withPatience(() => loadSlowly({ ...frame }));
      if (art.mapId !== world.id) return;
      art.images[key] = image;
      art.meta[key] = frame;
      // Makes the layers painted before this moment outdated, so that `get` or `complete` repaints
      // them with the new picture.
      art.changedAt = performance.now();
    }),
  );
  if (art.mapId !== world.id || stage.world !== world) return;
  // Runs after all loads have settled, so failed ones don't hold it up. If the painting was
  // interrupted by a change of map, the pictures are left to the next call.
  if (await art.layers.complete(stage, art, neighborPlacements(world.id))) letGo(art);
}

/** Drops the pictures when all neighbours are painted, as they need as much memory as the map's own. */
function letGo(art: NeighborArt): void {
  for (const key of Object.keys(art.images)) spriteCache.drop(assetUrl(art.meta[key]!));
  art.images = {};
}

const [WINDOW_WIDTH, WINDOW_HEIGHT] = [80, 40];

/** Height of the tallest buildings above the ground, in world pixels. */
const HOUSES = 360;

const isOnScreen = ({ width, height }: Stage, { x, y, w, h }: Rect): boolean =>
  x + w >= 0 && y + h >= 0 && x <= width && y <= height;

/** The area of a neighbour on screen. */
function stripBox(stage: Stage, { neighbor, neighborEdge: edge, coverage, dx, dy }: Placement): Rect {
  const { min, max } = coverage!;
  // The neighbour's facing edge, in its own tiles; `near` lies `DEPTH` tiles further inside. For a
  // northern edge with `dy` 28 these are 0 and 8, which is rows 28 to 36 of this map.
  const far = edge === 'north' || edge === 'west' ? 0 : edge === 'east' ? neighbor.width : neighbor.height;
  const near = far ? far - DEPTH : DEPTH;
  const across = edge === 'east' || edge === 'west';
  const corners = [min, max].flatMap((along) =>
    [far, near].map((depth) =>
      across ? stage.project(dx + depth, dy + along) : stage.project(dx + along, dy + depth),
    ),
  );
  const [xs, ys] = [corners.map(({ x }) => x), corners.map(({ y }) => y)];
  // Pictures reach beyond the ground they stand on. At zoom 1 the box grows by 360 pixels at the
  // top, 180 on either side and 90 at the bottom.
  const margin = HOUSES * stage.zoom;
  const [x, y] = [Math.min(...xs) - margin / 2, Math.min(...ys) - margin];
  return { x, y, w: Math.max(...xs) + margin / 2 - x, h: Math.max(...ys) + margin / 4 - y };
}

function drawNeighbors(stage: Stage, mode: Placement['mode']): void {
  const { neighborArt: art, neighborPreviewEnabled, sceneReady, state, world } = stage;
  if (!art || !neighborPreviewEnabled || !sceneReady || !state) return;
  for (const placement of neighborPlacements(world.id))
    if (placement.mode === mode) (mode === 'edge' ? drawStrip : drawWindow)(stage, art, placement);
}

/** 1 at the edge, 0 from eight tiles away. */
const nearness = (distance: number): number => Math.max(0, 1 - Math.max(0, distance) / DEPTH);

function drawStrip(stage: Stage, art: NeighborArt, placement: Placement): void {
  if (!isOnScreen(stage, stripBox(stage, placement))) return;
  const { x, y } = stage.state!.self;
  // From 0.45 at a distance to 0.65 at the edge; four tiles away it is 0.55.
  drawLayer(stage, art, placement, 0.45 + 0.2 * nearness(edgeDistance(stage.world, placement.edge, x, y)));
}

function drawWindow(stage: Stage, art: NeighborArt, placement: Placement): void {
  const { ctx, zoom } = stage;
  const { gate } = placement;
  const p = stage.project(gate.x, gate.y);
  const [rx, ry] = [WINDOW_WIDTH * zoom, WINDOW_HEIGHT * zoom];
  if (!isOnScreen(stage, { x: p.x - rx, y: p.y - ry, w: 2 * rx, h: 2 * ry })) return;
  const { x, y } = stage.state!.self;
  // The clip can't be undone by itself, so the state is saved here and restored after drawing.
  ctx.save();
  traceDiamond(ctx, p.x, p.y, rx, ry);
  ctx.clip();
  drawLayer(stage, art, placement, 0.19 + 0.19 * nearness(Math.hypot(x - gate.x, y - gate.y)));
  ctx.restore();
}

function drawLayer(stage: Stage, art: NeighborArt, placement: Placement, opacity: number): void {
  const { ctx, zoom } = stage;
  const layer = art.layers.get(stage, art, placement);
  // Skips neighbours that aren't painted yet or have failed, and empty layers, whose width of zero
  // would be a divisor below.
  if (!layer?.width) return;
  const at = stage.project(placement.dx, placement.dy);
  const alpha = ctx.globalAlpha;
  ctx.globalAlpha = opacity;
  const { canvas, x, y, width, height, filled } = layer;
  // Canvas pixels per screen pixel, as the canvas may be coarser than the layer. A layer 1000 wide
  // on a canvas of 500 gives 0.25 at zoom 2.
  const scale = { x: canvas.width / width / zoom, y: canvas.height / height / zoom };
  const [west, north] = [at.x + x * zoom, at.y + y * zoom];
  /** Rounded to whole pixels, so that there are no gaps or overlaps between columns. */
  const onScreen = (place: number): number => Math.round(place * stage.dpr) / stage.dpr;
  for (const column of filled) {
    const [left, right] = [onScreen(at.x + column.left * zoom), onScreen(at.x + column.right * zoom)];
    const [top, bottom] = [onScreen(at.y + column.top * zoom), onScreen(at.y + column.bottom * zoom)];
    const [w, h] = [right - left, bottom - top];
    // The source is worked out from the rounded edges, so rounding changes where a column is cut,
    // not where its content appears.
    ctx.drawImage(canvas, (left - west) * scale.x, (top - north) * scale.y, w * scale.x, h * scale.y, left, top, w, h);
  }
  ctx.globalAlpha = alpha;
}

export const drawNeighborMaps = (stage: Stage): void => drawNeighbors(stage, 'edge');
export const drawNeighborWindows = (stage: Stage): void => drawNeighbors(stage, 'window');

export const NEIGHBORS: Painter = {
  shown: (stage) => void prepareNeighborArt(stage),
  beyond: drawNeighborMaps,
  windows: drawNeighborWindows,
};
