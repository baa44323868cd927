/*
 * Loads the pictures of the inn and draws its room, furniture and lanterns. The first drawing of a
 * map warps the room picture onto that map's floor and two walls and keeps the result in `rooms`;
 * later frames only scale and copy it. The curtain and the furniture are drawn fresh in each
 * frame, since they may be animated. Everything reads the `innArt` slot, so without loaded art
 * nothing appears. Two scales meet here: picture pixels inside the fitted room, and world pixels
 * times zoom on the stage.
 */
import type { MapBuilding, MapRecord, Point } from '../../../shared/types/world.ts';
import type { Box, FrameRecord } from '../../renderer/art-formats.ts';
import { makeDrawing } from '../../renderer/images/canvas.ts';
import type { Painter } from '../../renderer/painters.ts';
import { readSceneResource } from '../../renderer/scene-catalog.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { Picture, Stage } from '../../renderer/surface.ts';
import { drawStanding, loadPictures } from '../pictures.ts';

/** Draws the inn from one picture that is fitted to floor and walls. The pet shop uses the same room. */

type Spot = readonly [x: number, y: number];

interface InnAnimation {
  reviewed: boolean;
  frames: FrameRecord[];
  frameMs: number;
  crop?: Box;
}

interface InnCatalog {
  images: Record<string, FrameRecord & { crop: Box }>;
  animations?: Record<string, InnAnimation>;
  /** Corners of floor and walls in the room's picture. */
  roomGeometry: Record<'back' | 'right' | 'bottom' | 'left' | 'top' | 'upperLeft' | 'upperRight', Spot>;
}

export interface InnArt {
  catalog: InnCatalog;
  images: Record<string, Picture>;
  animations: Record<string, Picture[]>;
  /** Fitted rooms by map. */
  rooms: Map<string, Room>;
}

interface Room {
  picture: HTMLCanvasElement;
  /** The floor's northern corner in the picture's pixels. */
  corner: Point;
  /** World pixels per pixel of the picture. */
  scale: number;
}

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    innArt?: InnArt;
  }
}

export async function loadInnScene(): Promise<InnArt> {
  const catalog = await readSceneResource<InnCatalog>('/assets/inn-renovation-v1/catalog.json', 'โหลดบ้านพักไม่สำเร็จ');
  const clips = Object.entries(catalog.animations ?? {});
  if (!Object.values(catalog.images).every(({ reviewed }) => reviewed)) throw new Error('ภาพบ้านพักยังไม่ผ่านการตรวจ');
  // Stills and clips must both pass before any picture is fetched. A catalogue without clips
  // passes, as `every` holds for an empty list.
  if (!clips.every(([, { reviewed }]) => reviewed)) throw new Error('แอนิเมชันบ้านพักยังไม่ผ่านการตรวจ');
  const images = await loadPictures(catalog.images);
  const animations = await Promise.all(
    clips.map(async ([id, { frames }]) => [id, await Promise.all(frames.map((frame) => loadSprite(frame)))] as const),
  );
  // The cache of fitted rooms starts empty and is filled by `drawInnRoom`, so it lives as long as
  // this art.
  return { catalog, images, animations: Object.fromEntries(animations), rooms: new Map() };
}

const NARROW = 760;

/** The zoom at which the whole hall is visible. */
export function innView({ world, width, height }: Pick<Stage, 'world' | 'width' | 'height'>): number | undefined {
  if (!world.innRenovation) return undefined;
  // The tighter side decides: 1200 by 800 gives min(0.82, 0.84, 0.70), so about 0.70. The lower
  // bound of 0.3 also catches windows smaller than the margins, where the fractions turn negative.
  return width <= NARROW ? 0.78 : Math.max(0.3, Math.min(0.82, (width - 70) / 1350, (height - 70) / 1050));
}

