/*
 * Darkens what lies behind the player's back, turning softly with the facing. A round mask is
 * painted once for each context and radius, and every draw turns it and squashes it into the
 * ellipse of sight. If a body is to stay bright, the turned mask goes through two cached pictures,
 * one with a hole and one enlarged. The heading and the time of the last draw are kept per
 * context, so each draw continues the turn of the one before.
 */
import { makeDrawing } from '../images/canvas.ts';
import { smoothstep, wrapAngle } from '../sight.ts';
import type { BodyArea } from '../surface.ts';
import { FOG_ALPHA, halfAxes } from './fog.ts';
import type { SightCircle } from './fog.ts';

export const REAR_SHADOW_ALPHA = 0.6;

const SIZE = 256;
const HALF = SIZE / 2;
/**
 * Time constant of the turn: in this time about 63 % of the remaining angle would be covered.
 */
const TURN_MS = 180;
/** Opacity by the angle from the heading, in degrees: clear ahead, dark behind. */
const SECTOR: readonly [degrees: number, alpha: number][] = [
  [0, 0],
  [75, 0],
  [105, REAR_SHADOW_ALPHA],
  [255, REAR_SHADOW_ALPHA],
  [285, 0],
  [360, 0],
];

/** Strength by distance, reduced at the edge of sight where fog is added. */
export function rearShadowWeight(distance: number, radius: number): number {
  // Nothing up to distance 2, then rising smoothly to the radius. With radius 15, distance 8.5 is
  // halfway, so the desired opacity is 0.3 and, still without fog, the weight 0.5.
  const desired = REAR_SHADOW_ALPHA * smoothstep((distance - 2) / Math.max(1, radius - 2));
  const fog = FOG_ALPHA * Math.min(1, Math.max(0, (distance - (radius - 2)) / 2));
  // Solves 1 - (1 - fog) * (1 - shadow) = desired for the shadow. Where the fog alone is darker,
  // the shadow is 0. The division is there because the mask multiplies the weight by the sector's
  // opacity again.
  return Math.max(0, (desired - fog) / (1 - fog)) / REAR_SHADOW_ALPHA;
}

/** Converts a facing to an angle in the circle before the isometric projection. */
export const shadowHeading = (facing: number | undefined): number =>
  (Number.isFinite(facing) ? facing! : 0) + Math.PI / 4;

export function smoothShadowHeading(previous: number, target: number, elapsed: number): number {
  // Time running backwards doesn't turn the shadow, and after a long pause one step covers at most
  // about 43 % of the angle instead of jumping.
  const ms = Math.min(100, Math.max(0, elapsed));
  return previous + wrapAngle(target - previous) * (1 - Math.exp(-ms / TURN_MS));
}

export interface RearShadow extends SightCircle {
  facing?: number;
  time: number;
  radius: number;
  /**
   * Both sizes must be positive for `exclude` to have an effect.
   */
  width?: number;
  height?: number;
  /** The player's body, which isn't darkened. */
  exclude?: BodyArea;
}

/** A cached picture, painted again when its key changes. */
interface Soft {
  canvas: HTMLCanvasElement;
  ctx: CanvasRenderingContext2D;
  key: string;
}

interface Shadow {
  mask: HTMLCanvasElement;
  radius: number;
  /**
   * The smoothed heading, which may still lag behind the facing.
   */
  heading: number;
  time: number;
  soft?: Soft;
  large?: Soft;
}

/**
 * Held weakly, so the masks can go together with their context.
 */
const shadows = new WeakMap<CanvasRenderingContext2D, Shadow>();

export function drawRearVisionShadow(ctx: CanvasRenderingContext2D, view: RearShadow): void {
  // Advances the heading as well, so it must come before the heading is used.
  const shadow = shadowFor(ctx, view);
  const [rx, ry] = halfAxes(view);
  const cut = view.exclude && Number(view.width) > 0 && Number(view.height) > 0;
  ctx.save();
  ctx.translate(view.x, view.y);
  if (cut) {
    // This picture is already smoothed at half size; plain doubling is enough.
    ctx.imageSmoothingEnabled = false;
    ctx.drawImage(
      stretched(shadow, withoutBody(shadow, view, view.exclude!, rx, ry), rx, ry),
      -rx,
      -ry,
      2 * rx,
      2 * ry,
    );
  } else {
    ctx.imageSmoothingEnabled = true;
    // The transformation set last reaches the picture first: the mask is turned while still a
    // circle and then squashed. The other order would skew the sector.
    ctx.scale(rx / HALF, ry / HALF);
    ctx.rotate(shadow.heading);
    ctx.drawImage(shadow.mask, -HALF, -HALF);
  }
  ctx.restore();
}

/**
 * The shadow scaled to its size on screen. Smooth scaling of such a large picture is slow, so it is cached, at half the
 * resolution, which is enough for soft shades.
 */
