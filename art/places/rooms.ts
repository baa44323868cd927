/*
 * Builds the rooms seen from inside and the separate pieces of furniture, each as a `Site` of its
 * own. `room` joins a floor and two walls for the inn and the headquarters, whose functions paint
 * those panels first. The furniture records map a name to a function, so a piece is built anew on
 * each call and nothing is shared between two results. Within a piece, z 0 is the floor, and a
 * part that rests on another starts at the height where the lower one ends.
 */
import { glow, type Ramp } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import { bricks, corrugated, planks, plaster, window } from './facade.ts';
import { crate, lantern, pot } from './fittings.ts';
import { Panel } from './panel.ts';
import { Site, write } from './site.ts';

/** Rooms seen from inside, and their furniture. */

const drawn = (w: number, h: number, ground: Ramp, draw: (panel: Panel) => void): Panel => {
  // Lets a panel be painted right inside the options of a box. What the callback returns is
  // ignored, so it may end in a chain of calls.
  const panel = new Panel(w, h, ground);
  draw(panel);
  return panel;
};

/** Two walls and a floor. The left wall runs down to the left corner, the right one to the right corner. */
export function room(w: number, d: number, h: number, floor: Panel, left: Panel, right: Panel): Site {
  // Floor and walls lie outside the usable space: the floor from z -3 to 0, the walls from -5 to
  // 0. Furniture can therefore start at 0 on all axes. The left wall shows the right side of its
  // box and needs a panel `d` long; the right wall shows the left side and needs `w`.
  const site = new Site(w, d, h, 10);
  site.box(0, 0, -3, w, d, 3, { top: floor, left: of.umber, right: of.umber });
  site.box(-5, 0, 0, 5, d, h, { right: left, top: of.umber });
  site.box(0, -5, 0, w, 5, h, { left: right, top: of.umber });
  return site;
}

/**
 * Boards are 9 wide, and their joints start at a different place from row to row so that they
 * don't line up. The row at 9 starts at 63 % 46 = 17 and goes on in steps of 70.
 */
function teakFloor(w: number, d: number): Panel {
  const floor = new Panel(w, d, of.wood);
  for (let v = 0; v < d; v += 9) {
    floor.shade(0, v, w, 1, -1);
    for (let u = (v * 7) % 46; u < w; u += 46 + (v % 5) * 6) floor.shade(u, v, 1, 9, -1);
    if ((v / 9) % 3 === 1) floor.shade(0, v + 1, w, 8, 1);
  }
  return floor;
}

/**
 * `hung` runs last because windows and pictures may cover the posts, which stand 92 apart whatever
 * hangs there. The inn's window at 352 lies over the post at 368.
 */
function teakWall(w: number, h: number, hung: (panel: Panel) => void): Panel {
  const wall = new Panel(w, h, of.sand);
  wall
    .rect(0, 0, w, h * 0.34, of.wood)
    .rect(0, h * 0.34, w, 3, of.umber)
    .rect(0, h - 7, w, 7, of.umber);
  for (let u = 0; u < w; u += 14) wall.shade(u, 0, 1, h * 0.34, -1);
  for (let u = 0; u < w; u += 92) wall.rect(u, 0, 6, h, of.umber).rect(u, 0, 1, h, of.umber, 1);
  hung(wall);
  return wall;
}

/** Frosted glass, as it looks the same at any time of day. */
const FROSTED = glow(0x93a5a4);

/** The inn's hall, at three quarters of the game's size. */
export const INN = { w: 18 * 27, d: 16 * 27, h: 180 } as const;

