/*
 * Builds small street objects from boxes, drums, balls and limbs. Each entry of PROPS makes a new
 * Site of fixed size, fills it and returns it, so calls share no drawing. The container and wreck
 * functions draw into a Site passed by the caller, so larger scenes can reuse them. Detailed faces
 * are painted as Panels first, later strokes covering earlier ones, and then given to site.box.
 */
import { glow, type Ramp } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import { corrugated, planks } from './facade.ts';
import { crate, goods } from './fittings.ts';
import { Panel } from './panel.ts';
import { Site } from './site.ts';

/** Small things in the streets. */
export const PROPS: Record<string, () => Site> = {
  crate() {
    const site = new Site(36, 36, 44);
    crate(site, 2, 2, 0, 32);
    return site;
  },

  car() {
    const site = new Site(56, 96, 60);
    wreck(site, 4, 4, of.denim);
    return site;
  },

  'drop.corpse'() {
    const site = new Site(40, 40, 34);
    site.stage.ball([18, 20, 8], [15, 0, 0], [0, 10, 0], [0, 0, 8], { ramp: of.navy, part: 1 });
    site.stage.limb([8, 30, 5], [30, 30, 5], 5, 4, { ramp: of.slate, part: 2 });
    site.box(22, 10, 0, 14, 10, 12, of.umber);
    site.box(24, 20, 3, 4, 1.5, 5, of.amber);
    return site;
  },

  'drop.discard'() {
    const site = new Site(34, 34, 30);
    site.stage.ball([16, 16, 9], [11, 0, 0], [0, 11, 0], [0, 0, 10], { ramp: of.sand, part: 1 });
    site.stage.limb([16, 16, 18], [17, 16, 23], 3, 5, { ramp: of.sand, part: 1 });
    site.stage.ball([16, 16, 18.5], [4, 0, 0], [0, 4, 0], [0, 0, 1.6], { ramp: of.coral, part: 2 });
    return site;
  },

  'drop.zombie'() {
    const site = new Site(34, 34, 26);
    site.stage.ball([15, 17, 5], [13, 0, 0], [0, 10, 0], [0, 0, 6], { ramp: of.moss, part: 1 });
    site.stage.limb([10, 22, 7], [24, 26, 6], 2, 2, { ramp: of.bone, part: 2 });
    for (const [x, y] of [
      [10, 22],
      [24, 26],
    ] as const)
      site.ball([x, y, 8], 2.6, of.bone);
    site.ball([20, 12, 11], 4.4, light.jade);
    return site;
  },

  'workshop.lantern'() {
    const site = new Site(20, 20, 44);
    site.pole([10, 10, 24], [10, 10, 40], 0.8, of.coal);
    site.drum(10, 10, 8, 6, 3, of.iron);
    // The drums stack without gaps: 8 to 11, 11 to 22 and 22 to 25. The pole starts at 24, inside
    // the top one, so it does not float.
    site.drum(10, 10, 11, 4.6, 11, light.lamp, light.lamp);
    site.drum(10, 10, 22, 6, 3, of.iron);
    return site;
  },

  /** The counter of shops without a room. */
  counter() {
    const site = new Site(84, 44, 70);
    const front = new Panel(76, 26, of.wood).rect(0, 23, 76, 3, of.amber);
    // Frames 22 wide at 3, 27 and 51 leave gaps of 2 and a margin of 3 at both ends of the 76
    // cells.
    for (const u of [3, 27, 51]) front.frame(u, 3, 22, 19, of.umber);
    site.box(4, 8, 0, 76, 26, 26, { left: front, right: planks(26, 26, of.wood), top: of.umber });
    goods(site, 8, 12, 26, [of.coral, of.leaf, of.amber], 11);
    site.box(52, 14, 26, 13, 10, 4, of.iron);
    site.drum(58, 19, 30, 7, 2, of.silver);
    return site;
  },

  table() {
    const site = new Site(128, 128, 60);
    for (const [x, y] of [
      [24, 64],
      [64, 24],
      [104, 64],
      [64, 104],
    ] as const)
      site.drum(x, y, 0, 10, 15, of.teal, of.jade);
    site.box(58, 58, 0, 12, 12, 27, of.umber);
    // The post ends at 27, where this top begins; it is 4 thick, so the plates start at 31 and the
    // balls at 34. A change to one height has to move everything above it.
    site.drum(64, 64, 27, 32, 4, of.wood, of.wood);
    for (const [x, y, tone] of [
      [54, 70, of.leaf],
      [76, 58, of.coral],
    ] as const) {
      site.drum(x, y, 31, 7, 3, of.paper, of.paper);
      site.ball([x, y, 34], 4, tone);
    }
    return site;
  },

  container() {
    const site = new Site(60, 130, 70);
    container(site, 2, 2, 0, of.rust);
    return site;
  },
};

