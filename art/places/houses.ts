import { light, of } from '../kit/palette.ts';
import {
  band,
  bricks,
  corrugated,
  door,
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
  bulb,
  cooler,
  crate,
  dish,
  goods,
  lantern,
  laundry,
  neon,
  pot,
  railing,
  sign,
  tank,
  umbrella,
} from './fittings.ts';
import { Panel } from './panel.ts';
import { Site, TILE } from './site.ts';

/** Inhabited houses, drawn for the footprint that each usually has. */
export type House = () => Site;

const T = TILE;
const STOREY = 64;
/** Height of the ground floor, and of doors that people can walk through upright. */
const [GROUND, DOOR] = [100, 82];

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

  'building.town-inn'() {
    const [w, d, h] = [4 * T, 3 * T, GROUND + 64];
    const site = new Site(w, d, 230);
    const left = planks(w - 14, h, of.wood);
    band(left, GROUND - 4, 4, of.umber);
    door(left, 34, 34, DOOR, of.umber, light.lamp);
    for (const u of [5, 98]) window(left, u, 30, 18, 38, { lit: light.warm, frame: of.umber, curtain: of.coral });
    for (const u of [10, 42, 74, 104])
      window(left, u, GROUND + 14, 20, 34, { lit: light.lamp, frame: of.umber, curtain: of.rose });
    const right = planks(d - 14, h, of.wood);
    for (const v of [30, GROUND + 14])
      for (const u of [12, 56]) window(right, u, v, 24, 34, { frame: of.umber, lit: v > 40 ? light.warm : undefined });
    site.box(7, 7, 0, w - 14, d - 14, h, { left, right, top: of.wood });
    site.hip(-6, -6, h, w + 12, d + 12, 46, tiles(of.teal, of.amber));
    balcony(site, 'left', 8, d - 7, GROUND, w - 16, of.umber, of.wood);
    sign(site, 'บ้านพักแสงอรุณ', 'left', 12, d + 3, GROUND - 14, 120, 20, of.umber, light.warm);
    for (const u of [20, 46, 98, 126]) lantern(site, u, d + 5, 64, light.warm);
    pot(site, 14, d + 6, 0, of.leaf, of.coral);
    pot(site, 130, d + 6, 0, of.leaf, of.amber);
    return site;
  },

  'building.town-pet'() {
    const [w, d, h] = [4 * T, 3 * T, 108];
    const site = new Site(w, d, 180);
    // A yard for dogs beside the shop.
    const run = 36;
    site.box(2, 6, 0, run, d - 10, 2, { left: of.moss, right: of.moss, top: of.olive });
    railing(site, 'left', 2, d - 5, 2, run, 20, of.paper);
    site.box(8, 20, 2, 24, 22, 18, {
      left: planks(24, 18, of.coral).rect(7, 0, 10, 12, of.coal),
      right: of.coral,
      top: of.coral,
    });
    site.gable(6, 18, 20, 28, 26, 11, tiles(of.brick), of.coral);
    site.ball([12, 74, 9], 6, of.ochre, 5);
    site.ball([18, 78, 15], 4.4, of.ochre);
    const long = w - run - 8;
    const left = plaster(long, h, of.leaf, 21);
    door(left, 8, 32, DOOR, of.paper, light.lamp);
    left.rect(48, 26, 36, 50, light.lamp).frame(47, 25, 38, 52, of.paper);
    left
      .rect(52, 27, 12, 10, of.umber)
      .rect(59, 35, 8, 8, of.umber)
      .rect(68, 27, 12, 9, of.paper)
      .rect(75, 34, 7, 7, of.paper);
    const right = plaster(d - 10, h, of.leaf, 22);
    for (const u of [14, 58]) window(right, u, 32, 26, 36, { lit: light.warm, frame: of.paper });
    site.box(run + 3, 5, 0, long, d - 10, h, { left, right, top: of.moss });
    site.gable(run, -3, h, long + 7, d + 6, 34, tiles(of.orange, of.amber), of.leaf);
    site.awning(run + 2, d - 5, DOOR + 12, long + 2, 18, 8, striped(of.paper, of.leaf, 9));
    sign(site, 'ร้านสัตว์เลี้ยง', 'left', run - 2, d + 3, DOOR + 8, 98, 20, of.paper, of.moss);
    pot(site, w - 10, d + 8, 0, of.leaf, of.lemon);
    return site;
  },

  'building.town-shop'() {
    const [w, d, h] = [3 * T, 3 * T, GROUND + 60];
    const site = new Site(w, d, 220);
    const left = plaster(w - 8, h, of.amber, 23);
    shutter(left, 6, 0, 88, DOOR, of.jade, 0.95);
    left.rect(6, 0, 88, 24, of.wood);
    const wares = [of.coral, of.leaf, of.sky, of.lemon, of.violet, of.jade];
    for (const [row, v] of [24, 42, 58].entries()) {
      left.rect(6, v - 2, 88, 2, of.wood);
      for (let i = 0; i < 10; i++) left.rect(7 + i * 9, v, 6, 8 + ((i + row) % 3) * 2, wares[(i * 2 + row) % 6]!);
    }
    door(left, 35, 30, DOOR, of.umber, light.lamp);
    for (const u of [12, 40, 68])
      window(left, u, GROUND + 12, 18, 32, { frame: of.brick, lit: u === 40 ? light.warm : undefined });
    const right = plaster(d - 8, h, of.amber, 24);
    for (const u of [14, 58]) window(right, u, GROUND + 12, 22, 32, { frame: of.brick });
    window(right, 34, 36, 30, 30, { frame: of.brick, lit: light.warm });
    site.box(4, 4, 0, w - 8, d - 8, h, { left, right, top: of.slate });
    site.box(0, 0, h, w, d, 7, of.brick);
    site.awning(2, d - 4, GROUND, w - 4, 20, 9, striped(of.jade, of.paper, 7));
    sign(site, 'สหกรณ์', 'left', 16, d - 3, GROUND, 76, 20, of.jade);
    goods(site, 4, d + 6, 0, [of.leaf, of.orange], 13);
    tank(site, 40, 40, h + 5, of.sky);
    cooler(site, 'right', w - 4, 60, GROUND - 8);
    return site;
  },

  'building.town-pharmacy'() {
    const [w, d, h] = [4 * T, 3 * T, 116];
    const site = new Site(w, d, 180);
    const left = plaster(w - 8, h, of.paper, 25);
    band(left, 0, 12, of.jade);
    left.rect(8, 20, 120, 56, light.cool).frame(7, 19, 122, 58, of.jade);
    for (const [row, v] of [22, 40, 58].entries()) {
      for (let i = 0; i < 14; i++)
        left.rect(13 + i * 8, v, 5, 9 + ((i + row) % 3) * 2, [of.jade, of.coral, of.paper, of.sky][(i + row * 3) % 4]!);
      left.rect(8, v - 2, 120, 1, of.steel);
    }
    door(left, 51, 34, DOOR, of.jade, light.cool);
    const right = plaster(d - 8, h, of.paper, 26);
    band(right, 0, 12, of.jade);
    for (const u of [16, 58]) window(right, u, 32, 28, 36, { lit: light.cool, frame: of.jade });
    block(site, 4, 4, w - 8, d - 8, h, left, right, of.jade);
    sign(site, 'ร้านยา', 'left', 18, d - 3, h - 30, 68, 22, of.jade);
    const cross = new Panel(20, 20, of.jade);
    cross.rect(7, 2, 6, 16, light.paper).rect(2, 7, 16, 6, light.paper);
    site.box(w - 24, d - 3, h - 8, 20, 3, 20, { left: cross, right: of.jade, top: of.jade });
    site.awning(45, d - 4, DOOR + 4, 52, 16, 6, plain(of.jade));
    cooler(site, 'right', w - 4, 40, 84);
    return site;
  },

  'building.town-workshop'() {
    const [w, d, h] = [3 * T, 2.4 * T, 106];
    const site = new Site(w, d, 190);
    const left = bricks(w - 8, h, of.rust);
    shutter(left, 8, 0, 58, DOOR, of.iron, 0.9, light.warm);
    left.rect(20, 0, 30, 18, of.coal).rect(26, 18, 18, 7, of.slate).rect(31, 25, 5, 9, light.lamp);
    window(left, 74, 36, 20, 30, { lit: light.warm, frame: of.umber });
    const right = bricks(d - 8, h, of.rust);
    window(right, 26, 36, 30, 30, { lit: light.warm, frame: of.umber });
    site.box(4, 4, 0, w - 8, d - 8, h, { left, right, top: of.iron });
    site.gable(-3, -3, h, w + 6, d + 6, 30, tin(of.slate, true), of.rust);
    site.box(20, 18, h, 14, 14, 46, { left: bricks(14, 46, of.umber), right: bricks(14, 46, of.umber), top: of.coal });
    // The game mirrors this house, so its sign is mirrored here.
    sign(site, 'โรงคราฟ', 'left', 14, d - 3, h - 22, 74, 20, of.umber, light.warm, true);
    crate(site, 70, d + 2, 0, 15);
    return site;
  },

  'building.town-storage'() {
    const [w, d, h] = [5 * T, 3 * T, GROUND + 60];
    const site = new Site(w, d, 250);
    const left = plaster(w - 10, h, of.khaki, 27);
    band(left, 0, 16, of.olive);
    band(left, GROUND - 2, 4, of.olive);
    door(left, 66, 40, DOOR, of.olive, light.warm);
    left.rect(85, 0, 2, DOOR, of.olive, -1);
    for (const u of [8, 36, 116, 144])
      window(left, u, 34, 20, 34, { frame: of.olive, lit: u % 36 ? light.warm : undefined, bars: 3 });
    for (const u of [12, 44, 76, 108, 140])
      window(left, u, GROUND + 14, 20, 30, { frame: of.olive, lit: u === 76 ? light.lamp : undefined });
    const right = plaster(d - 10, h, of.khaki, 28);
    band(right, 0, 16, of.olive);
    for (const v of [34, GROUND + 14]) for (const u of [12, 58]) window(right, u, v, 24, 32, { frame: of.olive });
    block(site, 5, 5, w - 10, d - 10, h, left, right, of.olive);
    sign(site, 'ศูนย์บัญชาการ', 'left', 34, d - 4, GROUND - 12, 114, 21, of.olive, light.warm);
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
    const [w, d, h] = [4.4 * T, 2.2 * T, 92];
    const site = new Site(w, d, 150);
    const left = corrugated(w - 8, h, of.slate, 0.4, 31);
    for (const u of [8, 78]) {
      shutter(left, u, 0, 62, 70, of.amber, 0.95, light.warm);
      left
        .rect(u + 6, 0, 46, 22, of.coal)
        .rect(u + 8, 9, 42, 15, u < 50 ? of.teal : of.coral)
        .rect(u + 14, 24, 28, 12, of.navy);
      for (const k of [10, 38]) left.rect(u + k, 0, 11, 9, of.coal, -1).rect(u + k + 4, 3, 3, 3, of.silver);
    }
    const right = corrugated(d - 8, h, of.slate, 0.4, 32);
    window(right, 18, 36, 34, 26, { frame: of.amber, lit: light.warm });
    site.box(4, 4, 0, w - 8, d - 8, h, { left, right, top: of.iron });
    site.gable(-2, -2, h, w + 4, d + 4, 20, tin(of.amber, true), of.slate);
    sign(site, 'อู่ช่างบอย', 'left', 34, d - 3, h - 20, 88, 19, of.coal, light.warm);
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

function stall(
  a: typeof of.coral,
  b: typeof of.coral,
  text: string,
  wares: readonly (typeof of.coral)[],
  w = 3 * T,
  d = 2 * T,
): Site {
  const site = new Site(w, d, 146);
  for (const [x, y] of [
    [6, 6],
    [w - 6, 6],
    [6, d - 6],
    [w - 6, d - 6],
  ] as const)
    site.pole([x, y, 0], [x, y, y < 10 ? 122 : 110], 1.4, of.wood);
  site.box(6, 6, 0, w - 12, 2, 84, { left: planks(w - 12, 84, of.wood) });
  site.box(8, d - 26, 0, w - 16, 18, 36, {
    left: planks(w - 16, 36, of.wood),
    right: planks(18, 36, of.wood),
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
      site.ball([x + p, d - 20 + q, 39], 3.6, tone);
  });
  site.awning(-2, -2, 128, w + 4, d + 8, 22, striped(a, b, 9));
  sign(site, text, 'left', w / 2 - 30, d + 5, 88, 60, 17, a);
  for (const u of [14, w - 14]) bulb(site, u, d, 98);
  crate(site, w - 22, d + 4, 0, 12);
  return site;
}
