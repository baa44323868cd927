/*
 * Builds small scenes from boxes, poles, balls and painted panels, each on a Site of its own. The
 * entries of `HUB` are functions, so a scene is put together when its entry is called, and a
 * second call gives a second Site. Services with a desk mostly go through `counter`, which places
 * wall, desk and sign and then lets a callback add its things; the other entries place their parts
 * themselves. The last three functions stand outside the table, and `blockade` draws one moment of
 * a movement from its argument.
 */
import { glow, type Ramp } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import { bricks, corrugated, planks, plaster, striped } from './facade.ts';
import { barrel, bulb, crate, goods, lantern, pot, railing, sign } from './fittings.ts';
import { Panel } from './panel.ts';
import { container } from './props.ts';
import { Site, write } from './site.ts';

/** The tower that shelters the west bank, what stands on its floors, and the crane at its gate. */

const drawn = (w: number, h: number, ground: Ramp, draw: (panel: Panel) => void): Panel => {
  const panel = new Panel(w, h, ground);
  draw(panel);
  return panel;
};

type Furniture = () => Site;

/** A counter with a back wall; `fill` adds the things by which players recognise the service. */
function counter(tone: Ramp, text: string, fill: (site: Site) => void, back = 56): Furniture {
  // The wall covers y 2 to 6, and the desk y 26 to 42 with its top at z 22. The callbacks repeat
  // these numbers: what lies on the desk starts at z 22, what stands behind it keeps between y 6
  // and 26. Move wall or desk and the callbacks must follow.
  return () => {
    const site = new Site(92, 46, 90);
    site.box(4, 2, 0, 84, 4, back, { left: planks(84, back, of.umber), right: of.umber, top: tone });
    site.box(4, 26, 0, 84, 16, 22, {
      left: drawn(84, 22, tone, (p) => p.frame(0, 0, 84, 22, tone, -1).rect(0, 18, 84, 4, of.wood)),
      right: tone,
      top: of.wood,
    });
    // Centred on x 46, half the site's width. `length` also counts Thai vowel signs and tone
    // marks, so ต้อนรับ has 7 and gets a board 70 wide from x 11 to 81. The board ends one below
    // the wall's top: 56 - 17 + 16 = 55.
    sign(site, text, 'left', 46 - text.length * 5, 6, back - 17, Math.max(40, text.length * 10), 16, tone, light.lamp);
    fill(site);
    return site;
  };
}

/**
 * Each tone becomes one box, 7 wide in steps of 11, which leaves gaps of 4. Heights repeat as 6,
 * 8, 10, and odd boxes sit one higher, so the row looks uneven without chance. Six tones reach
 * from x 10 to 72.
 */
const shelf = (site: Site, tones: readonly Ramp[], z = 24): void =>
  tones.forEach((tone, i) => site.box(10 + i * 11, 6, z + (i % 2) * 1, 7, 5, 6 + (i % 3) * 2, tone));

/**
 * Any string passes the type check as a key, so a misspelt one gives undefined at run time instead
 * of an error here.
 */
