/*
 * Paints the part of a neighbouring map that can be seen from this one into a canvas of its own.
 * paintLayer gathers the visible tiles, scenery and market walls, measures them with Extent to
 * size the canvas, then paints the ground and after it everything that stands on it. Measuring and
 * painting use the same lists, so what is drawn has to fit the bounds added for it, or it may be
 * cut off. The work pauses after each tile and each standing thing, and the layer is complete only
 * when the generator returns.
 */
import type { MapRecord, Point } from '../../../shared/types/world.ts';
import type { Bounds } from '../../../shared/world/collision.ts';
import { emptied, makeDrawing } from '../../renderer/images/canvas.ts';
import type { SlicedWork } from '../../renderer/pacing/slices.ts';
import { rowsOf } from '../../renderer/painters.ts';
import { isMirrored } from '../../renderer/scene/buildings.ts';
import { STAMP, stampOf, traceDiamond } from '../../renderer/scene/terrain.ts';
import type { Gallery, Stage } from '../../renderer/surface.ts';
import { drawMarketWall, marketWalls, type WallPanel } from '../town/market-scene.ts';
import { edgeDistance, type Placement } from './placements.ts';
import { neighborScenery, type Standing, standing } from './scenery.ts';

/** A neighbouring map as seen from this one, painted once at half size. */
export interface Layer {
  canvas: HTMLCanvasElement;
  /** Upper left corner and size, in isometric pixels relative to the neighbour's corner. */
  x: number;
  y: number;
  width: number;
  height: number;
  /** The non-empty areas, column by column: for a strip along an edge, two thirds of the picture are empty. */
  filled: readonly Bounds[];
}

/** Tiles beyond an edge. */
export const DEPTH = 8;
const WINDOW = 4;
const SCALE = 0.5;

const iso = (x: number, y: number): Point => ({ x: (x - y) * 36, y: (x + y) * 18 });

/** Collects the bounds of everything painted. */
class Extent {
  private readonly boxes: Bounds[] = [];

  /**
   * The defaults fit the diamond of a tile, 36 to each side and 18 up and down, with one pixel to
   * spare.
   */
  add({ x, y }: Point, aside = 37, above = 19, below = 19): void {
    this.boxes.push({ left: x - aside, right: x + aside, top: y - above, bottom: y + below });
  }

  /** The bounds of everything between two columns. */
  between(from = -Infinity, to = Infinity): Bounds {
    // Starts inside out, so that the first box sets all four sides. If no box lies between the
    // columns it stays that way, which the callers recognise by a size that isn't positive.
    const around = { left: Infinity, right: -Infinity, top: Infinity, bottom: -Infinity };
    for (const { left, right, top, bottom } of this.boxes) {
      if (right <= from || left >= to) continue;
      around.left = Math.max(from, Math.min(around.left, left));
      around.right = Math.min(to, Math.max(around.right, right));
      around.top = Math.min(around.top, top);
      around.bottom = Math.max(around.bottom, bottom);
    }
    return around;
  }
}

const COLUMN = 128;

/**
 * With a width of 300, three columns start at 0, 128 and 256 from the left. Each is only as high
 * as its own content, and empty ones are dropped.
 */
function filledOf(extent: Extent, { left, right }: Bounds): Bounds[] {
  const columns = Array.from({ length: Math.ceil((right - left) / COLUMN) }, (_, i) => left + i * COLUMN);
  return columns.map((from) => extent.between(from, from + COLUMN)).filter(({ top, bottom }) => bottom > top);
}

