/*
 * Makes small flat marks, many of them through functions that take the look first and then a seed
 * for one shape. Area marks colour single points of the ground through decal or blot, where a low
 * level means the rim; loose things go through grains(), which paints rectangles on its own raster
 * in picture pixels. several() turns a seeded function into numbered entries that draw when
 * called. Random values come from sequences, so an extra or skipped call changes what is drawn
 * after it.
 */
import { chance } from '../kit/chance.ts';
import { mix, type Ramp } from '../kit/color.ts';
import { of } from '../kit/palette.ts';
import { put, raster, type Raster } from '../kit/raster.ts';
import { field, type Tones } from '../places/ground.ts';
import { blot, decal, type GroundMark, type Ink, type Marks } from './mark.ts';

/** Litter and stains of an abandoned city. All of them are flat and inconspicuous. */

/** The same thing in several shapes: `name-1`, `name-2` and so on. */
export const several = (name: string, count: number, draw: (seed: string) => GroundMark): Marks =>
  Object.fromEntries(
    Array.from({ length: count }, (_, i) => [`${name}-${i + 1}`, () => draw(`${name}${i + 1}`)] as const),
  );

/** A broad spot of another ground, so that a floor looks less repetitive. */
export const patch =
  (size: number, [dark, mid, light]: Tones, alpha: number) =>
  (seed: string): GroundMark => {
    const grain = field(size, 31, `${seed}grain`);
    const random = chance(`${seed}edge`);
    // Thins the rim: a point at level 0.08 stays with a chance of 0.4, one at 0.15 with 0.75.
    return blot(size, seed, (level, u, v) => {
      // The rim is broken up into single grains.
      if (level < 0.16 && random() > level * 5) return undefined;
      const tone = grain(u, v);
      return [tone < 0.38 ? dark : tone > 0.66 ? light : mid, alpha];
    });
  };

/** Still water: a dark rim, sky colours in the middle, and short horizontal glints. */
export const puddle =
  (size: number, deep = 0x27343f, sky = 0x8aa3ad, alpha = 185) =>
  (seed: string): GroundMark => {
    const random = chance(`${seed}glint`);
    // Each glint is a row, a sideways position and a half-length. Points with equal u + v lie on
    // one horizontal line of the screen, which is why the row is compared with that sum.
    const glints = Array.from(
      { length: 4 },
      () => [(0.7 + random() * 0.6) * size, (random() - 0.5) * size * 0.5, 4 + random() * 9] as const,
    );
    return blot(size, seed, (level, u, v) => {
      if (level < 0.1) return [mix(deep, 0, 0.4), alpha * 0.45];
      if (glints.some(([row, at, long]) => Math.abs(u + v - row) < 1.1 && Math.abs((u - v) / 2 - at) < long))
        return [mix(deep, sky, 0.62), alpha];
      return [level > 0.42 ? mix(deep, sky, 0.16) : deep, alpha];
    });
  };

/** Spilt powder: single grains, denser in the middle. */
export const powder =
  (size: number, tones: readonly number[]) =>
  (seed: string): GroundMark => {
    const random = chance(`${seed}grain`);
    const swath = field(size, 9, `${seed}swath`);
    // The chance of a grain is the level plus a streak term. At level 0.5 it is 0.55 where the
    // swath is 0.55, but only 0.15 where the swath is 0.3. Scaling u down and v up stretches the
    // streaks along u.
    return blot(size, seed, (level, u, v) =>
      random() < level * 1.1 + (swath(u * 0.4, v * 2) - 0.55) * 1.6
        ? [tones[Math.floor(random() * tones.length)]!, 190]
        : undefined,
    );
  };

/**
 * A flat spot in one colour; points below level 0.25 get 55% of the alpha, 66 with the default,
 * for a softer edge.
 */
export const stain =
  (size: number, color: number, alpha = 120) =>
  (seed: string): GroundMark =>
    blot(size, seed, (level) => [color, level < 0.25 ? alpha * 0.55 : alpha]);

