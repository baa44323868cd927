import { chance } from '../kit/chance.ts';
import { mix } from '../kit/color.ts';
import { put, raster, type Raster } from '../kit/raster.ts';

/** Floors seen from above. They repeat every four tiles, so all that is drawn wraps around the edges. */

export type Tones = readonly [dark: number, mid: number, light: number];

/** Smooth noise between 0 and 1 that repeats after `size`. */
export function field(size: number, cells: number, seed: string): (x: number, y: number) => number {
  const random = chance(seed);
  const grid = Float32Array.from({ length: cells * cells }, random);
  const ease = (t: number): number => t * t * (3 - 2 * t);
  return (x, y) => {
    const [gx, gy] = [(x / size) * cells, (y / size) * cells];
    const [x0, y0] = [Math.floor(gx), Math.floor(gy)];
    const at = (a: number, b: number): number => grid[((b + cells) % cells) * cells + ((a + cells) % cells)]!;
    const [u, v] = [ease(gx - x0), ease(gy - y0)];
    const top = at(x0, y0) * (1 - u) + at(x0 + 1, y0) * u;
    const low = at(x0, y0 + 1) * (1 - u) + at(x0 + 1, y0 + 1) * u;
    return top * (1 - v) + low * v;
  };
}

const WARM = [1.05, 1, 0.9] as const;
/** Share of the colour that the sun has bleached. */
const BLEACH = 0.28;

/** Lights the ground like midday sun: all but very dark colours become bright, and slightly yellow. */
export function sunlit({ width, height, data }: Raster): Raster {
  const lit = raster(width, height);
  for (let i = 0; i < data.length; i += 4) {
    const level = 0.3 * data[i]! + 0.59 * data[i + 1]! + 0.11 * data[i + 2]!;
    const bright = 255 * (1 - Math.exp(-((level / 86) ** 1.25)));
    const gain = level && (bright / level) * (1 - BLEACH);
    for (const [channel, tint] of WARM.entries())
      lit.data[i + channel] = (data[i + channel]! * gain + bright * BLEACH) * tint;
    lit.data[i + 3] = data[i + 3]!;
  }
  return lit;
}

function canvas(size: number, paint: (x: number, y: number) => number): Raster {
  const picture = raster(size, size);
  for (let y = 0; y < size; y++) for (let x = 0; x < size; x++) put(picture, x, y, paint(x, y));
  return picture;
}

const dab = (picture: Raster, x: number, y: number, color: number): void => {
  const size = picture.width;
  put(picture, ((Math.round(x) % size) + size) % size, ((Math.round(y) % size) + size) % size, color);
};

/** Soft patches of three tones: bare ground of any kind. */
export function earth(size: number, seed: string, tones: Tones, speck = 0.012): Raster {
  const broad = field(size, 5, seed);
  const fine = field(size, 19, `${seed}fine`);
  const random = chance(`${seed}speck`);
  return canvas(size, (x, y) => {
    const level = broad(x, y) * 0.62 + fine(x, y) * 0.38;
    const tone = level < 0.4 ? tones[0] : level > 0.64 ? tones[2] : tones[1];
    return random() < speck ? mix(tone, tones[random() > 0.5 ? 2 : 0], 0.7) : tone;
  });
}

export function cracks(picture: Raster, seed: string, count: number, color: number): Raster {
  const random = chance(seed);
  for (let i = 0; i < count; i++) {
    let [x, y, turn] = [random() * picture.width, random() * picture.width, random() * Math.PI * 2];
    for (let step = 0; step < 14 + random() * 26; step++) {
      dab(picture, x, y, color);
      turn += (random() - 0.5) * 1.2;
      x += Math.cos(turn);
      y += Math.sin(turn);
    }
  }
  return picture;
}