export const HUB: Record<string, Furniture> = {
  'bangphlat-atrium'() {
    const site = new Site(140, 90, 90);
    site.box(2, 2, 0, 136, 4, 70, {
      left: drawn(136, 70, of.slate, (p) => {
        // Windows start at u 4, 26, 48, 70, 92 and 114; the last ends at 132, inside the 136 of
        // the wall.
        for (let u = 4; u < 130; u += 22) p.rect(u, 6, 18, 58, of.denim).rect(u + 2, 44, 5, 14, of.sky);
      }),
      right: of.slate,
      top: of.amber,
    });
    // The pots below start at z 8 because that is the height of this drum.
    site.drum(70, 50, 0, 24, 8, of.paper, of.moss);
    pot(site, 62, 46, 8, of.leaf, of.rose);
    pot(site, 78, 54, 8, of.leaf, of.amber);
    return site;
  },
  'bangphlat-warehouse'() {
    const site = new Site(140, 90, 90);
    site.box(2, 2, 0, 136, 84, 48, {
      left: corrugated(136, 48, of.steel, 0.3, 100),
      right: corrugated(84, 48, of.steel, 0.3, 101),
      top: of.iron,
    });
    // The box ends at y 86, so y 87 holds the board just in front of the wall instead of inside
    // it.
    sign(site, 'คลัง', 'left', 40, 87, 26, 56, 18, of.navy, light.warm);
    crate(site, 100, 88, 0, 16);
    return site;
  },
  'bangphlat-workshop'() {
    const site = new Site(140, 90, 90);
    site.box(2, 2, 0, 136, 84, 48, { left: bricks(136, 48, of.rust), right: bricks(84, 48, of.rust), top: of.iron });
    sign(site, 'ช่าง', 'left', 40, 87, 26, 56, 18, of.umber, light.warm);
    barrel(site, 110, 94, 0, of.coral);
    return site;
  },
  'bangphlat-clinic'() {
    const site = new Site(140, 90, 90);
    site.box(2, 2, 0, 136, 84, 48, {
      left: plaster(136, 48, of.paper, 102),
      right: plaster(84, 48, of.paper, 103),
      top: of.jade,
    });
    sign(site, 'พยาบาล', 'left', 32, 87, 26, 72, 18, of.jade);
    return site;
  },
  'bangphlat-roof-route'() {
    const site = new Site(120, 80, 90);
    site.box(10, 10, 0, 60, 50, 56, { left: plaster(60, 56, of.slate, 104), right: of.slate, top: of.iron });
    railing(site, 'left', 4, 74, 0, 110, 18, of.amber);
    sign(site, 'บันไดหนีไฟ', 'left', 8, 61, 34, 66, 15, of.jade);
    return site;
  },

  'bangphlat-service-warehouse': counter(of.denim, 'คลัง', (site) => {
    crate(site, 60, 28, 22, 13);
    crate(site, 10, 8, 0, 18);
    // Stands on the crate before it, hence z 18, and is small enough to stay within its edges.
    crate(site, 12, 10, 18, 14);
    site.box(34, 30, 22, 16, 8, 2, of.paper);
  }),
  'bangphlat-service-generator'() {
    const site = new Site(90, 60, 80);
    site.box(4, 4, 0, 82, 52, 6, of.slate);
    const side = drawn(62, 36, of.amber, (p) => {
      for (let u = 6; u < 30; u += 4) p.rect(u, 8, 2, 20, of.coal);
      p.rect(38, 10, 18, 18, of.slate)
        .rect(41, 20, 4, 4, light.jade)
        .rect(48, 20, 4, 4, light.coral)
        .rect(41, 13, 11, 3, light.lamp)
        .rect(0, 32, 62, 4, of.coal);
    });
    site.box(10, 14, 6, 62, 34, 36, { left: side, right: corrugated(34, 36, of.amber, 0, 105), top: of.ochre });
    // Starts at z 42, the top of the casing: 6 for the base and 36 for the box. The second pole
    // begins where this one ends, so the bend has no gap.
    site.pole([24, 22, 42], [24, 22, 66], 3.4, of.iron);
    site.pole([24, 22, 66], [32, 22, 70], 3.4, of.iron);
    barrel(site, 80, 20, 0, of.coral);
    site.cable([66, 48, 20], [88, 56, 2], 6);
    return site;
  },
  'bangphlat-service-reception': counter(of.jade, 'ต้อนรับ', (site) => {
    pot(site, 14, 32, 22, of.leaf, of.rose);
    site.box(44, 30, 22, 18, 3, 12, {
      left: drawn(18, 12, of.coal, (p) => p.rect(2, 2, 14, 8, light.cool)),
      right: of.coal,
      top: of.coal,
    });
    // A ball is placed by its middle, so a radius of 3 on a desk of 22 gives z 25.
    site.ball([74, 34, 25], 3, of.amber);
  }),
  'bangphlat-service-market': counter(of.coral, 'ตลาด', (site) => {
    site.awning(2, 20, 66, 88, 24, 10, striped(of.coral, of.paper, 8));
    goods(site, 10, 29, 22, [of.orange, of.leaf, of.rose, of.lemon, of.violet], 12);
    for (const u of [16, 76]) bulb(site, u, 40, 48);
  }),
  'bangphlat-service-bank': counter(of.olive, 'ฝากเงิน', (site) => {
    railing(site, 'left', 4, 40, 22, 84, 22, of.amber);
    // Fits between wall and desk, and at 28 high it shows 6 above the desk.
    site.box(60, 8, 0, 24, 16, 28, {
      left: drawn(24, 28, of.iron, (p) => p.frame(2, 2, 20, 24, of.steel).rect(10, 12, 5, 5, light.warm)),
      right: of.iron,
      top: of.iron,
    });
  }),
  'bangphlat-service-route'() {
    const site = new Site(80, 36, 80);
    const map = drawn(64, 42, of.bone, (p) => {
      p.frame(0, 0, 64, 42, of.wood, 1);
      // The river is painted in columns one wide. Its lower edge swings between v 11 and 25 and it
      // is 5 thick, so it stays inside the frame of the 42 high board.
      for (let u = 4; u < 58; u++) p.rect(u, 18 + Math.sin(u / 7) * 7, 1, 5, of.sky);
      for (const [u, v] of [
        [12, 30],
        [28, 10],
        [46, 28],
      ] as const)
        p.rect(u, v, 4, 4, light.coral);
    });
    for (const x of [10, 68]) site.pole([x, 18, 0], [x, 18, 62], 1.5, of.wood);
    site.box(8, 18, 18, 64, 3, 42, { left: map, right: of.wood, top: of.wood });
    return site;
  },
  'bangphlat-service-equipmentShop': counter(
    of.violet,
    'อุปกรณ์',
    (site) => {
      // The heads reach z 61, higher than the usual wall of 56. The entry therefore passes 72 as
      // `back`, which also lifts the sign to z 55.
      for (const [x, tone] of [
        [14, of.moss],
        [34, of.navy],
        [58, of.brick],
      ] as const) {
        // Adding x gives the parts the numbers 414, 434 and 458, so no two of these figures share
        // one.
        site.stage.limb([x + 4, 10, 30], [x + 4, 10, 46], 6, 8, { ramp: tone, part: 400 + x });
        site.ball([x + 4, 10, 56], 5, tone);
      }
      site.box(50, 30, 22, 12, 8, 5, of.umber);
    },
    72,
  ),
  'bangphlat-service-ammoShop': counter(of.moss, 'กระสุน', (site) => {
    for (const x of [10, 26, 42])
      site.box(x, 30, 22, 13, 8, 7, {
        left: drawn(13, 7, of.olive, (p) => p.rect(2, 2, 9, 3, of.amber)),
        right: of.olive,
        top: of.moss,
      });
    for (let i = 0; i < 5; i++) site.pole([64 + i * 3.4, 34, 22], [64 + i * 3.4, 34, 29], 1.1, of.amber);
    site.stage.limb([16, 8, 40], [52, 8, 46], 1.6, 1.6, { ramp: of.coal, part: 410 });
    // Begins at the same point as the limb above, so that the two join without a gap.
    site.stage.limb([16, 8, 40], [12, 8, 34], 2.4, 2.4, { ramp: of.wood, part: 411 });
  }),
  'bangphlat-service-foodShop': counter(of.orange, 'อาหาร', (site) => {
    site.awning(2, 20, 66, 88, 24, 10, striped(of.amber, of.brick, 8));
    site.drum(22, 34, 22, 8, 9, of.steel, of.coral);
    site.drum(46, 34, 22, 6, 7, of.coal, of.amber);
    lantern(site, 14, 42, 46);
    lantern(site, 78, 42, 46);
    site.ball([70, 34, 26], 5, of.paper, 3);
  }),
  'bangphlat-service-crafting'() {
    const site = new Site(92, 52, 80);
    site.box(4, 2, 0, 84, 4, 56, {
      left: drawn(84, 56, of.umber, (p) => {
        // Tools hang from v 48, so h sets how far each reaches down: h 20 covers v 28 to 48, with
        // the head on its lowest 4 rows. The remainder of u by 3 picks the head's colour; here
        // just u 18 gives amber.
        for (const [u, h] of [
          [8, 20],
          [18, 14],
          [28, 22],
          [40, 12],
          [52, 18],
          [64, 16],
        ] as const)
          p.rect(u, 48 - h, 3, h, of.steel).rect(u - 1, 48 - h, 5, 4, u % 3 ? of.coral : of.amber);
      }),
      right: of.umber,
      top: of.wood,
    });
    site.box(6, 20, 18, 80, 26, 4, { left: of.wood, right: of.wood, top: planks(80, 26, of.wood) });
    // The legs stand at the corners that touch the left or the right face. The remaining corner,
    // near [9, 23], touches neither and gets no leg.
    for (const [x, y] of [
      [9, 42],
      [82, 42],
      [82, 23],
    ] as const)
      site.pole([x, y, 0], [x, y, 18], 2, of.umber);
    site.box(14, 28, 22, 16, 10, 8, of.iron);
    site.box(10, 30, 30, 24, 6, 3, of.steel);
    site.drum(62, 32, 22, 5, 10, of.jade);
    site.box(44, 30, 22, 9, 9, 5, of.coral);
    return site;
  },
  'bangphlat-service-enhancement'() {
    const site = new Site(90, 60, 90);
    // The fire is three rectangles from the same foot at v 6, each narrower and lower than the one
    // before, so their order matters: the brightest must come last. The frame goes on top and lies
    // one outside the opening.
    site.box(8, 6, 0, 44, 34, 40, {
      left: drawn(44, 40, of.slate, (p) =>
        p
          .rect(10, 6, 24, 20, light.coral)
          .rect(13, 6, 18, 12, light.warm)
          .rect(17, 6, 10, 7, light.lamp)
          .frame(9, 5, 26, 22, of.iron),
      ),
      right: bricks(34, 40, of.slate),
      top: of.iron,
    });
    site.box(18, 12, 40, 22, 20, 34, { left: bricks(22, 34, of.slate), right: bricks(20, 34, of.slate), top: of.coal });
    site.box(62, 34, 0, 16, 14, 12, of.wood);
    site.box(58, 36, 12, 24, 10, 7, of.steel);
    // The three vectors are the half axes, 3 by 3 by 5. With its middle at z 24 the ball's lowest
    // point is 19, which is the top of the steel block, 12 + 7.
    site.stage.ball([70, 41, 24], [3, 0, 0], [0, 3, 0], [0, 0, 5], { ramp: light.violet, part: 420 });
    return site;
  },
  'bangphlat-service-salvage'() {
    const site = new Site(92, 56, 80);
    const front = drawn(56, 40, of.olive, (p) =>
      p
        .rect(8, 6, 40, 16, of.coal)
        .rect(10, 20, 5, 3, of.steel)
        .rect(19, 20, 5, 3, of.steel)
        .rect(28, 20, 5, 3, of.steel)
        .rect(37, 20, 5, 3, of.steel)
        .rect(8, 28, 12, 8, light.jade)
        .rect(40, 30, 5, 5, light.coral),
    );
    site.box(6, 6, 0, 56, 34, 40, { left: front, right: corrugated(34, 40, of.olive, 0.2, 106), top: of.moss });
    // Begins at z 40, the top of the box below, and ends at 58. Both heights appear in the planes
    // and in the points, so a new height for the box has to be carried into both lists.
    site.hull(
      [
        [[0, 0, 1], 58],
        [[0, 0, -1], -40],
        [[1, 0, -0.5], 42],
        [[-1, 0, -0.5], -34],
        [[0, 1, -0.5], 14],
        [[0, -1, -0.5], -28],
      ],
      [
        [4, 4, 40],
        [66, 44, 58],
        [4, 44, 58],
        [66, 4, 58],
      ],
      { ramp: of.steel, part: 430 },
    );
    for (const [x, y, t] of [
      [70, 20, of.rust],
      [78, 32, of.steel],
      [70, 42, of.denim],
    ] as const)
      site.box(x, y, 0, 12, 9, 8, t);
    return site;
  },
  'bangphlat-service-clinic': counter(of.sky, 'หมอ', (site) => {
    shelf(site, [of.paper, of.jade, of.coral, of.sky, of.paper, of.lemon], 30);
    site.box(12, 30, 22, 18, 9, 7, {
      left: drawn(18, 7, of.paper, (p) => p.rect(7, 1, 4, 5, light.coral).rect(5, 2, 8, 2, light.coral)),
      right: of.paper,
      top: of.paper,
    });
    site.drum(60, 34, 22, 3, 8, light.jade);
    site.drum(70, 34, 22, 3, 6, light.coral);
  }),
  'bangphlat-service-inn': counter(of.plum, 'ที่พัก', (site) => {
    site.box(12, 30, 22, 22, 10, 3, of.brick);
    lantern(site, 74, 34, 30, light.warm);
  }),
  'bangphlat-service-routeBangkokNoi'() {
    const site = new Site(80, 40, 70);
    site.pole([40, 20, 0], [40, 20, 58], 2, of.wood);
    sign(site, 'บางกอกน้อย', 'left', 4, 22, 36, 72, 17, of.jade, light.paper);
    return site;
  },

  'lift-wall'() {
    const site = new Site(104, 16, 150);
    const wall = drawn(100, 140, of.slate, (p) => {
      p.rect(0, 0, 100, 10, of.umber).rect(0, 132, 100, 8, of.amber);
      // Painted from back to front. The two leaves cover u 24 to 49 and 51 to 76, and the iron
      // left bare between them is the gap of the door.
      p.rect(20, 0, 60, 104, of.iron, -1).rect(24, 0, 25, 100, of.silver).rect(51, 0, 25, 100, of.silver);
      for (const u of [28, 55]) p.rect(u, 6, 17, 40, of.silver, -1).rect(u, 52, 17, 40, of.silver, -1);
      p.rect(34, 110, 32, 14, of.coal);
      write(p, 'ลิฟต์', 34, 110, 32, 14, light.warm, 12);
      p.rect(86, 46, 7, 16, of.coal).rect(88, 55, 3, 3, light.jade).rect(88, 49, 3, 3, light.coral);
    });
    site.box(2, 6, 0, 100, 6, 140, { left: wall, right: of.iron, top: of.slate });
    return site;
  },

  'stairs-up'() {
    const site = new Site(90, 90, 110);
    // Each step is a box from the floor up, 8 farther back and 9 higher than the last. A depth of
    // 10 makes neighbours overlap by 2, so no slit opens between them. The amber edge is the top 2
    // rows of the front.
    for (let i = 0; i < 9; i++)
      site.box(8, 70 - i * 8, 0, 62, 10, 9 + i * 9, {
        left: drawn(62, 9 + i * 9, of.concrete, (p) => p.rect(0, 7 + i * 9, 62, 2, of.amber)),
        right: of.concrete,
        top: of.plaster,
      });
    for (let i = 0; i < 8; i++) site.pole([71, 74 - i * 8, 9 + i * 9], [71, 74 - i * 8, 27 + i * 9], 1.1, of.teal);
    // Runs one above the ends of the posts: the first ends at z 27, the last at 90. Its slope, 63
    // over 56, equals the 9 over 8 of the steps, so these numbers change together.
    site.pole([71, 74, 28], [71, 18, 91], 1.6, of.teal);
    return site;
  },
};

