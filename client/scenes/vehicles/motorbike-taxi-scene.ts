/*
 * Loads and draws the motorbike taxis that stand on a map. Preparation reads one catalogue, shared
 * through `ranks`, puts it into the stage's `taxiRankArt` slot and then loads the idle picture of
 * each driver look on the map. Drawing reads that slot, chooses idle or slap frames by the
 * server's time, and queues the label and hit area. Slap frames are requested while drawing, and
 * the idle picture stays until they arrive. Without any art, a taxi still has its shadows, label
 * and hit area.
 */
import type { ActorAction, PlayerActor } from '../../../shared/types/actors.ts';
import type { MapRecord, WorldObject } from '../../../shared/types/world.ts';
import type { SeenObject } from '../../../shared/world/standing-objects.ts';
import { objectsOn } from '../../../shared/world/world.ts';
import { own } from '../../../shared/kit/own.ts';
import { doneOnce } from '../../kit/loading/shared-tasks.ts';
import { ART_PROVIDER, type FrameRecord, type SpriteSheetPage } from '../../renderer/art-formats.ts';
import type { Painter } from '../../renderer/painters.ts';
import { readSceneResource } from '../../renderer/scene-catalog.ts';
import { serverTime } from '../../renderer/server-time.ts';
import { spriteAtlas } from '../../renderer/sprite-atlas.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { Picture, Stage } from '../../renderer/surface.ts';

/** Draws waiting taxi drivers, who slap anyone who comes too close. */

interface SlapClip {
  /**
   * `loadDriver` refuses the driver unless this is exactly true for all three slaps.
   */
  artReviewed: boolean;
  frames: FrameRecord[];
  /** The bike without its driver. */
  bike?: FrameRecord;
}

interface DriverArt {
  idle: FrameRecord;
  /**
   * Keyed by the names in `SLAPS`; a missing one makes `loadDriver` fail.
   */
  attacks: Partial<Record<string, SlapClip>>;
}

interface RankCatalog {
  provider: string;
  identities: Record<string, DriverArt>;
  sheets?: SpriteSheetPage[];
}

interface TaxiRankArt {
  catalog: RankCatalog;
  /**
   * Loaded pictures by frame path. `loadFrames` adds a batch only once all of it has loaded.
   */
  images: Map<string, Picture>;
  /** Running loads of drivers and slaps. */
  tasks: Map<string, Promise<void>>;
}

/**
 * Declaration merging gives the slot its type. It is optional because drawing can come before
 * preparation has finished.
 */
declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    taxiRankArt?: TaxiRankArt;
  }
}

const CATALOG = '/assets/taxi-city-native-v1/catalog.json';
const SLAPS = ['front', 'left', 'right'] as const;

const isTaxi = ({ kind }: WorldObject): boolean => kind === 'motorbike-taxi';
/**
 * Loading and drawing must both get the id here, so that a taxi without `taxiArt` finds the same
 * 'original' entry.
 */
const artOf = ({ taxiArt }: WorldObject): string => String(taxiArt ?? 'original');

async function readRank(): Promise<TaxiRankArt> {
  const catalog = await readSceneResource<RankCatalog>(CATALOG, 'โหลดภาพวินไม่สำเร็จ');
  if (catalog.provider !== ART_PROVIDER) throw new Error('ภาพวินยังไม่พร้อม');
  spriteAtlas.install(catalog.sheets ?? []);
  return { catalog, images: new Map(), tasks: new Map() };
}

/**
 * If one picture fails, the whole batch rejects and `images` stays unchanged.
 */
async function loadFrames({ images }: TaxiRankArt, frames: readonly FrameRecord[]): Promise<void> {
  // `Promise.all` keeps the order of its input, so `pictures[i]` belongs to `frames[i]`.
  const pictures = await Promise.all(frames.map((frame) => loadSprite(frame)));
  frames.forEach(({ path }, i) => images.set(path, pictures[i]!));
}

