/*
 * Builds the sword school, its banners, its hall and the parts of the fight ring. Walls are
 * painted flat as panels, from timber through windows to hangings, and then become the left and
 * right faces of boxes or of a room. school, banners and BANNER_CORNERS share SCHOOL, CLOTH and
 * POLES, which keeps the separately drawn cloth under the bars of its poles. BANNER_CORNERS is
 * worked out while the module loads and must stay below those three; the functions read them only
 * when called.
 */
import { ramp, type Ramp } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import type { Vec } from '../kit/solid.ts';
import { band, corrugated, planks, plaster, tiles, window } from './facade.ts';
import { crate, lantern, pot, tree } from './fittings.ts';
import { Panel } from './panel.ts';
import { room } from './rooms.ts';
import { Site, TILE, write } from './site.ts';

/** Dark floors, on which seals and the red warnings of blows are visible. */
const [BOARDS, MATS] = [ramp(0x3d3330), ramp(0x46493f)];

/** The sword school at the bend of the canal, inside and out, and the fight ring behind the warehouse. */

const T = TILE;
/**
 * Size of the site for both the school and its banners. If the two differed, the banners would no
 * longer lie over their poles.
 */
const SCHOOL = { w: 7 * T, d: 5 * T, high: 300 } as const;
/**
 * Height of the ground floor's walls. The upper floor, both roofs and the ridge are placed
 * relative to it, so a change here lifts them all.
 */
const WALL = 62;

const timber = (w: number, h: number, seed: number): Panel => {
  const wall = plaster(w, h, of.bone, seed);
  wall
    .rect(0, 0, w, 16, of.umber)
    .rect(0, h - 5, w, 5, of.umber)
    .rect(0, 15, w, 2, of.wood);
  // Posts are painted after the beams and so run through them, 27 apart with a light left edge.
  // The windows of the school start 9 after a post, at 9, 36, 144 or 171, so that they fit
  // between.
  for (let u = 0; u < w; u += 27) wall.rect(u, 0, 4, h, of.umber).rect(u, 0, 1, h, of.umber, 1);
  return wall;
};

/** Paper windows with light behind them. */
const screen = (wall: Panel, u: number, v: number, w: number, h: number): void => {
  // The frame reaches one cell beyond the given area on all sides; the lattice inside has openings
  // of 6 by 8.
  wall.rect(u - 1, v - 1, w + 2, h + 2, of.umber).rect(u, v, w, h, light.lamp);
  for (let x = 0; x < w; x += 6) wall.rect(u + x, v, 1, h, of.wood);
  for (let y = 0; y < h; y += 8) wall.rect(u, v + y, w, 1, of.wood);
};

/** A roof whose eaves turn up, in three steps. */
function eaves(site: Site, x: number, y: number, z: number, w: number, d: number, h: number): void {
  const slate = tiles(of.navy, of.denim);
  site.box(x, y, z - 3, w, d, 4, of.umber);
  site.hip(x - 4, y - 4, z, w + 8, d + 8, h, slate);
  // Three corners get an upturned tip; the one at low x and low y, away from the two painted
  // faces, has none. The comparisons with x and y turn a tip outwards: a corner at x - 4 leans to
  // -4, one at x + w + 4 to +4.
  for (const [cx, cy] of [
    [x - 4, y + d + 4],
    [x + w + 4, y + d + 4],
    [x + w + 4, y - 4],
  ] as const) {
    site.pole([cx, cy, z], [cx + (cx > x ? 4 : -4), cy + (cy > y ? 4 : -4), z + 7], 1.8, of.denim);
    site.ball([cx + (cx > x ? 4 : -4), cy + (cy > y ? 4 : -4), z + 8], 2, light.warm);
  }
}