export function innRoom(): Site {
  const { w, d, h } = INN;
  const glazed = (panel: Panel, u: number): void => {
    window(panel, u, 78, 56, 62, { frame: of.umber, lit: FROSTED, bars: 4, curtain: of.bone });
  };
  const picture = (panel: Panel, u: number, tone: Ramp): void => {
    panel
      .rect(u, 88, 36, 26, of.amber)
      .rect(u + 3, 91, 30, 20, tone)
      .rect(u + 8, 94, 20, 6, of.moss)
      .rect(u + 20, 102, 5, 5, light.warm);
  };
  // This wall is as long as the room is deep, and the other as long as the room is wide, as `room`
  // expects.
  const left = teakWall(d, h, (p) => {
    glazed(p, 34);
    picture(p, 122, of.sky);
    glazed(p, 188);
    picture(p, 300, of.rose);
    glazed(p, 352);
  });
  const right = teakWall(w, h, (p) => {
    picture(p, 20, of.sky);
    glazed(p, 104);
    p.rect(190, 74, 84, 60, of.umber).rect(194, 78, 76, 52, of.wood);
    // Eight hooks in two rows of four. Number 5 is in column 1 of row 1, so its plate starts at
    // 216, 108; the last column ends at 265, inside the board.
    for (let i = 0; i < 8; i++)
      p.rect(198 + (i % 4) * 18, 84 + Math.floor(i / 4) * 24, 13, 15, of.umber).rect(
        202 + (i % 4) * 18,
        88 + Math.floor(i / 4) * 24,
        3,
        6,
        light.warm,
      );
    glazed(p, 300);
    picture(p, 384, of.rose);
    glazed(p, 428);
  });
  const floor = teakFloor(w, d);
  const rug = (u: number, v: number, a: number, b: number): void => {
    floor
      .rect(u, v, a, b, of.brick)
      .frame(u + 3, v + 3, a - 6, b - 6, of.amber)
      .frame(u + 7, v + 7, a - 14, b - 14, of.coral);
  };
  // These rugs are painted onto the floor panel, so they have no height and must be done before
  // `room` receives it.
  rug(120, 60, 96, 64);
  rug(206, 300, 110, 84);
  return room(w, d, h, floor, left, right);
}

export function bed(): Site {
  const site = new Site(110, 110, 60);
  site.box(8, 8, 0, 88, 96, 14, { left: planks(88, 14, of.wood), right: planks(96, 14, of.wood), top: of.wood });
  const quilt = drawn(80, 64, of.coral, (p) => {
    for (let u = 0; u < 80; u += 16) p.rect(u, 0, 6, 64, of.amber);
    p.rect(0, 0, 80, 8, of.paper);
  });
  site.box(12, 12, 14, 80, 88, 9, { left: of.paper, right: of.paper, top: of.paper });
  // The quilt is 1 wider than the mattress on both sides and 2 higher, so that its faces cover the
  // mattress instead of coinciding with it.
  site.box(11, 36, 15, 82, 65, 10, { left: of.coral, right: of.coral, top: quilt });
  // The pillow is a flattened ball, 6 up and down from z 26. It reaches down to 20 and so sinks 3
  // into the mattress, which ends at 23.
  site.stage.ball([32, 24, 26], [17, 0, 0], [0, 9, 0], [0, 0, 6], { ramp: of.paper, part: 500 });
  site.stage.ball([72, 24, 26], [17, 0, 0], [0, 9, 0], [0, 0, 6], { ramp: of.paper, part: 501 });
  site.box(6, 4, 0, 92, 5, 44, { left: planks(92, 44, of.umber), right: of.umber, top: of.wood });
  for (const x of [8, 96]) site.ball([x, 6, 47], 4, of.amber);
  return site;
}

/** Stands beside each bed, for the lantern. */
export function stool(): Site {
  // Three legs are enough: the fourth would stand at 3, 3, the corner farthest from the viewer.
  // They are 13 high, which is where the seat begins.
  const site = new Site(24, 24, 20, 2);
  for (const [x, y] of [
    [3, 18],
    [18, 18],
    [18, 3],
  ] as const)
    site.box(x, y, 0, 3, 3, 13, of.umber);
  site.box(1, 1, 13, 22, 22, 3, { left: of.umber, right: of.umber, top: of.wood });
  return site;
}

