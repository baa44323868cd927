import { chance } from '../kit/chance.ts';
import { INK, blue, green, mix, red, rgb } from '../kit/color.ts';
import { blit, colorAt, put, raster, type Raster } from '../kit/raster.ts';
import type { Shown, Site } from './site.ts';

/** Views of the city for covers, loading pictures and cards: streets put together from the game's own houses. */

export interface Mood {
  /** Sky from the top down. */
  sky: readonly number[];
  /** Colour that the air adds to everything that doesn't glow. */
  air: number;
  depth: number;
  stars: number;
  moon?: number;
}

export const MOODS = {
  night: {
    sky: [0x0b1026, 0x141a3a, 0x232650, 0x3b3164, 0x5a3d6b],
    air: 0x1d2550,
    depth: 0.42,
    stars: 90,
    moon: 0xf3ead0,
  },
  dusk: { sky: [0x2a2452, 0x53356b, 0x8c4a6c, 0xcf6f5f, 0xf2a65a], air: 0x6a3a5e, depth: 0.24, stars: 14 },
  dawn: { sky: [0x27355f, 0x4c5a86, 0x8d7c98, 0xd79a8c, 0xf4c58f], air: 0x55507a, depth: 0.22, stars: 10 },
  morning: {
    sky: [0x4f8fbd, 0x7fb3cd, 0xb4d3cf, 0xe8dfb9, 0xf6d99a],
    air: 0xcfa47a,
    depth: 0.1,
    stars: 0,
    moon: 0xfff2c4,
  },
  day: { sky: [0x3f86c0, 0x63a3cf, 0x8fc2db, 0xbcdbe2, 0xdfe9dc], air: 0xbfd0d4, depth: 0.04, stars: 0 },
} satisfies Record<string, Mood>;

export type MoodName = keyof typeof MOODS;

/** A sky in bands, with a checkered edge between two colours. */
export function sky(width: number, height: number, { sky: bands, stars, moon }: Mood, horizon = height): Raster {
  const picture = raster(width, height);
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const at = Math.min(0.999, y / horizon) * (bands.length - 1);
      const [band, share] = [Math.floor(at), at % 1];
      const next = share > 0.72 || (share > 0.5 && (x + y) % 2 === 0) || (share > 0.36 && x % 2 === 0 && y % 4 === 0);
      put(picture, x, y, bands[Math.min(bands.length - 1, band + (next ? 1 : 0))]!);
    }
  const random = chance(`stars${width}`);
  for (let i = 0; i < stars; i++)
    put(
      picture,
      Math.floor(random() * width),
      Math.floor(random() * horizon * 0.7),
      random() > 0.7 ? 0xfff4d6 : 0xa9b2d8,
    );
  if (moon) disc(picture, width * 0.78, horizon * 0.24, Math.max(7, width / 46), moon);
  return picture;
}

function disc(to: Raster, cx: number, cy: number, r: number, color: number): void {
  for (let y = -r; y <= r; y++)
    for (let x = -r; x <= r; x++)
      if (x * x + y * y <= r * r)
        put(
          to,
          Math.round(cx + x),
          Math.round(cy + y),
          x * x + y * y > r * r * 0.7 || (x - r * 0.3) ** 2 + (y + r * 0.2) ** 2 < r * r * 0.05
            ? mix(color, 0x9a94b8, 0.25)
            : color,
        );
}

/** Far towers and temple spires, a few windows lit. */
export function skyline(to: Raster, horizon: number, mood: Mood, seed: string, tall = 1): void {
  const random = chance(seed);
  const far = mix(mood.sky.at(-2)!, mood.air, 0.55);
  for (const [layer, tone] of [mix(far, mood.sky.at(-1)!, 0.4), far].entries()) {
    for (let x = -20; x < to.width;) {
      const w = 18 + Math.floor(random() * 34);
      const h = (26 + random() * (layer ? 70 : 120)) * tall;
      const spire = random() > 0.82;
      for (let v = 0; v < h; v++) {
        /** Temple towers become narrower in waves. */
        const half = spire ? (w / 2) * Math.max(0.08, (1 - v / h) ** 0.8 * (1 + 0.16 * Math.sin(v / 3))) : w / 2;
        for (let u = Math.ceil(w / 2 - half); u < w / 2 + half; u++) {
          const lit =
            !spire && u > 2 && u < w - 3 && u % 5 < 2 && v > 4 && v % 7 < 3 && Math.sin(u * 12.9 + v * 4.1 + x) > 0.72;
          put(to, x + u, Math.round(horizon - v), lit ? (mood.stars ? 0xf2b65f : mix(tone, 0xffffff, 0.3)) : tone);
        }
      }
      x += w + Math.floor(random() * 8);
    }
  }
}