export function school(): Site {
  const { w, d, high } = SCHOOL;
  const site = new Site(w, d, high);
  site.box(2, 2, 0, w - 4, d - 4, 8, of.concrete);
  const left = timber(w - 36, WALL, 61);
  const right = timber(d - 36, WALL, 62);
  for (const u of [9, 36, 144, 171]) screen(left, u, 20, 18, 30);
  // The gate is painted over the wall in layers: dark frame, warm light, then a brighter strip
  // from 30 to 42.
  left.rect(80, 0, 56, 46, of.umber).rect(84, 0, 48, 42, light.warm).rect(84, 30, 48, 12, light.lamp);
  for (const u of [96, 108, 120]) left.rect(u, 0, 1, 42, of.umber);
  for (const u of [9, 36, 63, 90, 117]) screen(right, u, 20, 18, 30);
  site.box(18, 18, 8, w - 36, d - 36, WALL, { left, right, top: of.umber });
  eaves(site, 8, 8, 8 + WALL, w - 16, d - 16, 34);

  const upper = timber(w - 116, 40, 63);
  const side = timber(d - 100, 40, 64);
  for (let u = 9; u < w - 130; u += 27) screen(upper, u, 14, 18, 18);
  for (let u = 9; u < d - 110; u += 27) screen(side, u, 14, 18, 18);
  // The upper floor begins at 88, while the lower roof spans 70 to 104, so its foot is sunk into
  // that roof. Its insets of 58 and 50 are half of 116 and 100, which centres it.
  site.box(58, 50, WALL + 26, w - 116, d - 100, 46, { left: upper, right: side, top: of.umber });
  // The second roof sits at WALL + 72 = 134, the top of the box below: 88 + 46.
  eaves(site, 48, 40, WALL + 72, w - 96, d - 80, 46);
  site.pole([w / 2 - 34, d / 2, WALL + 117], [w / 2 + 34, d / 2, WALL + 117], 2.6, of.denim);
  for (const x of [-36, 36]) site.ball([w / 2 + x, d / 2, WALL + 121], 3.6, light.warm, 5);

  const board = new Panel(86, 17, of.umber);
  write(board.frame(0, 0, 86, 17, of.amber), 'สำนักคุ้งซากุระ', 0, 1, 86, 15, light.lamp, 12);
  site.box(83, d - 6, 64, 86, 3, 17, { left: board, right: of.umber, top: of.amber });

  // Steps, lanterns, the two poles for the banners and an old tree in bloom.
  for (let i = 0; i < 3; i++) site.box(98, d - 20 + i * 7, 0, 56, 8, 8 - i * 2.6, of.steel);
  // The lanterns flank the steps, which run from 98 to 154, at a distance of 6 on both sides. The
  // steps drop from 8, the height of the plinth, to 5.4 and 2.8.
  for (const x of [92, 160]) lantern(site, x, d - 2, 44);
  for (const x of POLES) {
    site.pole([x, d - 1, 0], [x, d - 1, 108], 1.5, of.umber);
    // The bar hangs at 104, one above the top edge of the cloth at 23 + 80 = 103.
    site.pole([x - 2, d - 1, 104], [x + CLOTH + 1, d - 1, 104], 1, of.umber);
    site.ball([x, d - 1, 110], 2.4, light.warm);
  }
  tree(site, w - 22, 36, 88, of.rose);
  // Fallen petals, scattered by remainders instead of random numbers. 37 leaves 3 on division by
  // 34, so x moves on by 3 and wraps round, and the 22 petals get different x values. They lie at
  // 8, on top of the plinth.
  for (let i = 0; i < 22; i++) site.stage.dab([w - 36 + ((i * 37) % 34), 34 + ((i * 53) % 60), 8], of.rose, 2, 1, 6);
  pot(site, 22, d - 10, 8, of.moss, of.rose);
  return site;
}

const CLOTH = 22;
const POLES = [38, 186] as const;

