/*
 * Paints a table of recipes into one atlas picture, with a row for each weapon type and a column
 * for each frame of its flash. `impactAtlas` calls `frame` once per cell and enlarges the small
 * drawing into blocks of `GRID` × `GRID` pixels. `frame` adds its layers in a fixed order: smoke,
 * ring, cuts, rays, particles. The rays follow a short table of their own; the other layers change
 * with `t`, which runs from 0 in the first column to 1 in the last.
 */
import { IMPACT_ATLAS, IMPACT_ART_TYPES } from '../../../client/rig-rework-v1/combat/impact-art.ts';
import { mix } from '../../kit/color.ts';
import { put, raster, type Raster } from '../../kit/raster.ts';

/**
 * The flash where an attack hits: six frames for each kind of weapon. The attack comes from the left, and the page
 * rotates the picture to its direction. Each pixel of the drawing covers 4 × 4 in the atlas, and about one on the
 * screen.
 */

type Type = (typeof IMPACT_ART_TYPES)[number];

interface Blow {
  /** Colours from the outside in: glow, flame and core. */
  tones: readonly [glow: number, flame: number, core: number];
  /** Number of rays in the first frames, and their length. */
  rays: number;
  reach: number;
  /** Flying particles: their number, colour and length. */
  bits: readonly [count: number, tone: number, length: number];
  /** Colour of a ring of compressed air; a blade's cuts: their number, curvature and thickness. */
  ring?: number;
  cuts?: readonly [count: number, curve: number, thick: number];
  smoke?: number;
}

const BLOWS: Readonly<Record<Type, Blow>> = {
  crowbar: { tones: [0xc98b4a, 0xf0c87c, 0xfff5df], rays: 5, reach: 13, bits: [6, 0xf3d08a, 4], ring: 0xb9a98a },
  reinforcedCrowbar: {
    tones: [0xd0702f, 0xffb257, 0xfff5df],
    rays: 7,
    reach: 17,
    bits: [9, 0xffc06a, 5],
    ring: 0xd6b183,
  },
  nailedBat: { tones: [0xa8683c, 0xe0ab70, 0xfff0d2], rays: 6, reach: 14, bits: [10, 0x9a6a42, 4], ring: 0xa08a70 },
  restoredBaton: { tones: [0x5f8ea6, 0xaed3e0, 0xf4ffff], rays: 4, reach: 11, bits: [4, 0xcfeaf2, 3], ring: 0x9fcbdc },
  kitchenKnife: { tones: [0x9fb7aa, 0xdcece2, 0xffffff], rays: 4, reach: 8, bits: [4, 0xa8433c, 2], cuts: [2, 5, 1.6] },
  surgicalKnife: {
    tones: [0x7fc4c0, 0xd6faf7, 0xffffff],
    rays: 4,
    reach: 6,
    bits: [3, 0xb04038, 2],
    cuts: [1, 3, 1.1],
  },
  restoredPistol: {
    tones: [0xd8662f, 0xffbe6e, 0xfffbe6],
    rays: 8,
    reach: 13,
    bits: [7, 0xffd894, 5],
    smoke: 0x8e8a86,
  },
  khomFaek: { tones: [0xa8743f, 0xe6bd84, 0xfff1d6], rays: 5, reach: 12, bits: [7, 0x8a5f3c, 3], cuts: [2, 8, 2.4] },
  sakuraKatana: {
    tones: [0x7fb6e6, 0xcdeeff, 0xffffff],
    rays: 4,
    reach: 10,
    bits: [8, 0xf0a9bd, 2],
    cuts: [3, 11, 2.2],
  },
};

const { columns, width, height } = IMPACT_ATLAS;
const GRID = 4;
/**
 * Cells are square: the same side also spaces the rows, so the atlas height has to hold one `SIDE`
 * for each type.
 */
const SIDE = width / columns;
const MIDDLE = SIDE / GRID / 2;

const golden = (i: number): number => (i * 2.399963) % (2 * Math.PI);

