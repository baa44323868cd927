/*
 * Holds the road shapes of some districts and answers whether a point lies on one. Roads are
 * rectangles, or elliptical rings that fill their rectangle. Callers receive shallow copies, so
 * changing a road's fields leaves the table and the passed list as they were.
 */
import { own } from '../kit/own.ts';
import type { MapRoad } from '../types/world.ts';
import { rect } from './footprint.ts';
import type { Box } from './footprint.ts';

const road = (...box: Box): MapRoad => rect(box);

const ring = (inset: number, ...box: Box): MapRoad => ({ ...rect(box), shape: 'ellipse-ring', inset });

// prettier-ignore
const REGIONAL_ROADS: Readonly<Record<string, readonly MapRoad[]>> = {
  bangkhen: [road(0, 12, 58, 4), road(12, 0, 3, 46), road(12, 32, 33, 2), ring(1.5, 16, 17, 26, 13)],
  donmueang: [road(0, 12, 60, 5), road(12, 0, 3, 48), road(13, 18, 34, 17), road(42, 35, 4, 13)],
  rangsit: [road(0, 12, 62, 5), road(0, 32, 62, 3), road(13, 0, 4, 50), road(54, 17, 3, 22)],
  pathumthani: [road(0, 12, 64, 5), road(12, 0, 5, 52), road(12, 31, 45, 3), road(54, 17, 3, 35), road(42, 17, 3, 17)],
  nonthaburi: [road(0, 12, 66, 5), road(12, 0, 4, 54), road(42, 0, 4, 54), road(12, 32, 34, 2), ring(2, 17, 18, 24, 13)],
};

/** A district's roads as they are drawn; one without roads of its own here keeps `original`. */
export const expansionRegionalRoads = (id: string, original: readonly MapRoad[]): MapRoad[] =>
  (own(REGIONAL_ROADS, id) ?? original).map((road) => ({ ...road }));

/** Whether the ground at that point is road. */
export function expansionRoadContains(road: MapRoad, x: number, y: number): boolean {
  // The left and top borders belong to the road, the right and bottom ones do not, so two bars
  // that touch never share a point.
  if (x < road.x || y < road.y || x >= road.x + road.w || y >= road.y + road.h) return false;
  if (road.shape !== 'ellipse-ring') return true;
  const rx = road.w / 2;
  const ry = road.h / 2;
  const dx = x - road.x - rx;
  const dy = y - road.y - ry;
  // An inset of 0 also becomes 1.5; otherwise both ellipses would coincide and leave no band. With
  // a width of 26 the band runs from 11.5 to 13 tiles off the centre along x. The inset must stay
  // below both half-axes.
  const inset = road.inset || 1.5;
  return (dx / rx) ** 2 + (dy / ry) ** 2 <= 1 && (dx / (rx - inset)) ** 2 + (dy / (ry - inset)) ** 2 >= 1;
}