export const INN_FURNITURE: Record<string, () => Site> = {
  curtain() {
    const site = new Site(12, 108, 150, 4);
    // Columns 35 to 73 lose their cloth up to row 96, which leaves a way through under a strip at
    // the top. The folds are drawn beside it, and the amber hem goes over them last.
    const cloth = drawn(108, 118, of.coral, (p) => {
      for (let u = 0; u < 108; u++) {
        if (u > 34 && u < 74) p.rect(u, 0, 1, 96, undefined);
        else if (u % 7 < 2) p.shade(u, 0, 1, 118, -1);
      }
      p.rect(0, 110, 108, 8, of.amber);
    });
    site.box(2, 0, 12, 2, 108, 118, { right: cloth, top: of.amber });
    return site;
  },
  lantern() {
    const site = new Site(18, 18, 46);
    // Calls the imported `lantern`, not this method: the name of a method in an object is not a
    // variable inside its body.
    lantern(site, 9, 9, 22, light.warm);
    return site;
  },
  desk() {
    const site = new Site(110, 58, 70);
    site.box(6, 10, 0, 98, 34, 36, {
      left: drawn(98, 36, of.wood, (p) =>
        p
          .frame(3, 3, 28, 28, of.umber)
          .frame(35, 3, 28, 28, of.umber)
          .frame(67, 3, 28, 28, of.umber)
          .rect(0, 32, 98, 4, of.amber),
      ),
      right: planks(34, 36, of.wood),
      top: of.umber,
    });
    site.box(18, 22, 36, 24, 14, 3, of.brick);
    site.ball([62, 28, 39], 4, of.amber, 4);
    pot(site, 90, 24, 36, of.leaf, of.rose);
    return site;
  },
  lounge() {
    const site = new Site(130, 100, 60);
    site.box(8, 6, 0, 100, 30, 18, { left: of.teal, right: of.teal, top: of.teal });
    site.box(8, 4, 0, 100, 8, 36, { left: of.teal, right: of.teal, top: of.jade });
    for (const x of [8, 100]) site.box(x, 6, 0, 9, 32, 25, of.teal);
    for (const [x, tone] of [
      [30, of.amber],
      [80, of.coral],
    ] as const)
      site.stage.ball([x, 16, 25], [9, 0, 0], [0, 4, 0], [0, 0, 8], { ramp: tone, part: 510 + x });
    site.drum(62, 68, 0, 20, 13, of.wood, of.umber);
    site.drum(58, 66, 13, 3, 5, of.paper);
    site.drum(70, 72, 13, 3, 5, of.paper);
    return site;
  },
  plant() {
    const site = new Site(40, 40, 90);
    site.drum(20, 20, 0, 10, 18, of.coral, of.umber);
    // Seven leaves spread evenly round the pot from its rim at z 18. Their tips are 14 out and
    // take the heights 52, 58 and 64 in turn.
    for (let i = 0; i < 7; i++) {
      const turn = (i / 7) * Math.PI * 2;
      site.stage.limb([20, 20, 18], [20 + Math.cos(turn) * 14, 20 + Math.sin(turn) * 14, 52 + (i % 3) * 6], 2.4, 5, {
        ramp: i % 2 ? of.leaf : of.moss,
        part: 520 + (i % 3),
      });
    }
    site.ball([20, 20, 58], 9, of.leaf, 11);
    return site;
  },
};

