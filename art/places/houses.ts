import { light, of } from '../kit/palette.ts';
import {
  band,
  bricks,
  corrugated,
  door,
  overgrow,
  plain,
  planks,
  plaster,
  shutter,
  striped,
  tiles,
  tin,
  window,
} from './facade.ts';
import {
  antenna,
  balcony,
  barrel,
  bulb,
  bush,
  cooler,
  crate,
  dish,
  goods,
  lamp,
  lantern,
  laundry,
  neon,
  pot,
  railing,
  rubble,
  sign,
  tank,
  umbrella,
} from './fittings.ts';
import { Panel } from './panel.ts';
import { Site, TILE } from './site.ts';

/** The houses of the first districts, each on the ground that it usually gets. */
export type House = () => Site;

const T = TILE;
const STOREY = 64;

/** A plain block with drawn walls, a rim around its flat roof and the roof itself. */
function block(
  site: Site,
  x: number,
  y: number,
  w: number,
  d: number,
  h: number,
  left: Panel,
  right: Panel,
  rim = of.concrete,
  roof = of.slate,
  z = 0,
): void {
  site.box(x, y, z, w, d, h, { left, right, top: roof });
  site.box(x - 2, y - 2, z + h, w + 4, d + 4, 6, rim);
  site.box(x + 4, y + 4, z + h + 2, w - 8, d - 8, 4.2, { top: roof });
}

