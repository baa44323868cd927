/*
 * Works out and paints smoke rising from the wok of two kinds of food stall. The painter's
 * building hook passes a listed stall on once its picture is present; the puffs are then computed
 * afresh from the stall's placement and the time. Nothing is remembered between frames, so a
 * skipped frame doesn't disturb the movement.
 */
import type { DrawnBuilding, Painter } from '../../renderer/painters.ts';
import type { Point } from '../../renderer/surface.ts';

/** Draws smoke above a food stall. */

interface Stall extends Omit<DrawnBuilding, 'key'> {
  reduced?: boolean;
}

interface Puff extends Point {
  width: number;
  alpha: number;
}

/** Position of the wok in the stall's picture. */
const WOK: Readonly<Point> = { x: 82, y: 145 };
const RISE_MS = 2700;
const STALLS = new Set(['building.kaprao-stall', 'building.fried-rice-stall']);

export function restaurantSmokeParticles({ x, foot, size, height, crop, time, reduced = false }: Stall): Puff[] {
  const [left = 0, top = 0, w = 1, h = 1] = crop;
  // Carries the wok's pixel through the crop: with size 200, left 0 and w 160, it lies 102.5 to
  // the right of the picture's left edge.
  const wokX = x - size / 2 + (size * (WOK.x - left)) / w;
  const wokY = foot - height + (height * (WOK.y - top)) / h;
  const count = reduced ? 2 : 8;
  return Array.from({ length: count }, (_, i): Puff => {
    // At time 0 puff 2 of 8 has phase 0.25, and 675 ms later 0.5. With reduced motion the two
    // phases stay at 1/6 and 1/2.
    const phase = reduced ? (i + 0.5) / 3 : (time / RISE_MS + i / count) % 1;
    return {
      x: wokX + size * (0.03 * Math.sin(8 * phase + 0.8 * i) + 0.045 * phase),
      y: wokY - 0.52 * height * phase,
      width: Math.max(3, size * (0.035 + 0.025 * phase)),
      alpha: (1 - phase) * (i % 2 ? 0.51 : 0.43),
    };
  });
}

export function drawRestaurantSmoke(ctx: CanvasRenderingContext2D, stall: Stall): void {
  const alpha = ctx.globalAlpha;
  ctx.fillStyle = '#e9e4d8';
  for (const { x, y, width, alpha: strength } of restaurantSmokeParticles(stall)) {
    ctx.globalAlpha = alpha * strength;
    // Two crossed rectangles look round.
    const [long, short] = [width, width * 0.6];
    ctx.fillRect(x - long / 2, y - short / 2, long, short);
    ctx.fillRect(x - short / 2, y - long / 2, short, long);
  }
  ctx.globalAlpha = alpha;
}

export const WOK_SMOKE: Painter = {
  onBuilding({ ctx, reduced, images }, _building, drawn) {
    if (STALLS.has(drawn.key) && images[drawn.key]) drawRestaurantSmoke(ctx, { ...drawn, reduced });
  },
};
