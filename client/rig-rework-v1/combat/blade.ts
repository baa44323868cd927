/*
 * Finds the line of a held weapon on screen and paints along it. The weapon's grip and tip are
 * turned, projected and scaled to the figure's height, which gives a base and a tip. The glow
 * strokes that line, while the ribbon fills the strips between successive positions of it. Nothing
 * is kept between calls, so the caller gathers the trail's points and passes them oldest first.
 */
import type { Point } from '../../renderer/surface.ts';
import type { RigPaintMeta } from '../native/meta.ts';

/** The held weapon as a line on screen, with its glow and trail. */

export type Blade = readonly [base: Point, tip: Point];

const BASE = 0.24;

/** From a quarter of the weapon's length to its tip. Undefined if nothing is held. */
export function bladePoints(meta: RigPaintMeta, feet: Point, height: number): Blade | undefined {
  const { weaponGrip, weaponTipSource, propProjection, propAngle = 0, sourceHeight } = meta;
  if (!weaponGrip || !weaponTipSource || !propProjection?.grip) return undefined;
  // Without `c` and `d`, the weapon's own y stays as it is, and only its x is scaled and slanted.
  const { grip, a, b, c = 0, d = 1 } = propProjection;
  const k = height / sourceHeight;
  const [dx, dy] = [weaponTipSource[0] - weaponGrip[0], weaponTipSource[1] - weaponGrip[1]];
  const [cos, sin] = [Math.cos(propAngle), Math.sin(propAngle)];
  const [x, y] = [dx * cos - dy * sin, dx * sin + dy * cos];
  // The source point (96, 184) falls on `feet`; `share` runs from 0 at the grip to 1 at the tip.
  const at = (share: number): Point => ({
    x: feet.x + (grip[0] + (x * a + y * c) * share - 96) * k,
    y: feet.y + (grip[1] + (y * d + x * b) * share - 184) * k,
  });
  return [at(BASE), at(1)];
}

/** Widths and alpha values of the glow's lines, the widest first. */
const GLOW = [
  [18, 0.09],
  [11, 0.18],
  [5, 0.36],
  [1.5, 0.7],
] as const;
const GLINT_MS = 1400;

const line = (ctx: CanvasRenderingContext2D, from: Point, to: Point): void => {
  ctx.beginPath();
  ctx.moveTo(from.x, from.y);
  ctx.lineTo(to.x, to.y);
  ctx.stroke();
};

export function paintBladeAura(
  ctx: CanvasRenderingContext2D,
  [base, tip]: Blade,
  colour: string,
  level: number,
  height: number,
  time: number,
  reduced: boolean,
): void {
  const k = height / 175;
  const pulse = reduced ? 1 : 0.94 + 0.06 * Math.sin(time / 420);
  ctx.save();
  ctx.lineCap = 'round';
  const light = ctx.createLinearGradient(base.x, base.y, tip.x, tip.y);
  // Starts transparent, so that the glow has no hard end near the hand.
  light.addColorStop(0, 'transparent');
  light.addColorStop(0.25, colour);
  light.addColorStop(1, colour);
  ctx.strokeStyle = light;
  for (const [width, alpha] of GLOW) {
    ctx.lineWidth = width * k * (1 + 0.025 * level);
    ctx.globalAlpha = alpha * pulse;
    line(ctx, base, tip);
  }
  if (!reduced) {
    const t = (time / GLINT_MS) % 1;
    const [x, y] = [base.x + (tip.x - base.x) * t, base.y + (tip.y - base.y) * t];
    // The glint is invisible at both ends of its way, which hides its jump from the tip back to
    // the base.
    ctx.globalAlpha = 0.55 * Math.sin(Math.PI * t);
    ctx.strokeStyle = '#eeffff';
    ctx.lineWidth = k;
    line(ctx, { x: x - 2 * k, y }, { x: x + 2 * k, y });
    line(ctx, { x, y: y - 2 * k }, { x, y: y + 2 * k });
  }
  ctx.restore();
}

/**
 * The point itself is the blade's tip, `inner` its base at the same moment.
 */
export interface TrailPoint extends Point {
  at: number;
  inner: Point;
}

/** The trail of a katana's swing. */
export function paintSlashRibbon(
  ctx: CanvasRenderingContext2D,
  points: readonly TrailPoint[],
  colour: string,
  height: number,
): void {
  ctx.save();
  ctx.lineWidth = (1.2 * height) / 175;
  for (let i = 1; i < points.length; i++) {
    const [a, b] = [points[i - 1]!, points[i]!];
    // Newer pieces are more opaque: with four points the shares are 0.25, 0.5 and 0.75.
    const share = i / points.length;
    ctx.globalAlpha = 0.3 * share;
    ctx.fillStyle = colour;
    ctx.beginPath();
    ctx.moveTo(a.x, a.y);
    ctx.lineTo(b.x, b.y);
    // The inner edge lies 30% of the way from tip to base.
    ctx.lineTo(b.x + 0.3 * (b.inner.x - b.x), b.y + 0.3 * (b.inner.y - b.y));
    ctx.lineTo(a.x + 0.3 * (a.inner.x - a.x), a.y + 0.3 * (a.inner.y - a.y));
    ctx.fill();
    ctx.globalAlpha = 0.65 * share;
    ctx.strokeStyle = '#eefaff';
    line(ctx, a, b);
  }
  ctx.restore();
}
