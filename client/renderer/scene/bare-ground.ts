import type { Renderer } from '../renderer.ts';
import { layTile, STAMP } from './terrain.ts';

/**
 * A fast player can reach ground that isn't painted yet after a map has opened. There, tiles are drawn in every frame,
 * without marks.
 */

/** Draws the visible tiles beyond what is painted. */
export function layBareGround(stage: Renderer): void {
  const { ctx, zoom, world, terrain, terrainOrigin, terrainPanes, terrainStamps } = stage;
  if (!terrain) return;
  const corner = stage.project(0, 0);
  const view = { x: -corner.x / zoom, y: -corner.y / zoom, w: stage.width / zoom, h: stage.height / zoom };
  const painted = [{ canvas: terrain, origin: terrainOrigin }, ...terrainPanes].map(({ canvas, origin }) => ({
    left: -origin.x,
    top: -origin.y,
    right: canvas.width - origin.x,
    bottom: canvas.height - origin.y,
  }));
  const isPainted = (x: number, y: number, aside: number, above: number): boolean =>
    painted.some(
      ({ left, top, right, bottom }) =>
        x - aside >= left && y - above >= top && x + aside <= right && y + above <= bottom,
    );
  if (isPainted(view.x + view.w / 2, view.y + view.h / 2, view.w / 2, view.h / 2)) return;

  ctx.save();
  ctx.scale(zoom, zoom);
  for (let y = 0; y < world.height; y++)
    for (let x = 0; x < world.width; x++) {
      const middle = stage.iso(x + 0.5, y + 0.5);
      if (!isPainted(middle.x, middle.y, STAMP.x, STAMP.y)) layTile(stage, ctx, terrainStamps, x, y, view);
    }
  ctx.restore();
}
