import { glow, type Ramp } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import { planks, plaster } from './facade.ts';
import type { Side } from './fittings.ts';
import { Panel } from './panel.ts';
import { Site, write } from './site.ts';

/** What stands and hangs along the back walls of large rooms. Each piece is drawn once, and built for either wall. */

/** Lengths run along the wall as it is seen, from left to right; `off` counts from the wall into the room. */
interface Bench {
  box(
    u: number,
    off: number,
    z: number,
    length: number,
    depth: number,
    h: number,
    front: Panel | Ramp,
    body: Ramp,
  ): void;
  ball(u: number, off: number, z: number, r: number, tone: Ramp): void;
}

interface Piece {
  size: readonly [length: number, depth: number, height: number];
  build(bench: Bench): void;
}

/** Builds a piece for the wall that faces the lower left, which runs along x, or for the other one, along y. */
function stand({ size: [length, depth, height], build }: Piece, wall: Side): Site {
  const left = wall === 'left';
  const site = left ? new Site(length, depth, height, 4) : new Site(depth, length, height, 4);
  build({
    box(u, off, z, long, deep, h, front, body) {
      if (left) site.box(u, off, z, long, deep, h, { left: front, right: body, top: body });
      else site.box(off, length - u - long, z, deep, long, h, { right: front, left: body, top: body });
    },
    ball: (u, off, z, r, tone) => site.ball(left ? [u, off, z] : [off, length - u, z], r, tone),
  });
  return site;
}

const drawn = (w: number, h: number, ground: Ramp, draw: (panel: Panel) => void): Panel => {
  const panel = new Panel(w, h, ground);
  draw(panel);
  return panel;
};

const GOODS: readonly Ramp[] = [of.coral, of.amber, of.jade, of.paper, of.sky, of.rose, of.leaf];
const goodsAt = (i: number): Ramp => GOODS[i % GOODS.length]!;

/** Rows of packets, tins and bottles in different sizes and colours. */
function stock(panel: Panel, rows: readonly number[], from: number, to: number, tall: number): void {
  for (const [row, v] of rows.entries()) {
    panel.rect(from, v, to - from, tall, of.umber, -1);
    for (let u = from + 1, i = row * 3; u < to - 5; i++) {
      const wide = 4 + ((i * 5) % 4);
      panel.rect(u, v, wide, tall - 3 - ((i * 7) % 5), goodsAt(i + row)).rect(u + 1, v + 3, wide - 2, 2, of.paper);
      u += wide + 1;
    }
  }
}

const FROSTED = glow(0x93a5a4);

/** Far houses in the haze, seen over the edge of a roof. */
function skyline(): Panel {
  const [wide, high] = [216, 196];
  return drawn(wide, high, FAR, (p) => {
    for (let v = 0; v < high; v++) p.rect(0, v, wide, 1, HAZE[Math.min(3, Math.floor(v / 42))]!);
    for (const [row, tone] of [FAR, NEAR].entries())
      for (let i = 0; i < 9; i++) {
        const [u, h] = [i * 24 + row * 11, 72 + ((i * 37 + row * 23) % (row ? 42 : 84))];
        p.rect(u, 0, 19 - row * 3, h, tone);
        if (row) for (let v = 60; v < h - 4; v += 7) p.rect(u + 3, v, 9, 2, FAR);
        else if (i % 3 === 0) p.rect(u + 8, h, 2, 14, tone);
      }
  });
}
const HAZE = [0x6f8590, 0x637a88, 0x566c7d, 0x495e70].map((tone) => glow(tone));
const [FAR, NEAR] = [glow(0x50636f), glow(0x3d4d5a)];

