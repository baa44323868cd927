/*
 * Paints people onto a vehicle that is already on the canvas. Attachment points come from the
 * frame, or from `SCOOTER_SOCKETS` where it has none, and `spotOf` turns them into screen
 * positions. `drawScooterRider` works from back to front: legs, far arm, head, torso, the
 * vehicle's front once more, then the near arm. `drawTaxiRide` uses it for the driver and then
 * adds the passenger. A figure that isn't ready is left out of the current frame.
 */
import type { Direction } from '../../renderer/directions.ts';
import type { PlayerPainter } from '../../renderer/painters.ts';
import type { CharacterView, Picture, Point } from '../../renderer/surface.ts';
import type { RiderFigure, RiderFigures } from './figures.ts';
import { type RiderSockets, SCOOTER_SOCKETS, type Spot } from './sockets.ts';
import { drawVehicleFrame, type VehicleFrame, type VehicleLayout } from './vehicle-geometry.ts';

/**
 * Fits a standing figure to a scooter: it is cut into head, torso, arms and legs, which are placed on seat, handlebars
 * and footboard.
 */

export type ChassisFrame = VehicleFrame & { path: string; rider?: RiderSockets };

/** A vehicle that was just drawn, and the painter for people on it. */
export interface Chassis extends VehicleLayout {
  ctx: CanvasRenderingContext2D;
  frame: ChassisFrame;
  image: Picture;
  /**
   * Where the vehicle points; the sockets may choose another view for the figure.
   */
  direction: Direction;
  /**
   * Body sizes are screen pixels times `zoom`, while points of the frame are converted with the
   * layout's `scale`.
   */
  zoom: number;
  avatar: PlayerPainter;
  now: number;
}

/** Fractions of a figure's height. */
const WAIST = 0.64;
/**
 * A share of the part above the waist, not of the whole figure: at 100 pixels tall the waist is 64
 * below the top and the head ends at about 27.
 */
const NECK = 0.42;
/**
 * Also a share of the part above the waist; the arms start about 20 pixels down in that figure.
 */
const SHOULDER = 0.32;
/**
 * A share of the part below the waist: of 36 pixels of leg, the thigh gets 18.
 */
const KNEE = 0.52;
/** Height of the upper body on screen. */
const UPPER_HEIGHT = 46;
/** Position of the spine, as a fraction of the figure's width. */
const SPINE = 0.48;

/**
 * `left` and `top` are where the corner of the frame's bounds lies on screen, so that corner is
 * subtracted first. With bounds from [20, 30], a layout at 200, 100 and scale 0.5, the spot [106,
 * 96] lands at 243, 133.
 */
export const spotOf =
  ({ frame: { bounds }, left, top, scale }: Chassis) =>
  ([x, y]: Spot): Point => ({ x: left + (x - bounds[0]) * scale, y: top + (y - bounds[1]) * scale });

/** Screen position of the seat. */
export const seatOf = (chassis: Chassis): Point =>
  spotOf(chassis)(chassis.frame.rider?.seat ?? SCOOTER_SOCKETS[chassis.direction].seat ?? SCOOTER_SOCKETS.south.seat!);

/**
 * In the order of `drawImage`'s source arguments, so that a cut can be spread into the call.
 */
type Cut = readonly [x: number, y: number, width: number, height: number];

/** Draws a part of a figure between two joints, rotated and stretched. */
function drawLimb(
  ctx: CanvasRenderingContext2D,
  { canvas }: RiderFigure,
  cut: Cut,
  from: Point,
  to: Point,
  width: number,
): void {
  const [dx, dy] = [to.x - from.x, to.y - from.y];
  ctx.save();
  ctx.translate(from.x, from.y);
  // The cut hangs down the y axis, which is an angle of 90 degrees, so that much is taken off. A
  // limb pointing straight down isn't turned at all.
  ctx.rotate(Math.atan2(dy, dx) - Math.PI / 2);
  // Centred across the joint line and stretched to the distance between the joints, so the limb
  // always reaches `to`.
  ctx.drawImage(canvas, ...cut, -width / 2, 0, width, Math.hypot(dx, dy));
  ctx.restore();
}

/** Cuts the legs at the knee. The far leg is the left half of the picture. */
function legCuts({ bounds: [left, , right, bottom] }: RiderFigure, waist: number, knee: number): [Cut, Cut][] {
  // Returns thigh and shin for each half, the far leg first, so that the near leg is painted over
  // it.
  const half = (right - left) / 2;
  return [left, left + half].map((x) => [
    [x, waist, half, knee - waist],
    [x, knee, half, bottom - knee],
  ]);
}