export const WORKSHOP_FURNITURE: Record<string, () => Site> = {
  'stone-rack'() {
    const site = new Site(110, 60, 90);
    site.box(4, 6, 0, 100, 26, 62, {
      left: drawn(100, 62, of.umber, (p) => {
        for (const v of [2, 22, 42]) {
          p.rect(4, v, 92, 17, of.coal);
          // Size and colour follow from the position, so the rack looks mixed without chance. At u
          // 21, v 2 the sum is 23: the stone is 6 + 3 = 9 high and steel. The fallback is there
          // for the type checker, as the index stays within 0 to 3.
          for (let u = 8; u < 88; u += 13)
            p.rect(u, v, 9, 6 + ((u + v) % 5), [of.slate, of.teal, of.violet, of.steel][(u + v) % 4] ?? of.slate);
        }
      }),
      right: planks(26, 62, of.umber),
      top: of.wood,
    });
    for (const [x, tone] of [
      [16, of.teal],
      [40, of.slate],
      [70, light.violet],
    ] as const)
      site.ball([x, 18, 66], 6, tone, 6);
    crate(site, 84, 38, 0, 15);
    return site;
  },
  forge() {
    const site = new Site(120, 80, 120);
    site.box(8, 6, 0, 84, 46, 40, {
      left: drawn(84, 40, of.slate, (p) => {
        // Rows with an even number start half a brick later, at 8, so that the upright joints are
        // staggered.
        for (let v = 0; v < 40; v += 8)
          for (let u = (v / 8) % 2 ? 0 : 8; u < 84; u += 16) p.frame(u, v, 16, 8, of.slate, -1);
        // The fire is built from the outside in, as each smaller and brighter patch has to cover
        // the one before. All four are centred on 42, half the front.
        p.rect(18, 4, 48, 24, of.coal)
          .rect(20, 4, 44, 20, light.coral)
          .rect(24, 4, 36, 14, light.warm)
          .rect(30, 4, 24, 8, light.lamp);
      }),
      right: bricks(46, 40, of.slate),
      top: of.iron,
    });
    // The hood begins on the hearth at 40 and the chimney on the hood at 66, each narrower than
    // what carries it.
    site.box(22, 12, 40, 48, 30, 26, { left: bricks(48, 26, of.slate), right: bricks(30, 26, of.slate), top: of.iron });
    site.box(32, 14, 66, 26, 22, 34, { left: bricks(26, 34, of.slate), right: bricks(22, 34, of.slate), top: of.coal });
    site.drum(104, 44, 0, 8, 13, of.wood);
    site.box(92, 38, 13, 26, 11, 8, of.steel);
    site.pole([100, 60, 0], [96, 46, 26], 1.2, of.wood);
    return site;
  },
  'repair-bench'() {
    const site = new Site(110, 60, 90);
    site.box(4, 4, 0, 100, 4, 66, {
      left: drawn(100, 66, of.teal, (p) => {
        // `h` is the length of a tool measured down from row 58, so the upper ends line up. A tool
        // of 18 hangs from 58 to 40.
        for (const [u, h, tone] of [
          [10, 18, of.silver],
          [22, 12, of.coral],
          [32, 20, of.silver],
          [44, 14, of.amber],
          [56, 18, of.silver],
          [68, 12, of.silver],
          [80, 16, of.coral],
        ] as const)
          p.rect(u, 58 - h, 4, h, tone).rect(u - 1, 54, 6, 4, tone);
      }),
      right: of.teal,
      top: of.jade,
    });
    site.box(4, 20, 20, 100, 28, 5, { left: of.wood, right: of.wood, top: planks(100, 28, of.wood) });
    for (const x of [8, 96]) site.box(x, 42, 0, 6, 6, 20, of.umber);
    site.box(18, 28, 25, 22, 12, 9, of.coral);
    site.drum(60, 34, 25, 6, 12, of.steel);
    site.box(76, 28, 25, 16, 10, 4, of.amber);
    return site;
  },
  'salvage-station'() {
    const site = new Site(120, 70, 90);
    site.box(6, 6, 0, 74, 42, 48, {
      left: drawn(74, 48, of.olive, (p) => {
        p.rect(10, 6, 54, 20, of.coal);
        for (let u = 12; u < 62; u += 6) p.rect(u, 22, 4, 4, of.silver).rect(u + 2, 6, 4, 4, of.silver);
        p.rect(10, 32, 18, 10, light.jade).rect(50, 36, 6, 6, light.coral).rect(60, 36, 6, 6, light.warm);
      }),
      right: corrugated(42, 48, of.olive, 0.2, 130),
      top: of.moss,
    });
    site.box(14, 12, 48, 56, 30, 10, of.steel);
    // The scraps lie on the floor and may run into each other, which makes them a heap: the first
    // spans x 90 to 103, the last 94 to 103.
    for (const [x, y, s, t] of [
      [90, 20, 13, of.rust],
      [98, 36, 12, of.steel],
      [86, 46, 11, of.denim],
      [94, 26, 9, of.amber],
    ] as const)
      site.box(x, y, 0, s, s, s * 0.7, t);
    return site;
  },
};

