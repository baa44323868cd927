import { trimOldest } from '../../kit/loading/oldest.ts';
import type { Camera, Point } from '../surface.ts';

/** Circles on the ground, and whether a point is visible. */

const SIDES = 64;
const MOST_OUTLINES = 32;
const EDGE = 4;

const outlines = new Map<number, readonly Point[]>();

/** Points of a circle, in tiles relative to its centre. */
export function rangePoints(radius: number): readonly Point[] {
  let points = outlines.get(radius);
  if (!points) {
    points = Array.from({ length: SIDES + 1 }, (_, i) => {
      const angle = (i * 2 * Math.PI) / SIDES;
      return { x: Math.cos(angle) * radius, y: Math.sin(angle) * radius };
    });
    outlines.set(radius, points);
    trimOldest(outlines, MOST_OUTLINES);
  }
  return points;
}

/** Shared by all calls, as each outline is drawn before the next one is computed. */
const projected: Point[] = Array.from({ length: SIDES + 1 }, () => ({ x: 0, y: 0 }));

/** A circle's outline on screen, or nothing if it isn't visible. The result is overwritten by the next call. */
export function projectedRange(
  project: Camera['project'],
  { x, y }: Point,
  offsets: readonly Point[],
  width?: number,
  height?: number,
): readonly Point[] | undefined {
  let [left, right, top, bottom] = [Infinity, -Infinity, Infinity, -Infinity];
  offsets.forEach((offset, i) => {
    const p = project(x + offset.x, y + offset.y, projected[i]);
    projected[i] = p;
    left = Math.min(left, p.x);
    right = Math.max(right, p.x);
    top = Math.min(top, p.y);
    bottom = Math.max(bottom, p.y);
  });
  const outside = right < -EDGE || left > width! + EDGE || bottom < -EDGE || top > height! + EDGE;
  return Number.isFinite(width) && Number.isFinite(height) && outside ? undefined : projected;
}

const screen: Point = { x: 0, y: 0 };

/** Whether an effect at a tile point may be seen. */
export function effectVisible(
  { width, height, zoom = 1, project }: Partial<Pick<Camera, 'width' | 'height' | 'zoom'>> & Pick<Camera, 'project'>,
  x: number,
  y: number,
  padding = 256,
): boolean {
  if (!Number.isFinite(width) || !Number.isFinite(height)) return true;
  const p = project(x, y, screen);
  const margin = padding * Math.max(1, zoom);
  return p.x >= -margin && p.x <= width! + margin && p.y >= -margin && p.y <= height! + margin;
}
