/*
 * Draws large ground marks in two ways. Solid ones are built on a site that low() hands to a
 * callback, out of boxes, poles, balls and drums; flat ones give decal a function that returns
 * colour and alpha for a point, or undefined where the ground shows through. Seeds feed the random
 * details, and for some marks the last character also picks a variant. Random values are taken in
 * sequence, so the order of calls is part of the shape, and a variant that lies the other way must
 * swap positions and sizes alike.
 */
import { chance } from '../kit/chance.ts';
import type { Ramp } from '../kit/color.ts';
import { of } from '../kit/palette.ts';
import { corrugated } from '../places/facade.ts';
import { field } from '../places/ground.ts';
import { Panel } from '../places/panel.ts';
import type { Faces } from '../places/site.ts';
import { low } from './lying.ts';
import { decal, type GroundMark, type Way } from './mark.ts';

/** Large things on the ground that make a district recognisable. People can walk over all of them. */

const striped = (w: number, h: number, a: Ramp, b: Ramp, wide: number): Panel => {
  const panel = new Panel(w, h, a);
  for (let u = 0; u < w; u++) for (let v = 0; v < h; v++) if ((u + v) % (2 * wide) < wide) panel.dot(u, v, b);
  return panel;
};

/** A police roadblock that was driven over. */
export const roadblock = (seed: string): GroundMark =>
  low(118, 74, 20, (site) => {
    const first = seed.endsWith('1');
    const board = (x: number, y: number, w: number, d: number): void =>
      site.box(x, y, 1, w, d, 3, { left: of.brick, right: of.brick, top: striped(w, d, of.paper, of.brick, 9) });
    site.pole([12, 12, 1], [34, 34, 2], 1.5, of.iron);
    site.pole([74, 30, 1], [96, 48, 2], 1.5, of.iron);
    if (first) {
      board(6, 14, 84, 12);
      board(30, 42, 66, 12);
    } else {
      board(12, 10, 12, 56);
      board(34, 30, 76, 12);
    }
    for (const [x, y] of first ? [[104, 16] as const, [16, 54] as const] : [[44, 14] as const, [62, 60] as const]) {
      site.box(x - 5, y - 5, 0, 10, 10, 1, of.coal);
      // Six discs, each 2 high and starting where the last one ended, shrink from radius 4 to 1.25
      // and so stack up to a cone with one pale band.
      for (let i = 0; i < 6; i++) site.drum(x, y, 1 + i * 2, 4 - i * 0.55, 2, i === 3 ? of.paper : of.orange);
    }
    site.pole([72, 62, 3], [86, 66, 3], 3, of.orange);
  })();

/** A painted arrow that shows the way out of the city. */
export const arrow = (way: Way, color: number) => (): GroundMark => {
  const [long, wide] = [124, 46];
  const worn = field(long, 23, 'arrow');
  const ink = (a: number, b: number) => {
    const off = Math.abs(b - wide / 2);
    // The shaft is 14 wide up to a = 72. There the head starts with a half-width of 52 * 0.44 =
    // 22.9, just inside the 23 that the mark allows, and narrows to nothing at a = 124.
    const inside = a < 72 ? off < 7 && a > 2 : off < (long - a) * 0.44;
    return inside && worn(a, b) < 0.8 ? ([color, 190] as const) : undefined;
  };
  return way === 'x' ? decal(long, wide, ink) : decal(wide, long, (u, v) => ink(v, u));
};

/** Skid marks of a car. */
export const skid = (seed: string): GroundMark => {
  const random = chance(seed);
  const bend = (random() > 0.5 ? 1 : -1) * (18 + random() * 16);
  return decal(190, 96, (u, v) => {
    // Both tyre lines follow the same curve, 25 apart; its sine peaks near u = 124 and then swings
    // part of the way back.
    const lane = 34 + bend * Math.sin((u / 190) * 2.4);
    const wheel = [0, 25].some((off) => Math.abs(v - lane - off) < 4.2);
    const fade = Math.min(1, u / 50, (190 - u) / 14);
    return wheel ? [0x0f1014, (Math.floor(u / 2 + v) % 3 ? 165 : 110) * fade] : undefined;
  });
};