/**
 * Checks that all slap clips are complete but loads only the idle picture; `slapFrames` fetches
 * the rest.
 */
async function loadDriver(rank: TaxiRankArt, id: string): Promise<void> {
  const art = own(rank.catalog.identities, id);
  if (!art) throw new Error('ไม่พบภาพคนขับวิน');
  const clips = SLAPS.map((name) => art.attacks?.[name]);
  if (!clips.every((clip) => clip?.artReviewed === true && clip.frames?.length)) throw new Error('ภาพตบซอมบี้ยังไม่พร้อม');
  await loadFrames(rank, [art.idle]);
}

/** The frames of a slap, which are loaded when the first one happens, as few players see it. */
function slapFrames(rank: TaxiRankArt, clip: SlapClip, action: ActorAction, now: number): FrameRecord[] | undefined {
  // The frames of a clip are stored together, so the current one stands for the clip and its bike.
  // The bike comes first in the result because later frames are painted over it.
  const slap = taxiSlapFrame(clip, action, now);
  if (rank.images.has(slap.path)) return clip.bike ? [clip.bike, slap] : [slap];
  const frames = clip.bike ? [clip.bike, ...clip.frames] : clip.frames;
  doneOnce(rank.tasks, clip.frames[0]!.path, () => loadFrames(rank, frames)).catch(() => {});
  return undefined;
}

const ranks = new Map<string, Promise<TaxiRankArt>>();

export async function prepareMotorbikeTaxiArt(stage: Stage, { id }: MapRecord): Promise<void> {
  // The set keeps several taxis with the same look from being prepared more than once.
  const drivers = new Set(objectsOn(id).filter(isTaxi).map(artOf));
  if (!drivers.size) return;
  // The slot is filled before the drivers load, so a driver whose picture is ready can be drawn
  // while others are still loading.
  const rank = (stage.taxiRankArt = await doneOnce(ranks, CATALOG, readRank));
  await Promise.all([...drivers].map((driver) => doneOnce(rank.tasks, driver, () => loadDriver(rank, driver))));
}

/**
 * Turns a world angle into screen axes, with y halved as in an isometric view. Facing 0 gives
 * across 1 and down 0.5, so 'right'; a quarter turn gives -1 and 0.5, so 'left'; an eighth gives 0
 * and 0.71, so 'front'. Facing straight up the screen also gives 'front', as no back view exists.
 */
export function taxiSlapDirection(facing = 0): (typeof SLAPS)[number] {
  const [dx, dy] = [Math.cos(facing), Math.sin(facing)];
  const across = dx - dy;
  const down = (dx + dy) * 0.5;
  if (Math.abs(across) < Math.abs(down)) return 'front';
  return across < 0 ? 'left' : 'right';
}

/** The frame of a slap; the animation plays once. */
export function taxiSlapFrame(
  { frames }: Pick<SlapClip, 'frames'>,
  { at, until = at }: ActorAction,
  now: number,
): FrameRecord {
  // With four frames, `at` 1000 and `until` 1400, a time of 1250 gives 0.625 and so frame 2. Times
  // outside the action are clamped to the first or last frame, and the divisor of at least 1
  // prevents a division by zero when `until` is missing.
  const share = (now - at) / Math.max(1, until - at);
  return frames[Math.min(frames.length - 1, Math.max(0, Math.floor(share * frames.length)))]!;
}

/**
 * Width and height of a drawn frame in screen pixels at zoom 1.
 */
const SIZE = 110;
/** The row of the front tyre's lowest point, as a fraction of the frame's 256. */
const GROUND = 234 / 256;

/** A driver's current action. For other records `action` is the text of what players can do. */
const deedOf = ({ action }: SeenObject): ActorAction | undefined =>
  action && typeof action === 'object' ? action : undefined;

