/*
 * Decorates the tiles of canal and flower market maps with small rectangles. Water gets lilies,
 * roads get pebbles, other open ground gets grass, and a stone edge is drawn where water and land
 * meet along y. All marks of a tile come from one generator seeded by its coordinates, so
 * repainting a tile gives the same picture.
 */
import { expansionRoadContains } from '../../../shared/districts/expansion-road-shapes.ts';
import { holds } from '../../../shared/districts/footprint.ts';
import type { MapRecord } from '../../../shared/types/world.ts';
import type { Painter } from '../../renderer/painters.ts';

/** Draws plants, paths and stones in the canal quarter. */

type Brush = CanvasRenderingContext2D;

/** Pseudo-random numbers from 0 to 1 that depend only on the tile. */
function scatter(x: number, y: number): () => number {
  // The 17 keeps tile 0, 0 from a seed of 0, which would stay 0 for good. Products stay below
  // about 1.04e14, well within exact integers.
  let seed = (x * 7919 + y * 104_729 + 17) % 2_147_483_647;
  return () => (seed = (seed * 48_271) % 2_147_483_647) / 2_147_483_647;
}

/** A random point well inside a tile's diamond. */
function spot(next: () => number, x: number, y: number): [x: number, y: number] {
  // Both offsets stay within 0.4 of the centre, so a point is at most 28.8 pixels aside and 14.4
  // up or down before rounding.
  const [u, v] = [next() * 0.8 - 0.4, next() * 0.8 - 0.4];
  return [Math.round(x + (u - v) * 36), Math.round(y + (u + v) * 18)];
}

function speck(ctx: Brush, colour: string, x: number, y: number, width: number, height: number): void {
  ctx.fillStyle = colour;
  ctx.fillRect(x, y, width, height);
}

const BLOSSOMS = ['#d8b76f', '#cc8e9f', '#d9d3bb'];

function drawGrass(ctx: Brush, next: () => number, sx: number, sy: number): void {
  // The spread calls spot before the width is drawn, so each mark uses three numbers in a fixed
  // order. An extra call to next anywhere changes all later marks of the tile.
  for (let i = 0; i < 4; i++) speck(ctx, '#3b4839', ...spot(next, sx, sy), 8 + Math.round(next() * 8), 2);
  for (let i = 0; i < 3; i++) {
    const [x, y] = spot(next, sx, sy);
    speck(ctx, '#33432f', x - 3, y, 7, 1);
    speck(ctx, '#5c7349', x - 2, y - 4, 1, 4);
    speck(ctx, '#6f8a55', x, y - 6, 1, 6);
    speck(ctx, '#5c7349', x + 2, y - 3, 1, 3);
    if (next() < 0.16) speck(ctx, BLOSSOMS[Math.floor(next() * BLOSSOMS.length)]!, x - 1, y - 8, 3, 2);
  }
}

/** Trodden earth with pebbles. */
function drawPath(ctx: Brush, next: () => number, sx: number, sy: number): void {
  for (let i = 0; i < 3; i++) speck(ctx, '#5b5647', ...spot(next, sx, sy), 10 + Math.round(next() * 10), 2);
  for (let i = 0; i < 4; i++) {
    const [x, y] = spot(next, sx, sy);
    speck(ctx, '#4f4a3d', x, y + 1, 3, 1);
    speck(ctx, '#8a836c', x, y, 2, 1);
  }
}

function drawLilies(ctx: Brush, next: () => number, sx: number, sy: number): void {
  // Leaves about seven water tiles in ten empty.
  if (next() > 0.3) return;
  for (let i = 0; i < 3; i++) {
    const [x, y] = spot(next, sx, sy);
    speck(ctx, '#3f7350', x - 4, y - 1, 9, 3);
    speck(ctx, '#5f9563', x - 3, y - 1, 6, 1);
    if (i === 0) speck(ctx, '#d99aab', x - 1, y - 3, 3, 2);
  }
}

/** A stone edge along the far side of a tile, `height` pixels high. */
function drawQuay(ctx: Brush, sx: number, sy: number, height: number, colour: string): void {
  ctx.beginPath();
  // The point sx, sy is the tile's centre; the edge runs from its top corner to its right one, the
  // side shared with the tile at y - 1.
  ctx.moveTo(sx, sy - 18);
  ctx.lineTo(sx + 36, sy);
  ctx.lineTo(sx + 36, sy + height);
  ctx.lineTo(sx, sy - 18 + height);
  ctx.closePath();
  ctx.fillStyle = colour;
  ctx.fill();
}

const isGreen = ({ canal77, flowerMarket, fight77Renovation }: MapRecord): unknown =>
  (canal77 || flowerMarket) && !fight77Renovation;

export const CANAL_VERGES: Painter = {
  tile({ world }, ctx, x, y, sx, sy) {
    if (!isGreen(world)) return;
    const { water, bridges, gardenHedges, flowerBeds, roads } = world;
    // Water under a bridge counts as land here, so it gets neither lilies nor a water-side edge.
    const isWater = (tileY: number): boolean =>
      !!water && holds(water, x, tileY) && !bridges?.some((bridge) => holds(bridge, x, tileY));
    const next = scatter(x, y);
    if (isWater(y)) {
      if (!isWater(y - 1)) {
        // The tall dark face comes first, then the light rim over its upper 2 pixels.
        drawQuay(ctx, sx, sy, 8, '#57604f');
        drawQuay(ctx, sx, sy, 2, '#8b8a72');
      }
      return drawLilies(ctx, next, sx, sy);
    }
    // Hedges, beds and bridges stay bare, and get no stone edge either.
    if ([gardenHedges, flowerBeds, bridges].some((areas) => areas?.some((area) => holds(area, x, y)))) return;
    const road = roads.some((area) => expansionRoadContains(area, x + 0.5, y + 0.5));
    (road ? drawPath : drawGrass)(ctx, next, sx, sy);
    // Drawn last, so that grass or pebbles don't cover the edge of land whose neighbour at y - 1
    // is water.
    if (isWater(y - 1)) drawQuay(ctx, sx, sy, 4, '#8b8a72');
  },
};