/** Swaps x and y in the second variant, so that it lies the other way. */
const across = (seed: string, x: number, y: number): [x: number, y: number] => (seed.endsWith('2') ? [y, x] : [x, y]);

/** A collapsed market stall, with its awning and goods. */
export const fallenStall =
  (a: Ramp, b: Ramp) =>
  (seed: string): GroundMark =>
    low(...across(seed, 124, 88), 26, (site) => {
      const random = chance(seed);
      // These helpers let the stall be laid out once, in the first variant's coordinates. The
      // panel is swapped as well, otherwise the cloth would not match the box that carries it.
      const box = (x: number, y: number, z: number, w: number, d: number, h: number, faces: Faces | Ramp): void =>
        site.box(...across(seed, x, y), z, ...across(seed, w, d), h, faces);
      const pole = (x: number, y: number, toX: number, toY: number, z: number): void =>
        site.pole([...across(seed, x, y), 2], [...across(seed, toX, toY), z], 1.6, of.wood);
      const cloth = new Panel(...across(seed, 90, 62), a);
      const dot = (u: number, v: number, tone: Ramp | undefined, shift = 0) =>
        cloth.dot(...across(seed, u, v), tone, shift);
      const [holeU, holeV, wide] = [18 + random() * 56, 14 + random() * 34, 9 + random() * 10];
      for (let u = 0; u < 90; u++)
        for (let v = 0; v < 62; v++) {
          const hem = 3 + Math.sin(u / 5) * 2.5 + Math.sin(v / 7) * 2;
          const torn = Math.hypot((u - holeU) / wide, (v - holeV) / 8) < 1 + Math.sin(u) * 0.15;
          if (u < hem || v < hem || u > 88 - hem || v > 60 - hem || torn) dot(u, v, undefined);
          else dot(u, v, Math.floor(u / 11) % 2 ? a : b, Math.abs((u + v * 0.7) % 31) < 2 ? -1 : 0);
        }
      box(8, 8, 0, 92, 6, 5, of.wood);
      box(16, 12, 2, 90, 62, 3, { top: cloth });
      pole(4, 70, 104, 80, 2);
      pole(100, 6, 116, 72, 3);
      for (const [x, y] of [
        [10, 62],
        [92, 66],
      ] as const) {
        box(x, y, 0, 20, 15, 9, { left: of.wood, right: of.umber, top: of.coal });
        for (let i = 0; i < 4; i++)
          site.ball(
            [...across(seed, x - 4 + random() * 30, y + 14 + random() * 8), 2],
            2.8,
            i % 2 ? of.olive : of.rust,
            2,
          );
      }
    })();

/** Loose sheets of a tin roof. */
export const tinSheets = (seed: string): GroundMark =>
  low(122, 84, 14, (site) => {
    // The seed has to end in a digit, since odd and even choose the colours of the sheets.
    const n = Number(seed.at(-1));
    const sheet = (x: number, y: number, z: number, w: number, d: number, tone: Ramp): void =>
      site.box(x, y, z, w, d, 1.6, { left: tone, right: tone, top: corrugated(w, d, tone, 0.7, n + w) });
    // Sheets are 1.6 thick and start at heights 0, 2 and 4, so they overlap without cutting into
    // each other.
    sheet(4, 20, 0, 74, 40, n % 2 ? of.steel : of.rust);
    sheet(44, 4, 2, 44, 66, n % 2 ? of.rust : of.silver);
    sheet(70, 36, 4, 48, 36, n % 2 ? of.teal : of.steel);
    site.pole([12, 70, 2], [72, 76, 2], 1.8, of.wood);
  })();

/** Dropped baskets with withered vegetables. */
export const droppedBaskets = (seed: string): GroundMark =>
  low(92, 66, 22, (site) => {
    const random = chance(seed);
    for (const [x, y, r] of [
      [18, 18, 13],
      [52, 22, 12],
      [28, 48, 11],
    ] as const) {
      site.drum(x, y, 0, r, 5, of.ochre, of.umber);
      site.drum(x, y, 5, r + 1, 2, of.wood, of.umber);
      for (let i = 0; i < 4; i++)
        site.ball([x - 6 + random() * 12, y - 6 + random() * 12, 7], 4, i % 3 ? of.moss : of.khaki, 2.6);
    }
    for (let i = 0; i < 9; i++)
      site.ball([44 + random() * 40, 36 + random() * 24, 1], 3.4, [of.olive, of.moss, of.khaki][i % 3]!, 2);
  })();