export function* paintLayer(stage: Stage, gallery: Gallery, placement: Placement): SlicedWork<Layer> {
  const { neighbor: world } = placement;
  // Inherits everything from the stage but covers three fields with the neighbour's, so the usual
  // painters draw the other map while the stage itself stays unchanged. Fields defined this way
  // can't be assigned to later.
  const there: Stage = Object.create(stage, {
    world: { value: world },
    images: { value: gallery.images },
    manifest: { value: gallery.manifest },
  });
  const tiles = visibleTiles(placement);
  const items = visibleScenery(gallery, placement);
  const walls = marketWalls(world).filter((panel) => isSeen(placement, panel));

  const extent = new Extent();
  for (const [x, y] of tiles) extent.add(iso(x + 0.5, y + 0.5));
  for (const { at, width, height, sink } of items) extent.add(iso(at.x, at.y), width / 2, height - sink, sink);
  for (const panel of walls) extent.add(iso(panel.x, panel.y), panel.length * 36 + 40, 210);
  const whole = extent.between();
  const [width, height] = [Math.ceil(whole.right - whole.left), Math.ceil(whole.bottom - whole.top)];
  if (!(width > 0 && height > 0))
    return { canvas: makeDrawing(1, 1).canvas, x: 0, y: 0, width: 0, height: 0, filled: [] };

  const { canvas, ctx } = makeDrawing(Math.ceil(width * SCALE), Math.ceil(height * SCALE));
  ctx.scale(SCALE, SCALE);
  // Comes after the scaling, so the shift counts in full isometric pixels: a point 100 to the
  // right of whole.left lands at 50 on the canvas. The layer's x, y, width and height stay in full
  // size too.
  ctx.translate(-whole.left, -whole.top);
  yield* paintTiles(there, ctx, placement, tiles);
  yield* paintStanding(there, ctx, placement, items, walls);
  // Doorways show little more than one column.
  const filled = placement.mode === 'edge' ? filledOf(extent, whole) : [whole];
  return { canvas, x: whole.left, y: whole.top, width, height, filled };
}

const toEdge = ({ neighbor, neighborEdge }: Placement, { x, y }: Point): number =>
  edgeDistance(neighbor, neighborEdge, x, y);

/**
 * An edge shows what is less than 8 tiles away from it; a window shows a square reaching 4 tiles
 * to each side of the anchor, its border excluded.
 */
const isSeen = (placement: Placement, point: Point): boolean => {
  const { mode, anchor } = placement;
  if (mode === 'edge') return toEdge(placement, point) < DEPTH;
  return Math.abs(point.x - anchor.x) < WINDOW && Math.abs(point.y - anchor.y) < WINDOW;
};

type Tile = readonly [x: number, y: number];

/** The visible tiles. Along an edge they cover the length of both maps, even where the neighbour is shorter. */
function visibleTiles(placement: Placement): Tile[] {
  const { neighbor, coverage } = placement;
  // Only the axis named in coverage can go beyond the neighbour: -2.5 to 30.2 becomes the tiles -3
  // to 30. Coordinates may therefore be negative or past the map's size, which paintTiles has to
  // treat separately.
  const range = (axis: 'x' | 'y', length: number): [number, number] =>
    coverage?.axis === axis ? [Math.floor(coverage.min), Math.ceil(coverage.max)] : [0, length];
  const [left, right] = range('x', neighbor.width);
  const [top, bottom] = range('y', neighbor.height);
  const tiles: Tile[] = [];
  for (let y = top; y < bottom; y++)
    for (let x = left; x < right; x++) if (isSeen(placement, { x: x + 0.5, y: y + 0.5 })) tiles.push([x, y]);
  return tiles;
}

function visibleScenery(gallery: Gallery, placement: Placement): Standing[] {
  const { neighbor, mode } = placement;
  // Along an edge one corner in sight is enough, while in a window the centre counts. Items
  // without an image stay and are painted as a footprint, unless they are marked neighborProp.
  return neighborScenery(neighbor)
    .filter(({ x, y, w, h }) =>
      mode === 'window'
        ? isSeen(placement, { x: x + w / 2, y: y + h / 2 })
        : [x, x + w].some((px) => [y, y + h].some((py) => isSeen(placement, { x: px, y: py }))),
    )
    .map((item) => standing(gallery, neighbor, item))
    .filter(({ item, image }) => image || !item.neighborProp);
}