export function drawScooterRider(chassis: Chassis, figures: RiderFigures, entity: CharacterView): void {
  const { ctx, frame, direction, zoom, avatar, now } = chassis;
  const usual = SCOOTER_SOCKETS[direction];
  // A frame's own sockets replace the usual ones as a whole. Missing points are filled in below,
  // but `standing`, `frontCut` and `foreground` are not.
  const sockets = frame.rider ?? usual;
  const { standing, side = usual.side ?? 1, grips = usual.grips } = sockets;
  const figure = figures.of(avatar, entity, sockets.direction ?? usual.direction ?? direction, now);
  if (!figure) return;

  const spot = spotOf(chassis);
  const [left, top, right, bottom] = figure.bounds;
  const waist = Math.round(top + (bottom - top) * WAIST);
  const upperHeight = UPPER_HEIGHT * zoom;
  // Width and leg height use the same factor as the upper body, which keeps the proportions. An
  // upper body of 32 by 64 pixels becomes 23 by 46 at zoom 1.
  const upperWidth = ((right - left) / (waist - top)) * upperHeight;
  const legHeight = ((bottom - waist) / (waist - top)) * upperHeight;
  const footboard = sockets.footboard ?? usual.footboard ?? SCOOTER_SOCKETS.south.footboard!;
  const hip = spot(standing ? footboard : (sockets.seat ?? usual.seat ?? SCOOTER_SOCKETS.south.seat!));
  // Raises the hip by the length of the legs, so that the soles end on the footboard.
  if (standing) hip.y -= legHeight;

  const x = hip.x - SPINE * upperWidth;
  if (standing)
    ctx.drawImage(figure.canvas, left, waist, right - left, bottom - waist, x, hip.y, upperWidth, legHeight);
  else if (bottom > waist && side) drawSeatedLegs(chassis, figure, waist, hip, spot(footboard), side);

  // Sets the upper body 4 pixels lower, so that it overlaps the legs and leaves no gap at the
  // waist.
  const shoulders = hip.y - upperHeight + 4 * zoom;
  if (!grips) {
    ctx.drawImage(figure.canvas, left, top, right - left, waist - top, x, shoulders, upperWidth, upperHeight);
    return drawChassisFront(chassis, sockets, side);
  }
  // From the side, an arm hangs in front of the torso, so both are taken from the front or back view.
  const donor = figures.of(avatar, entity, direction.includes('north') ? 'north' : 'south', now) ?? figure;
  const [farArm, nearArm] = armsOf(donor);
  const [farGrip, nearGrip] = grips.map(spot) as [Point, Point];
  // Height at which both arms are attached, a little below the start of the torso.
  const reach = shoulders + 0.45 * upperHeight;
  // Must come before head and torso, which cover its upper end.
  drawLimb(ctx, donor, farArm, { x: hip.x - 5 * zoom, y: reach }, farGrip, 8 * zoom);
  const head = Math.round((waist - top) * NECK);
  ctx.drawImage(figure.canvas, left, top, right - left, head, x, shoulders, upperWidth, NECK * upperHeight);
  drawTorso(ctx, donor, hip.x, shoulders, upperWidth, upperHeight);
  // Comes after the torso but before the near arm, so that the vehicle hides the body while the
  // near hand stays on top of the handlebars.
  drawChassisFront(chassis, sockets, side);
  drawLimb(ctx, donor, nearArm, { x: hip.x + 6 * zoom, y: reach }, nearGrip, 8 * zoom);
}

function drawSeatedLegs(
  { ctx, zoom }: Chassis,
  figure: RiderFigure,
  waist: number,
  hip: Point,
  board: Point,
  side: number,
): void {
  const knee = waist + Math.floor((figure.bounds[3] - waist) * KNEE);
  // Offsets in screen pixels at zoom 1, far leg first. `side` mirrors them across, so positive x
  // is towards the vehicle's front.
  const joints = [
    { hip: [-4, 1], foot: [-5, -3] },
    { hip: [3, 3], foot: [3, 1] },
  ] as const;
  legCuts(figure, waist, knee).forEach(([thigh, shin], i) => {
    const joint = joints[i]!;
    const from = { x: hip.x + side * joint.hip[0] * zoom, y: hip.y + joint.hip[1] * zoom };
    const foot = { x: board.x + side * joint.foot[0] * zoom, y: board.y + joint.foot[1] * zoom };
    // The knee goes 68% of the way across but only 27% down, which pushes it forward as on a seat.
    // For a foot 20 across and 40 down from the hip, it lies at 13.6 and 10.8.
    const bend = { x: from.x + (foot.x - from.x) * 0.68, y: from.y + (foot.y - from.y) * 0.27 };
    drawLimb(ctx, figure, thigh, from, bend, 10 * zoom);
    drawLimb(ctx, figure, shin, bend, foot, 10 * zoom);
  });
}