export const CLINIC_FURNITURE: Record<string, () => Site> = {
  'medicine-cabinet'() {
    const site = new Site(66, 34, 90);
    site.box(4, 6, 0, 56, 20, 66, {
      left: drawn(56, 66, of.paper, (p) => {
        for (const v of [20, 36, 50]) {
          p.rect(4, v, 48, 12, of.sky);
          // Bottles are 6 to 9 high and so stay below the top of their shelf, which is 12.
          for (let u = 7; u < 48; u += 7)
            p.rect(u, v, 4, 6 + ((u + v) % 4), [of.coral, of.jade, of.paper, of.amber][(u + v) % 4] ?? of.jade);
        }
        p.frame(4, 4, 23, 13, of.steel).frame(29, 4, 23, 13, of.steel);
      }),
      right: of.paper,
      top: of.jade,
    });
    return site;
  },
  'may-desk'() {
    const site = new Site(76, 40, 60);
    site.box(4, 8, 0, 68, 22, 27, {
      left: drawn(68, 27, of.paper, (p) =>
        p.rect(0, 22, 68, 5, of.jade).rect(28, 7, 4, 11, light.coral).rect(24, 10, 12, 4, light.coral),
      ),
      right: of.paper,
      top: of.jade,
    });
    site.box(12, 14, 27, 16, 3, 11, {
      left: drawn(16, 11, of.coal, (p) => p.rect(2, 2, 12, 7, light.cool)),
      right: of.coal,
      top: of.coal,
    });
    site.drum(52, 18, 27, 3, 7, light.jade);
    site.drum(60, 20, 27, 3, 5, light.coral);
    return site;
  },
  'exam-bed'() {
    const site = new Site(90, 54, 60);
    // The leg at 10, 14 is left out, since it would stand in the far corner behind the bed.
    for (const [x, y] of [
      [10, 42],
      [78, 42],
      [78, 14],
    ] as const)
      site.pole([x, y, 0], [x, y, 18], 1.5, of.steel);
    site.box(6, 10, 18, 78, 34, 6, { left: of.steel, right: of.steel, top: of.jade });
    site.box(6, 10, 24, 78, 34, 4, {
      left: of.paper,
      right: of.paper,
      top: drawn(78, 34, of.paper, (p) => p.rect(30, 0, 48, 34, of.sky)),
    });
    // Lies on the part of the sheet that the blue cover leaves free, and sinks 2 into the
    // mattress, which ends at 28.
    site.stage.ball([17, 27, 30], [8, 0, 0], [0, 12, 0], [0, 0, 4], { ramp: of.paper, part: 530 });
    site.pole([84, 8, 0], [84, 8, 52], 1, of.steel);
    site.box(79, 7, 42, 7, 3, 11, light.cool);
    return site;
  },
};