export function container(
  site: Site,
  x: number,
  y: number,
  z: number,
  tone: Ramp,
  long = 120,
  wide = 46,
  high = 50,
): void {
  // The last argument grows with z, so equal containers stacked at different heights pass
  // different values.
  const side = corrugated(long, high, tone, 0.3, long + z);
  side.frame(0, 0, long, high, tone, -1);
  const end = new Panel(wide, high, tone);
  end.frame(0, 0, wide, high, tone, -1).rect(wide / 2, 0, 1, high, tone, -1);
  // The positions are fixed and do not scale with wide. At a width of 30 the bar at 36 lies
  // outside the panel, and dot drops it.
  for (const u of [8, 16, 28, 36]) end.rect(u, 4, 1, high - 8, of.silver);
  site.box(x, y, z, wide, long, high, { right: side, left: end, top: corrugated(wide, long, tone, 0.2, 5) });
}

export function wreck(site: Site, x: number, y: number, tone: Ramp): void {
  const glass = glow(0x22304a);
  const side = new Panel(88, 18, tone);
  // Each wheel is painted from the outside in, so the order matters. For u = 16 the arch covers
  // columns 8 to 24, the tyre 11 to 21 and the hub 14 to 17.
  for (const u of [16, 66])
    side
      .rect(u - 8, 0, 17, 9, of.coal, -1)
      .rect(u - 5, 0, 11, 7, of.slate, -1)
      .rect(u - 2, 2, 4, 3, of.silver);
  side.rect(40, 0, 1, 18, tone, -1).rect(10, 13, 70, 1, tone, 1).rect(54, 4, 12, 5, of.rust);
  const nose = new Panel(46, 18, tone);
  nose
    .rect(4, 9, 9, 5, of.paper)
    .rect(33, 9, 9, 5, glow(0x1d2230))
    .rect(14, 5, 18, 5, of.coal)
    .rect(0, 0, 46, 4, of.iron);
  site.box(x, y, 3, 46, 88, 18, { right: side, left: nose, top: tone });
  const upper = new Panel(48, 15, tone);
  upper.rect(3, 2, 19, 10, glass).rect(26, 2, 19, 10, glass);
  // Diagonal glints, painted after the glass because dot replaces what is there. Columns 5 to 12
  // and 30 to 37 stay within the two panes.
  for (let i = 0; i < 8; i++) upper.dot(5 + i, 3 + i, of.sky).dot(30 + i, 3 + i, of.sky);
  const shield = new Panel(40, 15, tone);
  shield.rect(3, 2, 34, 11, glass);
  for (let i = 0; i < 9; i++) shield.dot(8 + i, 2 + i, of.sky);
  // The lower body starts at 3 and is 18 high, so the cabin sits at 21. An inset of 3 on both
  // sides turns the width of 46 into 40.
  site.box(x + 3, y + 18, 21, 40, 48, 15, { right: upper, left: shield, top: tone });
}