/** Oil with shimmering colours where it is thick. */
export const oil =
  (size: number) =>
  (seed: string): GroundMark =>
    blot(size, seed, (level, u, v) => {
      if (level < 0.22) return [0x14161f, 90];
      // Cuts the level into bands that repeat every 6 / 13, and the sine makes them waver. Level
      // 0.35 with a sine of 0 gives 4.55, hence band 4 and the teal tone.
      const sheen = Math.floor((level * 13 + Math.sin((u + v) / 9)) % 6);
      return sheen === 2 ? [0x4a3f63, 190] : sheen === 4 ? [0x2d5058, 190] : [0x171922, 185];
    });

/** A mark that is drawn in pixels of the picture instead of units of the ground. */
export function grains(
  width: number,
  height: number,
  seed: string,
  draw: (dot: Dot, next: () => number) => void,
): GroundMark {
  const picture = raster(width, height);
  const dot: Dot = (x, y, w, h, color, alpha = 255) => {
    for (let row = 0; row < h; row++)
      for (let column = 0; column < w; column++)
        put(picture, Math.round(x) + column, Math.round(y) + row, color, alpha);
  };
  draw(dot, chance(seed));
  // The centre of the picture is the anchor, and the zero size means that the mark covers no
  // tiles.
  return { picture, pivot: [Math.round(width / 2), Math.round(height / 2)], size: [0, 0], lies: true };
}
export type Dot = (x: number, y: number, w: number, h: number, color: number, alpha?: number) => void;

/** A random point in an oval, more likely near its middle. */
const spot = (width: number, height: number, next: () => number): [x: number, y: number] => {
  const [turn, away] = [next() * Math.PI * 2, next() * 0.92];
  // The offset is at most 0.92 / 2.2 = 0.42 of a side, so a spot stays about 8% clear of the
  // edges. With a width of 74, x lies between about 6 and 68.
  return [width / 2 + (Math.cos(turn) * away * width) / 2.2, height / 2 + (Math.sin(turn) * away * height) / 2.2];
};

export const leaves =
  (tones: readonly number[], count = 26, width = 74) =>
  (seed: string): GroundMark =>
    grains(width, width / 2, seed, (dot, next) => {
      for (let i = 0; i < count; i++) {
        const [x, y] = spot(width, width / 2, next);
        const tone = tones[Math.floor(next() * tones.length)]!;
        dot(x, y + 1, 3, 1, 0x10141c, 90);
        dot(x, y, 2 + Math.floor(next() * 2), 1, tone);
        if (next() > 0.5) dot(x + 1, y - 1, 1, 1, mix(tone, 0xffffff, 0.15));
      }
    });

export const tufts =
  (tones: readonly number[], count = 7, width = 56, blooms: readonly number[] = []) =>
  (seed: string): GroundMark =>
    grains(width, width / 2 + 8, seed, (dot, next) => {
      // Sorted by y so that tufts lower in the picture are painted later, over those behind them.
      // The spots use 8 rows less than the picture, since the foot is placed 8 below the spot.
      const spots = Array.from({ length: count }, () => spot(width, width / 2, next)).sort((a, b) => a[1] - b[1]);
      for (const [x, y] of spots) {
        const foot = y + 8;
        dot(x - 4, foot, 9, 1, 0x10141c, 80);
        for (const [lean, tall] of [
          [-3, 4],
          [-1, 7],
          [1, 6],
          [3, 3],
        ] as const) {
          const tone = tones[Math.floor(next() * tones.length)]!;
          for (let k = 0; k < tall; k++)
            dot(x + lean + Math.round((lean * k) / 8), foot - k, 1, 1, k > tall - 3 ? mix(tone, 0xd8e0a0, 0.16) : tone);
        }
        // The length is checked first: without blooms no random value is used up, and no colour is
        // looked up in the empty list.
        if (blooms.length && next() > 0.6) dot(x, foot - 8, 2, 2, blooms[Math.floor(next() * blooms.length)]!);
      }
    });