export const PET_FURNITURE: Record<string, () => Site> = {
  shelf() {
    const site = new Site(96, 32, 90);
    site.box(4, 4, 0, 88, 22, 60, {
      left: drawn(88, 60, of.wood, (p) => {
        for (const v of [4, 22, 40]) {
          p.rect(4, v, 80, 15, of.umber);
          for (let u = 7; u < 78; u += 11)
            p.rect(u, v, 8, 9 + ((u + v) % 4), [of.coral, of.leaf, of.amber, of.sky, of.rose][(u + v) % 5] ?? of.leaf);
        }
      }),
      right: of.wood,
      top: of.wood,
    });
    return site;
  },
  aquarium() {
    const site = new Site(66, 34, 70);
    site.box(4, 4, 0, 56, 24, 18, { left: planks(56, 18, of.wood), right: of.wood, top: of.wood });
    site.box(6, 6, 18, 52, 20, 26, {
      left: drawn(52, 26, glow(0x2f7f96), (p) => {
        p.rect(0, 0, 52, 4, of.sand).rect(0, 23, 52, 3, light.cool);
        for (const [u, v, tone] of [
          [10, 12, light.coral],
          [28, 17, light.warm],
          [38, 9, light.coral],
        ] as const)
          p.rect(u, v, 6, 3, tone).rect(u - 2, v, 2, 3, tone);
        // The weeds grow from the top of the sand at row 4 and sway by at most one pixel to either
        // side.
        for (const u of [18, 44]) for (let v = 4; v < 17; v++) p.dot(u + Math.sin(v / 2), v, of.leaf);
      }),
      right: glow(0x235f74),
      top: light.cool,
    });
    return site;
  },
  birdcage() {
    const site = new Site(40, 40, 90);
    site.drum(20, 20, 0, 9, 4, of.umber);
    site.pole([20, 20, 4], [20, 20, 26], 1.3, of.umber);
    site.drum(20, 20, 26, 13, 3, of.amber);
    // Ten bars lean inwards from a radius of 12 on the base to 4 at height 62, where the ball
    // above closes the dome.
    for (let i = 0; i < 10; i++) {
      const turn = (i / 10) * Math.PI * 2;
      site.pole(
        [20 + Math.cos(turn) * 12, 20 + Math.sin(turn) * 12, 29],
        [20 + Math.cos(turn) * 4, 20 + Math.sin(turn) * 4, 62],
        0.6,
        of.amber,
      );
    }
    site.ball([20, 20, 38], 4.6, light.warm, 6);
    site.ball([20, 20, 64], 3, of.amber);
    return site;
  },
  counter() {
    const site = new Site(76, 36, 60);
    site.box(4, 6, 0, 68, 22, 28, {
      left: drawn(68, 28, of.leaf, (p) =>
        p
          .rect(0, 23, 68, 5, of.paper)
          .rect(28, 6, 10, 8, of.paper)
          .rect(26, 15, 3, 4, of.paper)
          .rect(32, 17, 3, 4, of.paper)
          .rect(38, 15, 3, 4, of.paper),
      ),
      right: of.leaf,
      top: of.wood,
    });
    site.box(14, 12, 28, 14, 9, 8, of.coal);
    pot(site, 58, 16, 28, of.leaf, of.lemon);
    return site;
  },
  kennel() {
    const site = new Site(84, 84, 80);
    site.box(10, 10, 0, 62, 62, 34, {
      left: drawn(62, 34, of.coral, (p) => p.rect(18, 0, 26, 26, of.coal).rect(21, 26, 20, 3, of.coal)),
      right: planks(62, 34, of.coral),
      top: of.coral,
    });
    // The roof reaches 4 beyond the walls on each side. Its colour is a function of the place on
    // it: one row in eight is a shade darker.
    site.gable(6, 6, 34, 70, 70, 26, (_u, v) => [of.denim, Math.floor(v) % 8 === 0 ? -1 : 0], of.coral, false);
    return site;
  },
  'cat-tree'() {
    const site = new Site(58, 58, 110);
    site.box(6, 6, 0, 46, 46, 5, of.sand);
    // The post ends at 5 + 66 = 71, where its platform begins, and the shorter one at 39 in the
    // same way. One row in four is darker, like wound rope.
    site.drum(20, 22, 5, 4.6, 66, of.bone, of.bone, (_, up) => [of.bone, Math.floor(up) % 4 ? 0 : -1]);
    site.drum(40, 38, 5, 4.6, 34, of.bone, of.bone, (_, up) => [of.bone, Math.floor(up) % 4 ? 0 : -1]);
    site.drum(40, 38, 39, 14, 5, of.violet);
    site.drum(20, 22, 71, 15, 6, of.violet);
    site.ball([20, 22, 82], 7, of.orange, 6);
    return site;
  },
  'feed-sacks'() {
    const site = new Site(66, 56, 60);
    for (const [x, y, z, tone] of [
      [18, 20, 8, of.sand],
      [42, 22, 8, of.bone],
      [20, 40, 8, of.bone],
      [32, 26, 22, of.sand],
    ] as const) {
      // Adding x and z gives the four sacks different part numbers: 566, 590, 568 and 594. A new
      // sack needs a sum that is not yet taken.
      site.stage.ball([x, y, z], [14, 0, 0], [0, 10, 0], [0, 0, 9], { ramp: tone, part: 540 + x + z });
      site.stage.dab([x, y + 10, z], of.leaf, 6, 4, 12);
    }
    return site;
  },
  basket() {
    const site = new Site(60, 54, 40);
    site.drum(30, 27, 0, 22, 10, of.ochre, of.rose);
    site.ball([24, 26, 13], 8, of.orange, 6);
    site.ball([36, 28, 12], 7, of.paper, 5);
    return site;
  },
};