/** Only the banners, on a site of the same size, as the game draws them waving in front of the school. */
export function banners(): Site {
  const { w, d, high } = SCHOOL;
  const site = new Site(w, d, high);
  for (const x of POLES) {
    const cloth = new Panel(CLOTH, 80, of.coral);
    cloth
      .rect(0, 0, CLOTH, 5, of.amber)
      .rect(0, 75, CLOTH, 5, of.amber)
      .rect(3, 8, 1, 64, of.rose)
      .rect(CLOTH - 4, 8, 1, 64, of.rose);
    // Centres of five pale squares around the amber one, which together make a blossom.
    for (const [a, b] of [
      [11, 56],
      [7, 52],
      [15, 52],
      [9, 47],
      [13, 47],
    ] as const)
      cloth.rect(a - 2, b - 2, 4, 4, of.paper);
    cloth.rect(10, 50, 2, 2, of.amber);
    for (let v = 14; v < 40; v += 9) cloth.rect(8, v, 6, 1, of.paper).rect(10, v - 2, 2, 6, of.paper);
    site.box(x, d - 1, 23, CLOTH, 1.4, 80, { left: cloth, right: of.brick, top: of.umber });
  }
  return site;
}

/** The corners of the banners as they hang, top first. */
export const BANNER_CORNERS: readonly (readonly Vec[])[] = POLES.map((x) => {
  // The front face of the banner's box: it starts at d - 1 and is 1.4 deep. A cloth drawn between
  // these corners therefore lies exactly where banners puts it.
  const y = SCHOOL.d + 0.4;
  return [
    [x, y, 103],
    [x + CLOTH, y, 103],
    [x + CLOTH, y, 23],
    [x, y, 23],
  ];
});