/** A stairwell that leads down, with walls on its far sides. */
export function stairsDown(floor: Ramp, rail: Ramp): Site {
  const site = new Site(110, 110, 96);
  site.box(0, 0, 0, 110, 110, 2, { left: floor, right: floor, top: floor });
  // The depth is only painted: this panel lies flat on the floor as a plate 0.6 thick. Treads 7
  // wide repeat every 9, the dark ground shows between them, and shade and material darken as i
  // grows, which makes the stairs seem to sink.
  const steps = drawn(78, 78, glow(0x0d111c), (p) => {
    for (let i = 0; i < 8; i++)
      p.rect(0, 70 - i * 9, 78, 7, i < 5 ? of.concrete : of.slate, i < 2 ? 1 : i < 4 ? 0 : -1).rect(
        0,
        70 - i * 9,
        78,
        1,
        of.amber,
        i < 4 ? 0 : -1,
      );
  });
  site.box(16, 16, 2, 78, 78, 0.6, { top: steps });
  // Makes a new panel at each call. That matters because the sign is painted straight onto the
  // first one and must not appear on the other wall.
  const wall = (seed: number): Panel =>
    plaster(90, 66, of.plaster, seed).rect(0, 0, 90, 14, rail, -1).rect(0, 30, 90, 3, rail);
  const board = wall(111).rect(18, 38, 54, 20, of.navy);
  write(board, 'ทางลง', 18, 38, 54, 20, light.warm, 16);
  // The painted faces of both walls look towards the opening: left for the wall at low y, right
  // for the one at low x. The railing closes the side at high x, and the side at high y stays
  // open.
  site.box(10, 8, 2, 90, 6, 66, { left: board, right: of.plaster, top: rail });
  site.box(8, 8, 2, 6, 92, 66, { right: wall(112), left: of.plaster, top: rail });
  railing(site, 'right', 95, 14, 2, 82, 24, rail);
  for (const y of [14, 94]) site.pole([97, y, 2], [97, y, 32], 2, rail);
  return site;
}

