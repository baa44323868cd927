/*
 * Renders the pond into four small canvases once, then copies the one for the current phase to the
 * screen. The loader fills the picture slot, and the first draw with the pond in view builds the
 * cache, which also holds the float's position. Lines, floats and catch rings get their target
 * from that cache, so there is no target before it exists. Snapshots feed the catch tracker
 * through the painter's follow function, and a separate pass draws the catches it still holds.
 */
import { FISHING_ITEMS, FISHING_SPOTS, POND } from '../../../shared/items/fishing.ts';
import { own } from '../../../shared/kit/own.ts';
import type { WorldEvent } from '../../../shared/types/events.ts';
import { translate } from '../../language/i18n.ts';
import type { NpcSkin } from '../../characters/npc-avatar.ts';
import { ART_PROVIDER, type FrameRecord } from '../../renderer/art-formats.ts';
import { characterHeight } from '../../renderer/character-size.ts';
import { makeDrawing } from '../../renderer/images/canvas.ts';
import type { Painter } from '../../renderer/painters.ts';
import { readSceneResource } from '../../renderer/scene-catalog.ts';
import { scenePointVisible } from '../../renderer/scene/culling.ts';
import { serverTime } from '../../renderer/server-time.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { CharacterView, Picture, Point, Stage } from '../../renderer/surface.ts';
import { CATCH_MS, FishingFeedback } from './fishing-feedback.ts';

/** Draws the town's pond: water, four fishing places, floats and catches. */

type Spot = readonly [x: number, y: number];

interface PondCatalog {
  reviewed: boolean;
  provider: string;
  source: FrameRecord & { width: number; height: number };
  /**
   * The transformation from the picture's pixels to pond pixels, which start at the pond's corner and are two screen
   * pixels wide.
   */
  transform: [a: number, b: number, c: number, d: number, e: number, f: number];
  waterPolygon: readonly Spot[];
  /** Positions of reflections on the water. */
  glints: readonly Spot[];
}

interface PondFrames {
  frames: readonly HTMLCanvasElement[];
  /** Position of the pond's corner in a frame. */
  originX: number;
  originY: number;
  /** Position of the float, in tiles from the corner. */
  float: Point;
}

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    fishingArt?: { skin: NpcSkin };
    fishingPondArt?: PondCatalog & { image: Picture };
    fishingPondCache?: PondFrames;
    fishingFeedback?: FishingFeedback;
  }
}

const KEEPER_GESTURES = 40;
const PHASES = 4;
const PHASE_MS = 350;
const PIXEL = 2;
/**
 * Spare pond pixels on each side of the transformed picture.
 */
const MARGIN = 4;
/** The middle of the water in the picture's pixels, where all lines end. */
const FLOAT: Spot = [178, 104];

const POND_MIDDLE: Point = { x: POND.x + POND.w / 2, y: POND.y + POND.h / 2 };
/** Half of the pond, and the anglers around it, whose lines end on it. */
const AROUND_POND = { left: 540, right: 540, above: 370, below: 370 };

export async function loadKeeper(stage: Stage): Promise<{ skin: NpcSkin }> {
  const path = '/assets/fishing-v1/catalog.json';
  const catalog = await readSceneResource<{ reviewed: boolean; skin: NpcSkin }>(path, 'โหลดลุงชื่นไม่สำเร็จ');
  const { reviewed, skin } = catalog;
  // Strict comparison refuses a catalogue whose flag is absent or merely truthy.
  if (reviewed !== true || skin?.gesture?.['south-east']?.length !== KEEPER_GESTURES)
    throw new Error('ต้องตรวจ NPC ตกปลา 40 เฟรมก่อน');
  stage.npcAvatar!.catalog.skins[skin.id!] = skin;
  await stage.npcAvatar!.prepare([{ skinId: skin.id }]);
  return catalog;
}

export async function loadPond(stage: Stage): Promise<NonNullable<Stage['fishingPondArt']>> {
  const catalog = await readSceneResource<PondCatalog>('/assets/fishing-pond-v2/catalog.json', 'โหลดบ่อลึกไม่สำเร็จ');
  if (catalog.reviewed !== true || catalog.provider !== ART_PROVIDER) throw new Error('ภาพบ่อต้องผ่านตรวจ');
  const image = await loadSprite(catalog.source);
  // The cached frames were made from the previous picture, so they are dropped and the next draw
  // builds new ones.
  stage.fishingPondCache = undefined;
  return { ...catalog, image };
}

/**
 * The six numbers have the order of the canvas setTransform call, so points mapped here agree with
 * what the canvas draws. [1, 0, 0, 1, 5, 7] takes [2, 3] to [7, 10].
 */
const mapped = ([a, b, c, d, e, f]: PondCatalog['transform'], [x, y]: Spot): Spot => [
  a * x + c * y + e,
  b * x + d * y + f,
];

