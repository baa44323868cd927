/*
 * Builds the ruined houses outside the walls, looked up by key, as new sites. A builder first
 * paints its wall panels, from bare material through windows and doors to soot, creepers and
 * sprayed words, and the order matters because later paint covers earlier. It then sets the panels
 * on a box or on shell, adds a roof, and finally places signs, coolers, plants and rubble around
 * it. Positions on a panel count from the corner of the wall, those on the site from the corner of
 * the plot, so the two differ by the wall's inset. Seeds are fixed numbers, which gives a house
 * its own but constant damage.
 */
import { chance } from '../kit/chance.ts';
import { mix, ramp, type Ramp } from '../kit/color.ts';
import { of } from '../kit/palette.ts';
import { burnt, dead, neglected, ruined, SOOT, windows } from './derelict.ts';
import { band, bricks, corrugated, door, overgrow, planks, plaster, shutter, tiles, tin, window } from './facade.ts';
import { antenna, barrel, bush, cooler, crate, dish, laundry, railing, rubble, sign, tank } from './fittings.ts';
import { field } from './ground.ts';
import { Panel, type Swatch } from './panel.ts';
import { Site, TILE, write } from './site.ts';

/** Abandoned, overgrown houses outside the town's walls. */

const T = TILE;
/**
 * Height of one floor of the apartment block, whose walls are 4 * 52 = 208 high. Its ledges,
 * windows and soot are placed by it.
 */
const STOREY = 52;

/** A faded colour; `by` is the share of grey in it. */
const faded = (tone: Ramp, by = 0.4): Ramp => ramp(mix(tone[2], 0x55594f, by));

/** Cloth that hangs in strips. */
const torn =
  (a: Ramp, b: Ramp, wide = 9) =>
  (u: number, v: number): Swatch | undefined => {
    const strip = Math.floor(u / wide);
    // Spreads the strips over eleven lengths, from 0 to 10 elevenths. Four in eleven fall below
    // 0.28 and are missing, beginning with strips 0, 3, 6 and 9. Strip 1 gets 4/11 and hangs about
    // 14.7 down, strip 8 gets 10/11 and hangs about 27.8.
    const left = ((strip * 37) % 11) / 11;
    if (left < 0.28 || v > 6 + left * 24) return undefined;
    return [strip % 2 ? a : b, -1];
  };

/**
 * A bush made of two balls, the smaller one set off to the side. z is the surface it grows on, and
 * the sizes follow r.
 */
function sprout(site: Site, x: number, y: number, z: number, r: number, tone: Ramp = of.moss): void {
  site.ball([x, y, z + r * 0.6], r, tone, r * 0.8);
  site.ball([x + r * 0.8, y + r * 0.3, z + r * 0.4], r * 0.6, tone, r * 0.5);
}

/** A block with a flat, neglected roof. */
function shell(
  site: Site,
  x: number,
  y: number,
  w: number,
  d: number,
  h: number,
  left: Panel,
  right: Panel,
  rim: Ramp,
): void {
  // left must be w by h and right d by h, already painted, since nothing is added to them here.
  site.box(x, y, 0, w, d, h, { left, right, top: of.slate });
  site.box(x - 2, y - 2, h, w + 4, d + 4, 6, rim);
  // Covers the middle of the rim's solid top and leaves a border 6 wide. It ends at h + 6.2, a
  // little above the rim's h + 6, or the two surfaces would lie in the same plane.
  site.box(x + 4, y + 4, h + 2, w - 8, d - 8, 4.2, { top: neglected(w - 8, d - 8, of.slate, w + h) });
}

/** The front of a looted shop: the shutter is partly open, and it is dark inside. */
function looted(panel: Panel, u: number, w: number, h: number, tone: Ramp, open = 0.5): void {
  // The soot colour stands in for the usual warm light inside. With h 44 and open 0.5 the dark gap
  // is 22 high.
  shutter(panel, u, 0, w, h, tone, open, SOOT);
  // Rubbish on the floor, in shares of the width, so that it fits shops of any size.
  panel.rect(u + w * 0.2, 0, w * 0.3, 7, of.umber, -1).rect(u + w * 0.6, 0, w * 0.2, 4, of.slate, -1);
}

/** A text sprayed onto a wall. */
const sprayed = (panel: Panel, text: string, u: number, v: number, w: number, h: number, tone: Ramp): void =>
  write(panel, text, u, v, w, h, tone, h * 0.9);

/** Shops in a row of narrow houses, each in its own colour. */
const ROW: readonly { tone: Ramp; sign: string; board: Ramp }[] = [
  { tone: faded(of.sand, 0.2), sign: 'ร้านทอง', board: faded(of.brick, 0.2) },
  { tone: faded(of.teal), sign: 'ตัดผม', board: faded(of.paper, 0.3) },
  { tone: faded(of.rose), sign: 'รองเท้า', board: faded(of.navy, 0.2) },
  { tone: faded(of.paper, 0.35), sign: 'หมอฟัน', board: faded(of.jade, 0.2) },
];