/** The command centre's hall: its picture is small, and the game draws it almost twice as large. */
export function headquartersRoom(): Site {
  const w = 236;
  const wall = (h: number, hung: (p: Panel) => void): Panel => {
    const panel = plaster(w, h, of.khaki, 140);
    panel
      .rect(0, 0, w, 30, of.olive)
      .rect(0, 30, w, 2, of.amber)
      .rect(0, h - 5, w, 5, of.umber);
    hung(panel);
    return panel;
  };
  const left = wall(118, (p) => {
    p.rect(8, 84, 20, 26, of.coral).rect(8, 92, 20, 8, of.paper);
  });
  const right = wall(118, (p) => {
    p.rect(154, 48, 64, 44, of.umber).rect(157, 51, 58, 38, of.bone);
    // Draws the river column by column along a sine curve. Its lower edge moves between 59 and 73,
    // so with a width of 4 it stays on the map.
    for (let u = 160; u < 210; u++) p.rect(u, 66 + Math.sin(u / 8) * 7, 1, 4, of.sky);
    for (const [a, b] of [
      [166, 78],
      [184, 60],
      [202, 74],
    ] as const)
      p.rect(a, b, 4, 4, light.coral);
    write(p, 'คลังเมือง', 150, 94, 72, 16, light.warm, 13);
  });
  const floor = new Panel(w, w, of.umber);
  // Boards are 7 wide here, and their joints move back by 5 from row to row: 0, 35, 30 and so on.
  for (let v = 0; v < w; v += 7) {
    floor.shade(0, v, w, 1, -1);
    for (let u = (v * 5) % 40; u < w; u += 40) floor.shade(u, v, 1, 7, -1);
  }
  const site = room(w, w, 118, floor, left, right);
  stores(site);
  return site;
}