/** A fishing net with floats, spread on the ground. */
export const net = (seed: string): GroundMark => {
  const [w, h] = [132, 96];
  const rough = field(w, 5, seed);
  return decal(w, h, (u, v) => {
    // Distance from the middle scaled to the oval, 1 at the edge, with noise added to make the
    // outline ragged.
    const away = Math.hypot((u - w / 2) / (w / 2), (v - h / 2) / (h / 2)) + (rough(u, v) - 0.5) * 0.5;
    if (away > 0.9) return undefined;
    if (away > 0.84) {
      // The full turn is cut into about 34.6 steps and every third one is a float, which makes
      // twelve around the rope.
      const float = Math.floor((Math.atan2(v - h / 2, u - w / 2) + Math.PI) * 5.5) % 3 === 0;
      return float ? [0xe08a3a, 255] : [0x2c4a48, 235];
    }
    const [a, b] = [u + rough(u, v) * 16, v + rough(v, u) * 16];
    // Adding 200 keeps a - b positive, as a negative remainder would pass the test below 1.5 and
    // fill that corner with cord. Being a multiple of 8, it does not shift the mesh.
    return (a + b) % 8 < 1.5 || (a - b + 200) % 8 < 1.5 ? [0x2f6b66, 225] : [0x1c3a3a, 60];
  });
};

/** A fallen sign of the expressway, with the arrows of its lanes. */
export const gantrySign = (seed: string): GroundMark => {
  const [w, h] = [138, 58];
  const rough = field(w, 9, seed);
  const lanes = seed.endsWith('1') ? [30, 69, 108] : [40, 98];
  return decal(w, h, (u, v) => {
    const rim = Math.min(u, v, w - u, h - v);
    if (rim < 1.5) return [0x14241f, 255];
    const white = lanes.some((x) => {
      // The tip is at v = 10. The head widens by 0.75 to each side per unit and the shaft takes
      // over below it, overlapping from b = 12 to 16 so that no gap shows.
      const [a, b] = [Math.abs(u - x), v - 10];
      return (a < 3.4 && b > 12 && b < 38) || (b > 0 && b < 16 && a < b * 0.75);
    });
    if ((rim > 3 && rim < 5) || white) return [rough(u, v) > 0.74 ? 0x8fa79a : 0xd9ddd0, 255];
    return [rough(v, u) > 0.7 ? 0x6d5640 : (u + v) % 46 < 2 ? 0x2c6a50 : 0x2f7d5e, 255];
  });
};

/** A hazard sign: a triangle in a frame of slanted stripes. */
export const hazardSign = (color: number) => (): GroundMark => {
  const size = 112;
  const worn = field(size, 21, 'hazard');
  return decal(size, size, (u, v) => {
    if (worn(u, v) > 0.78) return undefined;
    const rim = Math.min(u, v, size - u, size - v);
    if (rim < 13) return [Math.floor((u + v) / 13) % 2 ? color : 0x17191c, 185];
    // The tip points up on the screen.
    const [x, y] = [(u - v) / 1.42, (u + v - size) / 1.42];
    const inside = y < 22 && Math.abs(x) < (y + 34) * 0.62;
    const middle = y < 16 && Math.abs(x) < (y + 21) * 0.62;
    // An exclamation mark: a bar 6 wide from y = -12 to 12, interrupted from 3.5 to 6.5 to leave a
    // dot below.
    const mark = Math.abs(x) < 3 && y > -12 && y < 12 && Math.abs(y - 5) > 1.5;
    return inside && (!middle || mark) ? [color, 200] : undefined;
  });
};

