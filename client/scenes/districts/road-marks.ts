import type { MapRecord, MapRoad } from '../../../shared/types/world.ts';
import { holds } from '../../../shared/districts/footprint.ts';
import type { Painter } from '../../renderer/painters.ts';

/** Worn road markings: lanes, edges, and zebra crossings where roads meet. */

/** Maps whose roads have no markings. */
const UNPAINTED = new Set(['shelter', 'market', 'canal77', 'flowerGarden', 'bangkoknoi']);

const LANE = '#e3c56c8c';
const EDGE = '#e6e6dc3c';
const ZEBRA = '#eeeee678';

const isPainted = ({ id, indoor, floor, dungeon }: MapRecord): boolean =>
  !(indoor || floor || dungeon || UNPAINTED.has(id));

/** Whether a road area is a street; square ones are yards. */
const isStreet = ({ shape, w, h }: MapRoad): boolean =>
  !shape && Math.min(w, h) >= 3 && Math.max(w, h) >= 3 * Math.min(w, h);

type Brush = CanvasRenderingContext2D;

/** Fills part of a tile with its upper corner at (x, y), in fractions along and across the road. */
type Stroke = (colour: string, along: number, across: number, length: number, width: number) => void;

const strokeOn =
  (ctx: Brush, x: number, y: number, alongX: boolean): Stroke =>
  (colour, along, across, length, width) => {
    ctx.beginPath();
    for (const [u, v] of [
      [along, across],
      [along + length, across],
      [along + length, across + width],
      [along, across + width],
    ] as const) {
      const [a, b] = alongX ? [u, v] : [v, u];
      ctx.lineTo(x + (a - b) * 36, y + (a + b) * 18);
    }
    ctx.fillStyle = colour;
    ctx.fill();
  };

export const ROAD_MARKS: Painter = {
  tile({ world }, ctx, x, y, sx, sy) {
    if (!isPainted(world)) return;
    const roadsAt = (px: number, py: number): MapRoad[] =>
      world.roads.filter((road) => !road.shape && holds(road, px, py));
    const [road, crossing] = roadsAt(x, y);
    if (!road || crossing || !isStreet(road)) return;
    const alongX = road.w > road.h;
    const width = alongX ? road.h : road.w;
    const row = alongX ? y - road.y : x - road.x;
    const stroke = strokeOn(ctx, sx, sy - 18, alongX);
    const meets = [-1, 1].some((step) => roadsAt(x + (alongX ? step : 0), y + (alongX ? 0 : step)).length > 1);
    if (meets) for (const across of [0.08, 0.41, 0.74]) stroke(ZEBRA, 0.15, across, 0.7, 0.18);
    // Some dashes are missing.
    else if (row === Math.floor(width / 2) && (x * 7 + y * 5) % 9)
      stroke(LANE, 0.2, width % 2 ? 0.47 : -0.03, 0.55, 0.06);
    if (row === 0) stroke(EDGE, 0, 0.08, 1, 0.05);
    if (row === width - 1) stroke(EDGE, 0, 0.87, 1, 0.05);
  },
};
