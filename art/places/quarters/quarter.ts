import { type Ramp } from '../../kit/color.ts';
import { of } from '../../kit/palette.ts';
import type { Raster } from '../../kit/raster.ts';
import { neglected } from '../derelict.ts';
import { Panel } from '../panel.ts';
import { Site, TILE, write } from '../site.ts';

/**
 * Houses of the western districts. Each stands along the two far sides of its plot, so that people are stopped at its
 * walls, and is open towards the viewer; the yard in front is painted onto the ground.
 */

export interface Quarter {
  /** Tiles of the plot. */
  plot: readonly [across: number, down: number];
  /** The plot of each look, if they differ in size. */
  plots?: readonly (readonly [across: number, down: number])[];
  /** World pixels from the middle of the plot to the top of the picture. */
  height: number;
  /** `looks` is the number of variants, each with its own picture, for districts with several such houses. */
  build: (site: Site, look: number) => void;
  looks?: number;
}

export function siteOf({ plot, plots, height, build }: Quarter, look = 0): Site {
  const [across, down] = plots?.[look] ?? plot;
  const site = new Site(across * TILE, down * TILE, height);
  build(site, look);
  return site;
}

export const drawQuarter = (quarter: Quarter, look = 0): Raster => siteOf(quarter, look).farHalf(quarter.height);

const COLUMNS = 24;

/** The picture's height in each 24th of its width, from 0 to 1, without thin poles. */
export function skyline({ width, height, data }: Raster): number[] {
  const wide = width / COLUMNS;
  return Array.from({ length: COLUMNS }, (_, i) => {
    const [left, right] = [Math.floor(i * wide), Math.floor((i + 1) * wide)];
    for (let y = 0; y < height; y++) {
      let solid = 0;
      for (let x = left; x < right; x++) if (data[(y * width + x) * 4 + 3]) solid++;
      if (solid > wide / 2) return Math.round((1 - y / height) * 100) / 100;
    }
    return 0;
  });
}

/** Two wings: one along the far right side, from the northern corner to the right, and one along the far left side. */
interface Wings {
  /** How deep the wings are, and how far they reach along their sides. */
  depth: readonly [right: number, left: number];
  reach: readonly [right: number, left: number];
  height: readonly [right: number, left: number];
  walls: readonly [right: Panel, left: Panel];
  ends: readonly [right: Ramp, left: Ramp];
  roof?: Ramp;
}

/** Two wings that meet in the northern corner. Their panels are the walls that look into the yard. */
export function wings(site: Site, { depth, reach, height, walls, ends, roof = of.slate }: Wings): void {
  const [deep, thick] = depth;
  const top = (w: number, d: number): Panel => neglected(w, d, roof, deep + w);
  site.box(0, 0, 0, reach[0], deep, height[0], { left: walls[0], right: ends[0], top: top(reach[0], deep) });
  site.box(0, deep, 0, thick, reach[1] - deep, height[1], {
    right: walls[1],
    left: ends[1],
    top: top(thick, reach[1] - deep),
  });
}

/** The raised rim of a flat roof. */
export function rim(site: Site, x: number, y: number, z: number, w: number, d: number, tone: Ramp, high = 6): void {
  site.box(x, y + d - 3, z, w, 3, high, tone);
  site.box(x + w - 3, y, z, 3, d, high, tone);
  site.box(x, y, z, w, 2, high, tone);
  site.box(x, y, z, 2, d, high, tone);
}

/** Low walls at the ends of the wings, so that the plot is closed from corner to corner. */
export function tips(site: Site, rightFrom: number, leftFrom: number, high: number, tone: Ramp): void {
  const [across, down] = site.footprint;
  const line = (across + down) / 2 - 4;
  site.box(rightFrom, 0, 0, Math.min(across, line) - rightFrom, 3, high, tone);
  site.box(0, leftFrom, 0, 3, Math.min(down, line) - leftFrom, high, tone);
}

export const banner = (text: string, w: number, h: number): Panel => {
  const cloth = new Panel(w, h, of.paper);
  for (let u = 0; u < w; u += 9) cloth.shade(u, 0, 2, h, -1);
  write(cloth, text, 0, 0, w, h, of.brick);
  return cloth;
};