/** Sheets of paper, bags and tins. */
export const rubbish =
  (tones: readonly number[], count = 9, width = 66) =>
  (seed: string): GroundMark =>
    grains(width, width / 2, seed, (dot, next) => {
      for (let i = 0; i < count; i++) {
        const [x, y] = spot(width, width / 2, next);
        const tone = tones[Math.floor(next() * tones.length)]!;
        // Widths run from 3 to 6, so the highlight, 2 shorter, keeps at least one pixel.
        const wide = 3 + Math.floor(next() * 4);
        dot(x, y + 2, wide + 1, 1, 0x10141c, 110);
        dot(x, y, wide, 2, tone);
        dot(x + 1, y, wide - 2, 1, mix(tone, 0xffffff, 0.2));
        if (next() > 0.6) dot(x + wide - 1, y + 1, 1, 1, mix(tone, 0, 0.4));
      }
    });

export const stones =
  (tones: readonly Ramp[] = [of.concrete, of.slate], count = 9, width = 60) =>
  (seed: string): GroundMark =>
    grains(width, width / 2, seed, (dot, next) => {
      for (let i = 0; i < count; i++) {
        const [x, y] = spot(width, width / 2, next);
        const tone = tones[Math.floor(next() * tones.length)]!;
        const wide = 2 + Math.floor(next() * 5);
        dot(x, y + 2, wide + 1, 1, 0x10141c, 130);
        dot(x, y, wide, 2, tone[2]);
        dot(x, y, wide - 1, 1, tone[3]);
        dot(x + wide - 1, y + 1, 1, 1, tone[1]);
      }
    });

/** A crack that forks through the paving. */
export const crack =
  (color: number, length = 70, alpha = 170) =>
  (seed: string): GroundMark =>
    grains(110, 56, seed, (dot, next) => {
      const run = (x: number, y: number, turn: number, steps: number): void => {
        for (let i = 0; i < steps; i++) {
          dot(x, y, 2, 1, color, alpha);
          dot(x, y + 1, 1, 1, 0xffffff, 16);
          turn += (next() - 0.5) * 0.9;
          [x, y] = [x + Math.cos(turn) * 1.4, y + Math.sin(turn) * 0.7];
          // Forks get fewer than 24 steps and the test needs more, so a fork never forks again and
          // the recursion stays one level deep.
          if (steps > 24 && next() > 0.95) run(x, y, turn + (next() > 0.5 ? 1 : -1), 12 + next() * 12);
        }
      };
      run(20 + next() * 20, 12 + next() * 20, next() * 0.9 - 0.3, length);
    });

/** Tracks of two wheels, along x and along y. */
export function tracks(color: number, alpha: number, length = 144): Marks {
  // One rule serves both directions: the two functions pick which coordinate runs along the track
  // and which across.
  const ink =
    (along: (u: number, v: number) => number, across: (u: number, v: number) => number) =>
    (u: number, v: number): Ink => {
      const [a, b] = [along(u, v), across(u, v)];
      const fade = Math.min(1, a / 30, (length - a) / 30);
      // Of the 34 units across, 0 to 7 and 26 to 33 are wheels, as the remainder starts again at
      // 26.
      const wheel = b % 26;
      if (wheel > 7 || fade <= 0) return undefined;
      return [color, (Math.floor(a / 3) % 2 ? alpha : alpha * 0.55) * fade];
    };
  return {
    'tracks-x': () =>
      decal(
        length,
        34,
        ink(
          (u) => u,
          (_, v) => v,
        ),
      ),
    'tracks-y': () =>
      decal(
        34,
        length,
        ink(
          (_, v) => v,
          (u) => u,
        ),
      ),
  };
}