/** Shelves with the city's stores, on the tiles along the walls that nobody can walk on. */
function stores(site: Site): void {
  const [deep, high] = [37, 38];
  const racks = (long: number): Panel =>
    drawn(long, high, of.umber, (p) => {
      // `i` counts the bays and feeds the pattern of the goods. The last bay of the long rack
      // starts at 194 and ends at 223, just inside its 224.
      for (let u = 2, i = 0; u < long - 20; u += 32, i++)
        for (const v of [3, 21]) {
          p.rect(u, v, 29, 14, of.coal);
          // Three boxes a bay, 6, 9 or 12 high, which fits under the 14 of the bay. In bay 1 on
          // the lower shelf the first is 6 + 1 * 3 = 9 high and sand.
          for (let k = 0; k < 3; k++)
            p.rect(
              u + 2 + k * 9,
              v,
              7,
              6 + ((i + k + v) % 3) * 3,
              [of.wood, of.olive, of.sand, of.teal][(i * 3 + k + v) % 4] ?? of.wood,
            );
        }
    });
  site.box(6, 6, 0, 224, deep, high, { left: racks(224), right: of.umber, top: planks(224, deep, of.wood) });
  // Starts at y 43, where the first rack ends, so that the two meet in the corner without
  // overlapping.
  site.box(6, 43, 0, deep, 142, high, { left: of.umber, right: racks(142), top: planks(deep, 142, of.wood) });
  for (const [x, y, size, tone] of [
    [60, 14, 15, of.wood],
    [78, 18, 12, of.ochre],
    [10, 12, 18, of.khaki],
    [118, 12, 16, of.olive],
    [137, 20, 11, of.wood],
    [176, 14, 14, of.sand],
    [212, 16, 12, of.wood],
    [14, 62, 16, of.wood],
    [20, 84, 12, of.olive],
    [12, 122, 17, of.ochre],
    [16, 146, 13, of.wood],
    [14, 166, 15, of.khaki],
  ] as const)
    crate(site, x, y, high, size, tone);
  // These two stand on the floor and begin 1 inside the front of the rack, so no gap shows behind
  // them.
  for (const [x, tone] of [
    [180, of.wood],
    [205, of.ochre],
  ] as const)
    crate(site, x, 42, 0, 23, tone);
}

export const HQ_FURNITURE_ART: Record<string, () => Site> = {
  safe() {
    const site = new Site(60, 60, 80);
    site.box(8, 8, 0, 42, 42, 54, {
      left: drawn(42, 54, of.iron, (p) =>
        p
          .frame(3, 3, 36, 48, of.steel)
          .rect(16, 22, 12, 12, of.silver)
          .rect(20, 26, 4, 4, of.coal)
          .rect(33, 30, 3, 10, light.warm),
      ),
      right: of.iron,
      top: of.steel,
    });
    return site;
  },
  desk() {
    const site = new Site(88, 50, 60);
    site.box(4, 8, 0, 78, 32, 28, {
      left: drawn(78, 28, of.wood, (p) =>
        p.frame(3, 3, 22, 20, of.umber).frame(53, 3, 22, 20, of.umber).rect(0, 24, 78, 4, of.umber),
      ),
      right: planks(32, 28, of.wood),
      top: of.olive,
    });
    site.box(14, 16, 28, 16, 12, 3, of.bone);
    site.drum(62, 18, 28, 3, 8, of.coal);
    site.ball([62, 18, 39], 5, light.warm, 4);
    return site;
  },
  'diamond-desk'() {
    const site = new Site(88, 50, 60);
    site.box(4, 8, 0, 78, 32, 28, {
      left: drawn(78, 28, of.plum, (p) =>
        p.frame(2, 2, 74, 21, of.amber).rect(0, 24, 78, 4, of.amber).rect(34, 8, 10, 8, light.cool),
      ),
      right: of.plum,
      top: of.violet,
    });
    site.stage.limb([40, 24, 30], [40, 24, 38], 2, 8, { ramp: light.cool, part: 550 });
    site.ball([40, 24, 42], 5, light.cool, 2);
    for (const x of [18, 64]) site.drum(x, 24, 28, 5, 4, of.amber);
    return site;
  },
};

export function rug(): Site {
  const site = new Site(122, 122, 4, 2);
  const cloth = new Panel(118, 118, of.brick);
  cloth.frame(4, 4, 110, 110, of.amber).frame(8, 8, 102, 102, of.coral).frame(14, 14, 90, 90, of.amber);
  // The squares share the centre 59, half the cloth, and have to be drawn from large to small.
  cloth.rect(37, 37, 44, 44, of.coral).frame(41, 41, 36, 36, of.amber).rect(52, 52, 14, 14, of.brick);
  site.box(2, 2, 0, 118, 118, 1, { top: cloth, left: of.brick, right: of.brick });
  return site;
}