/** `phase` is an offset in frames, so that neighbours don't move in unison. */
export function innFrame({ innArt, reduced }: Stage, id: string, time: number, phase = 0): Picture | undefined {
  const frames = innArt?.animations[id];
  // Without a clip the still picture of the same id is used, so callers needn't know which pieces
  // move.
  if (!frames?.length) return innArt?.images[id];
  const { frameMs } = innArt!.catalog.animations![id]!;
  // The phase is added before rounding down and wrapping. With 4 frames of 120 ms, time 500 and
  // phase 1 give floor(5.17) = 5, so frame 1. Reduced motion stays on frame 0 whatever the phase.
  return frames[(reduced ? 0 : Math.floor(time / frameMs + phase)) % frames.length];
}

function drawPiece(stage: Stage, id: string, x: number, foot: number, width: number, time: number, phase = 0): void {
  const { ctx, innArt } = stage;
  const image = innFrame(stage, id, time, phase);
  // A clip's own crop goes before that of the still, because its frames may be cut differently.
  // Without either crop nothing is drawn.
  const crop = innArt?.catalog.animations?.[id]?.crop ?? innArt?.catalog.images[id]?.crop;
  if (image && crop) drawStanding(ctx, image, crop, x, foot, width);
}

/**
 * Height of the walls in world pixels. Like the glow's radius and the half tile sizes below, it
 * must be divided by the room's scale before it is used in the picture.
 */
const WALL = 240;
const GLOW = 80;
const HALF_WIDTH = 36;
const HALF_HEIGHT = 18;

const isBed = ({ sprite }: MapBuilding): boolean => sprite === 'bed';

/** Fits the picture to a map's floor and two walls. Nothing in it moves, so this is done once. */
function layOut({ catalog, images }: InnArt, { width, height, buildings }: MapRecord): Room {
  const { back, right, bottom, left, top, upperLeft, upperRight } = catalog.roomGeometry;
  // At the picture's own resolution; it is enlarged only when it is drawn.
  const scale = ((width + height) * HALF_WIDTH) / (right[0] - left[0]);
  // Chosen so that the fitted room starts at 0 on both axes: the western corner lies `height` half
  // tiles to the left of this corner, and the walls' top lies WALL above it.
  const corner = { x: (height * HALF_WIDTH) / scale, y: WALL / scale };
  const at = (x: number, y: number, up = 0): Spot => [
    corner.x + ((x - y) * HALF_WIDTH) / scale,
    corner.y + ((x + y) * HALF_HEIGHT - up) / scale,
  ];
  const [north, east, south, west] = [at(0, 0), at(width, 0), at(width, height), at(0, height)];
  const [northTop, eastTop, westTop] = [at(0, 0, WALL), at(width, 0, WALL), at(0, height, WALL)];
  // The eastern corner is the furthest right and the southern one the lowest, so these two give
  // the size of the canvas.
  const { canvas, ctx } = makeDrawing(Math.ceil(east[0]), Math.ceil(south[1]));
  // Floor, left wall and right wall, each as four corners in the picture and the same four in the
  // fitted room. Both lists must go round in the same order, or the plane is twisted.
  const planes = [
    [
      [back, right, bottom, left],
      [north, east, south, west],
    ],
    [
      [upperLeft, top, back, left],
      [westTop, northTop, north, west],
    ],
    [
      [top, upperRight, right, back],
      [northTop, eastTop, east, north],
    ],
  ] as const;
  // An affine transformation is fixed by three points, so each four-cornered plane is cut along
  // its diagonal from a to c and drawn as two triangles.
  for (const [[a, b, c, d], [p, q, r, s]] of planes) {
    drawTriangle(ctx, images['room']!, [a, b, c], [p, q, r]);
    drawTriangle(ctx, images['room']!, [a, c, d], [p, r, s]);
  }
  // Screen blending only brightens, so the glows must come after the planes they light up.
  ctx.globalCompositeOperation = 'screen';
  for (const { x, y } of buildings.filter(isBed)) {
    const [cx, cy] = at(x + 0.1, y + 0.1);
    const radius = GLOW / scale;
    const glow = ctx.createRadialGradient(cx, cy, 0, cx, cy, radius);
    glow.addColorStop(0, '#efb34c16');
    glow.addColorStop(1, '#efb34c00');
    ctx.fillStyle = glow;
    ctx.fillRect(cx - radius, cy - radius, 2 * radius, 2 * radius);
  }
  return { picture: canvas, corner, scale };
}