/** The school's hall at three quarters of the game's size: 18 tiles each way. */
export const HALL = 18 * 27;
export function hall(): Site {
  const h = 170;
  const floor = new Panel(HALL, HALL, BOARDS);
  for (let v = 0; v < HALL; v += 9) {
    floor.shade(0, v, HALL, 1, -1);
    // The joints move by 3 from one board to the next, since 9 * 7 leaves 3 on division by 60, so
    // they don't line up.
    for (let u = (v * 7) % 60; u < HALL; u += 60) floor.shade(u, v, 1, 9, -1);
  }
  // Mats all round, the bare boards of the fighting ground in the middle.
  const edge = 2 * 27;
  for (let v = 0; v < HALL; v += 27)
    for (let u = 0; u < HALL; u += 54) {
      // Mats are 54 by 27, and odd rows are shifted by half a mat, like bricks.
      const a = u + ((v / 27) % 2) * 27;
      // Skips mats wholly inside the fighting ground. It only saves work, as the test on the
      // halves below would drop both parts as well.
      if (a >= edge && a + 54 <= HALL - edge && v >= edge && v < HALL - edge) continue;
      for (let k = 0; k < 54; k += 27) {
        // Halves are placed one by one, so a shifted mat can wrap round: one that begins at 459
        // has its second half at 486 % 486 = 0. A mat at 27 keeps its first half and loses the
        // second, which would lie on the bare boards.
        const x = (a + k) % HALL;
        if (x >= edge && x < HALL - edge && v >= edge && v < HALL - edge) continue;
        floor.rect(x, v, 27, 27, MATS);
        for (let i = 2; i < 27; i += 3) floor.shade(x, v + i, 27, 1, 1);
        floor.rect(x, v, 27, 2, of.navy);
        // Only the first half gets an upright edge, or a mat would look like two square ones.
        if (!k) floor.rect(x, v, 2, 27, of.navy);
      }
    }
  floor
    .frame(edge, edge, HALL - 2 * edge, HALL - 2 * edge, of.umber)
    .frame(edge + 2, edge + 2, HALL - 2 * edge - 4, HALL - 2 * edge - 4, of.amber);
  const [cx, cy] = [HALL / 2, HALL / 2];
  for (let i = 0; i < 5; i++) {
    const turn = (i / 5) * Math.PI * 2 - Math.PI / 2;
    for (let y = -16; y <= 16; y++)
      for (let x = -16; x <= 16; x++) {
        // Turns the cell back into the petal's own axes, px along it and py across, where a petal
        // is a plain ellipse of 16 by 10. The square from -16 to 16 is just large enough for any
        // turn.
        const [px, py] = [x * Math.cos(turn) + y * Math.sin(turn), -x * Math.sin(turn) + y * Math.cos(turn)];
        // The petal's centre lies 20 out, so it reaches from 4 to 36 from the middle; the amber
        // square painted last covers the gap inside.
        if ((px / 16) ** 2 + (py / 10) ** 2 < 1)
          floor.rect(cx + Math.cos(turn) * 20 + x, cy + Math.sin(turn) * 20 + y, 1, 1, of.rose, px > 6 ? 1 : 0);
      }
  }
  floor.rect(cx - 4, cy - 4, 8, 8, of.amber);

  const side = (seed: number, hung: (wall: Panel) => void): Panel => {
    const wall = timber(HALL, h, seed);
    // Windows are 50 wide and 81 apart, which leaves gaps of 31 starting at 64. Racks and scrolls
    // hang in those gaps, at 68 plus multiples of 81, give or take one.
    for (let u = 14; u < HALL - 40; u += 81) screen(wall, u, 48, 50, 70);
    hung(wall);
    return wall;
  };
  const rack = (wall: Panel, u: number): void => {
    wall.rect(u, 34, 24, 92, of.umber);
    for (const v of [46, 62, 78, 94, 110])
      wall
        .rect(u - 4, v, 32, 2, of.silver)
        .rect(u - 4, v, 8, 2, of.coral)
        .rect(u + 4, v - 1, 2, 4, of.amber);
  };
  const scroll = (wall: Panel, u: number, tone: Ramp): void => {
    wall
      .rect(u, 50, 22, 76, of.paper)
      .rect(u - 2, 48, 26, 3, of.umber)
      .rect(u - 2, 125, 26, 3, of.umber);
    wall
      .rect(u + 9, 60, 3, 52, of.coal)
      .rect(u + 5, 100, 11, 3, of.coal)
      .rect(u + 5, 78, 12, 3, of.coal)
      .rect(u + 13, 58, 5, 5, tone);
  };
  const left = side(65, (wall) => {
    rack(wall, 68);
    scroll(wall, 150, of.coral);
    rack(wall, 230);
    scroll(wall, 311, of.coral);
    rack(wall, 392);
  });
  const right = side(66, (wall) => {
    scroll(wall, 68, of.coral);
    rack(wall, 149);
    scroll(wall, 311, of.coral);
    rack(wall, 392);
    // This board is wider than a gap and covers parts of two windows, which works because hangings
    // are painted after them.
    wall.rect(206, 40, 76, 90, of.umber).rect(210, 44, 68, 82, of.brick);
    write(wall, 'เจ็ดสัตย์', 210, 70, 68, 34, light.lamp, 19);
  });
  const site = room(HALL, HALL, h, floor, left, right);
  for (const at of [60, 200, 340]) {
    lantern(site, at, 14, 120);
    lantern(site, 14, at, 120);
  }
  return site;
}

/** Walls and fences of the fight ring, as panels that the game stretches. */
export const RING_PANELS: Record<string, (w: number) => Panel> = {
  wall: (w) => {
    const wall = corrugated(w, 150, of.iron, 0.3, 71);
    wall.rect(0, 0, w, 26, of.concrete).rect(0, 26, w, 2, of.slate);
    window(wall, 26, 96, 44, 24, { frame: of.slate, bars: 4, broken: true });
    // Measured from the right end, so the window stays there when the wall is stretched. On walls
    // narrower than 150 the frames of the two windows would overlap.
    window(wall, w - 76, 96, 44, 24, { frame: of.slate, bars: 4, lit: light.cool });
    wall.rect(84, 44, 46, 34, of.coral).frame(84, 44, 46, 34, of.paper);
    write(wall, '77', 84, 46, 46, 30, light.lamp, 30);
    band(wall, 144, 6, of.rust);
    return wall;
  },
  fence: (w) => {
    const fence = new Panel(w, 70, of.coal);
    // Empties the whole panel again, so that only the mesh, posts and rails painted next are
    // solid.
    fence.rect(0, 0, w, 70, undefined);
    // Two sets of diagonals, 8 apart, form the mesh. 800 is a multiple of 8 and doesn't move the
    // lines.
    for (let u = 0; u < w; u++)
      for (let v = 6; v < 62; v++) if ((u + v) % 8 === 0 || (u - v + 800) % 8 === 0) fence.dot(u, v, of.steel);
    for (let u = 0; u < w; u += 44) fence.rect(u, 0, 4, 70, of.coral);
    return fence.rect(0, 60, w, 4, of.amber).rect(0, 2, w, 3, of.slate);
  },
};