export const HOUSES: Record<string, House> = {
  /** The town's plain house: command centre, inn, workshop until their own art is there. */
  shelter() {
    const [w, d, h] = [5 * T, 3 * T, STOREY * 1.9];
    const site = new Site(w, d, 190);
    const left = plaster(w - 16, h, of.plaster, 4);
    band(left, 0, 12, of.teal);
    band(left, STOREY - 2, 4, of.wood);
    door(left, 70, 26, 50, of.wood, light.warm);
    for (const u of [12, 38, 112, 138]) window(left, u, 24, 16, 22, { lit: light.warm, frame: of.wood });
    for (const u of [14, 48, 82, 116, 146])
      window(left, u, STOREY + 14, 14, 26, { lit: u % 4 ? light.lamp : undefined, frame: of.wood, curtain: of.coral });
    const right = plaster(d - 16, h, of.plaster, 5);
    band(right, 0, 12, of.teal);
    for (const v of [24, STOREY + 14]) for (const u of [16, 56]) window(right, u, v, 16, 24, { frame: of.wood });
    site.box(8, 8, 0, w - 16, d - 16, h, { left, right, top: of.wood });
    site.hip(-2, -2, h, w + 4, d + 4, 40, tiles(of.brick, of.rust));
    site.awning(74, d - 8, 62, 40, 14, 8, striped(of.coral, of.paper));
    lantern(site, 70, d + 2, 44);
    lantern(site, 120, d + 2, 44);
    pot(site, 60, d - 2, 0, of.leaf, of.rose);
    pot(site, 134, d - 2, 0, of.leaf);
    cooler(site, 'right', w - 8, 30, 58);
    return site;
  },

  hospital() {
    const [w, d, h] = [6 * T, 5 * T, STOREY * 2.6];
    const site = new Site(w, d, 250);
    const left = plaster(w - 12, h, of.paper, 6);
    const right = plaster(d - 12, h, of.paper, 7);
    for (const panel of [left, right]) {
      for (let floor = 0; floor < 3; floor++) {
        band(panel, floor * 55 + 50, 4, of.jade);
        for (let u = 12; u < panel.width - 16; u += 26)
          if (floor || panel === right || u < 60 || u > 130)
            window(panel, u, floor * 55 + 18, 16, 22, {
              frame: of.steel,
              broken: (u + floor * 7) % 5 === 0,
              lit: (u + floor) % 11 === 0 ? light.cool : undefined,
            });
      }
      overgrow(panel, 0.07, panel.width);
    }
    door(left, 78, 40, 44, of.steel, light.cool);
    left.rect(97, 0, 2, 44, of.slate);
    block(site, 6, 6, w - 12, d - 12, h, left, right);
    site.box(70, d - 6, 48, 66, 26, 4, of.concrete);
    for (const u of [73, 130]) site.pole([u, d + 17, 0], [u, d + 17, 48], 1.8, of.steel);
    sign(site, 'โรงพยาบาล', 'left', 56, d - 5, h - 34, 98, 20, of.jade);
    site.box(96, 50, h + 4, 34, 30, 26, { left: of.paper, right: of.paper, top: of.slate });
    const cross = new Panel(24, 24, of.paper);
    cross.rect(9, 3, 6, 18, light.coral).rect(3, 9, 18, 6, light.coral);
    site.box(160, d - 6, h - 40, 24, 3, 24, { left: cross, right: of.coral, top: of.paper });
    tank(site, 40, 60, h + 4);
    tank(site, 40, 96, h + 4);
    return site;
  },

  ruin() {
    const [w, d] = [5 * T, 4 * T];
    const site = new Site(w, d, 170);
    const wall = (long: number, high: number, seed: number): Panel => {
      const panel = bricks(long, high, of.rust);
      const skin = plaster(long, high, of.concrete, seed);
      for (let u = 0; u < long; u++)
        for (let v = 0; v < high; v++) {
          const peeled = Math.sin(u / 7 + seed) + Math.sin(v / 9 + u / 17) > 0.75;
          const swatch = skin.at(u, v);
          if (!peeled && swatch) panel.dot(u, v, swatch[0], swatch[1]);
        }
      return panel;
    };
    /** Each stretch of wall stands a little lower than the last. */
    const left = wall(w - 16, 130, 8);
    const jagged = (panel: Panel, tops: readonly number[]): void =>
      tops.forEach((top, i) => {
        const step = panel.width / tops.length;
        panel.rect(i * step, top, step + 1, panel.height - top, undefined);
      });
    for (const u of [16, 52, 92, 128])
      window(left, u, 20, 18, 26, { frame: of.umber, broken: true, boarded: u === 52 });
    for (const u of [16, 52]) window(left, u, 82, 18, 26, { frame: of.umber, broken: true });
    jagged(left, [128, 124, 126, 112, 104, 90, 92, 70, 62, 66, 48, 40]);
    const right = wall(d - 16, 130, 9);
    for (const u of [20, 76]) window(right, u, 20, 18, 26, { frame: of.umber, broken: true });
    overgrow(right, 0.12, 3);
    overgrow(left, 0.1, 4);
    jagged(right, [40, 44, 58, 70, 66, 84, 98, 104, 120, 126]);
    // Inner walls first: they show where the outer ones are gone.
    site.box(8, 8, 0, w - 16, 4, 118, { left: wall(w - 16, 118, 10), top: of.concrete });
    site.box(8, 8, 0, 4, d - 16, 124, { right: wall(d - 16, 124, 11), top: of.concrete });
    site.box(12, 12, 0, w - 24, d - 24, 58, { top: planks(w - 24, d - 24, of.umber), left: of.umber, right: of.umber });
    site.box(8, d - 12, 0, w - 16, 4, 130, { left, top: of.concrete });
    site.box(w - 12, 8, 0, 4, d - 16, 130, { right, top: of.concrete });
    site.pole([120, 60, 58], [150, 40, 120], 1.6, of.wood);
    site.pole([60, 50, 58], [96, 70, 112], 1.6, of.wood);
    rubble(site, 90, d - 8, 80, 18, 16, 5);
    bush(site, 22, d - 2, 9);
    return site;
  },

  'building.abandoned-apartment'() {
    const [w, d, h] = [6 * T, 5 * T, STOREY * 3];
    const site = new Site(w, d, 280);
    const left = plaster(w - 12, h, of.sand, 12);
    const right = plaster(d - 12, h, of.sand, 13);
    for (const panel of [left, right])
      for (let floor = 0; floor < 4; floor++) {
        band(panel, floor * 47 + 44, 3, of.umber);
        for (let u = 10; u < panel.width - 18; u += 32)
          window(panel, u, floor * 47 + 14, 20, 22, {
            frame: of.umber,
            broken: (u + floor * 3) % 4 === 0,
            boarded: (u + floor * 5) % 7 === 0,
            lit: u === 74 && floor === 2 ? light.warm : undefined,
          });
      }
    overgrow(left, 0.14, 8);
    overgrow(right, 0.1, 9);
    door(left, 90, 26, 40, of.umber);
    block(site, 6, 6, w - 12, d - 12, h, left, right);
    for (const [u, z] of [
      [40, 47],
      [104, 94],
      [136, 141],
      [40, 141],
    ] as const)
      balcony(site, 'left', u, d - 6, z + 8, 34, of.concrete, of.iron);
    laundry(site, 'left', 106, d + 8, 124, 34, 3);
    laundry(site, 'left', 42, d + 8, 172, 32, 5);
    for (const [u, z] of [
      [20, 60],
      [70, 108],
      [118, 60],
    ] as const)
      cooler(site, 'right', w - 6, u, z);
    tank(site, 50, 50, h + 4, of.teal);
    antenna(site, 120, 60, h);
    dish(site, 160, 110, h + 4);
    rubble(site, 10, d, 60, 10, 8, 6);
    return site;
  },

  'building.canal-house'() {
    const [w, d, h] = [4 * T, 3.4 * T, 60];
    const site = new Site(w, d, 160);
    for (const [x, y] of [
      [14, d - 12],
      [w / 2, d - 12],
      [w - 12, d - 12],
      [w - 12, 16],
      [w - 12, d / 2],
    ] as const)
      site.pole([x, y, 0], [x, y, 24], 3, of.umber);
    const left = planks(w - 20, h, of.wood);
    const right = planks(d - 20, h, of.wood);
    door(left, 50, 22, 46, of.teal, light.warm);
    window(left, 14, 20, 22, 22, { lit: light.lamp, frame: of.teal, curtain: of.coral });
    window(left, 88, 20, 22, 22, { lit: light.warm, frame: of.teal });
    window(right, 20, 20, 20, 22, { frame: of.teal });
    window(right, 62, 20, 20, 22, { frame: of.teal, lit: light.warm });
    site.box(2, 2, 22, w - 4, d + 8, 4, { left: of.umber, right: of.umber, top: planks(w, d + 12, of.wood) });
    site.box(10, 10, 26, w - 20, d - 20, h, { left, right, top: of.wood });
    site.gable(0, 0, 26 + h, w, d, 46, tiles(of.teal, of.jade), of.umber);
    railing(site, 'left', 2, d + 9, 26, 56, 12, of.wood);
    railing(site, 'left', 92, d + 9, 26, w - 94, 12, of.wood);
    for (let i = 0; i < 4; i++) site.box(62, d + 10 + i * 4, 0, 26, 4, 20 - i * 5, of.wood);
    pot(site, 16, d + 2, 26, of.leaf, of.amber);
    pot(site, 122, d + 2, 26, of.leaf, of.rose);
    lantern(site, 50, d + 4, 72, light.warm);
    laundry(site, 'right', w + 1, 18, 70, 70, 8);
    return site;
  },

  'building.clinic-annex'() {
    const [w, d, h] = [5 * T, 4 * T, STOREY * 1.25];
    const site = new Site(w, d, 150);
    const left = plaster(w - 12, h, of.paper, 14);
    band(left, 0, 14, of.jade);
    band(left, h - 10, 3, of.jade);
    shutter(left, 12, 0, 44, 48, of.steel, 0.4, light.cool);
    door(left, 70, 30, 48, of.steel, light.cool);
    window(left, 114, 18, 42, 26, { lit: light.cool, frame: of.steel, bars: 3 });
    const right = plaster(d - 12, h, of.paper, 15);
    band(right, 0, 14, of.jade);
    for (const u of [16, 58, 98]) window(right, u, 20, 20, 24, { frame: of.steel });
    block(site, 6, 6, w - 12, d - 12, h, left, right, of.jade);
    sign(site, 'คลินิก', 'left', 50, d - 5, h - 22, 74, 18, of.jade);
    site.awning(60, d - 6, 56, 52, 16, 6, plain(of.jade));
    cooler(site, 'right', w - 6, 36, 56);
    cooler(site, 'right', w - 6, 78, 56);
    tank(site, 40, 50, h + 4);
    return site;
  },

  'building.community-shop'() {
    const [w, d, h] = [4 * T, 3 * T, STOREY * 1.8];
    const site = new Site(w, d, 180);
    const left = plaster(w - 10, h, of.sky, 16);
    shutter(left, 6, 0, 58, 48, of.teal, 0.92);
    shutter(left, 70, 0, 58, 48, of.teal, 0.3);
    for (const u of [14, 46, 78, 108])
      window(left, u, STOREY + 12, 16, 26, { frame: of.paper, lit: u % 3 ? undefined : light.lamp, curtain: of.coral });
    const right = plaster(d - 10, h, of.sky, 17);
    for (const u of [18, 60]) window(right, u, STOREY + 12, 18, 26, { frame: of.paper });
    door(right, 38, 20, 42, of.wood);
    site.box(5, 5, 0, w - 10, d - 10, h, { left, right, top: of.slate });
    site.gable(-2, -2, h, w + 4, d + 4, 28, tin(of.rust), of.sky);
    site.awning(4, d - 5, 60, w - 8, 20, 9, striped(of.coral, of.paper, 8));
    sign(site, 'ร้านชำ', 'left', 36, d - 4, 60, 66, 18, of.coral);
    goods(site, 8, d + 4, 0, [of.orange, of.leaf, of.lemon, of.coral], 12);
    for (const u of [14, 34, 54]) bulb(site, u, d + 12, 48);
    cooler(site, 'left', 100, d - 5, 80);
    neon(site, 'เปิด', w - 3, d - 9, 66, 44, light.jade);
    return site;
  },

  'building.dock-warehouse'() {
    const [w, d, h] = [7 * T, 5 * T, 92];
    const site = new Site(w, d, 170);
    const left = corrugated(w - 10, h, of.steel, 0.7, 3);
    left.rect(90, 0, 62, 60, of.coal, -1).rect(92, 0, 58, 58, light.night);
    left.rect(92, 0, 26, 58, of.teal).frame(92, 0, 26, 58, of.teal, -1);
    for (let i = 0; i < 24; i++) left.rect(93 + i, 4 + i * 2, 1, 2, of.teal, -1);
    for (const u of [14, 44, 176, 208])
      window(left, u, 62, 20, 14, { frame: of.iron, broken: u === 44, lit: u === 208 ? light.warm : undefined });
    const right = corrugated(d - 10, h, of.steel, 0.5, 4);
    for (const u of [18, 66, 114]) window(right, u, 62, 26, 14, { frame: of.iron });
    site.box(5, 5, 0, w - 10, d - 10, h, { left, right, top: of.iron });
    site.gable(-1, -1, h, w + 2, d + 2, 40, tin(of.iron, true), of.steel);
    sign(site, 'โกดัง 77', 'left', 82, d - 4, 68, 88, 20, of.navy, light.warm);
    for (const [x, y, z, s] of [
      [14, d + 2, 0, 18],
      [34, d + 2, 0, 18],
      [24, d + 2, 18, 16],
    ] as const)
      crate(site, x, y, z, s);
    barrel(site, 180, d + 6, 0, of.coral);
    barrel(site, 196, d + 8, 0, of.denim);
    lamp(site, 168, d - 2, 78);
    return site;
  },

  'building.food-house'() {
    const [w, d, h] = [5 * T, 4 * T, 66];
    const site = new Site(w, d, 160);
    const left = planks(w - 14, h, of.wood);
    left.rect(10, 22, 96, 30, light.warm).rect(10, 44, 96, 8, light.lamp);
    for (const u of [20, 42, 64, 86]) left.rect(u, 22, 8, 12, of.umber).rect(u + 2, 34, 4, 5, of.coral);
    left.rect(8, 18, 100, 4, of.amber);
    door(left, 124, 26, 48, of.coral, light.lamp);
    const right = planks(d - 14, h, of.wood);
    for (const u of [18, 74]) window(right, u, 20, 30, 26, { lit: light.warm, frame: of.coral, bars: 3 });
    site.box(7, 7, 0, w - 14, d - 14, h, { left, right, top: of.umber });
    site.hip(-4, -4, h, w + 8, d + 8, 48, tiles(of.rust, of.coral));
    sign(site, 'ครัวบ้านเรา', 'left', 34, d + 1, h - 12, 100, 19, of.amber, light.night);
    for (const u of [18, 50, 82, 114, 146]) lantern(site, u, d + 6, 52);
    umbrella(site, 30, d + 26, 46, 20, of.coral, of.paper);
    site.drum(30, d + 26, 0, 9, 18, of.wood);
    site.drum(104, d + 22, 0, 8, 16, of.wood);
    return site;
  },

  'building.market-hall'() {
    const [w, d, h] = [7 * T, 5 * T, 74];
    const site = new Site(w, d, 170);
    const floor = planks(w, d, of.concrete);
    site.box(0, 0, 0, w, d, 5, { left: of.concrete, right: of.concrete, top: floor });
    for (let x = 10; x < w; x += 46) for (const y of [8, d / 2, d - 10]) site.pole([x, y, 5], [x, y, h], 2, of.teal);
    [of.leaf, of.coral, of.amber, of.rose, of.violet].forEach((tone, i) => {
      const x = 12 + i * 47;
      site.box(x, d - 46, 5, 36, 20, 16, { left: planks(36, 16, of.wood), right: of.wood, top: of.umber });
      for (let k = 0; k < 6; k++) site.ball([x + 5 + k * 5.4, d - 32 + (k % 2) * 3, 23], 3.2, tone);
      site.box(x, 30, 5, 36, 18, 16, of.wood);
    });
    site.awning(-2, d - 42, h + 4, w + 4, 48, 14, striped(of.jade, of.paper, 12));
    site.gable(-4, -4, h + 2, w + 8, d - 30, 38, tin(of.coral, true), of.teal);
    sign(site, 'ตลาดท่าเก่า', 'left', 62, d + 4, h - 20, 120, 22, of.navy, light.warm);
    for (let x = 14; x < w; x += 24) bulb(site, x, d - 4, h - 16);
    return site;
  },

  'building.quarantine-post'() {
    const [w, d, h] = [5 * T, 4 * T, 62];
    const site = new Site(w, d, 140);
    const left = corrugated(w - 30, h, of.paper, 0.2, 6);
    band(left, 30, 8, of.amber);
    for (let u = 0; u < w; u += 14) left.rect(u, 30, 7, 8, of.coal);
    door(left, 56, 26, 48, of.steel, light.cool);
    window(left, 100, 24, 32, 20, { frame: of.steel, lit: light.cool, bars: 3 });
    const right = corrugated(d - 40, h, of.paper, 0.2, 7);
    band(right, 30, 8, of.amber);
    window(right, 30, 24, 30, 20, { frame: of.steel });
    site.box(12, 12, 0, w - 30, d - 40, h, { left, right, top: tinRoof() });
    site.box(10, 10, h, w - 26, d - 36, 3, of.steel);
    sign(site, 'เขตกักกัน', 'left', 40, d - 27, h - 14, 84, 18, of.coral);
    for (let i = 0; i < 5; i++) {
      site.box(6 + i * 24, d - 8, 0, 22, 8, 9, of.khaki);
      site.box(14 + i * 24, d - 8, 9, 22, 8, 8, of.khaki);
    }
    railing(site, 'right', w - 6, 20, 0, d - 26, 34, of.iron);
    lamp(site, w - 20, d - 22, 96);
    site.pole([16, 20, h], [16, 20, h + 40], 1.2, of.iron);
    site.box(16, 20, h + 24, 26, 1, 14, of.amber);
    return site;
  },

  'building.repair-workshop'() {
    const [w, d, h] = [5 * T, 4 * T, 78];
    const site = new Site(w, d, 150);
    const left = corrugated(w - 12, h, of.denim, 0.5, 8);
    shutter(left, 10, 0, 78, 54, of.iron, 0.85, light.warm);
    left
      .rect(24, 0, 40, 14, of.coal)
      .rect(30, 14, 26, 8, of.coral)
      .rect(28, 2, 8, 8, of.slate)
      .rect(52, 2, 8, 8, of.slate);
    door(left, 104, 24, 46, of.amber);
    window(left, 136, 24, 24, 20, { frame: of.iron, lit: light.lamp });
    const right = bricks(d - 12, h, of.rust);
    for (const u of [20, 80]) window(right, u, 30, 28, 20, { frame: of.iron });
    site.box(6, 6, 0, w - 12, d - 12, h, { left, right, top: of.iron });
    site.gable(-1, -1, h, w + 2, d + 2, 26, tin(of.rust, true), of.denim, false);
    sign(site, 'ซ่อมรถ', 'left', 16, d - 5, h - 20, 70, 18, of.amber, light.night);
    for (const [x, z] of [
      [100, 0],
      [100, 6],
      [101, 12],
      [118, 0],
      [118, 6],
    ] as const)
      site.drum(x + 6, d + 6, z, 7.5, 6, of.coal, of.slate);
    barrel(site, 146, d + 6, 0, of.jade);
    cooler(site, 'right', w - 6, 60, 56);
    return site;
  },

  'building.transit-depot'() {
    const [w, d, h] = [7 * T, 5 * T, 76];
    const site = new Site(w, d, 170);
    const left = plaster(w - 60, h, of.paper, 19);
    band(left, 52, 10, of.navy);
    for (const u of [12, 52, 132, 166])
      window(left, u, 16, 28, 28, { frame: of.navy, lit: u > 130 ? light.cool : undefined, broken: u === 12 });
    door(left, 92, 28, 46, of.navy, light.cool);
    const right = plaster(d - 60, h, of.paper, 20);
    band(right, 52, 10, of.navy);
    for (const u of [14, 66]) window(right, u, 16, 32, 28, { frame: of.navy });
    block(site, 10, 10, w - 60, d - 60, h, left, right, of.navy);
    site.box(0, d - 52, h - 6, w - 30, 56, 5, { left: of.amber, right: of.amber, top: tinPanel(w - 30, 56) });
    for (let x = 8; x < w - 30; x += 50) site.pole([x, d, 0], [x, d, h - 6], 2, of.amber);
    sign(site, 'ท่ารถ', 'left', 70, d + 4, h - 8, 90, 22, of.navy, light.warm);
    bus(site, w - 62, 20);
    for (const u of [20, 70, 120]) site.box(u, d - 26, 0, 30, 9, 9, of.wood);
    return site;
  },

  'building.town-inn'() {
    const [w, d, h] = [4 * T, 3 * T, STOREY * 1.75];
    const site = new Site(w, d, 190);
    const left = planks(w - 14, h, of.wood);
    band(left, STOREY - 8, 4, of.umber);
    door(left, 52, 28, 46, of.umber, light.lamp);
    for (const u of [12, 98]) window(left, u, 16, 22, 26, { lit: light.warm, frame: of.umber, curtain: of.coral });
    for (const u of [10, 40, 72, 102])
      window(left, u, STOREY + 6, 18, 26, { lit: light.lamp, frame: of.umber, curtain: of.rose });
    const right = planks(d - 14, h, of.wood);
    for (const v of [16, STOREY + 6])
      for (const u of [14, 56]) window(right, u, v, 20, 26, { lit: v > 20 ? light.warm : undefined, frame: of.umber });
    site.box(7, 7, 0, w - 14, d - 14, h, { left, right, top: of.wood });
    site.hip(-6, -6, h, w + 12, d + 12, 44, tiles(of.teal, of.amber));
    balcony(site, 'left', 8, d - 7, STOREY, w - 16, of.umber, of.wood);
    sign(site, 'บ้านพักแสงอรุณ', 'left', 16, d + 3, STOREY - 22, 112, 19, of.umber, light.warm);
    for (const u of [22, 60, 84, 122]) lantern(site, u, d + 5, 36, light.warm);
    pot(site, 14, d + 6, 0, of.leaf, of.coral);
    pot(site, 130, d + 6, 0, of.leaf, of.amber);
    return site;
  },

  'building.town-pet'() {
    const [w, d, h] = [4 * T, 3 * T, 74];
    const site = new Site(w, d, 150);
    const left = plaster(w - 10, h, of.leaf, 21);
    left.rect(8, 8, 60, 40, light.lamp).frame(7, 7, 62, 42, of.paper);
    for (const [u, tone] of [
      [16, of.umber],
      [36, of.amber],
      [54, of.paper],
    ] as const)
      left
        .rect(u, 9, 9, 8, tone)
        .rect(u + 5, 15, 6, 6, tone)
        .rect(u + 5, 21, 2, 2, tone)
        .rect(u + 9, 21, 2, 2, tone);
    door(left, 82, 26, 48, of.paper, light.lamp);
    window(left, 116, 20, 12, 20, { frame: of.paper });
    const right = plaster(d - 10, h, of.leaf, 22);
    for (const u of [16, 60]) window(right, u, 18, 22, 24, { lit: light.warm, frame: of.paper });
    site.box(5, 5, 0, w - 10, d - 10, h, { left, right, top: of.moss });
    site.gable(-3, -3, h, w + 6, d + 6, 36, tiles(of.orange, of.amber), of.leaf);
    site.awning(2, d - 5, 58, w - 4, 16, 7, striped(of.paper, of.leaf, 9));
    sign(site, 'ร้านสัตว์เลี้ยง', 'left', 20, d - 3, 58, 100, 19, of.paper, of.moss);
    site.box(108, d + 4, 0, 20, 14, 12, { left: planks(20, 12, of.coral), right: of.coral, top: of.coral });
    pot(site, 12, d + 8, 0, of.leaf, of.lemon);
    return site;
  },

  'building.town-shop'() {
    const [w, d, h] = [3 * T, 3 * T, STOREY * 1.7];
    const site = new Site(w, d, 180);
    const left = plaster(w - 8, h, of.amber, 23);
    shutter(left, 6, 0, 88, 48, of.jade, 0.95);
    left.rect(10, 0, 80, 12, of.wood);
    for (let u = 12; u < 88; u += 9)
      left
        .rect(u, 12, 6, 6, [of.coral, of.leaf, of.sky, of.lemon][(u / 9) & (3 as never)] ?? of.coral)
        .rect(u, 26, 6, 7, [of.violet, of.amber, of.jade][(u | 0) % 3] ?? of.jade);
    left.rect(10, 22, 80, 2, of.wood);
    for (const u of [14, 42, 70])
      window(left, u, STOREY + 8, 16, 24, { frame: of.brick, lit: u === 42 ? light.warm : undefined });
    const right = plaster(d - 8, h, of.amber, 24);
    for (const u of [16, 60]) window(right, u, STOREY + 8, 18, 24, { frame: of.brick });
    site.box(4, 4, 0, w - 8, d - 8, h, { left, right, top: of.slate });
    site.box(0, 0, h, w, d, 7, of.brick);
    site.awning(2, d - 4, 60, w - 4, 20, 9, striped(of.jade, of.paper, 7));
    sign(site, 'สหกรณ์', 'left', 16, d - 3, 60, 76, 20, of.jade);
    goods(site, 4, d + 6, 0, [of.leaf, of.orange], 13);
    tank(site, 40, 40, h + 5, of.sky);
    cooler(site, 'right', w - 4, 60, 64);
    return site;
  },

  'building.town-pharmacy'() {
    const [w, d, h] = [4 * T, 3 * T, STOREY * 1.2];
    const site = new Site(w, d, 140);
    const left = plaster(w - 8, h, of.paper, 25);
    band(left, 0, 8, of.jade);
    left.rect(8, 10, 66, 38, light.cool).frame(7, 9, 68, 40, of.jade);
    for (let u = 12; u < 70; u += 8)
      for (const v of [12, 24, 36])
        left.rect(u, v, 5, 7, [of.jade, of.coral, of.paper, of.sky][(u + v) % 4] ?? of.jade);
    left.rect(8, 21, 66, 1, of.steel).rect(8, 33, 66, 1, of.steel);
    door(left, 92, 28, 48, of.jade, light.cool);
    const right = plaster(d - 8, h, of.paper, 26);
    band(right, 0, 8, of.jade);
    for (const u of [18, 60]) window(right, u, 18, 24, 26, { lit: light.cool, frame: of.jade });
    block(site, 4, 4, w - 8, d - 8, h, left, right, of.jade);
    sign(site, 'ร้านยา', 'left', 22, d - 3, h - 22, 66, 20, of.jade);
    const cross = new Panel(20, 20, of.jade);
    cross.rect(7, 2, 6, 16, light.paper).rect(2, 7, 16, 6, light.paper);
    site.box(w - 24, d - 3, h - 8, 20, 3, 20, { left: cross, right: of.jade, top: of.jade });
    site.awning(84, d - 4, 56, 46, 14, 6, plain(of.jade));
    cooler(site, 'right', w - 4, 40, 56);
    return site;
  },

  'building.town-workshop'() {
    const [w, d, h] = [3 * T, 2.4 * T, 72];
    const site = new Site(w, d, 150);
    const left = bricks(w - 8, h, of.rust);
    shutter(left, 10, 0, 50, 50, of.iron, 0.9, light.warm);
    left.rect(22, 0, 24, 10, of.coal).rect(26, 10, 16, 5, of.slate).rect(30, 15, 4, 6, light.lamp);
    window(left, 72, 22, 18, 20, { lit: light.warm, frame: of.umber });
    const right = bricks(d - 8, h, of.rust);
    door(right, 28, 26, 48, of.umber, light.warm);
    site.box(4, 4, 0, w - 8, d - 8, h, { left, right, top: of.iron });
    site.gable(-3, -3, h, w + 6, d + 6, 30, tin(of.slate, true), of.rust);
    site.box(20, 18, h, 14, 14, 46, { left: bricks(14, 46, of.umber), right: bricks(14, 46, of.umber), top: of.coal });
    sign(site, 'โรงคราฟ', 'left', 14, d - 3, h - 18, 70, 18, of.umber, light.warm);
    crate(site, 70, d + 2, 0, 15);
    return site;
  },

  'building.town-storage'() {
    const [w, d, h] = [5 * T, 3 * T, STOREY * 1.8];
    const site = new Site(w, d, 200);
    const left = plaster(w - 10, h, of.khaki, 27);
    band(left, 0, 14, of.olive);
    band(left, STOREY - 4, 4, of.olive);
    door(left, 70, 32, 50, of.olive, light.warm);
    for (const u of [12, 40, 118, 146]) window(left, u, 22, 16, 22, { frame: of.olive, lit: light.warm, bars: 3 });
    for (const u of [12, 44, 76, 108, 140])
      window(left, u, STOREY + 12, 18, 22, { frame: of.olive, lit: u === 76 ? light.lamp : undefined });
    const right = plaster(d - 10, h, of.khaki, 28);
    band(right, 0, 14, of.olive);
    for (const v of [22, STOREY + 12]) for (const u of [14, 60]) window(right, u, v, 20, 22, { frame: of.olive });
    block(site, 5, 5, w - 10, d - 10, h, left, right, of.olive);
    sign(site, 'ศูนย์บัญชาการ', 'left', 36, d - 4, STOREY - 14, 110, 20, of.olive, light.warm);
    site.pole([20, 30, h], [20, 30, h + 56], 1.3, of.silver);
    site.box(21, 30, h + 34, 34, 1, 20, { left: flag() });
    antenna(site, 120, 40, h + 4, 44);
    dish(site, 90, 70, h + 6);
    for (let i = 0; i < 3; i++) {
      site.box(6 + i * 20, d + 2, 0, 19, 8, 8, of.sand);
      site.box(118 + i * 20, d + 2, 0, 19, 8, 8, of.sand);
    }
    return site;
  },

  'building.town-food'() {
    return HOUSES['building.food-house']!();
  },

  'building.town-market'() {
    return stall(of.coral, of.paper, 'ตลาด', [of.orange, of.leaf, of.rose, of.lemon]);
  },

  'building.town-garage'() {
    const [w, d, h] = [4.4 * T, 2.2 * T, 70];
    const site = new Site(w, d, 130);
    const left = corrugated(w - 8, h, of.slate, 0.4, 31);
    shutter(left, 8, 0, 62, 52, of.amber, 0.95, light.warm);
    shutter(left, 78, 0, 62, 52, of.amber, 0.95, light.warm);
    for (const u of [14, 86]) {
      left
        .rect(u, 0, 44, 16, of.coal)
        .rect(u + 4, 6, 36, 10, u < 50 ? of.teal : of.coral)
        .rect(u + 10, 16, 22, 8, of.navy);
      for (const k of [6, 32]) left.rect(u + k, 0, 9, 7, of.coal, -1).rect(u + k + 3, 2, 3, 3, of.silver);
    }
    const right = corrugated(d - 8, h, of.slate, 0.4, 32);
    window(right, 20, 26, 30, 18, { frame: of.amber, lit: light.warm });
    site.box(4, 4, 0, w - 8, d - 8, h, { left, right, top: of.iron });
    site.gable(-2, -2, h, w + 4, d + 4, 22, tin(of.amber, true), of.slate);
    sign(site, 'อู่ช่างบอย', 'left', 34, d - 3, h - 18, 88, 19, of.coal, light.warm);
    for (const z of [0, 6, 12]) site.drum(w - 10, d + 4, z, 7.5, 6, of.coal, of.slate);
    return site;
  },

  'building.repair-shop-renovated'() {
    return HOUSES['building.town-workshop']!();
  },

  'building.fried-rice-stall'() {
    return stall(of.amber, of.brick, 'ข้าวผัด', [of.lemon, of.coral, of.leaf, of.paper]);
  },

  'building.heritage-inn'() {
    return HOUSES['building.town-inn']!();
  },

  'market.stall'() {
    return stall(of.jade, of.paper, 'ของสด', [of.leaf, of.coral, of.lemon, of.violet]);
  },

  'khlongtoei.market'() {
    return stall(of.denim, of.paper, 'ผักสด', [of.leaf, of.orange, of.moss, of.coral], 4.5 * T, 3 * T);
  },

  'khlongtoei.tent'() {
    const [w, d] = [3 * T, 2.5 * T];
    const site = new Site(w, d, 80);
    site.gable(
      4,
      4,
      0,
      w - 8,
      d - 8,
      66,
      (u, v) => [of.olive, v < 4 ? 1 : Math.floor(u) % 26 === 0 ? -1 : 0],
      of.moss,
      false,
    );
    site.gable(30, d - 14, 0, w - 60, 14, 46, plain(of.coal), light.night, false);
    site.pole([8, d + 2, 0], [20, d - 8, 12], 0.6, of.sand);
    crate(site, w - 16, d - 2, 0, 12);
    lantern(site, w / 2, d + 2, 40, light.warm);
    return site;
  },
};