type Triangle = readonly [a: Spot, b: Spot, c: Spot];

/** The transformation that maps the unit triangle to three points. */
const spanned = ([[ax, ay], [bx, by], [cx, cy]]: Triangle): DOMMatrix =>
  new DOMMatrix([bx - ax, by - ay, cx - ax, cy - ay, ax, ay]);

/** Draws a triangle of a picture into another triangle. */
function drawTriangle(ctx: CanvasRenderingContext2D, image: Picture, from: Triangle, to: Triangle): void {
  // The centroid shows which way is outward: a corner at x 100 with the centroid at 60 is pushed
  // to 101, one at x 20 to 19.
  const [mx, my] = [0, 1].map((axis) => (to[0][axis]! + to[1][axis]! + to[2][axis]!) / 3) as [number, number];
  ctx.save();
  ctx.beginPath();
  // Slightly larger than the triangle, to avoid gaps.
  for (const [x, y] of to) ctx.lineTo(x + Math.sign(x - mx), y + Math.sign(y - my));
  // The path is in canvas coordinates, so it is clipped before the transformation changes.
  // Restoring afterwards also lifts the clip, which would otherwise cut off the next triangle.
  ctx.clip();
  // Read from right to left: the inverse takes the source triangle to the unit triangle, and
  // `spanned(to)` takes that to the target. The source corners must not lie on one line, as there
  // would be no inverse.
  ctx.setTransform(spanned(to).multiply(spanned(from).inverse()));
  ctx.drawImage(image, 0, 0);
  ctx.restore();
}

export function drawInnRoom(stage: Stage, time: number): void {
  const { ctx, zoom, world, innArt } = stage;
  if (!innArt) return;
  let room = innArt.rooms.get(world.id);
  // Size and bed glows are fixed at the first drawing of this map id.
  if (!room) innArt.rooms.set(world.id, (room = layOut(innArt, world)));
  const { picture, corner } = room;
  const scale = room.scale * zoom;
  const at = stage.project(0, 0);
  ctx.drawImage(
    picture,
    at.x - corner.x * scale,
    at.y - corner.y * scale,
    picture.width * scale,
    picture.height * scale,
  );
  const window = stage.project(0.15, world.height / 2);
  drawPiece(stage, 'curtain', window.x, window.y - 32 * zoom, 145 * zoom, time);
}

export function drawInnFurniture(stage: Stage, building: MapBuilding, time: number): boolean {
  const { zoom, world } = stage;
  const bed = isBed(building);
  const { x, y, w, h, innSprite, displayWidth = 150 } = building;
  if (!(world.innRenovation || world.shopRenovation) || !(bed || innSprite)) return false;
  const p = stage.project(x + w / 2, y + h / 2);
  const size = zoom * (bed ? 1.2 : 1);
  drawPiece(stage, bed ? 'bed' : innSprite!, p.x, p.y + 23 * size, displayWidth * size, time);
  // The lantern hangs left of and above the bed's centre: 70.8 and 21.6 pixels at zoom 1. Its
  // phase comes from the bed's position, so lanterns of beds side by side flicker a frame apart.
  if (bed) drawPiece(stage, 'lantern', p.x - 59 * size, p.y - 18 * size, 25 * zoom, time, x + y);
  return true;
}

/** Whether people use this furniture, so that it is sorted by its centre. */
const isAmongPeople = (building: MapBuilding): boolean => isBed(building) || building.innSprite === 'lounge';

/**
 * A bed at (4, 6) of 2 by 3 tiles gets 10 + 2.5 = 12.5. Other furniture gets undefined, which
 * leaves its depth to the caller.
 */
export const innFurnitureDepth = (building: MapBuilding): number | undefined =>
  isAmongPeople(building) ? building.x + building.y + (building.w + building.h) / 2 : undefined;

export const INN_HALL: Painter = {
  art: [{ slot: 'innArt', when: (map) => map.innRenovation || map.shopRenovation, load: loadInnScene }],
  framing: innView,
  room: { when: (map) => map.innRenovation || map.shopRenovation, draw: drawInnRoom },
  building: drawInnFurniture,
  buildingDepth: innFurnitureDepth,
};