export function drawMotorbikeTaxi(stage: Stage, object: WorldObject, time: number): void {
  const { ctx, zoom, width, height, taxiRankArt: art } = stage;
  const { id, label, facing } = object;
  const p = stage.project(object.x, object.y);
  const area = { type: 'object', id, x: p.x, y: p.y - 27 * zoom, radius: 57 * zoom } as const;
  // While someone gets on, the ride's pictures show this driver, so drawing him here would double
  // him. The hit area still keeps him selectable.
  if (isBoarding(stage, id)) return void stage.hitAreas.push(area);
  // The margins keep taxis that are partly in view. Beyond them neither label nor hit area is
  // added.
  if (p.x < -150 || p.x > width + 150 || p.y < -110 || p.y > height + 110) return;

  ctx.fillStyle = '#151d1b77';
  shadow(ctx, p.x - 4 * zoom, p.y - 9 * zoom, 37 * zoom, 8 * zoom, -0.16);
  shadow(ctx, p.x + 26 * zoom, p.y + zoom, 10 * zoom, 4 * zoom, 0);

  const driver = art && own(art.catalog.identities, artOf(object));
  const now = serverTime(stage, time);
  const action = deedOf(object);
  // The end is exclusive, and an attack without `until` counts as over.
  const slapping = action?.type === 'attack' && action.at <= now && now < (action.until ?? 0);
  const clip = slapping ? driver?.attacks[taxiSlapDirection(action.facing ?? facing)] : undefined;
  const slap = clip && slapFrames(art!, clip, action!, now);
  // An unready slap falls back to the idle picture, and `drawFrame` skips a driver that is
  // undefined.
  for (const frame of slap ?? [driver?.idle]) drawFrame(stage, frame, p.x, p.y);
  stage.queuePlaceLabel(object, () => {
    stage.text(label, p.x, p.y - 109 * zoom, '#ffcf8a', 12);
    stage.text('แตะเพื่อคุยเรื่องปลายทาง', p.x, p.y + 25 * zoom, '#c8d5ba', 9);
  });
  stage.hitAreas.push(area);
}

function drawFrame({ ctx, zoom, taxiRankArt }: Stage, frame: FrameRecord | undefined, x: number, y: number): boolean {
  const image = frame && taxiRankArt?.images.get(frame.path);
  const size = SIZE * zoom;
  // Puts the tyre's lowest row on `y`: at zoom 1 about 100.5 of the 110 pixels lie above it.
  if (image) ctx.drawImage(image, x - size / 2, y - size * GROUND, size, size);
  return !!image;
}

/** Draws a waiting driver, also while the pictures of the ride are missing. */
export const drawWaitingDriver = (stage: Stage, art: string, x: number, y: number): boolean =>
  drawFrame(stage, own(stage.taxiRankArt?.catalog.identities ?? {}, art)?.idle, x, y);

/** Whether somebody is getting on: then the ride's pictures include driver and bike. */
function isBoarding({ state }: Stage, driverId: string): boolean {
  const boards = ({ dead, vehicle }: PlayerActor): boolean =>
    !dead && !!vehicle?.taxi && vehicle.driverId === driverId && vehicle.phase === 'boarding';
  // The player's own record is separate from the list, so both are searched.
  return !!state && [state.self, ...(state.players ?? [])].some(boards);
}

function shadow(ctx: CanvasRenderingContext2D, x: number, y: number, rx: number, ry: number, turn: number): void {
  // Without a new path, `fill` would paint the earlier ellipse again and darken it.
  ctx.beginPath();
  ctx.ellipse(x, y, rx, ry, turn, 0, Math.PI * 2);
  ctx.fill();
}

export const TAXI_RANK: Painter = {
  art: [{ when: ({ id }) => objectsOn(id).some(isTaxi), load: prepareMotorbikeTaxiArt, optional: true }],
  // A taxi counts as handled even when it is out of view and nothing was painted.
  object(stage, object, time) {
    if (!isTaxi(object)) return false;
    drawMotorbikeTaxi(stage, object, time);
    return true;
  },
};