export const FALLEN_HOUSES: Record<string, () => Site> = {
  hospital() {
    const [w, d, h] = [6 * T, 5 * T, 172];
    const site = new Site(w, d, 250);
    const left = plaster(w - 12, h, faded(of.paper, 0.22), 6);
    const right = plaster(d - 12, h, faded(of.paper, 0.22), 7);
    for (const panel of [left, right]) {
      for (let floor = 0; floor < 3; floor++) band(panel, floor * 55 + 50, 4, faded(of.jade, 0.2));
      const how = dead(of.steel, panel === left ? 3 : 8);
      // The front starts at floor 1, because its ground floor has a gate and three boarded windows
      // that are set by hand below. The side has windows from the ground up.
      windows(panel, {
        from: panel === left ? 1 : 0,
        floors: 3,
        floor: 55,
        sill: 18,
        w: 18,
        h: 24,
        step: 27,
        start: 12,
        how,
      });
    }
    for (const u of [12, 40, 160]) window(left, u, 18, 18, 24, { frame: of.steel, boarded: true });
    left.rect(78, 0, 44, 46, SOOT).rect(80, 0, 9, 40, of.steel, -1).rect(112, 0, 8, 28, of.steel, -1);
    // Position and width are those of a window: 12 + 3 * 27 = 93 across and 55 + 18 = 73 up. The
    // soot covers the window's lower 22 rows and then licks up the wall. The next call does the
    // same on the front, for 12 + 5 * 27 = 147 and 2 * 55 + 18 = 128.
    burnt(right, 93, 73, 18);
    burnt(left, 147, 128, 18);
    overgrow(left, 0.22, 5);
    overgrow(right, 0.3, 6);
    // A sheet that calls for help.
    left.rect(20, 84, 76, 24, of.bone).frame(20, 84, 76, 24, of.khaki, -1);
    // Sheet and words come after the creepers, so the call for help stays readable.
    sprayed(left, 'ช่วยด้วย', 20, 84, 76, 24, of.brick);
    shell(site, 6, 6, w - 12, d - 12, h, left, right, of.concrete);
    // The canopy begins at the front wall, which stands at 6 + d - 12 = d - 6, and its outer edge
    // rests on two posts that end at 48.
    site.box(70, d - 6, 48, 66, 26, 4, of.concrete);
    for (const u of [73, 130]) site.pole([u, d + 17, 0], [u, d + 17, 48], 1.8, of.steel);
    sign(site, 'โรงพยาบาล', 'left', 56, d - 5, h - 30, 98, 20, faded(of.jade, 0.15), of.bone);
    const cross = new Panel(24, 24, of.bone).rect(9, 3, 6, 18, of.brick).rect(3, 9, 18, 6, of.brick);
    site.box(166, d - 6, h - 36, 24, 3, 24, { left: cross, right: of.brick, top: of.bone });
    tank(site, 40, 60, h + 4);
    sprout(site, 120, 120, h + 5, 9);
    sprout(site, 60, 130, h + 5, 6, of.olive);
    rubble(site, 140, d, 60, 14, 12, 4);
    bush(site, 20, d + 4, 9);
    return site;
  },

  ruin() {
    const [w, d] = [5 * T, 4 * T];
    const site = new Site(w, d, 170);
    // Makes a brick wall with remains of plaster. Both are painted in full, and the plaster is
    // then copied onto the brick where the noise is below 0.6; the seed gives a wall its own
    // plaster and its own bare spots.
    const wall = (long: number, high: number, seed: number): Panel => {
      const panel = bricks(long, high, faded(of.rust, 0.3));
      const skin = plaster(long, high, of.concrete, seed);
      const rough = field(220, 11, `peeled${seed}`);
      for (let u = 0; u < long; u++)
        for (let v = 0; v < high; v++) {
          // A panel can have empty cells, so the result is checked before it is taken apart.
          const swatch = skin.at(u, v);
          if (rough(u, v * 1.3) < 0.6 && swatch) panel.dot(u, v, swatch[0], swatch[1]);
        }
      return panel;
    };
    /** The broken tops of the walls go down in steps. */
    const left = wall(w - 16, 130, 8);
    const jagged = (panel: Panel, tops: readonly number[]): void =>
      tops.forEach((top, i) => {
        // The list of tops is stretched over the panel's width, however many entries it has. A
        // step is cleared one cell wider than needed, so that no thin pillar of wall remains where
        // its width is not a whole number.
        const step = panel.width / tops.length;
        panel.rect(i * step, top, step + 1, panel.height - top, undefined);
      });
    for (const u of [16, 52, 92, 128])
      window(left, u, 20, 18, 26, { frame: of.umber, broken: true, boarded: u === 52 });
    for (const u of [16, 52]) window(left, u, 82, 18, 26, { frame: of.umber, broken: true });
    // Has to come after the windows and creepers, as painting over cleared cells would fill them
    // again.
    jagged(left, [128, 124, 126, 112, 104, 90, 92, 70, 62, 66, 48, 40]);
    const right = wall(d - 16, 130, 9);
    for (const u of [20, 76]) window(right, u, 20, 18, 26, { frame: of.umber, broken: true });
    overgrow(right, 0.12, 3);
    overgrow(left, 0.1, 4);
    jagged(right, [40, 44, 58, 70, 66, 84, 98, 104, 120, 126]);
    // The inner walls are visible where the outer ones are missing.
    site.box(8, 8, 0, w - 16, 4, 118, { left: wall(w - 16, 118, 10), top: of.concrete });
    // The inner walls are thin boxes with a single painted face, turned towards the inside of the
    // ruin. One closed box for the house would have nothing to show behind the broken front.
    site.box(8, 8, 0, 4, d - 16, 124, { right: wall(d - 16, 124, 11), top: of.concrete });
    // The upper floor, at 58. The two fallen beams below start at that height and lean up from it.
    site.box(12, 12, 0, w - 24, d - 24, 58, { top: planks(w - 24, d - 24, of.umber), left: of.umber, right: of.umber });
    // Stands 4 deep at the very front, and the cleared cells of its panel let the floor and the
    // inner walls show through.
    site.box(8, d - 12, 0, w - 16, 4, 130, { left, top: of.concrete });
    site.box(w - 12, 8, 0, 4, d - 16, 130, { right, top: of.concrete });
    site.pole([120, 60, 58], [150, 40, 120], 1.6, of.wood);
    site.pole([60, 50, 58], [96, 70, 112], 1.6, of.wood);
    rubble(site, 90, d - 8, 80, 18, 16, 5);
    bush(site, 22, d - 2, 9);
    return site;
  },

  'building.abandoned-apartment'() {
    const [w, d, h] = [6 * T, 5 * T, STOREY * 4];
    const site = new Site(w, d, 290);
    // Width of one house in the row. The four shops share a single front, so their parts are
    // offset by i * wide.
    const wide = (w - 12) / ROW.length;
    const left = plaster(w - 12, h, of.sand, 12);
    ROW.forEach(({ tone }, i) => {
      // A box takes one panel per side, so the house's own plaster is painted apart and copied
      // into its section of the front.
      const own = plaster(wide, h, tone, 40 + i);
      for (let u = 0; u < wide; u++)
        for (let v = 0; v < h; v++) {
          const cell = own.at(u, v);
          if (cell) left.dot(i * wide + u, v, cell[0], cell[1]);
        }
      const how = dead(of.umber, 20 + i);
      for (let floor = 1; floor < 4; floor++) {
        left.rect(i * wide, floor * STOREY - 4, wide, 4, tone, -1);
        // Two windows per house and floor, 16 wide at 6 and 28. k is passed as the column, so the
        // two get different rolls.
        for (const [k, u] of [6, 28].entries()) window(left, i * wide + u, floor * STOREY + 12, 16, 26, how(k, floor));
      }
      // The list holds one shutter colour for each entry of ROW, and the exclamation mark relies
      // on that; a fifth shop would need a fifth colour. Odd shops are 0.7 open, even ones only
      // 0.1.
      looted(left, i * wide + 5, wide - 10, 44, [of.steel, of.iron, of.rust, of.slate][i]!, i % 2 ? 0.7 : 0.1);
      left.rect(i * wide, 0, 2, h, of.concrete, -1);
    });
    // One fire across both windows of the third house on floor 2: they run from 6 to 28 + 16 = 44,
    // which is 38 wide, and start at 2 * 52 + 12.
    burnt(left, 2 * wide + 6, 2 * STOREY + 12, 38);
    // The side wall belongs to the last house of the row and so takes its colour.
    const right = plaster(d - 12, h, ROW[3]!.tone, 13);
    windows(right, {
      from: 1,
      floors: 4,
      floor: STOREY,
      sill: 14,
      w: 18,
      h: 22,
      step: 38,
      start: 20,
      how: dead(of.umber, 31),
    });
    overgrow(right, 0.45, 9);
    overgrow(left, 0.16, 8);
    sprayed(right, 'อย่าเข้า', 24, 14, 96, 30, of.brick);
    shell(site, 6, 6, w - 12, d - 12, h, left, right, of.concrete);
    ROW.forEach(({ sign: text, board }, i) => {
      // The third sign is left out, as it hangs loose as an upright box further down. The second
      // sits 4 lower and has dark letters, because its board is pale.
      if (i !== 2)
        sign(
          site,
          text,
          'left',
          9 + i * wide,
          d - 5,
          47 - (i === 1 ? 4 : 0),
          wide - 6,
          15,
          board,
          i === 1 ? of.coal : of.bone,
        );
    });
    // A shop sign that has come loose.
    site.box(11 + 2 * wide, d - 3, 26, 10, 3, 34, { left: ROW[2]!.board, right: of.coal, top: of.coal });
    for (const [u, z] of [
      [40, 96],
      [92, 150],
      [136, 98],
      [176, 152],
    ] as const)
      cooler(site, 'left', u, d - 6, z);
    for (const [u, z] of [
      [16, 60],
      [70, 112],
      [118, 166],
    ] as const)
      cooler(site, 'right', w - 6, u, z);
    laundry(site, 'left', 60, d + 4, 146, 34, 3);
    tank(site, 50, 50, h + 4, of.teal);
    antenna(site, 150, 50, h + 4);
    // The trunk of a small tree on the roof. It leans a little and ends at h + 24, inside the
    // crown that sprout sets around h + 20.
    site.stage.limb([100, 130, h], [104, 128, h + 24], 2.2, 1.4, { ramp: of.umber, part: 91 });
    sprout(site, 102, 128, h + 20, 13);
    sprout(site, 160, 120, h + 4, 7, of.olive);
    rubble(site, 90, d, 70, 12, 12, 6);
    return site;
  },

  'building.canal-house'() {
    const [w, d, h] = [5 * T, 4 * T, 70];
    const site = new Site(w, d, 200);
    const wood = faded(of.wood, 0.3);
    // The house stands on stilts that end at 26, inside the floor slab between 24 and 28. The
    // walls start at 28 and the roof at 28 + h.
    for (const x of [12, w / 2, w - 10]) site.pole([x, d - 8, 0], [x, d - 8, 26], 3, of.umber);
    for (const y of [14, d / 2]) site.pole([w - 10, y, 0], [w - 10, y, 26], 3, of.umber);
    const left = planks(w - 24, h, wood);
    const right = planks(d - 24, h, wood);
    left.rect(62, 0, 26, 56, SOOT).rect(62, 0, 7, 54, of.teal, -1);
    window(left, 16, 22, 28, 28, { frame: faded(of.teal), boarded: true });
    window(left, 106, 22, 28, 28, { frame: faded(of.teal), broken: true });
    for (const u of [20, 74]) window(right, u, 22, 24, 28, { frame: faded(of.teal), broken: u > 50, boarded: u < 50 });
    // Narrow dark gaps up to half the wall's height, as if planks were missing.
    for (const u of [96, 142]) left.rect(u, 0, 4, h * 0.5, SOOT);
    overgrow(left, 0.22, 3);
    overgrow(right, 0.5, 4);
    site.box(2, 2, 24, w - 4, d + 6, 4, { left: of.umber, right: of.umber, top: planks(w, d + 12, wood) });
    site.box(12, 12, 28, w - 24, d - 24, h, { left, right, top: SOOT });
    site.gable(0, 0, 28 + h, w, d, 52, ruined(tiles(faded(of.teal, 0.4), of.moss)), of.umber);
    // The railing is in two parts, 2 to 52 and 120 to 160. The gap between them lets the steps
    // through, which lie at 74 to 102.
    railing(site, 'left', 2, d + 7, 28, 50, 14, wood);
    railing(site, 'left', 120, d + 7, 28, 40, 14, wood);
    // The second step is missing, so the heights go 22, 12 and 7 instead of falling evenly by 5.
    for (let i = 0; i < 4; i++) if (i !== 1) site.box(74, d + 8 + i * 4, 0, 28, 4, 22 - i * 5, wood);
    for (const [x, r] of [
      [20, 10],
      [40, 8],
    ] as const) {
      // A jar: the ball rests on the ground, as its centre is at r. The rim starts at 1.8 r, below
      // the ball's top at 2 r, and so appears to grow out of it.
      site.ball([x, d + 16, r], r, of.rust, r);
      site.drum(x, d + 16, r * 1.8, r * 0.6, 3, of.brick, of.coal);
    }
    bush(site, 140, d + 8, 10);
    sprout(site, w - 4, 40, 0, 12, of.olive);
    return site;
  },

  'building.clinic-annex'() {
    const [w, d, h] = [5 * T, 4 * T, 88];
    const site = new Site(w, d, 160);
    const white = faded(of.paper, 0.25);
    const left = plaster(w - 12, h, white, 14);
    band(left, 0, 14, faded(of.jade, 0.2));
    looted(left, 10, 46, 54, of.steel, 0.75);
    door(left, 72, 30, 56, of.steel);
    // A door barricaded with planks, and a cross sprayed over the window.
    for (const v of [12, 26, 40]) left.rect(66, v, 42, 5, of.wood, v === 26 ? -1 : 0);
    window(left, 118, 20, 40, 30, { frame: of.steel, broken: true, bars: 4 });
    // Two strokes of 26 steps cross over the window; the second mirrors the first about the same
    // middle, from 150 down.
    for (let i = 0; i < 26; i++) left.rect(124 + i, 22 + i, 3, 2, of.brick).rect(150 - i, 22 + i, 3, 2, of.brick);
    const right = plaster(d - 12, h, white, 15);
    band(right, 0, 14, faded(of.jade, 0.2));
    for (const u of [14, 56, 98]) window(right, u, 24, 22, 26, { frame: of.steel, broken: u > 50, boarded: u === 14 });
    // Here the soot begins at the window's upper edge, 24 + 26 = 50, so the broken glass stays
    // visible, unlike at the hospital.
    burnt(right, 56, 50, 22);
    overgrow(left, 0.18, 12);
    overgrow(right, 0.3, 13);
    shell(site, 6, 6, w - 12, d - 12, h, left, right, faded(of.jade, 0.2));
    sign(site, 'คลินิก', 'left', 54, d - 5, h - 22, 74, 18, faded(of.jade, 0.1), of.bone);
    site.awning(62, d - 6, 64, 52, 18, 7, torn(faded(of.jade), faded(of.paper)));
    cooler(site, 'right', w - 6, 36, 64);
    tank(site, 40, 50, h + 4);
    sprout(site, 120, 90, h + 5, 8);
    site.box(10, d + 2, 0, 34, 14, 10, { left: of.bone, right: of.steel, top: of.bone });
    rubble(site, 110, d, 50, 12, 10, 14);
    return site;
  },

  'building.community-shop'() {
    const [w, d, h] = [5 * T, 4 * T, 134];
    const site = new Site(w, d, 220);
    const blue = faded(of.sky, 0.45);
    const left = plaster(w - 10, h, blue, 16);
    looted(left, 8, 74, 56, of.teal, 0.85);
    // Fully closed, so the words sprayed on next lie on slats only.
    shutter(left, 90, 0, 74, 56, faded(of.teal), 0);
    sprayed(left, 'หมดแล้ว', 92, 12, 70, 26, of.bone);
    const above = planks(w - 10, h - 70, faded(of.wood, 0.25));
    // The upper floor is clad in wood. Its planks are painted as a panel of their own and copied
    // from row 70 up, hence v - 70 when reading.
    for (let u = 0; u < w - 10; u++)
      for (let v = 70; v < h; v++) {
        const cell = above.at(u, v - 70);
        if (cell) left.dot(u, v, cell[0], cell[1]);
      }
    // With a single floor f stays 0, so the windows sit at the sill of 82 and the value of floor
    // has no effect. They must follow the cladding, which would cover them.
    windows(left, { floors: 1, floor: h, sill: 82, w: 22, h: 34, step: 38, start: 12, how: dead(of.bone, 16) });
    const right = plaster(d - 10, h, blue, 17);
    windows(right, { floors: 1, floor: h, sill: 82, w: 22, h: 30, step: 44, start: 16, how: dead(of.bone, 18) });
    door(right, 54, 26, 56, of.umber);
    overgrow(right, 0.5, 19);
    overgrow(left, 0.15, 20);
    site.box(5, 5, 0, w - 10, d - 10, h, { left, right, top: SOOT });
    site.gable(-2, -2, h, w + 4, d + 4, 32, ruined(tin(faded(of.rust, 0.35), true)), blue);
    // The awning starts at 70, where plaster gives way to wood.
    site.awning(4, d - 5, 70, w - 8, 26, 11, torn(faded(of.coral, 0.3), faded(of.paper, 0.3), 10));
    sign(site, 'ร้านชำ', 'left', 48, d - 4, 70, 78, 20, faded(of.brick, 0.2), of.bone);
    cooler(site, 'left', 140, d - 5, 92);
    crate(site, 18, d + 6, 0, 14);
    site.box(36, d + 10, 0, 16, 12, 5, of.umber);
    bush(site, 150, d + 4, 10);
    sprout(site, w, 30, 0, 11, of.olive);
    return site;
  },

  'building.dock-warehouse'() {
    const [w, d, h] = [7 * T, 5 * T, 96];
    const site = new Site(w, d, 180);
    const skin = faded(of.steel, 0.3);
    const left = corrugated(w - 10, h, skin, 1.4, 3);
    left.rect(86, 0, 74, 66, of.coal, -1).rect(88, 0, 70, 64, SOOT);
    // One wing of the gate still hangs; the other lies before it.
    for (let u = 0; u < 30; u++) left.rect(88 + u, 0, 1, 62, faded(of.teal), u % 5 === 0 ? -1 : 0);
    // The words belong on the wing that still hangs, which covers 88 to 118, so they come after
    // it.
    sprayed(left, 'มีผี', 90, 18, 28, 22, of.bone);
    // The windows are painted in two runs. This one stays 160 away from the right end and the next
    // begins at 172; the sign over the gate goes between them.
    windows(left, {
      floors: 1,
      floor: h,
      sill: 66,
      w: 22,
      h: 14,
      step: 30,
      start: 12,
      end: 160,
      how: dead(of.iron, 33),
    });
    windows(left, { floors: 1, floor: h, sill: 66, w: 22, h: 14, step: 30, start: 172, how: dead(of.iron, 34) });
    const right = corrugated(d - 10, h, skin, 1.6, 4);
    windows(right, { floors: 1, floor: h, sill: 62, w: 28, h: 14, step: 46, start: 16, how: dead(of.iron, 35) });
    // Two dark rectangles, the upper one narrower, make a hole with a stepped edge.
    right.rect(70, 0, 26, 40, SOOT).rect(74, 40, 14, 7, SOOT);
    overgrow(right, 0.28, 36);
    overgrow(left, 0.12, 37);
    site.box(5, 5, 0, w - 10, d - 10, h, { left, right, top: SOOT });
    site.gable(-1, -1, h, w + 2, d + 2, 42, ruined(tin(of.iron, true)), skin);
    sign(site, 'โกดัง', 'left', 92, d - 4, 70, 68, 20, faded(of.navy, 0.2), of.bone);
    // The fallen wing of the gate: a slab only 2.5 high whose rusty sheet faces upwards.
    site.box(120, d + 2, 0, 46, 20, 2.5, {
      left: of.teal,
      right: of.teal,
      top: corrugated(46, 20, faded(of.teal), 0.8, 5),
    });
    crate(site, 14, d + 2, 0, 18);
    barrel(site, 190, d + 6, 0, of.rust);
    bush(site, 212, d + 6, 9);
    rubble(site, 40, d, 40, 14, 9, 38);
    return site;
  },

  'building.food-house'() {
    const [w, d, h] = [5.6 * T, 4.4 * T, 76];
    const site = new Site(w, d, 190);
    const wood = faded(of.wood, 0.3);
    const left = planks(w - 14, h, wood);
    left.rect(10, 22, 108, 36, SOOT).frame(9, 21, 110, 38, of.umber);
    for (const u of [34, 62, 90]) left.rect(u, 22, 3, 36, of.umber);
    // Two boards nailed across the serving hatch. They start at its left edge and end at its right
    // one, 62 + 56 = 118, at different heights.
    for (const [u, v] of [
      [10, 30],
      [62, 44],
    ] as const)
      left.rect(u, v, 56, 5, of.wood);
    left.rect(138, 0, 30, 56, SOOT).rect(138, 0, 9, 54, faded(of.coral), -1);
    const right = planks(d - 14, h, wood);
    for (const u of [18, 84])
      window(right, u, 24, 36, 28, { frame: faded(of.coral), broken: u > 50, boarded: u < 50, bars: 3 });
    overgrow(left, 0.14, 42);
    overgrow(right, 0.4, 43);
    site.box(7, 7, 0, w - 14, d - 14, h, { left, right, top: SOOT });
    site.hip(-4, -4, h, w + 8, d + 8, 52, ruined(tiles(faded(of.rust, 0.42), of.brick)));
    sign(site, 'ครัวบ้านเรา', 'left', 34, d + 1, h - 13, 104, 20, faded(of.ochre, 0.2), of.coal);
    // Tables and stools in front of the house.
    site.drum(40, d + 24, 0, 13, 3, of.umber, of.wood);
    site.drum(70, d + 16, 0, 6, 9, faded(of.brick, 0.2));
    site.box(84, d + 18, 0, 12, 8, 5, faded(of.brick, 0.2));
    bush(site, 166, d + 6, 10);
    sprout(site, w + 2, 50, 0, 12, of.olive);
    return site;
  },

  'building.market-hall'() {
    const [w, d, h] = [7 * T, 5 * T, 84];
    const site = new Site(w, d, 190);
    site.box(0, 0, 0, w, d, 5, { left: of.concrete, right: of.concrete, top: neglected(w, d, of.concrete, 51) });
    // The hall has only this back wall, with a single painted face. The other sides are open, and
    // the posts carry the roof.
    site.box(4, 4, 5, w - 8, 3, h - 10, { left: corrugated(w - 8, h - 10, of.slate, 0.8, 52) });
    for (let x = 10; x < w; x += 46)
      for (const y of [8, d / 2, d - 10]) site.pole([x, y, 5], [x, y, h], 2.2, faded(of.teal));
    for (let i = 0; i < 5; i++) {
      const x = 12 + i * 47;
      // The fourth front stall has collapsed: its box is 5 high instead of 18 and shows planks on
      // top.
      const bare = planks(36, 18, faded(of.wood, 0.3));
      if (i !== 3) site.box(x, d - 46, 5, 36, 20, 18, { left: bare, right: of.umber, top: of.umber });
      else site.box(x, d - 40, 5, 34, 26, 5, { left: bare, right: of.umber, top: planks(34, 26, of.umber) });
      site.box(x, 34, 5, 36, 18, 18, { left: bare, right: of.umber, top: i % 2 ? faded(of.denim) : of.umber });
    }
    // Spoilt goods on the first and third stalls, whose tops are at 5 + 18 = 23.
    for (const x of [24, 120])
      for (let k = 0; k < 4; k++) site.ball([x + k * 6, d - 36, 24], 2.8, k % 2 ? of.umber : of.olive);
    site.awning(-2, d - 42, h + 4, w + 4, 52, 16, torn(faded(of.jade, 0.3), faded(of.paper, 0.3), 13));
    // The roof ends at d - 34 and the torn awning already starts at d - 42, so no gap opens
    // between them.
    site.gable(-4, -4, h + 2, w + 8, d - 30, 42, ruined(tin(faded(of.brick, 0.35), true)), faded(of.teal));
    sign(site, 'ตลาดสด', 'left', 62, d + 4, h - 20, 120, 22, faded(of.navy, 0.2), of.ochre);
    bush(site, 10, d + 2, 10);
    rubble(site, 176, d - 6, 60, 16, 12, 53);
    sprout(site, w, 60, 0, 12, of.olive);
    return site;
  },

  'building.quarantine-post'() {
    const [w, d, h] = [6 * T, 5 * T, 74];
    const site = new Site(w, d, 170);
    const white = faded(of.paper, 0.3);
    // Adds a warning band of slanting stripes, 9 wide, in rows 36 to 45. It changes the given
    // panel and returns it. Doors painted later interrupt the band, while the windows stay below
    // it.
    const striped = (panel: Panel): Panel => {
      for (let u = 0; u < panel.width; u++)
        for (let v = 36; v < 46; v++) panel.dot(u, v, (u + v) % 18 < 9 ? of.amber : of.coal, -1);
      return panel;
    };
    const left = striped(corrugated(w - 50, h, white, 0.9, 6));
    left.rect(64, 0, 32, 56, SOOT).rect(64, 0, 9, 54, of.steel, -1);
    window(left, 112, 14, 38, 20, { frame: of.steel, broken: true, bars: 4 });
    window(left, 16, 14, 30, 20, { frame: of.steel, boarded: true });
    const right = striped(corrugated(d - 60, h, white, 0.9, 7));
    window(right, 32, 12, 38, 20, { frame: of.steel, broken: true });
    for (const [u, v] of [
      [14, 50],
      [86, 20],
      [92, 26],
    ] as const)
      right.rect(u, v, 7, 9, of.brick, -1);
    overgrow(right, 0.2, 54);
    site.box(14, 14, 0, w - 50, d - 60, h, { left, right, top: SOOT });
    // The flat roof juts out 3 on all sides: it starts at 11 instead of 14 and is 6 wider and
    // deeper.
    site.box(11, 11, h, w - 44, d - 54, 4, {
      left: of.steel,
      right: of.steel,
      top: neglected(w - 44, d - 54, of.steel, 55),
    });
    sign(site, 'จุดตรวจ', 'left', 44, d - 45, h - 20, 96, 21, of.brick, of.bone);
    // Sandbags, wire and a dark floodlight.
    for (let i = 0; i < 6; i++) {
      // Bags are 25 wide and 27 apart. The upper layer lies at 9, the height of the lower one, is
      // shifted by 6 and lacks one bag.
      site.box(6 + i * 27, d - 10, 0, 25, 10, 9, of.khaki);
      if (i !== 3) site.box(12 + i * 27, d - 10, 9, 25, 9, 8, of.khaki);
    }
    for (let i = 0; i < 14; i++) site.drum(w - 8, 22 + i * 10, 0, 1, 18, of.steel);
    for (const z of [9, 17]) site.pole([w - 8, 20, z], [w - 8, d - 14, z], 0.7, of.silver);
    // The mast ends at 100, where the lamp sits; its box of 16 by 8 is centred on the mast.
    site.pole([w - 26, d - 24, 0], [w - 26, d - 24, 100], 1.8, of.iron);
    site.box(w - 34, d - 28, 100, 16, 8, 9, { left: of.slate, right: of.coal, top: of.iron });
    site.pole([20, 24, h], [22, 24, h + 40], 1.2, of.iron);
    site.awning(22, 24, h + 38, 24, 14, 12, torn(of.amber, of.coal, 6));
    rubble(site, 120, d - 34, 40, 14, 8, 56);
    return site;
  },

  'building.repair-workshop'() {
    const [w, d, h] = [6 * T, 5 * T, 92];
    const site = new Site(w, d, 180);
    const skin = faded(of.denim, 0.35);
    const left = corrugated(w - 12, h, skin, 1.1, 8);
    looted(left, 10, 96, 64, of.iron, 0.9);
    // A car wreck painted flat into the dark entrance: body, cabin and window. It has to follow
    // looted, which fills that area with soot.
    left.rect(30, 0, 54, 16, of.rust, -1).rect(40, 16, 30, 9, of.rust, -1).rect(44, 17, 22, 6, of.coal);
    door(left, 124, 28, 58, faded(of.ochre));
    window(left, 164, 26, 28, 24, { frame: of.iron, boarded: true });
    const right = bricks(d - 12, h, faded(of.rust, 0.25));
    for (const u of [22, 102]) window(right, u, 34, 34, 24, { frame: of.iron, broken: true });
    burnt(right, 102, 58, 34);
    overgrow(right, 0.3, 61);
    overgrow(left, 0.1, 62);
    site.box(6, 6, 0, w - 12, d - 12, h, { left, right, top: SOOT });
    site.gable(-1, -1, h, w + 2, d + 2, 30, ruined(tin(faded(of.rust, 0.35), true)), skin, false);
    sign(site, 'ซ่อมรถ', 'left', 20, d - 5, h - 22, 80, 20, faded(of.ochre, 0.2), of.coal);
    // Tyres are 6 thick, so three of them pile up at 0, 6 and 12, the top one slightly askew. The
    // fourth lies beside them, 20 further on and clear of their radius of 8.5.
    for (const [x, z] of [
      [118, 0],
      [118, 6],
      [119, 12],
      [138, 0],
    ] as const)
      site.drum(x + 6, d + 8, z, 8.5, 6, of.coal, of.slate);
    barrel(site, 172, d + 8, 0, of.rust);
    bush(site, 194, d + 4, 9);
    rubble(site, 30, d, 50, 12, 8, 63);
    return site;
  },

  'building.transit-depot'() {
    const [w, d, h] = [7 * T, 5 * T, 86];
    const site = new Site(w, d, 180);
    const white = faded(of.paper, 0.3);
    const left = plaster(w - 60, h, white, 19);
    band(left, 60, 11, faded(of.navy, 0.2));
    for (const u of [12, 52, 134, 164])
      window(left, u, 18, 26, 32, { frame: of.navy, broken: u !== 52, boarded: u === 52 });
    left.rect(92, 0, 32, 54, SOOT).rect(92, 0, 8, 52, of.navy, -1);
    const right = plaster(d - 60, h, white, 20);
    band(right, 60, 11, faded(of.navy, 0.2));
    for (const u of [14, 66]) window(right, u, 18, 36, 32, { frame: of.navy, broken: true });
    overgrow(left, 0.14, 65);
    overgrow(right, 0.35, 66);
    shell(site, 10, 10, w - 60, d - 60, h, left, right, faded(of.navy, 0.2));
    const roof = corrugated(w - 30, 56, of.steel, 1.3, 13);
    // Holes in the platform roof, painted as soot: centre and radius, stretched sideways by 1.4.
    // The remainder in the test roughens the edge without random numbers; it can be negative, as
    // it takes the sign of its dividend, and then the edge bulges outwards.
    for (const [x, y, r] of [
      [60, 30, 14],
      [170, 20, 10],
    ] as const)
      for (let b = -r; b < r; b++)
        for (let a = -r * 1.4; a < r * 1.4; a++)
          if (Math.hypot(a / 1.4, b) < r - ((a * 7 + b * 3) % 4)) roof.dot(x + a, y + b, SOOT);
    site.box(0, d - 52, h - 8, w - 30, 56, 5, { left: of.ochre, right: of.ochre, top: roof });
    // The posts end at h - 8, the underside of the roof, and stand at y = d, just behind its front
    // edge at d + 4.
    for (let x = 8; x < w - 30; x += 50) site.pole([x, d, 0], [x, d, h - 8], 2.2, faded(of.amber));
    sign(site, 'ท่ารถ', 'left', 70, d + 4, h - 12, 90, 22, faded(of.navy, 0.1), of.ochre);
    wornBus(site, w - 60, 18);
    for (const u of [20, 120]) site.box(u, d - 26, 0, 34, 10, 10, of.umber);
    // The third bench has tipped over: 12 deep and 4 high instead of 10 and 10.
    site.box(72, d - 20, 0, 34, 12, 4, of.umber);
    dish(site, 60, 50, h + 5);
    sprout(site, 130, 60, h + 5, 8);
    rubble(site, 150, d - 6, 40, 14, 9, 67);
    return site;
  },
};