/** Makes four frames of the pond, which differ in a few reflections. */
function buildFrames({
  source,
  transform,
  waterPolygon,
  glints,
  image,
}: NonNullable<Stage['fishingPondArt']>): PondFrames {
  const { width, height } = source;
  // All four corners are needed, because a transformation that turns or slants the picture can
  // make any of them the outermost.
  const corners = [
    [0, 0],
    [width, 0],
    [0, height],
    [width, height],
  ].map((corner) => mapped(transform, corner as never));
  const [xs, ys] = [corners.map(([x]) => x), corners.map(([, y]) => y)];
  // These are usually not zero: a smallest x of -70.5 gives -75, and the pond's corner then lies
  // at 75 in the frame.
  const [left, top] = [Math.floor(Math.min(...xs)) - MARGIN, Math.floor(Math.min(...ys)) - MARGIN];
  const [a, b, c, d, e, f] = transform;
  const frames = Array.from({ length: PHASES }, (_, phase) => {
    const { canvas, ctx } = makeDrawing(
      Math.ceil(Math.max(...xs) - left) + MARGIN,
      Math.ceil(Math.max(...ys) - top) + MARGIN,
    );
    // Shifting by left and top moves the whole picture into the canvas, which cannot hold negative
    // positions.
    ctx.setTransform(a, b, c, d, e - left, f - top);
    ctx.drawImage(image, 0, 0, width, height);
    ctx.beginPath();
    for (const [x, y] of waterPolygon) ctx.lineTo(x, y);
    ctx.closePath();
    // The transformation is still active, so the polygon and the glints are given in picture
    // pixels. Clipping keeps glints off the bank.
    ctx.clip();
    glints.forEach(([x, y], i) => {
      ctx.fillStyle = i % 2 ? '#9ebdaa45' : '#74b3bb38';
      // The shift runs through -1, 0 and 1. The first glint gets -1, 0, 1, -1 over the four
      // phases, and its neighbours start at another step.
      ctx.fillRect(x + ((phase + i) % 3) - 1, y, 3 + (i % 3), 1);
    });
    return canvas;
  });
  const [x, y] = mapped(transform, FLOAT);
  // Undoes the projection for pixels two screen pixels wide. Pond pixel (36, 18) is 72 right and
  // 36 down on screen, which gives x = 1 + 1 = 2 and y = 1 - 1 = 0 tiles.
  return { frames, originX: -left, originY: -top, float: { x: x / 36 + y / 18, y: y / 18 - x / 36 } };
}

const isTown = ({ world }: Stage): boolean => world.id === 'shelter';

/** Screen position of the float. */
export function fishingLineTarget(stage: Stage): Point | undefined {
  const float = stage.fishingPondCache?.float;
  return float && stage.project(POND.x + float.x, POND.y + float.y);
}

export function drawFishingPond(stage: Stage, time: number): void {
  const { ctx, zoom, width, height, reduced, fishingPondArt } = stage;
  if (!isTown(stage) || !fishingPondArt) return;
  // Building the frames is put off until the pond or its anglers come into view. Once they exist,
  // the exact test of the picture's edges below takes over.
  if (!stage.fishingPondCache && !scenePointVisible(stage, POND_MIDDLE, AROUND_POND)) return;
  const { frames, originX, originY } = (stage.fishingPondCache ??= buildFrames(fishingPondArt));
  // A full cycle lasts 1400 ms, so 1750 ms gives 5 % 4 = 1.
  const phase = reduced ? 0 : Math.floor(time / PHASE_MS) % PHASES;
  const frame = frames[phase]!;
  const corner = stage.project(POND.x, POND.y);
  const scale = PIXEL * zoom;
  const [left, top] = [corner.x - originX * scale, corner.y - originY * scale];
  const [w, h] = [frame.width * scale, frame.height * scale];
  // Leaving here also skips the fishing places, with their labels and hit areas, and the floats.
  if (left > width + 80 || top > height + 80 || left + w < -80 || top + h < -80) return;
  ctx.imageSmoothingEnabled = false;
  ctx.drawImage(frame, Math.round(left), Math.round(top), w, h);
  // The number shown is the position in the list, so reordering the list renumbers the places.
  FISHING_SPOTS.forEach((spot, i) => drawSpot(stage, spot.id, stage.project(spot.x, spot.y), i + 1));
  drawFloats(stage, phase);
}

/** Draws a place's ring and number above everything, so that it is visible from afar. */
function drawSpot(stage: Stage, id: string, { x, y }: Point, number: number): void {
  const { zoom, state } = stage;
  const taken = state?.self.interaction?.id === id;
  stage.placeLabels.push(() => {
    stage.ring(x, y, 18 * zoom, taken ? '#f2d088' : '#bde9d7', 2 * zoom);
    stage.text(String(number), x, y + 4 * zoom, '#e4f1dc', 12);
  });
  stage.hitAreas.push({ type: 'object', id, x, y, radius: 22 * zoom });
}