export const RING_FURNITURE: Record<string, () => Site> = {
  bleachers() {
    const site = new Site(60, 108, 80);
    // The levels share their back edge and shrink by 13, from 52 to 13, so the steps descend
    // towards larger x.
    for (let i = 0; i < 4; i++)
      site.box(4, 4, i * 11, 52 - i * 13, 100, 9, {
        left: of.iron,
        right: planks(100, 9, i % 2 ? of.amber : of.wood),
        top: i % 2 ? of.amber : of.wood,
      });
    // Stands on the lowest level, whose top is at 9; the next one ends at x 43 and leaves room for
    // it.
    crate(site, 44, 92, 9, 10, of.coral);
    return site;
  },
  registration() {
    const site = new Site(96, 40, 90);
    const front = new Panel(84, 28, of.brick);
    write(front.frame(2, 2, 80, 24, of.amber), 'ลงทะเบียน', 2, 3, 80, 22, light.lamp, 17);
    site.box(6, 8, 0, 84, 22, 28, { left: front, right: of.brick, top: of.wood });
    site.box(18, 12, 28, 16, 11, 3, of.paper);
    site.box(58, 12, 28, 16, 12, 9, of.coal);
    for (const x of [10, 84]) site.pole([x, 8, 28], [x, 8, 74], 1.2, of.slate);
    site.box(6, 6, 70, 84, 4, 12, { left: plaster(84, 12, of.coral, 72), right: of.coral, top: of.amber });
    return site;
  },
  medical() {
    const site = new Site(84, 40, 70);
    // The couch lies at 12, the height of its legs, and its top at 18 carries the case.
    site.box(6, 8, 12, 70, 24, 6, { left: of.steel, right: of.steel, top: of.paper });
    for (const [x, y] of [
      [9, 28],
      [72, 28],
      [72, 12],
    ] as const)
      site.pole([x, y, 0], [x, y, 12], 1.3, of.steel);
    const kit = new Panel(22, 15, of.paper);
    site.box(46, 12, 18, 22, 13, 15, {
      left: kit.rect(9, 3, 4, 9, light.coral).rect(6, 6, 10, 3, light.coral),
      right: of.paper,
      top: of.silver,
    });
    site.ball([18, 20, 21], 7, of.sky, 4);
    site.pole([78, 6, 0], [78, 6, 56], 0.9, of.steel);
    site.box(74, 5, 44, 7, 3, 11, light.cool);
    return site;
  },
  training() {
    const site = new Site(56, 48, 100);
    site.pole([10, 24, 0], [10, 24, 84], 2, of.slate);
    site.pole([10, 24, 84], [34, 24, 84], 2, of.slate);
    site.pole([34, 24, 84], [34, 24, 72], 0.8, of.steel);
    // The bag's top is at 26 + 46 = 72, the lower end of the rope. The callback adds a pale band
    // between 20 and 26 above the bag's foot.
    site.drum(34, 24, 26, 9, 46, of.brick, of.coral, (_turn, up) => (up > 20 && up < 26 ? of.paper : of.brick));
    site.box(2, 14, 0, 18, 20, 4, of.slate);
    return site;
  },
};
