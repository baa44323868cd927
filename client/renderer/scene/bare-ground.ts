import type { Picture } from '../surface.ts';
import type { Renderer } from '../renderer.ts';
import { layTile, STAMP, type Stamps } from './terrain.ts';

/**
 * A fast player can reach ground that isn't painted yet after a map has opened. There, tiles are drawn in every frame,
 * without marks.
 */

const stampsOf = new WeakMap<Picture, Stamps>();

/** Draws the visible tiles beyond the painted part. */
export function layBareGround(stage: Renderer): void {
  const { ctx, zoom, world, terrain, terrainOrigin } = stage;
  if (!terrain) return;
  const corner = stage.project(0, 0);
  const view = { x: -corner.x / zoom, y: -corner.y / zoom, w: stage.width / zoom, h: stage.height / zoom };
  const isPainted = (x: number, y: number, aside: number, above: number): boolean =>
    x - aside >= -terrainOrigin.x &&
    y - above >= -terrainOrigin.y &&
    x + aside <= terrain.width - terrainOrigin.x &&
    y + above <= terrain.height - terrainOrigin.y;
  if (isPainted(view.x + view.w / 2, view.y + view.h / 2, view.w / 2, view.h / 2)) return;

  const stamps = stampsOf.get(terrain) ?? new Map();
  stampsOf.set(terrain, stamps);
  ctx.save();
  ctx.scale(zoom, zoom);
  for (let y = 0; y < world.height; y++)
    for (let x = 0; x < world.width; x++) {
      const middle = stage.iso(x + 0.5, y + 0.5);
      if (!isPainted(middle.x, middle.y, STAMP.x, STAMP.y)) layTile(stage, ctx, stamps, x, y, view);
    }
  ctx.restore();
}
