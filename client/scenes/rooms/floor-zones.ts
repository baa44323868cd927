import { paintSquare } from '../../renderer/scene/terrain.ts';
import type { Stage } from '../../renderer/surface.ts';

/** An area of a floor with its own texture, which fades out at its edge. Lengths are tiles. */
export type Zone = readonly [x: number, y: number, inner: number, outer: number, strength: number];

/** The visibility of the texture at a point. Where areas overlap, the stronger one counts. */
export const zoneWeight = (zones: readonly Zone[], px: number, py: number): number =>
  Math.max(
    ...zones.map(([x, y, inner, outer, strength]) => {
      const share = Math.min(1, Math.max(0, (outer - Math.hypot(px - x, py - y)) / (outer - inner)));
      return strength * share * share * (3 - 2 * share);
    }),
  );

const FAINTEST = 0.025;

/** Draws one tile of a texture on the ground; (sx, sy) is the tile's centre. */
export function paintZone(
  { images }: Pick<Stage, 'images'>,
  ctx: CanvasRenderingContext2D,
  key: string,
  weight: number,
  x: number,
  y: number,
  sx: number,
  sy: number,
): void {
  const image = images[key];
  if (!image || weight < FAINTEST) return;
  const alpha = ctx.globalAlpha;
  ctx.globalAlpha = alpha * weight;
  paintSquare(ctx, { image, crop: [0, 0, image.width, image.height] }, x, y, sx, sy);
  ctx.globalAlpha = alpha;
}