/** One tile of floor, with its joints. */
export const slab =
  ([dark, mid, light]: Tones, joint: number, cells = 2, alpha = 255) =>
  (seed: string): GroundMark => {
    const random = chance(seed);
    const grain = field(36, 7, seed);
    const stones = Array.from({ length: cells * cells }, () => random());
    // Slightly larger than a tile, so that neighbours have no gap between them.
    return decal(37, 37, (u, v) => {
      const size = 36 / cells;
      const [a, b] = [u % size, v % size];
      // With the default of two cells, joints lie at 0, 18 and 36. The last is the extra unit
      // beyond the tile, where the next tile has its own joint.
      if (a < 1 || b < 1) return [joint, alpha];
      const stone =
        stones[Math.min(cells - 1, Math.floor(v / size)) * cells + Math.min(cells - 1, Math.floor(u / size))]!;
      const tone = stone < 0.25 ? dark : stone > 0.8 ? light : mid;
      return [grain(u, v) > 0.72 ? mix(tone, dark, 0.4) : a < 2 || b < 2 ? mix(tone, light, 0.4) : tone, alpha];
    });
  };

/** One tile of bare ground. */
export const soil =
  ([dark, mid, light]: Tones, alpha = 255, specks: readonly number[] = []) =>
  (seed: string): GroundMark => {
    // The coarse pattern has a fixed seed, so every variant shares its large shapes, and only the
    // fine pattern and the specks differ from seed to seed.
    const broad = field(36, 3, 'one ground');
    const fine = field(36, 11, seed);
    const random = chance(seed);
    return decal(37, 37, (u, v) => {
      if (specks.length && random() > 0.965) return [specks[Math.floor(random() * specks.length)]!, alpha];
      const level = broad(u, v) * 0.4 + fine(u, v) * 0.6;
      return [level < 0.42 ? dark : level > 0.62 ? light : mid, alpha];
    });
  };

export type { Raster };

/** Traces of a fire: soot in the middle, pale ash around it. */
export const scorch =
  (size: number) =>
  (seed: string): GroundMark => {
    const random = chance(`${seed}ash`);
    return blot(size, seed, (level) => {
      if (level < 0.14) return random() < level * 5 ? [0x8b8880, 90] : undefined;
      return random() < 0.04 ? [0x9a958a, 130] : [0x14141a, level < 0.3 ? 95 : 150];
    });
  };

/** A strip of warning tape. */
export const tape = (seed: string): GroundMark =>
  grains(128, 44, seed, (dot, next) => {
    let [x, y, turn] = [6, 12 + next() * 18, next() - 0.4];
    // x grows by 1.5 whatever the bend, so the loop ends after 78 steps.
    for (let i = 0; x < 122; i++) {
      dot(x, y + 2, 2, 1, 0x10141c, 100);
      dot(x, y, 2, 2, Math.floor(i / 5) % 2 ? 0x2a2a30 : 0xb89a3c, 235);
      // The second term pulls the strip back to the middle row, 22, and the limit of 0.8 below
      // keeps it from climbing too steeply.
      turn += (next() - 0.5) * 0.5 - (y - 22) * 0.004;
      [x, y] = [x + 1.5, y + Math.max(-0.8, Math.min(0.8, turn))];
    }
  });

/** Clothes and bags that people dropped. */
export const belongings = (seed: string): GroundMark =>
  grains(64, 34, seed, (dot, next) => {
    const tones = [0x7a4b48, 0x4d6178, 0x8a7d5a, 0x5c6b52, 0x8f8b84];
    for (let i = 0; i < 5; i++) {
      // The smaller oval leaves room on the right: x ends near 51, and the widest piece with its
      // shadow takes 12 of the 64 pixels.
      const [x, y] = spot(56, 26, next);
      const tone = tones[Math.floor(next() * tones.length)]!;
      const wide = 5 + Math.floor(next() * 7);
      dot(x, y + 3, wide + 1, 1, 0x10141c, 120);
      dot(x, y, wide, 3, tone);
      dot(x + 1, y - 1, wide - 3, 1, mix(tone, 0xffffff, 0.14));
      dot(x + Math.floor(wide / 2), y, 1, 3, mix(tone, 0, 0.35));
    }
  });