function frame({ tones, rays, reach, bits, ring, cuts, smoke }: Blow, i: number): Raster {
  const size = Math.floor(SIDE / GRID);
  const picture = raster(size, size);
  const t = i / (columns - 1);
  const dot = (x: number, y: number, tone: number, alpha = 255): void =>
    put(picture, Math.floor(MIDDLE + x), Math.floor(MIDDLE + y), tone, alpha);
  const everywhere = (paint: (x: number, y: number, far: number, angle: number) => void): void => {
    for (let y = 0; y < size; y++)
      for (let x = 0; x < size; x++) {
        const [dx, dy] = [x + 0.5 - MIDDLE, y + 0.5 - MIDDLE];
        paint(dx, dy, Math.hypot(dx, dy), Math.atan2(dy, dx));
      }
  };

  if (smoke !== undefined && i > 1)
    everywhere((x, y, far, angle) => {
      // The sine gives the cloud three bulges. A hole opens in the middle once `t` passes 0.35 and
      // reaches 65% of the radius in the last frame.
      const puff = 5 + 9 * t + 1.8 * Math.sin(angle * 3 + 1);
      if (far < puff && far > puff * (t - 0.35)) dot(x, y - 2 * t, smoke, 170 * (1 - t) + 30);
    });
  if (ring !== undefined && i > 0)
    everywhere((x, y) => {
      // Dividing x squeezes the ring to 70% along the attack. With a reach of 13, its radius
      // across the attack grows towards 16.25 while the line thins and fades.
      const far = Math.hypot(x / 0.7, y);
      const edge = reach * (0.5 + 0.75 * t);
      if (Math.abs(far - edge) < 1.5 * (1 - t) + 0.3) dot(x, y, ring, 200 * (1 - t) + 40);
    });
  if (cuts) {
    const [count, curve, thick] = cuts;
    const long = 18 * Math.min(1, 0.45 + t);
    for (let cut = 0; cut < count; cut++)
      for (let x = -long; x <= long; x += 0.5) {
        /** The cut runs through the target and fades from its beginning. */
        const along = x / long;
        // The left end is cut away once `t` passes 0.25. At `t` = 1 the limit is −1 + 1.7 × 0.75 =
        // 0.275, so just the far part on the right is left.
        if (along < -1 + 1.7 * Math.max(0, t - 0.25)) continue;
        // Cuts lie 4.5 apart around the centre: three of them sit at −4.5, 0 and 4.5. The curve
        // shifts the middle by −0.4 and the ends by +0.6 of `curve`, and the last term slants the
        // stroke.
        const y = (cut - (count - 1) / 2) * 4.5 - curve * (1 - along ** 2) + curve * 0.6 + along * 3;
        const half = thick * (1 - Math.abs(along) ** 1.6) * (1 - 0.6 * t);
        for (let w = -half - 0.8; w <= half + 0.8; w += 0.5)
          dot(x, y + w, Math.abs(w) < half * 0.5 ? tones[2] : Math.abs(w) < half ? tones[1] : tones[0]);
      }
  }
  if (i < 4) {
    // One factor for each frame that `i < 4` lets in. A longer flash needs more entries, or
    // `grown` becomes NaN and no rays appear.
    const grown = reach * [0.72, 1, 0.78, 0.42][i]!;
    everywhere((x, y, far, angle) => {
      // `%` keeps the sign of a negative angle, so 1.5 is added before the second remainder. The
      // result is 0 between two rays and 1 at a tip; at angle 0 it is 0, so a gap points right.
      const ray = Math.abs((((((angle * rays) / (2 * Math.PI)) % 1) + 1.5) % 1) - 0.5) * 2;
      const edge = grown * (0.34 + 0.66 * ray ** 2.2);
      if (far < edge * 0.45) dot(x, y, tones[2]);
      else if (far < edge * 0.75) dot(x, y, tones[1]);
      else if (far < edge) dot(x, y, i < 2 ? tones[1] : tones[0]);
    });
  }
  if (i > 0) {
    const [count, tone, length] = bits;
    for (let n = 0; n < count; n++) {
      /** Most particles fly on in the direction of the attack. */
      const angle = golden(n) * 0.55 - 0.9;
      // Particles start at half the reach and fly 10.5 to 19.5 further by the last frame, as `(n *
      // 5) % 7` deals out seven speeds.
      const far = reach * 0.5 + (7 + ((n * 5) % 7)) * t * 1.5;
      const tail = length * (1 - 0.7 * t);
      for (let k = 0; k <= tail; k += 0.5)
        dot(
          Math.cos(angle) * (far + k),
          Math.sin(angle) * (far + k) + 5 * t * t,
          k > tail - 1 ? mix(tone, 0xffffff, 0.35) : tone,
        );
    }
  }
  return picture;
}

export function impactAtlas(): Raster {
  const atlas = raster(width, height);
  IMPACT_ART_TYPES.forEach((type, row) => {
    for (let column = 0; column < columns; column++) {
      const { width: size, data } = frame(BLOWS[type], column);
      const [left, top] = [Math.round(column * SIDE) + 1, Math.round(row * SIDE) + 1];
      for (let y = 0; y < size * GRID; y++)
        for (let x = 0; x < size * GRID; x++) {
          const from = (Math.floor(y / GRID) * size + Math.floor(x / GRID)) * 4;
          if (data[from + 3]) atlas.data.set(data.subarray(from, from + 4), ((top + y) * width + left + x) * 4);
        }
    }
  });
  return atlas;
}