function stretched(shadow: Shadow, soft: Soft, rx: number, ry: number): HTMLCanvasElement {
  // `rx` and `ry` are half axes, so using them as the full size gives half the resolution.
  const [width, height] = [Math.ceil(rx), Math.ceil(ry)];
  const large = (shadow.large ??= { ...makeDrawing(width, height), key: '' });
  const { canvas, ctx } = large;
  const key = `${soft.key},${width},${height}`;
  if (large.key === key) return canvas;
  large.key = key;
  // Setting a canvas size resets its context even if the value is the same, so it is done only on
  // a change and before the smoothing is set.
  if (canvas.width !== width) canvas.width = width;
  if (canvas.height !== height) canvas.height = height;
  ctx.clearRect(0, 0, width, height);
  ctx.imageSmoothingEnabled = true;
  ctx.drawImage(soft.canvas, 0, 0, width, height);
  return canvas;
}

function shadowFor(ctx: CanvasRenderingContext2D, { radius, facing, time }: RearShadow): Shadow {
  const target = shadowHeading(facing);
  const known = shadows.get(ctx);
  // A new radius needs a new mask, and the heading then starts right at the target.
  if (known?.radius === radius) {
    known.heading = smoothShadowHeading(known.heading, target, time - known.time);
    known.time = time;
    return known;
  }
  const fresh = { mask: makeMask(radius), radius, heading: target, time };
  shadows.set(ctx, fresh);
  return fresh;
}

function makeMask(radius: number): HTMLCanvasElement {
  const { canvas, ctx } = makeDrawing(SIZE, SIZE);
  const sector = ctx.createConicGradient(0, HALF, HALF);
  for (const [degrees, alpha] of SECTOR) sector.addColorStop(degrees / 360, `rgba(4, 10, 9, ${alpha})`);
  ctx.fillStyle = sector;
  ctx.fillRect(0, 0, SIZE, SIZE);
  const depth = ctx.createRadialGradient(HALF, HALF, 0, HALF, HALF, HALF);
  for (let i = 0; i <= HALF; i++)
    depth.addColorStop(i / HALF, `rgba(0, 0, 0, ${rearShadowWeight((i / HALF) * radius, radius)})`);
  // Keeps the sector's colour and multiplies its opacity by that of the depth gradient.
  ctx.globalCompositeOperation = 'destination-in';
  ctx.fillStyle = depth;
  ctx.fillRect(0, 0, SIZE, SIZE);
  return canvas;
}

/** The rotated shadow with a soft hole for the character. */
function withoutBody(shadow: Shadow, view: RearShadow, body: BodyArea, rx: number, ry: number): Soft {
  // Screen positions are converted to mask pixels: with `rx` 256, a body 20 to the right of the
  // centre lands at 128 + 20 * 128 / 256 = 138.
  const hole = [
    HALF + ((body.x - view.x) * HALF) / rx,
    HALF + (((body.top + body.bottom) / 2 - view.y) * HALF) / ry,
    (body.halfWidth * 1.9 * HALF) / rx,
    ((body.bottom - body.top) * 0.95 * HALF) / ry,
  ] as const;
  // Rounding to three decimals lets the picture be reused once the heading has all but settled.
  const key = [shadow.heading, ...hole].map((value) => value.toFixed(3)).join();
  const soft = (shadow.soft ??= { ...makeDrawing(SIZE, SIZE), key: '' });
  if (soft.key === key) return soft;
  soft.key = key;
  const { ctx } = soft;
  ctx.clearRect(0, 0, SIZE, SIZE);
  ctx.save();
  ctx.translate(HALF, HALF);
  ctx.rotate(shadow.heading);
  ctx.imageSmoothingEnabled = true;
  ctx.drawImage(shadow.mask, -HALF, -HALF);
  ctx.restore();
  // Cut after the rotation is undone, because the hole is given in unturned coordinates.
  cutHole(ctx, ...hole);
  return soft;
}

function cutHole(ctx: CanvasRenderingContext2D, x: number, y: number, rx: number, ry: number): void {
  ctx.save();
  ctx.translate(x, y);
  ctx.scale(rx, ry);
  const removal = ctx.createRadialGradient(0, 0, 0, 0, 0, 1);
  removal.addColorStop(0, '#000');
  removal.addColorStop(0.78, '#000');
  // Eight stops fade the edge: at `i` = 4 the position is 0.89 and half of the shadow remains.
  for (let i = 1; i <= 8; i++) removal.addColorStop(0.78 + (0.22 * i) / 8, `rgba(0, 0, 0, ${1 - smoothstep(i / 8)})`);
  ctx.globalCompositeOperation = 'destination-out';
  ctx.fillStyle = removal;
  ctx.beginPath();
  ctx.arc(0, 0, 1, 0, Math.PI * 2);
  ctx.fill();
  ctx.restore();
}
