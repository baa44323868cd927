/*
 * Builds the block from three filled outlines: the two walls that face the viewer and the roof.
 * Each corner is projected on the ground first and then lifted straight up the screen by the
 * height times `zoom`.
 */
import type { MapBuilding } from '../../../shared/types/world.ts';
import type { Stage } from '../surface.ts';

const ROOF = '#6d6a78';
const WEST = '#565465';
const SOUTH = '#434253';
const LINE = '#1b1c2a';

/** Draws a building without a picture as a block, so that players see what blocks the way. */
export function drawPlainBuilding(stage: Stage, { x, y, w, h }: MapBuilding, height: number, opacity: number): void {
  const { ctx, zoom, project } = stage;
  const corner = (dx: number, dy: number, up: number): [number, number] => {
    const p = project(x + dx, y + dy);
    return [p.x, p.y - up * zoom];
  };
  // The first `lineTo` on an empty path only sets the starting point, so no `moveTo` is needed.
  const face = (colour: string, ...points: [number, number][]): void => {
    ctx.beginPath();
    for (const point of points) ctx.lineTo(...point);
    ctx.closePath();
    ctx.fillStyle = colour;
    ctx.fill();
    ctx.stroke();
  };
  ctx.save();
  // Multiplied, so that a fade set by the caller stays in effect.
  ctx.globalAlpha *= opacity;
  ctx.strokeStyle = LINE;
  ctx.lineWidth = 1;
  face(WEST, corner(0, h, 0), corner(w, h, 0), corner(w, h, height), corner(0, h, height));
  face(SOUTH, corner(w, h, 0), corner(w, 0, 0), corner(w, 0, height), corner(w, h, height));
  face(ROOF, corner(0, 0, height), corner(w, 0, height), corner(w, h, height), corner(0, h, height));
  ctx.restore();
}
