import { PLAYER_RENDER_RADIUS, PLAYER_VISIBILITY_FADE_START } from '../../../shared/world/visibility.ts';
import { clamp } from '../../pixels/curve.ts';

/** The player's range of sight as a circle on the ground, seen isometrically. */
export interface SightCircle {
  /** The feet on screen. */
  x: number;
  y: number;
  zoom: number;
  tileWidth: number;
  tileHeight: number;
  /** Tiles. */
  radius?: number;
}

export interface FogView extends SightCircle {
  width: number;
  height: number;
  reduced?: boolean;
  /** Device pixels per canvas pixel. */
  dpr?: number;
}

export const FOG_ALPHA = 0.68;

export const halfAxes = ({ radius = 0, tileWidth, tileHeight, zoom }: SightCircle): [rx: number, ry: number] => [
  ((radius * tileWidth) / Math.SQRT2) * zoom,
  ((radius * tileHeight) / Math.SQRT2) * zoom,
];

interface Fog {
  rx: number;
  from: number;
  reduced: boolean;
  gradient: CanvasGradient;
}

const fogs = new WeakMap<CanvasRenderingContext2D, Fog>();

const dark = (alpha: number): string => `rgba(4, 10, 9, ${alpha})`;

/**
 * Darkens everything out of sight, with a soft edge. Gradients are slow, so one is used only for the edge, and a plain
 * colour beyond it.
 */
export function drawVisibilityFog(ctx: CanvasRenderingContext2D, view: FogView): void {
  const { x, y, width, height, reduced = false, radius = PLAYER_RENDER_RADIUS } = view;
  const [rx, ry] = halfAxes({ ...view, radius });
  if (!(rx > 0 && ry > 0)) return;
  const from = Math.min(PLAYER_VISIBILITY_FADE_START, radius - 2) / radius;
  ctx.save();
  ctx.fillStyle = dark(FOG_ALPHA);
  ctx.beginPath();
  ctx.rect(0, 0, width, height);
  addBox(ctx, view, rx, ry);
  ctx.fill('evenodd');
  ctx.beginPath();
  addBox(ctx, view, rx, ry);
  if (!reduced) addBox(ctx, view, rx * from * INSCRIBED, ry * from * INSCRIBED);
  ctx.translate(x, y);
  ctx.scale(1, ry / rx);
  ctx.fillStyle = fogGradient(ctx, rx, from, reduced);
  ctx.fill('evenodd');
  ctx.restore();
}

/** Size of the largest box inside an ellipse, relative to its axes. */
const INSCRIBED = Math.SQRT1_2;

/** Adds a box around the feet, aligned to device pixels so that no gaps appear between areas. */
function addBox(
  ctx: CanvasRenderingContext2D,
  { x, y, width, height, dpr = 1 }: FogView,
  rx: number,
  ry: number,
): void {
  const onScreen = (at: number, most: number): number => Math.round(clamp(at, 0, most) * dpr) / dpr;
  const [left, top] = [onScreen(x - rx, width), onScreen(y - ry, height)];
  ctx.rect(left, top, onScreen(x + rx, width) - left, onScreen(y + ry, height) - top);
}

/** The gradient is relative to the circle, so it can be reused while the player moves. */
function fogGradient(ctx: CanvasRenderingContext2D, rx: number, from: number, reduced: boolean): CanvasGradient {
  const known = fogs.get(ctx);
  if (known?.rx === rx && known.from === from && known.reduced === reduced) return known.gradient;
  const gradient = ctx.createRadialGradient(0, 0, 0, 0, 0, rx);
  gradient.addColorStop(0, dark(0));
  gradient.addColorStop(from, dark(reduced ? 0.03 : 0));
  gradient.addColorStop(1, dark(FOG_ALPHA));
  fogs.set(ctx, { rx, from, reduced, gradient });
  return gradient;
}
