import { paintSquare } from '../../renderer/scene/terrain.ts';
import type { Stage } from '../../renderer/surface.ts';

/** Part of a floor with a texture of its own, which fades out towards its edge. Lengths are tiles. */
export type Zone = readonly [x: number, y: number, inner: number, outer: number, strength: number];

/** How much of the texture is seen at a point. Where zones meet, the stronger one shows. */
export const zoneWeight = (zones: readonly Zone[], px: number, py: number): number =>
  Math.max(
    ...zones.map(([x, y, inner, outer, strength]) => {
      const share = Math.min(1, Math.max(0, (outer - Math.hypot(px - x, py - y)) / (outer - inner)));
      return strength * share * share * (3 - 2 * share);
    }),
  );

const FAINTEST = 0.025;

/** Adds one tile of a texture to the ground that is being painted; (sx, sy) is the tile's middle. */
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