function armsOf({ bounds: [left, top, right, bottom] }: RiderFigure): [Cut, Cut] {
  const upper = (bottom - top) * WAIST;
  // A quarter of the figure from each edge; at least one pixel, so that the cut of a very narrow
  // figure isn't empty.
  const width = Math.max(1, (right - left) / 4);
  const strip = (x: number): Cut => [x, top + SHOULDER * upper, width, (1 - SHOULDER) * upper];
  return [strip(left), strip(right - width)];
}

function drawTorso(
  ctx: CanvasRenderingContext2D,
  { canvas, bounds: [left, top, right, bottom] }: RiderFigure,
  x: number,
  y: number,
  width: number,
  height: number,
): void {
  const upper = (bottom - top) * WAIST;
  const whole = right - left;
  // Takes the middle 40% of the width, which leaves out the arm strips at the edges. It is drawn
  // at 54% of the width to fill out the body between the separately placed arms.
  const cut: Cut = [left + 0.3 * whole, top + NECK * upper, 0.4 * whole, (1 - NECK) * upper];
  ctx.drawImage(canvas, ...cut, x - 0.27 * width, y + NECK * height, 0.54 * width, (1 - NECK) * height);
}

/** Draws the parts of the vehicle in front of its rider again. */
export function drawChassisFront(chassis: Chassis, { frontCut, foreground = [] }: RiderSockets, side: number): void {
  const [left, top, right, bottom] = chassis.frame.bounds;
  // Compared with undefined because column 0 is a valid cut. A `side` of 0 is treated like a
  // vehicle pointing left.
  if (frontCut !== undefined)
    drawAgain(
      chassis,
      side > 0 ? [Math.max(frontCut, left), top, right, bottom] : [left, top, Math.min(frontCut, right), bottom],
    );
  for (const [x, y, width, height] of foreground) drawAgain(chassis, [x, y, x + width, y + height]);
}

/** Draws a part of the vehicle over the rider. */
export function drawAgain(chassis: Chassis, part: VehicleFrame['bounds']): void {
  // A cut beyond the frame's bounds leaves nothing to draw: column 230 with a right edge of 220
  // gives a negative width.
  if (part[2] <= part[0]) return;
  // Using the same mapping and scale as the layout puts the part exactly over its first drawing.
  const { x, y } = spotOf(chassis)([part[0], part[1]]);
  drawVehicleFrame(chassis.ctx, chassis.image, { bounds: part }, x, y, chassis.scale);
}

const DRIVER = { gender: 'male', shirt: '#ef782e', pants: '#303c47' } as const;
const BARE = {};

/** Draws a taxi ride without pictures of its own: the driver in front, the player behind. */
export function drawTaxiRide(chassis: Chassis, figures: RiderFigures, entity: CharacterView): void {
  const { ctx, direction, zoom, avatar, now } = chassis;
  const clothes = { appearance: DRIVER, look: BARE, equipmentVisuals: BARE, wornEquipment: BARE };
  // The id is part of the key of cached figures, so the driver gets an entry apart from the
  // player's.
  drawScooterRider(chassis, figures, { ...entity, ...clothes, id: `taxi-driver-${entity.id}`, action: undefined });

  const { side, direction: facing = direction } = SCOOTER_SOCKETS[direction];
  const figure = figures.of(avatar, entity, facing, now);
  if (!figure) return;
  const [left, top, right, bottom] = figure.bounds;
  const waist = top + (bottom - top) * WAIST;
  // Views from behind have side 0, which would cancel the offsets below, so they count as pointing
  // right.
  const ahead = side || 1;
  const at = seatOf(chassis);
  // The passenger sits 18 pixels behind the seat: to its left when the vehicle points right, and
  // the other way round.
  const hip = { x: at.x - ahead * 18 * zoom, y: at.y + 2 * zoom };
  const height = UPPER_HEIGHT * zoom;
  const width = ((right - left) / (waist - top)) * height;
  ctx.drawImage(figure.canvas, left, top, right - left, waist - top, hip.x - width / 2, hip.y - height, width, height);
  legCuts(figure, waist, (waist + bottom) / 2).forEach(([thigh, shin], i) => {
    ctx.save();
    ctx.translate(hip.x + (i ? 3 : -3) * zoom, hip.y + (i ? 2 : 0) * zoom);
    // Swings the thigh about 64 degrees forward from hanging down. Its 17 pixels then reach about
    // 15 ahead and 7 down, where the upright shin begins.
    ctx.rotate((-ahead * Math.PI) / 2.8);
    ctx.drawImage(figure.canvas, ...thigh, -4 * zoom, 0, 8 * zoom, 17 * zoom);
    ctx.restore();
    const knee = hip.x + ahead * 13 * zoom;
    ctx.drawImage(figure.canvas, ...shin, knee - 4 * zoom, hip.y + 7 * zoom, 8 * zoom, 23 * zoom);
  });
}