const PIECES: Record<string, Piece> = {
  skyline: {
    size: [216, 2, 200],
    build: ({ box }) => box(0, 0, 44, 216, 1, 150, skyline(), of.slate),
  },
  parapet: {
    size: [216, 10, 60],
    build: ({ box }) => {
      box(0, 0, 0, 216, 8, 44, plaster(216, 44, of.concrete, 91), of.concrete);
      box(0, 0, 44, 216, 10, 4, of.silver, of.silver);
    },
  },
  tank: {
    size: [60, 44, 130],
    build({ box }) {
      for (const [u, off] of [
        [4, 4],
        [50, 4],
        [4, 34],
        [50, 34],
      ] as const)
        box(u, off, 0, 5, 5, 34, of.iron, of.iron);
      const side = drawn(56, 56, of.steel, (p) => {
        for (let v = 0; v < 56; v += 8) p.shade(0, v, 56, 1, -1);
        p.rect(8, 20, 40, 16, of.denim);
        write(p, 'น้ำ', 8, 20, 40, 16, light.paper, 15);
      });
      box(2, 2, 34, 56, 40, 56, side, of.steel);
      box(0, 0, 90, 60, 44, 4, of.iron, of.slate);
    },
  },
  window: {
    size: [74, 6, 164],
    build({ box }) {
      const glass = drawn(70, 84, of.iron, (p) => {
        // Frosted glass, as it looks the same at any time of day.
        p.rect(4, 4, 62, 76, FROSTED);
        for (let u = 4; u < 66; u += 4) p.rect(u, 4, 1, 76, of.silver, -1);
        p.rect(4, 62, 62, 18, of.bone).rect(4, 61, 62, 1, of.khaki, -1);
        for (const u of [23, 44]) p.rect(u, 4, 2, 76, of.iron);
      });
      box(2, 0, 70, 70, 3, 84, glass, of.iron);
      box(0, 0, 67, 74, 6, 4, of.steel, of.steel);
    },
  },
  shelf: {
    size: [74, 22, 74],
    build({ box, ball }) {
      const front = drawn(74, 66, of.wood, (p) => stock(p, [4, 24, 44], 4, 70, 18));
      box(0, 0, 0, 74, 20, 66, front, of.wood);
      box(8, 5, 66, 18, 12, 8, planks(18, 8, of.sand), of.sand);
      for (const u of [44, 54, 63]) ball(u, 10, 69, 4, u === 54 ? of.amber : of.leaf);
    },
  },
  produce: {
    size: [74, 24, 36],
    build({ box, ball }) {
      box(0, 0, 0, 74, 22, 14, planks(74, 14, of.wood), of.wood);
      for (const [i, tone] of [of.leaf, of.coral, of.amber, of.moss].entries()) {
        box(1 + i * 18, 2, 14, 17, 18, 5, of.sand, of.sand);
        for (const [u, off] of [
          [5, 6],
          [12, 6],
          [5, 13],
          [12, 13],
          [8, 10],
        ] as const)
          ball(1 + i * 18 + u, off + 2, off === 10 ? 23 : 20, 3.6, tone);
      }
    },
  },
  fridge: {
    size: [46, 24, 82],
    build({ box }) {
      const front = drawn(46, 80, of.teal, (p) => {
        p.rect(4, 6, 38, 58, light.cool).rect(22, 6, 2, 58, of.steel);
        for (const v of [8, 22, 36, 50]) {
          p.rect(4, v - 2, 38, 2, of.steel);
          for (let u = 6, i = v; u < 40; u += 5, i++) if (u < 20 || u > 23) p.rect(u, v, 3, 9, goodsAt(i));
        }
        write(p, 'เย็น', 0, 65, 46, 14, light.paper);
      });
      box(0, 0, 0, 46, 24, 80, front, of.teal);
    },
  },
  bench: {
    size: [76, 24, 36],
    build({ box }) {
      for (const u of [4, 66]) box(u, 3, 0, 5, 16, 14, of.iron, of.iron);
      box(0, 0, 18, 76, 4, 16, planks(76, 16, of.wood), of.wood);
      box(0, 2, 14, 76, 20, 4, of.amber, of.wood);
    },
  },
  planter: {
    size: [64, 22, 50],
    build({ box, ball }) {
      box(
        0,
        0,
        0,
        64,
        20,
        16,
        drawn(64, 16, of.concrete, (p) => p.rect(0, 12, 64, 2, of.jade)),
        of.concrete,
      );
      for (const [i, u] of [8, 20, 32, 44, 56].entries()) {
        ball(u, 10, 22 + (i % 2) * 5, 9, i % 2 ? of.leaf : of.moss);
        if (i % 2 === 0) ball(u + 2, 16, 27, 2.4, i ? of.rose : of.amber);
      }
    },
  },
  board: {
    size: [72, 4, 104],
    build({ box }) {
      const cork = drawn(72, 46, of.wood, (p) => {
        p.rect(3, 3, 66, 40, of.sand);
        for (const [u, v, w, h, tone] of [
          [6, 22, 16, 18, of.paper],
          [25, 26, 12, 14, of.amber],
          [40, 20, 14, 20, of.paper],
          [57, 27, 10, 13, of.rose],
          [8, 6, 20, 12, of.sky],
          [34, 6, 12, 11, of.paper],
          [50, 7, 16, 15, of.paper],
        ] as const) {
          p.rect(u, v, w, h, tone).rect(u + w / 2, v + h - 2, 2, 2, of.coral);
          for (let line = v + 3; line < v + h - 4; line += 3) p.rect(u + 2, line, w - 4, 1, of.slate);
        }
      });
      box(0, 0, 54, 72, 3, 46, cork, of.wood);
    },
  },
  poster: {
    size: [42, 3, 80],
    build({ box }) {
      const advice = drawn(42, 34, of.paper, (p) => {
        p.frame(0, 0, 42, 34, of.jade).rect(3, 24, 36, 7, of.jade);
        p.rect(9, 10, 3, 11, light.coral).rect(5, 14, 11, 3, light.coral);
        for (const [i, long] of [18, 14, 18, 9].entries()) p.rect(20, 19 - i * 4, long, 2, i % 2 ? of.steel : of.slate);
      });
      box(0, 0, 42, 42, 2, 34, advice, of.jade);
    },
  },
  lockers: {
    size: [72, 22, 82],
    build({ box }) {
      const doors = drawn(72, 78, of.denim, (p) => {
        for (let i = 0; i < 4; i++) {
          p.frame(i * 18, 2, 18, 74, of.denim, -1);
          for (const v of [62, 65, 68]) p.rect(i * 18 + 5, v, 8, 1, of.coal);
          p.rect(i * 18 + 13, 36, 2, 6, i === 2 ? light.coral : of.silver);
        }
      });
      box(0, 0, 0, 72, 20, 78, doors, of.denim);
    },
  },
  crates: {
    size: [76, 30, 62],
    build({ box }) {
      const crate = (u: number, off: number, z: number, size: number, tone: Ramp): void => {
        const side = planks(size, size, tone).frame(0, 0, size, size, tone, 1);
        box(u, off, z, size, Math.min(size, 26), size, side, tone);
      };
      crate(0, 0, 0, 30, of.wood);
      crate(6, 2, 30, 24, of.sand);
      crate(33, 0, 0, 26, of.olive);
      crate(60, 4, 0, 16, of.wood);
    },
  },
  pipes: {
    size: [146, 8, 170],
    build({ box }) {
      for (const [z, thick, tone] of [
        [152, 7, of.rust],
        [138, 5, of.steel],
        [128, 4, of.teal],
      ] as const) {
        box(0, 0, z, 146, thick, thick, tone, tone);
        for (const u of [22, 96]) box(u, 0, z - 1, 5, thick + 1, thick + 2, of.iron, of.iron);
      }
      box(58, 0, 60, 6, 6, 92, of.rust, of.rust);
      const gauge = drawn(18, 18, of.coal, (p) => p.rect(3, 3, 12, 12, light.paper).rect(8, 8, 2, 6, light.coral));
      box(52, 0, 84, 18, 7, 18, gauge, of.iron);
    },
  },
  lamp: {
    size: [30, 10, 136],
    build({ box }) {
      box(0, 0, 122, 30, 8, 4, of.iron, of.iron);
      box(2, 1, 115, 26, 6, 7, light.lamp, light.warm);
    },
  },
  /** For canals that run along x; it lies deep in the water. */
  boat: {
    size: [112, 28, 46],
    build({ box, ball }) {
      const hull = (u: number, z: number, length: number): void =>
        box(u, 2, z, length, 22, 7, planks(length, 7, of.wood), of.wood);
      hull(12, 0, 88);
      hull(4, 4, 12);
      hull(96, 4, 12);
      box(16, 5, 7, 80, 16, 1, of.umber, of.umber);
      for (const [i, tone] of [of.amber, of.leaf, of.coral].entries())
        for (const off of [8, 15]) ball(22 + i * 9, off, 10, 4, tone);
      for (const u of [52, 88]) box(u, 4, 7, 2, 2, 20, of.umber, of.umber);
      const cloth = drawn(42, 5, of.coral, (p) => {
        for (let u = 4; u < 42; u += 10) p.rect(u, 0, 5, 5, of.paper);
      });
      box(50, 2, 27, 42, 22, 4, cloth, of.coral);
    },
  },
  cooperative: {
    size: [104, 4, 76],
    build({ box }) {
      const sign = drawn(104, 22, of.jade, (p) => {
        p.frame(1, 1, 102, 20, of.amber);
        write(p, 'สหกรณ์ชุมชน', 0, 1, 104, 20, light.paper);
      });
      box(0, 0, 52, 104, 3, 22, sign, of.jade);
    },
  },
};