/** Draws the floats, which move with the water. */
function drawFloats(stage: Stage, phase: number): void {
  const { ctx, zoom, state } = stage;
  const point = fishingLineTarget(stage);
  if (!state || !point) return;
  // The player is drawn from state.self, so an entry with the same id is left out to avoid a
  // second float.
  const others = (state.players ?? []).filter(({ id }) => id !== state.self.id);
  for (const { fishing, dead } of [state.self, ...others]) {
    if (!fishing || fishing.phase === 'done' || dead) continue;
    // Odd phases lower the float by one screen pixel, or by two while reeling; reduced motion has
    // phase 0 and keeps it still.
    const bob = (phase % 2) * (fishing.phase === 'reeling' ? 2 : 1);
    const [x, y] = [Math.round(point.x), Math.round(point.y + bob)];
    ctx.fillStyle = '#f4dfba';
    ctx.fillRect(x - 2 * zoom, y - 6 * zoom, 4 * zoom, 7 * zoom);
    ctx.fillStyle = '#dc8c64';
    ctx.fillRect(x - 2 * zoom, y - 6 * zoom, 4 * zoom, 3 * zoom);
  }
}

const OFF_SCREEN = 100;

/** Draws rings on the water, and the name of the fish above the player. */
export function drawFishingCatch(stage: Stage, time: number): void {
  const { state, world, fishingFeedback } = stage;
  if (!state || !fishingFeedback) return;
  // Catches carry server times, so the drawing time is converted before the two are subtracted.
  const now = serverTime(stage, time);
  for (const effect of fishingFeedback.effects) {
    const age = now - effect.at;
    if (age >= 0 && age < CATCH_MS && effect.mapId === world.id) drawCatch(stage, effect, age / CATCH_MS);
  }
}

function drawCatch(stage: Stage, { x = 0, y = 0, actor, fishType }: WorldEvent, t: number): void {
  const { ctx, zoom, reduced, width, height, state } = stage;
  const p = stage.project(x, y);
  if (p.x < -OFF_SCREEN || p.y < -OFF_SCREEN || p.x > width + OFF_SCREEN || p.y > height + OFF_SCREEN) return;
  // The rings belong at the float, but fall back to the event's own position while the pond's
  // frames have not been built.
  const water = fishingLineTarget(stage) ?? p;
  ctx.save();
  // Full strength lasts for the first half, then fades: t = 0.75 gives 0.5.
  ctx.globalAlpha = Math.min(1, 2 * (1 - t));
  ctx.strokeStyle = '#b1e2dc';
  ctx.lineWidth = 1.5 * zoom;
  for (let i = 0; i < 3; i++) {
    // Halfway through, the radii are 19, 27 and 35 before zoom. Reduced motion keeps 16, 24 and
    // 32.
    const radius = ((reduced ? 16 : 7 + 24 * t) + 8 * i) * zoom;
    ctx.beginPath();
    ctx.ellipse(water.x, water.y, radius, 0.45 * radius, 0, 0, Math.PI * 2);
    ctx.stroke();
  }
  const catcher = [state!.self, ...(state!.players ?? [])].find(({ id }) => id === actor) as CharacterView | undefined;
  // An unknown or absent fish type gets the general word instead of failing.
  const name = own(FISHING_ITEMS, fishType)?.name ?? 'ปลา';
  const rise = characterHeight(catcher, stage.world) + 20 + (reduced ? 0 : 16 * t);
  stage.text(`+1 ${translate(name)}`, p.x, p.y - rise * zoom, '#c2eee0', 13);
  ctx.restore();
}

export const FISHING_POND: Painter = {
  art: [
    { slot: 'fishingPondArt', when: ({ id }) => id === 'shelter', load: loadPond },
    {
      slot: 'fishingArt',
      when: ({ id }, { npcAvatar }) => id === 'shelter' && npcAvatar,
      load: loadKeeper,
      optional: true,
    },
  ],
  activities: [
    {
      key: 'fishing',
      // Fishing art is asked for when someone fishes automatically and the avatar has no poses for
      // that person yet.
      wants: (person, _, { avatar }) => person.fishing?.auto && !avatar?.poses?.(person),
      load: async ({ avatar }) => avatar?.ensureFishing?.(),
    },
  ],
  ground: drawFishingPond,
  fishingLine: fishingLineTarget,
  // One tracker is kept across snapshots, because it compares each with the one before and
  // remembers which events it has counted.
  follow: (stage, state) => (stage.fishingFeedback ??= new FishingFeedback()).update(state),
  feedback: drawFishingCatch,
};