/** Paving in courses: each stone has its own tone, the joints are dark, and a light edge lies on the upper left. */
export function paving(
  size: number,
  seed: string,
  tones: Tones,
  joint: number,
  w: number,
  h: number,
  shifted = true,
  worn = 0.16,
): Raster {
  const random = chance(seed);
  const [across, down] = [Math.round(size / w), Math.round(size / h)];
  const stones = Array.from({ length: across * down }, () => {
    const roll = random();
    return roll < worn ? tones[0] : roll > 1 - worn ? tones[2] : tones[1];
  });
  return canvas(size, (x, y) => {
    const row = Math.floor(y / h);
    const u = (x + (shifted && row % 2 ? w / 2 : 0)) % size;
    const column = Math.floor(u / w);
    const [a, b] = [Math.floor(u % w), y % h];
    if (a === 0 || b === 0) return joint;
    const stone = stones[(row % down) * across + (column % across)]!;
    return a === 1 || b === 1 ? mix(stone, tones[2], 0.45) : stone;
  });
}

/** Stones in two alternating tones. */
export const chequered = (size: number, [dark, mid, light]: Tones, joint: number, cell: number): Raster => {
  const grain = field(size, 23, 'stone');
  return canvas(size, (x, y) => {
    const [a, b] = [x % cell, y % cell];
    if (a === 0 || b === 0) return joint;
    const tone = (Math.floor(x / cell) + Math.floor(y / cell)) % 2 ? mid : dark;
    return a === 1 || b === 1 ? mix(tone, light, 0.5) : grain(x, y) > 0.74 ? mix(tone, light, 0.25) : tone;
  });
};

export function grass(size: number, seed: string, tones: Tones, blooms: readonly number[] = []): Raster {
  const picture = earth(size, seed, tones, 0);
  const random = chance(`${seed}blade`);
  for (let i = 0; i < size * 3.2; i++) {
    const [x, y] = [random() * size, random() * size];
    const tone = random() > 0.45 ? tones[2] : tones[0];
    dab(picture, x, y, tone);
    dab(picture, x + (random() > 0.5 ? 1 : -1), y - 1, tone);
  }
  for (let i = 0; i < blooms.length * 7; i++)
    dab(picture, random() * size, random() * size, blooms[i % blooms.length]!);
  return picture;
}

export function water(size: number, seed: string, tones: Tones, glint: number): Raster {
  const swell = field(size, 6, seed);
  const random = chance(`${seed}glint`);
  const picture = canvas(size, (x, y) => {
    const level = swell(x, y) + Math.sin((y / size) * Math.PI * 16 + swell(x, y) * 9) * 0.16;
    return level < 0.4 ? tones[0] : level > 0.7 ? tones[2] : tones[1];
  });
  for (let i = 0; i < size / 4; i++) {
    const [x, y, long] = [random() * size, random() * size, 2 + random() * 6];
    for (let k = 0; k < long; k++) dab(picture, x + k, y, i % 4 ? tones[2] : glint);
  }
  return picture;
}

export function boards(size: number, seed: string, tones: Tones, joint: number, wide: number): Raster {
  const random = chance(seed);
  const rows = Array.from({ length: Math.round(size / wide) }, () => [random(), Math.floor(random() * size)] as const);
  const grain = field(size, 13, `${seed}grain`);
  return canvas(size, (x, y) => {
    const [tone, end] = rows[Math.floor(y / wide) % rows.length]!;
    if (y % wide === 0 || Math.abs(x - end) < 1) return joint;
    if (grain(x * 0.3, y * 3) > 0.7) return tones[0];
    return y % wide === 1 ? tones[2] : tone < 0.3 ? mix(tones[1], tones[0], 0.5) : tones[1];
  });
}

/** Paints a worn rectangle onto the ground: lines, drains, gratings. */
export function mark(
  picture: Raster,
  x: number,
  y: number,
  w: number,
  h: number,
  color: number,
  worn = 0.14,
  seed = 'mark',
): Raster {
  const random = chance(seed);
  for (let b = y; b < y + h; b++) for (let a = x; a < x + w; a++) if (random() > worn) dab(picture, a, b, color);
  return picture;
}