/** The same road once it is free: the containers stand at its sides. */
export function freeRoad(): Site {
  const site = new Site(130, 122, 70, 4);
  // The length of 62 runs along y. The two cover x 2 to 26 and x 100 to 124, so the way between
  // them is clear.
  container(site, 2, 4, 0, of.rust, 62, 24, 23);
  container(site, 100, 50, 0, of.teal, 62, 24, 23);
  for (const [x, y] of [
    [44, 28],
    [44, 92],
  ] as const) {
    site.pole([x, y, 0], [x, y, 16], 1.4, of.coal);
    site.ball([x, y, 18], 2.6, light.jade);
  }
  sign(site, 'ไปคลองสาน', 'left', 42, 112, 18, 52, 14, of.jade, light.paper);
  // The posts end at z 18, the lower edge of the board, and stand 4 in from its ends.
  for (const x of [46, 90]) site.pole([x, 112, 0], [x, 112, 18], 1, of.iron);
  return site;
}

/**
 * The port's gate: containers that fell across the road, and the crane that lifts them. `lifted` runs from 0, the road
 * blocked, to 1, the road free. `k` is the size against the game's.
 */
export function blockade(lifted: number, k = 1): Site {
  const site = new Site(250 * k, 250 * k, 300 * k, 6);
  // Positions below are written in the game's size and pass through here; a bare number would stay
  // put when `k` changes.
  const s = (value: number): number => value * k;
  // The movement has two parts: up until `lifted` is 0.7, then sideways. At 0.35 the load is half
  // way up; at 0.85 it is fully up and 12 aside. The full 24 brings its end to y 212, one short of
  // the crane's feet at 213.
  const rise = Math.min(1, lifted / 0.7);
  /** No farther than the legs at its end allow. */
  const aside = 24 * Math.max(0, (lifted - 0.7) / 0.3);
  /** The gantry stands over the road; its legs leave room for trucks. */
  for (const y of [22, 222]) {
    // Both legs lean to one point under the girder. At z 56 they have come in to x 72 and 138,
    // which is where the crossbar ends.
    for (const x of [60, 150]) site.pole([s(x), s(y), 0], [s(105), s(y), s(210)], s(4.4), of.amber);
    site.pole([s(72), s(y), s(56)], [s(138), s(y), s(56)], s(3), of.amber);
    site.box(s(52), s(y - 9), 0, s(18), s(18), s(12), of.iron);
    site.box(s(142), s(y - 9), 0, s(18), s(18), s(12), of.iron);
  }
  site.box(s(97), s(6), s(206), s(16), s(236), s(14), {
    left: of.amber,
    right: drawn(Math.round(s(236)), Math.round(s(14)), of.amber, (p) => {
      for (let u = 0; u < p.width; u += s(14)) p.rect(u, 0, s(7), p.height, of.coal);
    }),
    top: of.ochre,
  });
  // Trolley, load and ropes add the same `aside`, so they travel together and the ropes keep their
  // slant.
  const trolley = 122 + aside;
  site.box(s(92), s(trolley - 14), s(196), s(26), s(28), s(10), of.coral);
  const height = rise * 118;
  const load = (x: number, y: number, z: number, tone: Ramp): void =>
    container(site, s(x), s(y), s(z), tone, Math.round(s(130)), Math.round(s(44)), Math.round(s(44)));
  load(84, 58 + aside, height, of.rust);
  // This container does not glide: at 0.25 it changes from the road to its place at the side in
  // one step, and its wooden prop goes with it.
  if (lifted < 0.25) {
    load(134, 76, 0, of.teal);
    site.pole([s(190), s(120), 0], [s(176), s(150), s(30)], s(2), of.wood);
  } else load(190, 4, 0, of.teal);
  // The ropes meet the load 12 from each end and are tied to its height, so they shorten as it
  // rises.
  for (const y of [70, 176])
    site.pole([s(105), s(trolley), s(198)], [s(106), s(y + aside), s(height + 46)], s(0.9), of.coal);
  return site;
}