/** Paints the tiles with a stage whose map is the neighbour. */
function* paintTiles(
  there: Stage,
  ctx: CanvasRenderingContext2D,
  placement: Placement,
  tiles: readonly Tile[],
): SlicedWork<void> {
  const { world, images } = there;
  const stamps = new Map<string, HTMLCanvasElement>();
  // Fades the ground from full at the edge to half at DEPTH: 4 tiles away the opacity is 0.5 + 0.5
  // * 0.5 = 0.75.
  const shown = (x: number, y: number): number =>
    placement.mode === 'edge' ? 0.5 + 0.5 * Math.max(0, 1 - toEdge(placement, { x, y }) / DEPTH) : 1;
  for (const [x, y] of tiles) {
    const at = iso(x + 0.5, y + 0.5);
    ctx.globalAlpha = shown(x + 0.5, y + 0.5);
    if (x >= 0 && y >= 0 && x < world.width && y < world.height) {
      ctx.drawImage(stampOf(there, stamps, x, y), at.x - STAMP.x, at.y - STAMP.y);
      for (const paint of rowsOf('tile')) paint(there, ctx, x, y, at.x, at.y);
    } else if (!world.expansion || !hasGround(world, images)) {
      traceDiamond(ctx, at.x, at.y, 36, 18);
      ctx.fillStyle = world.palette.ground;
      ctx.fill();
    }
    yield;
  }
  stamps.forEach(emptied);
  for (const mark of rowsOf('marks'))
    yield* mark(there, ctx, (x, y) => (isSeen(placement, { x, y }) ? shown(x, y) : 0));
  ctx.globalAlpha = 1;
}

const hasGround = (world: MapRecord, images: Gallery['images']): boolean =>
  rowsOf('texture').some((texture) => images[texture(world, 0, 0, false) ?? '']);

function* paintStanding(
  there: Stage,
  ctx: CanvasRenderingContext2D,
  placement: Placement,
  items: readonly Standing[],
  walls: readonly WallPanel[],
): SlicedWork<void> {
  const edge = placement.mode === 'edge';
  const wallStage = { ctx, zoom: 1, project: iso, images: there.images, marketArt: true };
  const draws = [
    ...items.map((item) => ({
      depth: item.at.x + item.at.y,
      alpha: edge ? Math.max(0.25, 1 - toEdge(placement, item.at) / DEPTH) : 1,
      draw: () => paintItem(ctx, there.world, item),
    })),
    ...walls.map((panel) => ({
      depth: panel.depth,
      alpha: edge ? 0.7 : 1,
      draw: () => drawMarketWall(wallStage, panel),
    })),
  ];
  // Items and walls are sorted together from back to front, since either may cover the other. At
  // equal depth the sort keeps the order of the list, items first.
  for (const { alpha, draw } of draws.sort((a, b) => a.depth - b.depth)) {
    ctx.globalAlpha = alpha;
    draw();
    yield;
  }
}

function paintItem(
  ctx: CanvasRenderingContext2D,
  world: MapRecord,
  { item, key, image, crop, ...standing }: Standing,
): void {
  if (!image || !crop) return paintFootprint(ctx, world, item);
  const { at, width, height, sink } = standing;
  const foot = iso(at.x, at.y);
  ctx.save();
  ctx.translate(foot.x, foot.y + sink - height);
  // Flipping leaves the picture in place because the origin has been moved to the foot and the
  // picture is centred on it.
  if (isMirrored(world, item, key!)) ctx.scale(-1, 1);
  ctx.drawImage(image, ...crop, -width / 2, 0, width, height);
  ctx.restore();
}

function paintFootprint(ctx: CanvasRenderingContext2D, { indoor }: MapRecord, { x, y, w, h }: Standing['item']): void {
  ctx.beginPath();
  for (const [px, py] of [
    [x, y],
    [x + w, y],
    [x + w, y + h],
    [x, y + h],
  ] as const) {
    const p = iso(px, py);
    // After beginPath the first lineTo merely sets the starting point. The outline is raised 8
    // pixels above the ground.
    ctx.lineTo(p.x, p.y - 8);
  }
  ctx.closePath();
  ctx.fillStyle = indoor ? '#69705b' : '#526653';
  ctx.fill();
  ctx.strokeStyle = '#a3a17a';
  ctx.lineWidth = 1;
  ctx.stroke();
}
