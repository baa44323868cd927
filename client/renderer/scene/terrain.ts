import { expansionRoadContains } from '../../../shared/districts/expansion-road-shapes.ts';
import type { MapRecord, MapRoad, Point, Rect } from '../../../shared/types/world.ts';
import type { Box, FrameRecord } from '../art-formats.ts';
import { makeDrawing } from '../images/canvas.ts';
import { rowsOf } from '../painters.ts';
import type { SlicedWork } from '../pacing/slices.ts';
import type { Picture, Stage } from '../surface.ts';

/** The painted ground of a map. */
export interface Ground {
  mapId: string;
  canvas: HTMLCanvasElement;
  /** Position of tile 0, 0 on the canvas. */
  origin: Point;
  /** Whether only a part is painted. */
  inPart: boolean;
  /** For the rest of the same ground. */
  stamps: Stamps;
}

interface Texture {
  image: Picture;
  record: FrameRecord;
  crop: Box;
}

/** The parts of the renderer that painting the ground needs. */
export type GroundStage = Pick<Stage, 'world' | 'images' | 'manifest'>;

const HALF_WIDTH = 36;
const HALF_HEIGHT = 18;
/** Tiles overlap slightly, so that no gaps are visible. */
const BLEED = 36.5;
/** Width of floor textures in tiles. */
const SPREAD = 4;

/** Paints the ground or a part of it, tile by tile. Rooms with a floor picture don't need it. */
export function* paintGround(
  stage: Stage,
  map: MapRecord,
  area = groundArea(map),
  stamps: Stamps = new Map(),
): SlicedWork<Ground> {
  if (rowsOf('room').some(({ when }) => when(map, stage)))
    return { mapId: map.id, canvas: makeDrawing(1, 1).canvas, origin: { x: 0, y: 0 }, inPart: false, stamps };
  const { width, height } = map;
  const { canvas, ctx } = makeDrawing(area.w, area.h);
  const origin = { x: -area.x, y: -area.y };
  // Give the painters a stage with this map, as another one is still shown.
  const there: Stage = Object.create(stage, { world: { value: map } });
  for (let y = 0; y < height; y++) for (let x = 0; x < width; x++) if (layTile(there, ctx, stamps, x, y, area)) yield;
  for (const road of map.roads) if (road.shape === 'ellipse-ring') paintRing(there, ctx, origin, road);
  ctx.translate(origin.x, origin.y);
  for (const mark of rowsOf('marks')) yield* mark(there, ctx, () => 1);
  return { mapId: map.id, canvas, origin, inPart: isPart(area, groundArea(map)), stamps };
}

/** Draws a tile if it is in the area; the context's origin is the area's corner. */
export function layTile(
  stage: Stage,
  ctx: CanvasRenderingContext2D,
  stamps: Stamps,
  x: number,
  y: number,
  area: Rect,
): boolean {
  if (!isTileIn(area, x, y)) return false;
  const sx = (x - y) * HALF_WIDTH - area.x;
  const sy = (x + y + 1) * HALF_HEIGHT - area.y;
  ctx.drawImage(stampOf(stage, stamps, x, y), sx - STAMP.x, sy - STAMP.y);
  for (const paint of rowsOf('tile')) paint(stage, ctx, x, y, sx, sy);
  return true;
}

/** Whether a tile, or what stands up to `margin` pixels beside it, reaches into an area. */
export function isTileIn(area: Rect, x: number, y: number, margin = 0): boolean {
  const sx = (x - y) * HALF_WIDTH - area.x;
  const sy = (x + y + 1) * HALF_HEIGHT - area.y;
  const [aside, above] = [STAMP.x + margin, STAMP.y + margin];
  return sx >= -aside && sy >= -above && sx <= area.w + aside && sy <= area.h + above;
}

/** The area of a map in isometric pixels, with room for things on its edges. */
export const groundArea = ({ width, height }: MapRecord): Rect => ({
  x: -height * HALF_WIDTH - 60,
  y: -45,
  w: (width + height) * HALF_WIDTH + 160,
  h: (width + height) * HALF_HEIGHT + 140,
});

const isPart = (area: Rect, whole: Rect): boolean => area.w * area.h < whole.w * whole.h;

/** Pictures of tiles that are used repeatedly. */
export type Stamps = Map<string, HTMLCanvasElement>;

/** Centre of a tile in its picture. */
export const STAMP = { x: 38, y: 20 };

/** Returns the picture of a tile. Textures repeat every four tiles, so there are few different ones. */
export function stampOf(stage: GroundStage, stamps: Stamps, x: number, y: number): HTMLCanvasElement {
  const { world } = stage;
  const road = world.roads.some(
    (area) => area.shape !== 'ellipse-ring' && expansionRoadContains(area, x + 0.5, y + 0.5),
  );
  const key = textureKey(world, x, y, road);
  const name = `${key}|${road}|${x % SPREAD}|${y % SPREAD}`;
  let stamp = stamps.get(name);
  if (!stamp) {
    const { canvas, ctx } = makeDrawing(2 * STAMP.x, 2 * STAMP.y + 2);
    paintTile(stage, ctx, key, road ? world.palette.road : world.palette.ground, x, y, STAMP.x, STAMP.y);
    stamps.set(name, (stamp = canvas));
  }
  return stamp;
}

