/*
 * Builds the props of the districts, looked up by key; a call creates a new site, fills it from
 * the ground up and returns it. Coordinates are plain numbers that fit together: the z of an upper
 * piece is usually the z plus the height of the one below, so they must be changed together. A box
 * takes a left face of width by height and a right face of depth by height, and panels are made to
 * those sizes. The helpers overgrown and striped2 are constants below the table, so a builder may
 * run only once the whole module has loaded.
 */
import type { Ramp } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import { overgrow, planks, plaster, tiles } from './facade.ts';
import { bush, crate, railing, rubble, sign } from './fittings.ts';
import { Panel } from './panel.ts';
import { container } from './props.ts';
import { Site } from './site.ts';

/** Things in the western districts. The game scales them by height, so each is drawn as tall as it is there. */

const lettered = (w: number, h: number, ground: Ramp, draw: (panel: Panel) => void): Panel => {
  const panel = new Panel(w, h, ground);
  draw(panel);
  return panel;
};

export const DISTRICT_PROPS: Record<string, () => Site> = {
  'port-cargo-pile'() {
    // The third container starts at z 39, the last measure given for the two below, and its x of
    // 22 lies between their 4 and 48, so it straddles both.
    const site = new Site(90, 90, 86);
    container(site, 4, 10, 0, of.teal, 76, 38, 39);
    container(site, 48, 6, 0, of.rust, 76, 38, 39);
    container(site, 22, 8, 39, of.amber, 76, 38, 39);
    return site;
  },

  'latkrabang-cargo-stack'() {
    const site = new Site(100, 80, 90);
    // Columns are x, y, z, size and a flag for the ochre tone. The layers depend on the sizes: the
    // fifth crate stands at 30 on crates of 30, the last at 58 = 30 + 28.
    for (const [x, y, z, s, t] of [
      [6, 10, 0, 30, 0],
      [40, 6, 0, 30, 1],
      [10, 44, 0, 28, 1],
      [44, 42, 0, 30, 0],
      [24, 22, 30, 28, 0],
      [30, 30, 58, 22, 1],
    ] as const)
      crate(site, x, y, z, s, t ? of.ochre : of.wood);
    site.box(76, 20, 0, 18, 44, 7, of.wood);
    return site;
  },

  'latkrabang-overpass-pier'() {
    const site = new Site(150, 70, 130);
    site.box(50, 18, 0, 36, 32, 78, {
      left: overgrown(plaster(36, 78, of.concrete, 72), 73),
      right: plaster(32, 78, of.concrete, 74),
      top: of.concrete,
    });
    // The parts stack without gaps: pier to 78, crossbeam to 88, deck to 97, then the parapet.
    site.box(30, 10, 78, 76, 48, 10, of.concrete);
    site.box(0, 4, 88, 128, 62, 9, {
      left: lettered(128, 9, of.concrete, (p) => p.rect(0, 4, 128, 1, of.amber)),
      right: of.concrete,
      top: of.slate,
    });
    // The parapet follows the deck's edge, since 63 + 3 equals 4 + 62, but stops at 100 of 128.
    // The two rusty rods start at x 128, where the deck breaks off.
    site.box(0, 63, 97, 100, 3, 9, of.concrete);
    site.pole([128, 20, 92], [146, 18, 84], 0.8, of.rust);
    site.pole([128, 46, 92], [144, 50, 80], 0.8, of.rust);
    rubble(site, 96, 20, 50, 40, 12, 75);
    return site;
  },

  'bangkhen-stadium-bleachers'() {
    const site = new Site(150, 60, 60);
    for (let i = 0; i < 5; i++) {
      // The rows drop by 9, from 46 to 10. They are 11 deep but only 10 apart, and the overlap
      // closes the joint between two rows.
      site.box(4, 4 + i * 10, 0, 142, 11, 46 - i * 9, { left: of.concrete, right: of.concrete, top: of.brick });
      // Seats whose x + i divides by 5 are left out, which makes irregular gaps: row 0 lacks those
      // at 10, 70 and 130, row 1 those at 34 and 94.
      for (let x = 10; x < 138; x += 12)
        if ((x + i) % 5) site.box(x, 6 + i * 10, 46 - i * 9, 8, 5, 3, i % 2 ? of.amber : of.coral);
    }
    return site;
  },

  'bangkhen-campus-board'() {
    const site = new Site(70, 34, 80);
    for (const x of [8, 60]) site.pole([x, 18, 0], [x, 18, 62], 1.7, of.wood);
    const board = lettered(58, 36, of.moss, (p) => {
      p.frame(0, 0, 58, 36, of.wood, 1);
      for (const [u, v, tone] of [
        [5, 6, of.paper],
        [20, 14, of.lemon],
        [36, 5, of.paper],
        [7, 20, of.rose],
        [40, 20, of.sky],
      ] as const)
        p.rect(u, v, 12, 10, tone)
          .rect(u + 2, v + 6, 8, 1, of.slate)
          .rect(u + 2, v + 3, 6, 1, of.slate);
    });
    site.box(5, 18, 20, 58, 3, 36, { left: board, right: of.wood, top: of.wood });
    site.gable(0, 8, 60, 70, 24, 10, tiles(of.brick), of.wood);
    bush(site, 12, 30, 6);
    return site;
  },

  'donmueang-runway-beacon'() {
    const site = new Site(40, 40, 110);
    site.box(8, 8, 0, 24, 24, 8, striped2(24, 8, of.amber, of.coal));
    for (const [x, y] of [
      [12, 12],
      [28, 12],
      [28, 28],
      [12, 28],
    ] as const)
      site.pole([x, y, 8], [20, 20, 78], 1, of.coral);
    // The rungs shorten with height because the legs lean together: at z 24 one runs from x 15 to
    // 25, at z 56 from about 17.7 to 22.3.
    for (const z of [24, 40, 56])
      site.pole([13 + z / 12, 27 - z / 12, z], [27 - z / 12, 27 - z / 12, z], 0.8, of.paper);
    site.drum(20, 20, 78, 6, 3, of.coal);
    site.ball([20, 20, 86], 6.5, of.brick);
    return site;
  },

  'donmueang-baggage-cart'() {
    const site = new Site(80, 40, 50);
    const bed = lettered(70, 9, of.amber, (p) => p.rect(6, 0, 11, 7, of.coal).rect(52, 0, 11, 7, of.coal));
    site.box(4, 8, 3, 70, 26, 9, { left: bed, right: of.amber, top: of.slate });
    // Columns are x, y, z, width and height; the depth is 14 throughout. The bed's top is at 3 + 9
    // = 12, and the upper cases lie on lower ones: 12 + 14 = 26 and 12 + 12 = 24.
    for (const [x, y, z, w, h, tone] of [
      [10, 12, 12, 16, 14, of.brick],
      [28, 14, 12, 14, 18, of.denim],
      [44, 12, 12, 20, 12, of.olive],
      [14, 14, 26, 14, 10, of.violet],
      [46, 14, 24, 14, 9, of.rust],
    ] as const) {
      site.box(x, y, z, w, 14, h, {
        left: lettered(w, h, tone, (p) => p.frame(0, 0, w, h, tone, -1).rect(w / 2 - 2, h - 2, 4, 2, of.coal)),
        right: tone,
        top: tone,
      });
    }
    return site;
  },

  'rangsit-canal-footbridge'() {
    const site = new Site(150, 44, 70);
    // Height of the arch at x: 0 at both ends and 26 in the middle, at x 75. Deck, railings and
    // supports all take their height from here, so the curve can be changed in one place.
    const rise = (x: number): number => Math.sin((x / 150) * Math.PI) * 26;
    // A slab is flat and 5 long, so it takes the height at its middle, x + 2.5.
    for (let x = 0; x < 150; x += 5) site.box(x, 6, rise(x + 2.5), 5, 32, 4, x % 10 ? of.wood : of.umber);
    for (const y of [8, 36])
      for (let x = 2; x < 148; x += 18) {
        // Posts start at 4 above the curve, the thickness of the slabs.
        site.pole([x, y, rise(x) + 4], [x, y, rise(x) + 20], 1.3, of.teal);
        // The last post stands at 146. A rail from there would end at 164, beyond the bridge, so
        // it is left out.
        if (x + 18 < 150) site.pole([x, y, rise(x) + 18], [x + 18, y, rise(x + 18) + 18], 1, of.teal);
      }
    for (const x of [30, 75, 120]) site.pole([x, 36, 0], [x, 36, rise(x)], 2, of.umber);
    return site;
  },

  'rangsit-bus-shelter'() {
    const site = new Site(100, 40, 80);
    site.box(6, 4, 0, 88, 3, 50, {
      left: lettered(88, 50, of.denim, (p) =>
        p
          .rect(4, 8, 26, 34, of.amber)
          .rect(8, 24, 18, 12, of.coral)
          .rect(34, 8, 24, 36, of.navy)
          .rect(62, 8, 22, 36, of.navy),
      ),
      right: of.steel,
      top: of.steel,
    });
    site.box(28, 14, 8, 54, 9, 3, of.wood);
    // The legs end at 8, where the bench begins; the wall and the posts both end at 50, where the
    // roof lies.
    for (const x of [32, 76]) site.pole([x, 18, 0], [x, 18, 8], 1, of.iron);
    for (const x of [10, 90]) site.pole([x, 30, 0], [x, 30, 50], 1.3, of.steel);
    site.box(0, 0, 50, 100, 36, 4, { left: of.jade, right: of.jade, top: of.teal });
    sign(site, 'ป้ายรถ', 'left', 26, 36, 42, 48, 14, of.jade, light.paper);
    return site;
  },

  'pathumthani-levee-pump'() {
    const site = new Site(80, 60, 70);
    site.box(6, 6, 0, 68, 46, 6, of.concrete);
    site.box(12, 14, 6, 30, 28, 26, {
      left: lettered(30, 26, of.teal, (p) => p.rect(4, 8, 14, 12, of.slate).rect(21, 14, 5, 5, of.brick)),
      right: of.teal,
      top: of.jade,
    });
    // The pipe leaves the pump house level at z 18, bends at x 62 and runs down to z 6. The stem
    // of the valve rises from that same bend.
    site.stage.limb([42, 28, 18], [62, 28, 18], 7, 7, { ramp: of.denim, part: 310 });
    site.stage.limb([62, 28, 18], [70, 50, 6], 7, 7, { ramp: of.denim, part: 310 });
    site.stage.limb([62, 28, 18], [62, 28, 44], 4, 4, { ramp: of.steel, part: 311 });
    site.stage.ball([62, 28, 50], [9, -9, 0], [2, 2, 0], [0, 0, 2.4], { ramp: of.coral, part: 312 });
    return site;
  },

  'pathumthani-chemical-tank'() {
    const site = new Site(90, 80, 110);
    site.box(4, 4, 0, 82, 72, 5, of.concrete);
    // The callback paints the wall by angle and by height above the tank's own foot: a lemon band
    // between 28 and 40, a dark upright seam near angle 1.2 and a dark ring in one row of 16.
    site.drum(44, 38, 5, 27, 62, of.paper, of.silver, (turn, up) => [
      up > 28 && up < 40 ? of.lemon : of.paper,
      Math.abs(turn - 1.2) < 0.06 ? -1 : Math.floor(up) % 16 === 0 ? -1 : 0,
    ]);
    site.drum(44, 38, 67, 10, 5, of.steel);
    // The pipe climbs to 72 and crosses to the lid, whose top is at 67 + 5 = 72.
    site.pole([74, 66, 5], [74, 66, 72], 1.6, of.rust);
    site.pole([74, 66, 72], [50, 44, 72], 1.6, of.rust);
    railing(site, 'left', 8, 76, 5, 74, 10, of.amber);
    return site;
  },

  'nonthaburi-metro-skywalk'() {
    const site = new Site(160, 50, 110);
    for (const x of [26, 126]) site.drum(x, 25, 0, 8, 56, of.concrete);
    site.box(0, 6, 56, 156, 38, 8, {
      left: lettered(156, 8, of.silver, (p) => p.rect(0, 5, 156, 1, of.violet)),
      right: of.silver,
      top: of.slate,
    });
    railing(site, 'left', 0, 43, 64, 156, 13, of.steel);
    railing(site, 'left', 0, 7, 64, 156, 13, of.steel);
    for (const x of [6, 56, 106, 152]) site.pole([x, 25, 64], [x, 25, 90], 1.2, of.violet);
    site.box(0, 8, 90, 156, 34, 3, { left: of.violet, right: of.violet, top: of.denim });
    return site;
  },

  'nonthaburi-civic-fountain'() {
    const site = new Site(110, 110, 60);
    // The basin's rim is at 9, while the water reaches 8 + 1.4 = 9.4 and the leaves 10. These
    // small steps keep the water above the basin's solid top and the leaves above the water.
    site.drum(55, 55, 0, 46, 9, of.concrete);
    // Stagnant, green water.
    site.drum(55, 55, 8, 41, 1.4, of.moss);
    for (const [x, y, r] of [
      [36, 72, 8],
      [78, 50, 7],
      [62, 84, 6],
    ] as const)
      site.drum(x, y, 9, r, 1, of.leaf, of.olive);
    site.drum(55, 55, 8, 15, 12, of.concrete, of.slate);
    site.drum(55, 55, 20, 5, 26, of.concrete);
    site.ball([55, 55, 46], 6, of.moss, 5);
    return site;
  },

  /** A low landing stage for the ferry, on which people can stand, with its name at the back. */
  'bangkoknoi-quay'() {
    const [w, d] = [76, 44];
    const site = new Site(w, d, 60);
    site.box(0, 0, 0, w, d, 4, { left: planks(w, 4, of.umber), right: of.umber, top: planks(w, d, of.wood) });
    for (const x of [12, w - 12]) site.pole([x, 5, 4], [x, 5, 50], 1.8, of.teal);
    sign(site, 'ท่าน้ำ', 'left', 9, 6, 31, w - 18, 17, of.jade, light.paper);
    // The legs stand on the deck at 4 and end at 11, where the seat begins. Subtracting 2 centres
    // them on 20 and w - 20, so the bench stays symmetrical if w changes.
    for (const x of [20, w - 20]) site.box(x - 2, 10, 4, 4, 6, 7, of.umber);
    site.box(13, 9, 11, w - 26, 9, 3, { left: of.wood, right: of.wood, top: planks(w - 26, 9, of.wood) });
    for (const [x, y] of [
      [6, d - 6],
      [w - 6, d - 6],
    ] as const)
      site.drum(x, y, 4, 3, 8, of.umber, of.wood);
    return site;
  },
};

/**
 * Passes the panel on after painting it, as overgrow itself returns nothing and could not be used
 * inside a list of faces.
 */
const overgrown = (panel: Panel, seed: number): Panel => {
  overgrow(panel, 0.2, seed);
  return panel;
};
/**
 * Both sides share one panel of width w, so this suits only boxes whose width and depth are equal,
 * like the beacon's 24 by 24 base.
 */
const striped2 = (w: number, h: number, a: Ramp, b: Ramp): { left: Panel; right: Panel; top: Ramp } => {
  const panel = new Panel(w, h, a);
  for (let u = 0; u < w; u += 8) panel.rect(u, 0, 4, h, b);
  return { left: panel, right: panel, top: a };
};
