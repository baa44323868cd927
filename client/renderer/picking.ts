import type { BodyArea, HitArea, HitType } from './surface.ts';

/**
 * The clickable area of a character: all of the body, as its feet alone would be hard to hit on phones. The height is
 * in world pixels.
 */
export function characterHitArea(
  type: HitType,
  id: string,
  x: number,
  footY: number,
  height: number,
  zoom: number,
): BodyArea {
  const visible = height * zoom;
  return {
    type,
    id,
    shape: 'body',
    x,
    top: footY - visible - 8 * zoom,
    bottom: footY + 10 * zoom,
    halfWidth: Math.max(18, visible * 0.27 + 6 * zoom),
  };
}

/** Share of its area's width that a figure fills. */
const FIGURE = 0.45;

/** The topmost area at a point, but of several enemies or players the one who is seen there: their areas are wider. */
export function pickWorldArea(
  areas: readonly HitArea[],
  x: number,
  y: number,
  isIgnored: (id: string) => boolean = () => false,
): HitArea | undefined {
  const hit = areas.filter((area) => covers(area, x, y) && !isIgnored(area.id));
  const top = hit.at(-1);
  const isSeen = (area: HitArea): boolean =>
    area.type === 'target' && area.shape === 'body' && Math.abs(x - area.x) < area.halfWidth * FIGURE;
  return top?.type === 'target' ? (hit.findLast(isSeen) ?? top) : top;
}

const covers = (area: HitArea, x: number, y: number): boolean =>
  area.shape === 'body'
    ? Math.abs(x - area.x) <= area.halfWidth && y >= area.top && y <= area.bottom
    : Math.hypot(x - area.x, y - area.y) <= area.radius;