/** A street lamp, lit or dark. */
const streetLamp = (head: Ramp, under: Ramp): Site => {
  const site = new Site(8, 8, 124, 18);
  site.drum(4, 4, 0, 3.6, 7, of.slate);
  site.pole([4, 4, 6], [4, 4, 112], 1.4, of.iron);
  site.pole([4, 4, 112], [4, 17, 115], 1, of.iron);
  site.box(1, 10, 111, 6, 11, 3, { left: head, right: under, top: of.iron });
  return site;
};

/** A damaged street lamp: it leans, or is snapped, with its head on the ground. */
const brokenLamp = (snapped: boolean): Site => {
  const site = new Site(8, 8, 124, 64);
  site.drum(4, 4, 0, 3.6, 7, of.slate);
  if (!snapped) {
    site.pole([4, 4, 6], [17, -9, 106], 1.4, of.iron);
    site.pole([17, -9, 106], [19, 3, 105], 1, of.iron);
    site.box(17, -1, 101, 5, 10, 3, { left: of.steel, right: of.slate, top: of.iron });
    return site;
  }
  site.pole([4, 4, 6], [5, 3, 46], 1.4, of.iron);
  site.pole([5, 3, 46], [30, -22, 3], 1.4, of.iron);
  site.pole([30, -22, 3], [33, -14, 2], 1, of.iron);
  site.box(31, -17, 0, 6, 10, 3, { left: of.steel, right: of.slate, top: of.iron });
  return site;
};