function paintTile(
  stage: GroundStage,
  ctx: CanvasRenderingContext2D,
  key: string,
  colour: string,
  x: number,
  y: number,
  sx: number,
  sy: number,
): void {
  const { world } = stage;
  const texture = textureOf(stage, key);
  if (texture?.record.projection === 'square') paintSquare(ctx, texture, x, y, sx, sy);
  else if (world.expansion) paintBlock(ctx, texture, colour, x, y, sx, sy);
  else if (texture) ctx.drawImage(texture.image, ...texture.crop, sx - BLEED, sy - HALF_HEIGHT, 2 * BLEED, 39);

  traceDiamond(ctx, sx, sy, HALF_WIDTH, HALF_HEIGHT);
  if (!world.expansion) fill(ctx, colour);
  fill(ctx, world.palette.ambient);
}

function textureKey(world: MapRecord, x: number, y: number, road: boolean): string {
  for (const texture of rowsOf('texture')) {
    const key = texture(world, x, y, road);
    if (key) return key;
  }
  return road ? 'asphalt' : 'pavement';
}

function textureOf({ images, manifest }: GroundStage, key: string): Texture | undefined {
  const image = images[key];
  const record = manifest.images[key];
  return image && record && { image, record, crop: record.crop ?? [0, 0, image.width, image.height] };
}

const fill = (ctx: CanvasRenderingContext2D, colour: string): void => {
  ctx.fillStyle = colour;
  ctx.fill();
};

export function traceDiamond(ctx: CanvasRenderingContext2D, x: number, y: number, rx: number, ry: number): void {
  ctx.beginPath();
  ctx.moveTo(x, y - ry);
  ctx.lineTo(x + rx, y);
  ctx.lineTo(x, y + ry);
  ctx.lineTo(x - rx, y);
  ctx.closePath();
}

/** Draws one tile of a square texture that covers four by four tiles. */
export function paintSquare(
  ctx: CanvasRenderingContext2D,
  { image, crop: [left, top, width, height] }: Pick<Texture, 'image' | 'crop'>,
  x: number,
  y: number,
  sx: number,
  sy: number,
): void {
  const [w, h] = [width / SPREAD, height / SPREAD];
  ctx.save();
  ctx.transform(BLEED / w, BLEED / 2 / w, -BLEED / h, BLEED / 2 / h, sx, sy - HALF_HEIGHT);
  ctx.drawImage(image, left + (x % SPREAD) * w, top + (y % SPREAD) * h, w, h, 0, 0, w, h);
  ctx.restore();
}

/** Draws one tile of a diamond-shaped texture that covers a block of tiles. */
function paintBlock(
  ctx: CanvasRenderingContext2D,
  texture: Texture | undefined,
  colour: string,
  x: number,
  y: number,
  sx: number,
  sy: number,
): void {
  ctx.save();
  traceDiamond(ctx, sx, sy, BLEED, BLEED / 2);
  ctx.clip();
  fill(ctx, colour);
  if (texture) {
    const [dx, dy] = [SPREAD / 2 - (x % SPREAD) - 0.5, SPREAD / 2 - (y % SPREAD) - 0.5];
    const middleX = sx + (dx - dy) * HALF_WIDTH;
    const middleY = sy + (dx + dy) * HALF_HEIGHT;
    const [width, height] = [2 * BLEED * SPREAD, BLEED * SPREAD];
    ctx.drawImage(texture.image, ...texture.crop, middleX - width / 2, middleY - height / 2, width, height);
  }
  ctx.restore();
}

/** Draws an oval road with the texture projected isometrically. */
function paintRing(stage: Stage, ctx: CanvasRenderingContext2D, origin: Point, road: MapRoad): void {
  const { world } = stage;
  const texture = textureOf(stage, textureKey(world, road.x, road.y, true));
  const pattern = texture && ctx.createPattern(texture.image, 'repeat');
  if (!texture || !pattern) return;
  const [rx, ry, inset] = [road.w / 2, road.h / 2, road.inset ?? 1.5];
  ctx.save();
  ctx.transform(HALF_WIDTH, HALF_HEIGHT, -HALF_WIDTH, HALF_HEIGHT, origin.x, origin.y);
  ctx.beginPath();
  ctx.ellipse(road.x + rx, road.y + ry, rx, ry, 0, 0, Math.PI * 2);
  ctx.ellipse(road.x + rx, road.y + ry, rx - inset, ry - inset, 0, 0, Math.PI * 2);
  ctx.clip('evenodd');
  pattern.setTransform(new DOMMatrix().scale(SPREAD / texture.image.width, SPREAD / texture.image.height));
  ctx.fillStyle = pattern;
  ctx.fillRect(road.x, road.y, road.w, road.h);
  ctx.fillStyle = world.palette.ambient;
  ctx.fillRect(road.x, road.y, road.w, road.h);
  ctx.restore();
}