/** A fallen drum in a puddle of its content. */
export const leak = (seed: string): GroundMark => {
  const [w, d] = across(seed, 150, 104);
  return low(w, d, 26, (site) => {
    const rough = field(w + d, 19, seed);
    const pool = new Panel(w, d, of.violet);
    for (let u = 0; u < w; u++)
      for (let v = 0; v < d; v++) {
        const away = Math.hypot((u - w / 2) / (w / 2), (v - d / 2) / (d / 2)) + (rough(u, v) - 0.5) * 0.9;
        // Diagonal glints, broken into pieces by the second test; the 200 keeps its remainder from
        // going negative, as v can exceed u by almost 150.
        const glint = (u + v) % 37 < 2 && (u - v + 200) % 50 < 22;
        if (away > 0.86) pool.dot(u, v, undefined);
        else pool.dot(u, v, of.violet, away > 0.72 ? -2 : glint ? 1 : -1);
      }
    site.box(0, 0, 0, w, d, 0.5, { top: pool });
    const [x, y] = [w * 0.3, d * 0.32];
    const ring = (from: number, to: number, r: number, tone: Ramp): void =>
      site.pole([...across(seed, x + from, y), 8], [...across(seed, x + to, y), 8], r, tone);
    ring(0, 26, 7.5, of.amber);
    // Hoops are 1 long and 0.3 thicker than the drum's body, so they stand out from it; those at
    // -3 and 28 lie just past its ends.
    for (const hoop of [-3, 9, 16, 28]) ring(hoop, hoop + 1, 7.8, of.ochre);
  })();
};

/** A dry, uprooted tree with earth around its roots. */
export const fallenTree =
  (bloom: Ramp) =>
  (seed: string): GroundMark =>
    low(...across(seed, 200, 96), 34, (site) => {
      const random = chance(seed);
      const at = (x: number, y: number, z: number): [number, number, number] => [...across(seed, x, y), z];
      site.ball(at(16, 48, 7), 13, of.umber, 10);
      for (let i = 0; i < 7; i++)
        site.pole(at(16, 48, 7), at(2 + random() * 12, 28 + random() * 40, 2 + random() * 16), 1.4, of.umber);
      site.stage.limb(at(18, 48, 7), at(110, 46, 6), 7, 4.5, { ramp: of.wood, part: 460 });
      for (let i = 0; i < 9; i++) {
        const [x, y] = [126 + random() * 62, 12 + random() * 72];
        // Branches start between x = 92 and 110, inside the last stretch of the trunk, so none of
        // them hangs loose.
        site.pole(at(92 + random() * 18, 46, 6), at(x, y, 4), 1.7, of.umber);
        for (let k = 0; k < 7; k++)
          site.ball(
            at(x - 14 + random() * 22, y - 10 + random() * 20, 3),
            5 + random() * 4,
            [of.olive, of.khaki, bloom][k % 3]!,
            4,
          );
      }
    })();

/** A fallen wall with window holes. */
export const fallenWall =
  (front: Ramp, foot: Ramp) =>
  (seed: string): GroundMark =>
    low(...across(seed, 168, 92), 16, (site) => {
      const random = chance(seed);
      const [first, apart, wide] = [14 + random() * 16, 38 + random() * 18, 16 + random() * 12];
      // Windows repeat along u. With first = 20, apart = 40 and wide = 20, u = 70 gives 50 % 40 =
      // 10 and is a hole, while u = 85 gives 25 and is wall. The ranges above leave at least 10 of
      // wall between two holes.
      const isHole = (u: number, v: number): boolean => v > 26 && v < 62 && u > first && (u - first) % apart < wide;
      const long = 112 + random() * 46;
      // Strips of unequal length make the broken edge; the holes go through all of them.
      for (let y = 4; y < 88; y += 6) {
        let x = 4 + random() * 12;
        const end = long + random() * 12;
        while (x < end) {
          // Collects the longest run that is all wall or all hole. Starting at x + 1 makes every
          // round advance, so the loop ends even when the state changes at once.
          let to = x + 1;
          while (to < end && isHole(to, y) === isHole(x, y)) to++;
          if (!isHole(x, y))
            site.box(...across(seed, x, y), 0, ...across(seed, to - x, 6), 4, y > 68 ? foot : front, { part: 470 });
          x = to;
        }
      }
      for (let i = 0; i < 12; i++)
        site.box(
          ...across(seed, random() * 150, random() * 76),
          0,
          5 + random() * 9,
          4 + random() * 7,
          5,
          i % 2 ? front : of.brick,
        );
    })();