/** A concrete pole with power cables. */
const powerPole = (transformer: boolean): Site => {
  const site = new Site(12, 12, 172, 26);
  const tone = of.concrete;
  site.box(3, 3, 0, 6, 6, 158, {
    left: new Panel(6, 158, tone).rect(0, 0, 6, 26, of.umber, -1),
    right: tone,
    top: tone,
  });
  for (const z of [150, 138]) site.box(-10, 4, z, 32, 4, 3, of.umber);
  for (const x of [-8, 2, 12, 20]) site.ball([x, 6, 155], 2, of.brick, 3);
  // Telephone and television cables.
  for (let i = 0; i < 5; i++) site.drum(6, 6, 104 + i * 4, 6 + ((i * 3) % 4), 3, of.coal, of.slate);
  for (const [x, y, z, r] of [
    [13, 8, 112, 7],
    [8, 14, 104, 8],
  ] as const)
    for (let i = 0; i < 12; i++) {
      const [a, b] = [i, i + 1].map((k) => (k / 12) * Math.PI * 2) as [number, number];
      site.pole(
        [x, y + Math.cos(a) * r, z + Math.sin(a) * r],
        [x, y + Math.cos(b) * r, z + Math.sin(b) * r],
        0.9,
        of.coal,
      );
    }
  if (transformer) {
    site.drum(18, 10, 116, 8, 19, of.steel, of.iron);
    site.box(8, 6, 118, 8, 3, 3, of.iron);
  }
  return site;
};

/** By name and wall: "shelf-north" is for the wall to the upper right corner, "shelf-west" for the other one. */
export const FURNISHINGS: Record<string, () => Site> = {
  ...Object.fromEntries(
    Object.entries(PIECES).flatMap(([name, piece]) => [
      [`${name}-north`, () => stand(piece, 'left')],
      [`${name}-west`, () => stand(piece, 'right')],
    ]),
  ),
  'street-lamp': () => streetLamp(light.lamp, light.warm),
  'street-lamp-dark': () => streetLamp(of.steel, of.slate),
  'street-lamp-leaning': () => brokenLamp(false),
  'street-lamp-snapped': () => brokenLamp(true),
  'power-pole': () => powerPole(false),
  'power-pole-transformer': () => powerPole(true),
};