/** The floor of each outdoor district, and its roads. */
export const TERRAIN: Record<string, () => Raster> = {
  // Slabs of the quay, and wet asphalt between them.
  'port-ground': () =>
    cracks(paving(128, 'port', [0x515b62, 0x5b666d, 0x68747b], 0x424b52, 64, 32, false, 0.2), 'p1', 3, 0x3c454c),
  'port-road': () => earth(128, 'portroad', [0x353942, 0x3a3f48, 0x404650], 0.02),
  // A yard of trodden gravel; the lorries' lanes are poured concrete.
  'latkrabang-ground': () => earth(128, 'lat', [0x5f5340, 0x695c47, 0x746650], 0.05),
  'latkrabang-road': () =>
    cracks(paving(128, 'latroad', [0x55565a, 0x5d5e62, 0x66676b], 0x484a50, 64, 64, false, 0.2), 'l2', 4, 0x43454b),
  'bangkhen-ground': () => grass(128, 'ban', [0x3a5341, 0x42604a, 0x4d6c52]),
  'bangkhen-road': () => paving(128, 'banroad', [0x69473f, 0x75514a, 0x825d53], 0x543a36, 16, 8, true, 0.2),
  // Wide pale slabs, tar in their joints; the runway is nearly black.
  'donmueang-ground': () => paving(128, 'don', [0x74777a, 0x7d8083, 0x888b8d], 0x565a60, 64, 64, false, 0.2),
  'donmueang-road': () => earth(128, 'donroad', [0x393b40, 0x3f4146, 0x46484d], 0.03),
  'rangsit-ground': () => paving(128, 'ran', [0x75503f, 0x835c49, 0x926955], 0x5c4034, 16, 16, true, 0.2),
  'rangsit-road': () => earth(128, 'ranroad', [0x35353f, 0x3b3b46, 0x42434e], 0.02),
  // Polluted soil.
  'pathumthani-ground': () => earth(128, 'pat', [0x3c4232, 0x444a38, 0x4e5440], 0.04),
  'pathumthani-road': () =>
    cracks(paving(128, 'patroad', [0x57595a, 0x606263, 0x6a6c6c], 0x46484b, 64, 32, false, 0.16), 't2', 4, 0x404245),
  // Polished stone before the towers, dark and light in turns.
  'nonthaburi-ground': () => chequered(128, [0x515d6e, 0x5b687a, 0x667487], 0x445063, 32),
  'nonthaburi-road': () => earth(128, 'nonroad', [0x292f3d, 0x2e3543, 0x343b4a], 0.015),
  'bangkoknoi-ground': () => earth(128, 'noi', [0x6e6046, 0x796a4e, 0x85765a], 0.03),
  'bangkoknoi-road': () =>
    cracks(paving(128, 'noiroad', [0x7d7668, 0x877f71, 0x91897b], 0x6a6457, 64, 64, false, 0.2), 'n2', 6, 0x5f594e),
  'water-river': () => water(128, 'river', [0x1f3d4d, 0x27495a, 0x315869], 0x7fb0ae),
};

/** The floors of the hub, from the cellar to the roof. */
export const FLOORS: Record<string, () => Raster> = {
  b1: () => cracks(paving(512, 'b1', [0x5a5b60, 0x65666b, 0x717277], 0x4a4b50, 128, 128, false), 'fb1', 10, 0x434449),
  g: () => paving(512, 'g', [0x7b7265, 0x8a8072, 0x9a9081], 0x665e53, 64, 64, false, 0.24),
  '2': () => paving(512, 'f2', [0x7a5f4d, 0x88705c, 0x99806b], 0x5f4a3c, 32, 32, true),
  '3': () => mark(paving(512, 'f3', [0x575a5e, 0x63666b, 0x707479], 0x46494d, 128, 64), 0, 250, 512, 10, 0xb58a3c, 0.3),
  '4': () => boards(512, 'f4', [0x7d5f45, 0x8d6d50, 0x9d7d5f], 0x5b4431, 16),
  roof: () =>
    cracks(paving(512, 'roof', [0x565b57, 0x626863, 0x6f756f], 0x464b47, 128, 128, false), 'fr', 14, 0x3d423e),
};

/** For maps without floors of their own. The map's colours cover the first two, so these have strong contrasts. */
export const ASPHALT = (): Raster =>
  cracks(earth(128, 'asphalt', [0x383f50, 0x4c5467, 0x667084], 0.02), 'a', 9, 0x242a38);
export const PAVEMENT = (): Raster =>
  paving(128, 'pavement', [0x505868, 0x8a8f99, 0xc9c6bb], 0x161b29, 16, 16, true, 0.28);
export const CLINIC_TILE = (): Raster =>
  paving(128, 'clinic', [0xb7c4b4, 0xcfd8c8, 0xe3e8da], 0x93a595, 16, 16, false, 0.12);
