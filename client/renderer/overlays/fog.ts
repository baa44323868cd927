import { PLAYER_RENDER_RADIUS, PLAYER_VISIBILITY_FADE_START } from '../../../shared/world/visibility.ts';

/** A circle on the ground around the own character, as the isometric view shows it. */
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

/** Darkens everything beyond the sight, with a soft edge. */
export function drawVisibilityFog(ctx: CanvasRenderingContext2D, view: FogView): void {
  const { x, y, width, height, reduced = false, radius = PLAYER_RENDER_RADIUS } = view;
  const [rx, ry] = halfAxes({ ...view, radius });
  if (!(rx > 0 && ry > 0)) return;
  const squeeze = ry / rx;
  const from = Math.min(PLAYER_VISIBILITY_FADE_START, radius - 2) / radius;
  ctx.save();
  ctx.translate(x, y);
  ctx.scale(1, squeeze);
  ctx.fillStyle = fogGradient(ctx, rx, from, reduced);
  ctx.fillRect(-x, -y / squeeze, width, height / squeeze);
  ctx.restore();
}

/** The gradient lives in the space of the circle, so that walking and turning reuse it. */
function fogGradient(ctx: CanvasRenderingContext2D, rx: number, from: number, reduced: boolean): CanvasGradient {
  const known = fogs.get(ctx);
  if (known?.rx === rx && known.from === from && known.reduced === reduced) return known.gradient;
  const gradient = ctx.createRadialGradient(0, 0, 0, 0, 0, rx);
  const dark = (alpha: number): string => `rgba(4, 10, 9, ${alpha})`;
  gradient.addColorStop(0, dark(0));
  gradient.addColorStop(from, dark(reduced ? 0.03 : 0));
  gradient.addColorStop(1, dark(FOG_ALPHA));
  fogs.set(ctx, { rx, from, reduced, gradient });
  return gradient;
}