/** An abandoned, rusty city bus. */
function wornBus(site: Site, x: number, y: number): void {
  // A fixed seed, so the bus keeps its pattern of windows and rust.
  const random = chance('bus');
  const tone = faded(of.brick, 0.15);
  // The bus stands lengthwise along y. Its long side of 132 is therefore the right face of the
  // box, and the front of 42 the left one.
  const side = new Panel(132, 54, tone).rect(0, 20, 132, 5, of.bone, -1);
  // Six windows from 6 to 101; about three in five are broken and show soot, the others dark blue
  // glass.
  for (let u = 6; u < 120; u += 19) side.rect(u, 28, 15, 17, random() > 0.4 ? SOOT : of.navy);
  for (const u of [24, 104]) side.rect(u - 8, 0, 16, 8, of.coal, -1);
  // Rust is confined to the lower part, below the pale stripe at 20 to 25, and comes last so that
  // it also spreads over the wheels.
  for (let i = 0; i < 20; i++) side.rect(random() * 130, random() * 18, 5, 2, of.rust, -1);
  const front = new Panel(42, 54, tone).rect(4, 24, 34, 22, SOOT).rect(5, 8, 7, 5, of.bone).rect(0, 0, 42, 5, of.coal);
  site.box(x, y, 1, 42, 132, 54, { right: side, left: front, top: faded(of.paper, 0.3) });
}