export interface Piece {
  shown: Shown;
  /** The north corner of its ground, in tiles. */
  x: number;
  y: number;
  /** Its footprint in tiles, for the drawing order. */
  w: number;
  d: number;
}

export const piece = (site: Site, x: number, y: number): Piece => ({
  shown: site.finish(),
  x,
  y,
  w: site.footprint[0] / 36,
  d: site.footprint[1] / 36,
});

/** A picture that stands on one point, like a person. */
export const standee = (picture: Raster, footX: number, footY: number, x: number, y: number): Piece => ({
  shown: { picture, at: () => [footX, footY] },
  x,
  y,
  w: 0.1,
  d: 0.1,
});

export interface Street {
  width: number;
  height: number;
  /** Where tile (0, 0) lies in the picture. */
  origin: readonly [x: number, y: number];
  mood: Mood;
  /** Texture of a tile: a square picture of four by four tiles. */
  ground(x: number, y: number): Raster | undefined;
  pieces: readonly Piece[];
  lamps: readonly (readonly [x: number, y: number, reach: number])[];
  horizon: number;
  seed: string;
}

/** Lays the ground, lights it around the lamps, and sets the houses on it from back to front. */
export function street({ width, height, origin, mood, ground, pieces, lamps, horizon, seed }: Street): Raster {
  const picture = sky(width, height, mood, horizon);
  skyline(picture, horizon + 14, mood, seed);
  const [ox, oy] = origin;
  for (let sy = Math.max(0, Math.floor(horizon)); sy < height; sy++)
    for (let sx = 0; sx < width; sx++) {
      const [a, b] = [(sx - ox) / 36, (sy - oy) / 18];
      const [x, y] = [(a + b) / 2, (b - a) / 2];
      const texture = ground(Math.floor(x), Math.floor(y));
      if (!texture) continue;
      const wrap = (v: number): number => Math.floor(((((v % 4) + 4) % 4) / 4) * texture.width);
      put(picture, sx, sy, shaded(colorAt(texture, wrap(x), wrap(y)), mood, light(lamps, x, y)));
    }
  for (const { shown, x, y, w, d } of [...pieces].sort(
    (p, q) => p.x + p.y + (p.w + p.d) / 2 - q.x - q.y - (q.w + q.d) / 2,
  )) {
    const [px, py] = shown.at([0, 0, 0]);
    const near = Math.min(1, light(lamps, x + Math.min(1, w), y + Math.min(1, d)) + (w < 0.5 ? 0.25 : 0)) * 0.75;
    blit(
      picture,
      graded(shown.picture, mood, near),
      Math.round(ox + (x - y) * 36 - px),
      Math.round(oy + (x + y) * 18 - py),
    );
  }
  return picture;
}

/** How much of the nearest lamp's light falls on a spot. */
function light(lamps: Street['lamps'], x: number, y: number): number {
  let best = 0;
  for (const [lx, ly, reach] of lamps) {
    const near = Math.max(0, 1 - Math.hypot(x - lx, y - ly) / reach);
    best = Math.max(best, near * near * (3 - 2 * near));
  }
  return best;
}

function shaded(color: number, mood: Mood, lit: number): number {
  const dark = mix(color, mood.air, mood.depth);
  const dim = rgb(
    red(dark) * (1 - mood.depth * 0.8),
    green(dark) * (1 - mood.depth * 0.8),
    blue(dark) * (1 - mood.depth * 0.55),
  );
  return lit ? mix(dim, mix(color, 0xffb45a, 0.4), lit * (0.2 + mood.depth)) : dim;
}

/** Windows, bulbs and signs keep their glow; everything else takes the colour of the air. */
export function graded(from: Raster, mood: Mood, lit = 0): Raster {
  const to = raster(from.width, from.height);
  for (let y = 0; y < from.height; y++)
    for (let x = 0; x < from.width; x++) {
      const i = (y * from.width + x) * 4;
      if (!from.data[i + 3]) continue;
      const color = colorAt(from, x, y);
      const glows = (red(color) > 225 && blue(color) < 190) || (green(color) > 205 && red(color) < 190);
      put(to, x, y, glows || color === INK ? color : shaded(color, mood, lit), from.data[i + 3]);
    }
  return to;
}
