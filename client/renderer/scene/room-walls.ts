/*
 * Draws the two back walls of an indoor map, with a look chosen from the flags of the world. Both
 * walls start from the projected floor corners and are described by one function from a share of
 * the length and a height to a screen point. All bands, seams and rails go through that function,
 * so they follow the slant of the wall. Registered wall painters come next and the lanterns last,
 * on top of everything else.
 */
import type { Point } from '../../../shared/types/world.ts';
import { rowsOf } from '../painters.ts';
import type { Stage } from '../surface.ts';

/**
 * Height in world pixels, before `zoom`, and the colours of both walls, their outline and their
 * seams.
 */
interface RoomLook {
  height: number;
  west: string;
  north: string;
  line: string;
  seam: string;
}

const PLAIN: RoomLook = { height: 78, west: '#3b4150', north: '#474e5f', line: '#1d212c', seam: '#2a2f3c' };
const WORKSHOP: RoomLook = { height: 98, west: '#4a3d34', north: '#58493d', line: '#221a15', seam: '#33291f' };
const CLINIC: RoomLook = { height: 88, west: '#a9bdb4', north: '#bccfc5', line: '#5c7068', seam: '#8ba196' };
const HALL: RoomLook = { ...PLAIN, height: 200 };
const ROOF: RoomLook = { ...PLAIN, height: 52 };

/**
 * Floor positions in the world, one along each back wall.
 */
const LANTERNS: readonly Point[] = [
  { x: 0, y: 6.1 },
  { x: 11.8, y: 0 },
];

/** A wall above a line on the floor. Positions along it are fractions, heights are world pixels. */
interface Wall {
  at(share: number, up: number): [x: number, y: number];
}

/** The two back walls of a room. */
export function drawRoomWalls(stage: Stage): void {
  const { ctx, world, zoom } = stage;
  const look = lookOf(stage);
  const { height } = look;
  const [corner, west, north] = [stage.project(0, 0), stage.project(0, world.height), stage.project(world.width, 0)];
  // Shares run from `from` to `to`, and heights go straight up the screen. From (0, 100) to (200,
  // 0) with zoom 1, `at(0.25, 40)` is [50, 75 - 40] = [50, 35].
  const wall = (from: Point, to: Point): Wall => ({
    at: (share, up) => [from.x + (to.x - from.x) * share, from.y + (to.y - from.y) * share - up * zoom],
  });
  ctx.save();
  for (const [side, colour] of [
    [wall(west, corner), look.west],
    [wall(corner, north), look.north],
  ] as const) {
    traceBand(ctx, side, 0, height);
    ctx.fillStyle = colour;
    ctx.fill();
    ctx.strokeStyle = look.line;
    ctx.lineWidth = 2;
    ctx.stroke();
    drawSeams(ctx, side, 7, height, look.seam, 1);
    if (world.pharmacyRenovation) drawWainscot(ctx, side, height, zoom);
    if (world.workshopRenovation) drawRails(ctx, side, height, zoom);
  }
  ctx.restore();
  // After `restore`, so these painters don't inherit the line styles of the walls.
  for (const draw of rowsOf('walls')) draw(stage, height);
  // Without the loaded picture there is no glow either.
  if (world.workshopRenovation && stage.images['workshop.lantern']) for (const at of LANTERNS) drawLantern(stage, at);
}

function lookOf({ world }: Stage): RoomLook {
  // An expansion world is decided by its floor alone; the renovation flags don't change its height
  // or colours.
  if (world.expansion) return world.floor === 'roof' ? ROOF : HALL;
  if (world.workshopRenovation) return WORKSHOP;
  return world.pharmacyRenovation ? CLINIC : PLAIN;
}

/**
 * Only leaves the path on the context; the caller fills or strokes it before anything begins a new
 * one.
 */
function traceBand(ctx: CanvasRenderingContext2D, wall: Wall, from: number, to: number): void {
  ctx.beginPath();
  ctx.moveTo(...wall.at(0, from));
  ctx.lineTo(...wall.at(1, from));
  ctx.lineTo(...wall.at(1, to));
  ctx.lineTo(...wall.at(0, to));
  ctx.closePath();
}

function strokeLine(
  ctx: CanvasRenderingContext2D,
  from: [number, number],
  to: [number, number],
  colour: string,
  width: number,
): void {
  ctx.beginPath();
  ctx.moveTo(...from);
  ctx.lineTo(...to);
  ctx.strokeStyle = colour;
  ctx.lineWidth = width;
  ctx.stroke();
}

function drawSeams(
  ctx: CanvasRenderingContext2D,
  wall: Wall,
  fields: number,
  height: number,
  colour: string,
  width: number,
): void {
  // Only the inner borders are drawn, so 7 fields give 6 lines and none on the edges of the wall.
  for (let i = 1; i < fields; i++) strokeLine(ctx, wall.at(i / fields, 0), wall.at(i / fields, height), colour, width);
}

function drawWainscot(ctx: CanvasRenderingContext2D, wall: Wall, height: number, zoom: number): void {
  // The panel covers the lower 38 percent: a wall of 88 has its rail at 33.44. The seams below get
  // this height, so they end at the rail.
  const rail = 0.38 * height;
  traceBand(ctx, wall, 0, rail);
  ctx.fillStyle = '#5f8f8066';
  ctx.fill();
  strokeLine(ctx, wall.at(0, rail), wall.at(1, rail), '#e3efe6', 3 * zoom);
  drawSeams(ctx, wall, 9, rail, '#86a89a', zoom);
}

function drawRails(ctx: CanvasRenderingContext2D, wall: Wall, height: number, zoom: number): void {
  // On a wall of 98 these rails are at 14.7 and 81.34; the wide, faint band lies between them.
  for (const share of [0.15, 0.83])
    strokeLine(ctx, wall.at(0, share * height), wall.at(1, share * height), '#8a6a48', 3 * zoom);
  strokeLine(ctx, wall.at(0, 0.47 * height), wall.at(1, 0.47 * height), '#c08a4a33', 8 * zoom);
}

function drawLantern(stage: Stage, at: Point): void {
  const { ctx, zoom, reduced } = stage;
  const p = stage.project(at.x, at.y);
  stage.sprite('workshop.lantern', p.x, p.y - 42 * zoom, 34 * zoom);
  if (reduced) return;
  // The light's centre is 72 above the floor point, at the lantern and not at its foot.
  const [y, radius] = [p.y - 72 * zoom, 75 * zoom];
  const glow = ctx.createRadialGradient(p.x, y, 0, p.x, y, radius);
  glow.addColorStop(0, '#ffbf6040');
  // The same colour with no opacity, so the square filled below shows no edges.
  glow.addColorStop(1, '#ffbf6000');
  ctx.fillStyle = glow;
  ctx.fillRect(p.x - radius, y - radius, 2 * radius, 2 * radius);
}