const flag = (): Panel => {
  const cloth = new Panel(34, 20, of.brick);
  return cloth.rect(0, 3, 34, 14, of.paper).rect(0, 7, 34, 6, of.navy);
};

const tinRoof = (): Panel => corrugated(150, 110, of.steel, 0.3, 12);
const tinPanel = (w: number, d: number): Panel => corrugated(w, d, of.steel, 0.2, 13);

function bus(site: Site, x: number, y: number): void {
  const side = new Panel(120, 50, of.coral);
  side.rect(0, 18, 120, 4, of.paper);
  for (let u = 6; u < 110; u += 18) side.rect(u, 24, 15, 18, of.navy).rect(u + 1, 38, 6, 2, of.sky);
  for (const u of [20, 92]) side.rect(u - 6, 0, 12, 9, of.coal).rect(u - 3, 2, 6, 5, of.silver);
  const front = new Panel(40, 50, of.coral);
  front
    .rect(4, 20, 32, 22, of.navy)
    .rect(5, 8, 6, 5, light.lamp)
    .rect(29, 8, 6, 5, light.lamp)
    .rect(0, 0, 40, 5, of.coal);
  site.box(x, y, 4, 40, 120, 50, { right: side, left: front, top: of.paper });
}

function stall(
  a: typeof of.coral,
  b: typeof of.coral,
  text: string,
  wares: readonly (typeof of.coral)[],
  w = 3 * T,
  d = 2 * T,
): Site {
  const site = new Site(w, d, 96);
  for (const [x, y] of [
    [6, 6],
    [w - 6, 6],
    [6, d - 6],
    [w - 6, d - 6],
  ] as const)
    site.pole([x, y, 0], [x, y, y < 10 ? 78 : 66], 1.4, of.wood);
  site.box(6, 6, 0, w - 12, 2, 60, { left: planks(w - 12, 60, of.wood) });
  site.box(8, d - 26, 0, w - 16, 18, 24, {
    left: planks(w - 16, 24, of.wood),
    right: planks(18, 24, of.wood),
    top: of.umber,
  });
  wares.forEach((tone, i) => {
    const x = 14 + (i * (w - 30)) / wares.length;
    for (const [p, q] of [
      [0, 0],
      [6, 0],
      [3, 4],
      [9, 4],
      [12, 0],
    ] as const)
      site.ball([x + p, d - 20 + q, 27], 3.2, tone);
  });
  site.awning(-2, -2, 84, w + 4, d + 8, 22, striped(a, b, 9));
  sign(site, text, 'left', w / 2 - 30, d + 5, 44, 60, 17, a);
  for (const u of [14, w - 14]) bulb(site, u, d, 52);
  crate(site, w - 22, d + 4, 0, 12);
  return site;
}
