import { chance } from '../kit/chance.ts';
import { colorAt, put, raster, type Raster } from '../kit/raster.ts';
import { of } from '../kit/palette.ts';
import { glow, type Ramp } from '../kit/color.ts';
import { earth, mark, water } from './ground.ts';
import { bush } from './fittings.ts';
import { Panel } from './panel.ts';
import { Site } from './site.ts';

/** Ground that lies open in the town: the training yard and the pond. */

interface Slot {
  x: number;
  y: number;
}

const CELL = 36;

/** The yard from above: sand, mats on the places, a worn running line. */
function yardFloor(w: number, h: number, slots: readonly Slot[]): Raster {
  const floor = earth(512, 'yard', [0x7c6a4c, 0x8d7a58, 0x9d8b67], 0.02);
  const frame = (x: number, y: number, a: number, b: number, color: number): void => {
    mark(floor, x, y, a, 3, color, 0.12);
    mark(floor, x, y + b - 3, a, 3, color, 0.12);
    mark(floor, x, y, 3, b, color, 0.12);
    mark(floor, x + a - 3, y, 3, b, color, 0.12);
  };
  frame(7, 7, w * CELL - 14, h * CELL - 14, 0xe6dcc0);
  slots.forEach(({ x, y }, i) => {
    const [left, top] = [Math.round(x * CELL) - 24, Math.round(y * CELL) - 15];
    mark(floor, left, top, 48, 30, i % 2 ? 0x2f7d6b : 0x33619c, 0);
    frame(left, top, 48, 30, i % 2 ? 0x4ba68f : 0x5a8ac4);
  });
  return floor;
}

/** The yard's picture. Its diamond is higher than in the game, which compresses the picture. */
export function trainingYard(w: number, h: number, slots: readonly Slot[]): Raster {
  const floor = yardFloor(w, h, slots);
  const picture = raster(512, 512);
  for (let y = 60; y < 444; y++)
    for (let x = 12; x < 500; x++) {
      const [across, down] = [(x - 256) / 240, (y - 64) / 188];
      const [u, v] = [(across + down) / 2, (down - across) / 2];
      if (u < 0 || v < 0 || u >= 1 || v >= 1) continue;
      put(picture, x, y, colorAt(floor, Math.floor(u * w * CELL), Math.floor(v * h * CELL)));
    }
  return picture;
}

/** Turns a flat picture into a panel of the given size, repeating it as needed. */
export function panelOf(picture: Raster, width: number, height: number): Panel {
  const ramps = new Map<number, Ramp>();
  const panel = new Panel(width, height, of.sand);
  for (let v = 0; v < height; v++)
    for (let u = 0; u < width; u++) {
      const color = colorAt(picture, u % picture.width, v % picture.height);
      if (!ramps.has(color)) ramps.set(color, glow(color));
      panel.dot(u, v, ramps.get(color));
    }
  return panel;
}

/** A tile of the pond is half as large as the game's. */
export const POND_TILE = 18;

/** The pond with its bank, a pier and lotus leaves; `w` and `d` in tiles. */
export function pond(w: number, d: number): Site {
  const [a, b] = [w * POND_TILE, d * POND_TILE];
  const site = new Site(a, b, 34, 12);
  site.box(0, 0, -2, a, b, 3, {
    top: panelOf(earth(256, 'bank', [0x55603f, 0x646f49, 0x747f57], 0.03), a, b),
    left: of.umber,
    right: of.umber,
  });
  const pool = panelOf(water(256, 'pond', [0x1f5a68, 0x2a6c78, 0x377f88], 0x9fd0c4), a - 28, b - 28);
  site.box(14, 14, -1, a - 28, b - 28, 2.4, { top: pool });
  const random = chance('stones');
  const edge = (x: number, y: number): void =>
    site.ball([x, y, 1], 3 + random() * 2.4, random() > 0.4 ? of.concrete : of.slate, 2.6);
  for (let x = 12; x < a - 10; x += 9) {
    edge(x, 12 + random() * 2);
    if (x < a * 0.3 || x > a * 0.62) edge(x, b - 12 + random() * 2);
  }
  for (let y = 12; y < b - 10; y += 9) {
    edge(12 + random() * 2, y);
    edge(a - 12 + random() * 2, y);
  }
  for (const [x, y, r] of [
    [40, 46, 8],
    [56, 38, 6],
    [a - 52, 40, 8],
    [a - 40, 56, 6],
    [34, b - 52, 7],
  ] as const) {
    site.drum(x, y, 1.4, r, 1.2, of.moss, of.leaf);
    if (r > 7) site.ball([x + 2, y + 2, 5], 3, of.rose, 3.4);
  }
  const pier = new Panel(Math.round(a * 0.3), 44, of.wood);
  for (let u = 0; u < pier.width; u += 5) pier.shade(u, 0, 1, 44, -1);
  for (const x of [a * 0.34, a * 0.58]) site.pole([x, b - 44, -2], [x, b - 44, 9], 2, of.umber);
  site.box(a * 0.32, b - 48, 4, a * 0.3, 44, 2.4, { top: pier, left: of.umber, right: of.umber });
  for (const [x, y] of [
    [16, 20],
    [a - 20, 18],
    [18, b - 22],
    [a - 22, b - 24],
  ] as const) {
    bush(site, x, y, 6, of.moss);
    for (const k of [-4, 0, 4]) site.pole([x + k, y + 6, 0], [x + k * 1.3, y + 6, 18 + (k & 3)], 0.7, of.leaf);
  }
  return site;
}
