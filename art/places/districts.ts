import type { Ramp } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import {
  band,
  bricks,
  corrugated,
  door,
  overgrow,
  planks,
  plaster,
  shutter,
  striped,
  tiles,
  tin,
  window,
  type Opening,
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
  laundry,
  railing,
  rubble,
  sign,
  tank,
  tree,
} from './fittings.ts';
import { Panel } from './panel.ts';
import { container } from './props.ts';
import { Site } from './site.ts';

/** The landmarks of the western districts. They are drawn by height, so each is as tall here as it stands in the game. */

interface Grid {
  floors: number;
  floor: number;
  across: number;
  w: number;
  h: number;
  sill?: number;
  from?: number;
  how(column: number, floor: number): Opening;
}

/** Rows of equal windows over a wall. */
function windows(panel: Panel, { floors, floor, across, w, h, sill = 12, from = 0, how }: Grid): Panel {
  const step = panel.width / across;
  for (let f = from; f < floors; f++)
    for (let c = 0; c < across; c++)
      window(panel, Math.round(c * step + (step - w) / 2), f * floor + sill, w, h, how(c, f));
  return panel;
}

const some =
  (every: number, lit: Ramp, frame: Ramp, broken = 0) =>
  (c: number, f: number): Opening => {
    const roll = (c * 7 + f * 5 + c * f) % every;
    return { frame, lit: roll === 0 ? lit : undefined, broken: broken > 0 && roll % broken === 1 };
  };

function flat(
  site: Site,
  x: number,
  y: number,
  w: number,
  d: number,
  h: number,
  left: Panel,
  right: Panel,
  rim: Ramp,
  z = 0,
): void {
  site.box(x, y, z, w, d, h, { left, right, top: of.slate });
  site.box(x - 2, y - 2, z + h, w + 4, d + 4, 5, rim);
  site.box(x + 3, y + 3, z + h + 1, w - 6, d - 6, 4.2, { top: of.slate });
}

const lettered = (w: number, h: number, ground: Ramp, draw: (panel: Panel) => void): Panel => {
  const panel = new Panel(w, h, ground);
  draw(panel);
  return panel;
};

export const DISTRICTS: Record<string, () => Site> = {
  'latkrabang-freight-terminal'() {
    const [w, d, h] = [190, 110, 46];
    const site = new Site(w, d, 120);
    const left = corrugated(w - 8, h, of.steel, 0.4, 41);
    for (const u of [8, 52, 96, 140]) {
      left.rect(u, 0, 34, 30, of.coal, -1);
      shutter(left, u + 1, 6, 32, 24, u === 52 ? of.orange : of.teal, u === 96 ? 0.9 : 0.1);
      left.rect(u, 0, 34, 6, of.amber).rect(u, 2, 34, 2, of.coal);
    }
    const right = corrugated(d - 8, h, of.steel, 0.4, 42);
    windows(right, { floors: 1, floor: 40, across: 3, w: 20, h: 10, sill: 28, how: some(3, light.warm, of.iron, 2) });
    site.box(4, 4, 0, w - 8, d - 8, h, { left, right, top: of.iron });
    site.gable(-1, -1, h, w + 2, d + 2, 28, tin(of.iron, true), of.steel);
    sign(site, 'คลังขนส่ง', 'left', 56, d - 3, h - 10, 82, 17, of.navy, light.warm);
    crate(site, 6, d + 2, 0, 12);
    crate(site, 20, d + 2, 0, 12);
    crate(site, 12, d + 2, 12, 11);
    return site;
  },

  'latkrabang-cargo-office'() {
    const [w, d, h] = [98, 82, 138];
    const site = new Site(w, d, 170);
    const left = plaster(w - 2, h, of.sand, 43);
    windows(left, {
      floors: 4,
      floor: 34,
      across: 4,
      w: 14,
      h: 17,
      sill: 12,
      from: 1,
      how: some(5, light.warm, of.teal, 3),
    });
    door(left, 30, 20, 27, of.teal, light.warm);
    window(left, 60, 8, 26, 17, { frame: of.teal, lit: light.lamp, bars: 3 });
    for (const v of [31, 65, 99]) band(left, v, 3, of.teal);
    const right = plaster(d - 2, h, of.sand, 44);
    windows(right, { floors: 4, floor: 34, across: 3, w: 14, h: 17, sill: 12, how: some(6, light.warm, of.teal, 3) });
    for (const v of [31, 65, 99]) band(right, v, 3, of.teal);
    overgrow(right, 0.08, 45);
    site.box(1, 1, 0, w - 2, d - 2, h, { left, right, top: of.slate });
    site.box(4, 4, h, w - 8, d - 8, 1, of.slate);
    site.box(1, 1, h, w - 2, 3, 5, of.teal);
    site.box(1, 1, h, 3, d - 2, 5, of.teal);
    tank(site, 30, 30, h - 8, of.sky);
    for (const [y, z] of [
      [18, 40],
      [50, 74],
      [24, 108],
    ] as const)
      cooler(site, 'right', w - 4, y, z);
    return site;
  },

  'latkrabang-truck-garage'() {
    const [w, d, h] = [130, 84, 40];
    const site = new Site(w, d, 70);
    const left = corrugated(w - 6, h, of.denim, 0.6, 46);
    for (const u of [6, 46, 86]) shutter(left, u, 0, 32, 30, of.iron, u === 46 ? 0.95 : 0.15, light.warm);
    left.rect(50, 0, 26, 9, of.coal).rect(52, 9, 22, 10, of.coral).rect(56, 12, 14, 6, of.navy);
    const right = corrugated(d - 6, h, of.denim, 0.5, 47);
    site.box(3, 3, 0, w - 6, d - 6, h, { left, right, top: tinTop(w - 6, d - 6) });
    site.box(0, 0, h, w, d, 4, of.orange);
    site.box(5, 5, h + 1, w - 10, d - 10, 3.4, { top: tinTop(w - 10, d - 10) });
    sign(site, 'อู่รถบรรทุก', 'left', 26, d - 2, h - 6, 78, 15, of.orange, light.night);
    for (const z of [0, 5, 10]) site.drum(w - 8, d + 3, z, 6, 5, of.coal, of.slate);
    return site;
  },

  'bangkhen-university'() {
    const [w, d, h] = [210, 120, 92];
    const site = new Site(w, d, 190);
    const left = plaster(w - 6, h, of.paper, 48);
    windows(left, { floors: 2, floor: 44, across: 9, w: 13, h: 24, sill: 12, how: some(7, light.warm, of.brick, 3) });
    band(left, 41, 4, of.brick);
    const right = plaster(d - 6, h, of.paper, 49);
    windows(right, { floors: 2, floor: 44, across: 5, w: 13, h: 24, sill: 12, how: some(6, light.warm, of.brick, 3) });
    band(right, 41, 4, of.brick);
    site.box(3, 3, 0, w - 6, d - 6, h, { left, right, top: of.brick });
    site.hip(-2, -2, h, w + 4, d + 4, 30, tiles(of.brick, of.amber));
    // The porch with its columns, and the clock above it.
    const porch = lettered(58, 62, of.paper, (p) => {
      p.rect(4, 0, 50, 46, of.coal, -1).rect(20, 0, 18, 34, light.warm);
      for (const u of [3, 17, 36, 50]) p.rect(u, 0, 5, 48, of.paper, 1);
      p.rect(0, 48, 58, 5, of.brick);
    });
    site.box(74, d - 8, 0, 58, 18, 62, { left: porch, right: of.paper, top: of.paper });
    site.gable(72, d - 10, 62, 62, 22, 20, tiles(of.brick), of.paper, false);
    const tower = lettered(26, 42, of.paper, (p) =>
      p
        .rect(6, 16, 14, 14, of.brick)
        .rect(8, 18, 10, 10, light.paper)
        .rect(12, 22, 1, 5, light.night)
        .rect(12, 22, 4, 1, light.night),
    );
    site.box(90, 46, h + 18, 26, 26, 42, { left: tower, right: tower, top: of.brick });
    site.hip(86, 42, h + 60, 34, 34, 24, tiles(of.brick, of.amber));
    tree(site, 20, d + 6, 46);
    tree(site, w - 26, d + 8, 42, of.olive);
    return site;
  },

  'bangkhen-dorm'() {
    const [w, d, h] = [150, 96, 196];
    const site = new Site(w, d, 220);
    const [left, right] = [plaster(w - 6, h, of.rose, 50), plaster(d - 6, h, of.rose, 51)];
    windows(left, { floors: 5, floor: 39, across: 6, w: 14, h: 20, sill: 10, how: some(6, light.lamp, of.paper, 4) });
    windows(right, { floors: 5, floor: 39, across: 4, w: 13, h: 20, sill: 10, how: some(5, light.warm, of.paper, 4) });
    for (let f = 1; f < 5; f++) for (const panel of [left, right]) band(panel, f * 39 - 3, 4, of.paper);
    door(left, 62, 22, 30, of.wood, light.warm);
    flat(site, 3, 3, w - 6, d - 6, h, left, right, of.paper);
    for (const [u, f, seed] of [
      [8, 1, 1],
      [80, 2, 2],
      [104, 3, 3],
      [30, 3, 4],
      [56, 4, 5],
    ] as const) {
      balcony(site, 'left', u, d - 3, f * 39 + 4, 38, of.paper, of.iron);
      laundry(site, 'left', u + 2, d + 4, f * 39 + 30, 34, seed + 50);
    }
    for (const [y, f] of [
      [14, 1],
      [56, 2],
      [30, 3],
      [60, 4],
    ] as const)
      cooler(site, 'right', w - 3, y, f * 39 + 2);
    tank(site, 30, 34, h + 3);
    tank(site, 58, 34, h + 3);
    antenna(site, 110, 40, h + 3, 22);
    return site;
  },

  'bangkhen-canteen'() {
    const [w, d, h] = [150, 52, 56];
    const site = new Site(w, d, 100);
    const left = planks(w - 2, h, of.leaf);
    left.rect(4, 16, 40, 26, light.warm).rect(4, 38, 40, 4, light.lamp);
    door(left, 48, 20, 40, of.wood, light.warm);
    left.rect(76, 16, 66, 26, light.warm).rect(76, 38, 66, 4, light.lamp);
    for (const u of [8, 22, 82, 98, 114, 130]) left.rect(u, 16, 8, 10, of.umber).rect(u + 2, 26, 4, 4, of.coral);
    for (const u of [1, 72]) left.rect(u, 12, u === 1 ? 45 : 74, 4, of.paper);
    const right = planks(d - 2, h, of.leaf);
    window(right, 14, 18, 22, 20, { frame: of.wood, lit: light.lamp });
    site.box(1, 1, 0, w - 2, d - 2, h, { left, right, top: of.umber });
    site.gable(0, 0, h, w, d, 30, tin(of.orange, true), of.leaf);
    return site;
  },

  'donmueang-hangar'() {
    const [w, d] = [190, 120];
    const site = new Site(w, d, 110);
    const right = corrugated(d - 6, 30, of.silver, 0.4, 52);
    site.box(3, 3, 0, w - 6, d - 6, 30, { left: corrugated(w - 6, 30, of.silver, 0.2, 53), right, top: of.steel });
    // The round roof, and the gate with an aircraft's nose in it.
    for (let i = 0; i <= 22; i++) {
      const turn = (i / 22) * Math.PI;
      const [x, z] = [w / 2 - Math.cos(turn) * (w / 2 - 3), 28 + Math.sin(turn) * 40];
      site.stage.limb([x, 6, z], [x, d - 8, z], 7, 7, { ramp: i % 4 === 2 ? of.steel : of.silver, part: 300 });
    }
    const gate = new Panel(w - 16, 64, of.iron);
    for (let u = 0; u < w - 16; u++) {
      const top = 22 + Math.sin((u / (w - 16)) * Math.PI) * 40;
      gate.rect(u, top, 1, 64 - top, undefined);
      if (u % 24 === 0) gate.rect(u, 0, 1, top, of.slate);
    }
    gate.rect(44, 0, 86, 44, light.night).rect(44, 0, 86, 3, of.slate).rect(44, 3, 86, 2, light.warm);
    site.box(8, d - 8, 0, w - 16, 4, 64, { left: gate, right: of.iron });
    site.stage.limb([w / 2, d - 30, 20], [w / 2, d + 10, 17], 13, 6, { ramp: of.paper, part: 301 });
    site.stage.limb([w / 2, d + 9, 17], [w / 2, d + 13, 17], 6, 3, { ramp: of.coral, part: 302 });
    sign(site, 'โรงเก็บเครื่องบิน', 'left', 34, d - 2, 50, 118, 17, of.navy, light.warm);
    return site;
  },

  'donmueang-terminal'() {
    const [w, d, h] = [210, 110, 84];
    const site = new Site(w, d, 190);
    const left = lettered(w - 6, h, of.silver, (p) => {
      for (let u = 4; u < w - 12; u += 16)
        p.rect(u, 10, 13, 26, of.navy)
          .rect(u, 44, 13, 30, (u / 16) % 5 < 1 ? light.cool : of.denim)
          .rect(u + 1, 66, 4, 6, of.sky);
      p.rect(0, 38, w, 4, of.coral);
    });
    door(left, 84, 34, 32, of.steel, light.cool);
    const right = lettered(d - 6, h, of.silver, (p) => {
      for (let u = 4; u < d - 12; u += 16) p.rect(u, 10, 13, 26, of.navy).rect(u, 44, 13, 30, of.denim);
      p.rect(0, 38, d, 4, of.coral);
    });
    flat(site, 3, 3, w - 6, d - 6, h, left, right, of.paper);
    site.box(66, d - 6, 34, 72, 20, 3, of.coral);
    for (const u of [70, 132]) site.pole([u, d + 12, 0], [u, d + 12, 34], 1.4, of.steel);
    sign(site, 'อาคารผู้โดยสาร', 'left', 44, d - 2, h + 4, 118, 20, of.navy, light.cool);
    const cab = lettered(34, 14, of.navy, (p) =>
      p.rect(0, 3, 34, 8, light.cool).rect(8, 3, 2, 8, of.navy).rect(22, 3, 2, 8, of.navy),
    );
    site.box(w - 70, 24, h, 24, 24, 52, {
      left: plaster(24, 52, of.paper, 54),
      right: plaster(24, 52, of.paper, 55),
      top: of.paper,
    });
    site.box(w - 75, 19, h + 52, 34, 34, 14, { left: cab, right: cab, top: of.coral });
    antenna(site, w - 58, 36, h + 66, 18);
    return site;
  },

  'donmueang-ground-ops'() {
    const [w, d, h] = [138, 61, 90];
    const site = new Site(w, d, 110);
    const left = corrugated(w - 2, h, of.amber, 0.3, 56);
    windows(left, {
      floors: 2,
      floor: 44,
      across: 6,
      w: 14,
      h: 18,
      sill: 14,
      from: 1,
      how: some(5, light.cool, of.slate, 3),
    });
    door(left, 42, 20, 34, of.slate, light.warm);
    for (const u of [8, 76, 104])
      window(left, u, 12, 20, 18, { frame: of.slate, lit: u === 76 ? light.cool : undefined });
    band(left, 42, 5, of.coal);
    const right = corrugated(d - 2, h, of.amber, 0.3, 57);
    windows(right, { floors: 2, floor: 44, across: 2, w: 16, h: 18, sill: 14, how: some(4, light.cool, of.slate, 3) });
    band(right, 42, 5, of.coal);
    site.box(1, 1, 0, w - 2, d - 2, h, { left, right, top: of.slate });
    site.box(1, 1, h, w - 2, 3, 4, of.coal);
    dish(site, 50, 22, h);
    cooler(site, 'right', w - 4, 24, 46);
    return site;
  },

  'rangsit-mall'() {
    const [w, d, h] = [220, 130, 68];
    const site = new Site(w, d, 130);
    const left = lettered(w - 6, h, of.concrete, (p) => {
      p.rect(0, 32, w, 3, of.coral).rect(0, 28, w, 4, of.paper);
      for (let u = 6; u < w - 20; u += 26)
        p.rect(u, 3, 20, 22, (u / 26) % 3 < 1 ? light.warm : of.coal).frame(u, 3, 20, 22, of.steel);
    });
    overgrow(left, 0.1, 58);
    const right = lettered(d - 6, h, of.concrete, (p) => p.rect(0, 32, d, 3, of.coral).rect(0, 28, d, 4, of.paper));
    overgrow(right, 0.12, 59);
    flat(site, 3, 3, w - 6, d - 6, h, left, right, of.coral);
    site.box(78, d - 8, 0, 54, 14, 84, {
      left: lettered(54, 84, of.denim, (p) => {
        for (let v = 4; v < 80; v += 12) p.rect(4, v, 46, 9, of.navy).rect(6, v + 5, 12, 2, of.sky);
        p.rect(16, 0, 22, 28, light.warm);
      }),
      right: of.navy,
      top: of.coral,
    });
    sign(site, 'ห้าง', 'left', 84, d + 7, 52, 42, 24, of.coral, light.lamp);
    sign(site, 'SALE 50%', 'left', 10, d - 3, 40, 56, 18, of.amber, light.night);
    sign(site, 'ซูเปอร์', 'left', 146, d - 3, 40, 56, 18, of.jade, light.paper);
    rubble(site, 30, d + 2, 40, 10, 8, 60);
    for (const x of [40, 90, 150]) site.box(x, 40, h + 4, 22, 16, 10, of.steel);
    return site;
  },

  'rangsit-bus-station'() {
    const [w, d, h] = [190, 100, 48];
    const site = new Site(w, d, 110);
    const left = plaster(w - 30, h, of.sky, 61);
    windows(left, { floors: 1, floor: 44, across: 6, w: 18, h: 22, sill: 12, how: some(4, light.cool, of.paper, 3) });
    const right = plaster(d - 50, h, of.sky, 62);
    site.box(10, 6, 0, w - 30, d - 50, h, { left, right, top: of.slate });
    site.box(-2, -2, h, w + 4, d + 8, 5, { left: of.amber, right: of.amber, top: tinTop(w + 4, d + 8) });
    for (let x = 8; x < w; x += 44) site.pole([x, d, 0], [x, d, h], 2, of.steel);
    sign(site, 'สถานีขนส่งบางกอกน้อย', 'left', 26, d + 4, h - 4, 138, 18, of.navy, light.warm);
    for (const x of [18, 64, 110]) site.box(x, d - 22, 0, 30, 7, 8, of.orange);
    for (const x of [30, 74, 118, 162]) bulb(site, x, d - 6, h - 6);
    return site;
  },

  'rangsit-canal-shophouse'() {
    const [w, d, h] = [105, 76, 148];
    const site = new Site(w, d, 180);
    const left = plaster(w - 2, h, of.teal, 63);
    for (const u of [2, 70]) shutter(left, u + 2, 0, 30, 32, of.iron, u === 70 ? 0.5 : 0);
    door(left, 42, 22, 30, of.wood, light.warm);
    windows(left, {
      floors: 4,
      floor: 37,
      across: 5,
      w: 12,
      h: 20,
      sill: 12,
      from: 1,
      how: some(4, light.lamp, of.paper, 3),
    });
    for (const v of [35, 72, 109]) band(left, v, 3, of.paper);
    const right = plaster(d - 2, h, of.teal, 64);
    windows(right, {
      floors: 4,
      floor: 37,
      across: 3,
      w: 12,
      h: 20,
      sill: 12,
      from: 1,
      how: some(5, light.warm, of.paper, 3),
    });
    overgrow(right, 0.1, 65);
    site.box(1, 1, 0, w - 2, d - 2, h, { left, right, top: of.slate });
    site.box(1, 1, h, w - 2, 3, 8, of.paper);
    site.box(1, 1, h, 3, d - 2, 8, of.paper);
    cooler(site, 'right', w - 4, 20, 50);
    cooler(site, 'right', w - 4, 46, 88);
    return site;
  },

  'pathumthani-factory'() {
    const [w, d, h] = [200, 110, 44];
    const site = new Site(w, d, 130);
    const left = corrugated(w - 6, h, of.iron, 0.8, 66);
    for (const u of [10, 120]) shutter(left, u, 0, 50, 34, of.orange, u === 120 ? 0.7 : 0.1, light.warm);
    windows(left, {
      floors: 1,
      floor: 40,
      across: 1,
      w: 26,
      h: 16,
      sill: 16,
      how: () => ({ frame: of.slate, lit: light.jade, bars: 3 }),
    });
    const right = corrugated(d - 6, h, of.iron, 0.7, 67);
    windows(right, { floors: 1, floor: 40, across: 3, w: 20, h: 14, sill: 18, how: some(3, light.jade, of.slate, 2) });
    site.box(3, 3, 0, w - 6, d - 6, h, { left, right, top: of.iron });
    // Saw-tooth roof.
    for (let i = 0; i < 4; i++)
      site.gable(
        i * 50,
        0,
        h,
        49,
        d,
        18,
        (u, v) => (v > 20 ? [of.navy, 0] : [of.iron, Math.floor(u) % 4 ? 0 : -1]),
        of.steel,
        false,
      );
    for (const [x, r] of [
      [30, 9],
      [62, 7],
    ] as const) {
      site.drum(x, 22, h, r, 70, of.brick, of.coal, (_, up) => [
        up > 52 && up < 60 ? of.paper : of.brick,
        Math.floor(up) % 9 === 0 ? -1 : 0,
      ]);
    }
    sign(site, 'โรงงานบางพลัด', 'left', 64, d - 2, h - 10, 98, 17, of.coral, light.paper);
    barrel(site, 70, d + 5, 0, of.leaf);
    barrel(site, 84, d + 6, 0, of.leaf);
    return site;
  },

  'pathumthani-industrial-office'() {
    const [w, d, h] = [114, 101, 112];
    const site = new Site(w, d, 140);
    const left = lettered(w - 2, h, of.concrete, (p) => {
      for (let f = 1; f < 4; f++) {
        p.rect(3, f * 28 + 6, w - 8, 15, of.navy);
        for (let u = 3; u < w - 6; u += 12) p.rect(u, f * 28 + 6, 2, 15, of.concrete);
        p.rect(12 + f * 17, f * 28 + 8, 9, 11, f % 2 ? light.cool : light.warm);
      }
    });
    door(left, 34, 20, 25, of.steel, light.cool);
    window(left, 62, 7, 40, 14, { frame: of.steel, lit: light.cool, bars: 4 });
    const right = lettered(d - 2, h, of.concrete, (p) => {
      for (let f = 0; f < 4; f++) {
        p.rect(3, f * 28 + 6, d - 8, 15, of.navy);
        for (let u = 3; u < d - 6; u += 12) p.rect(u, f * 28 + 6, 2, 15, of.concrete);
      }
    });
    overgrow(right, 0.12, 68);
    site.box(1, 1, 0, w - 2, d - 2, h, { left, right, top: of.slate });
    site.box(1, 1, h, w - 2, 3, 6, of.concrete);
    site.box(1, 1, h, 3, d - 2, 6, of.concrete);
    site.box(40, 40, h, 26, 20, 7, of.steel);
    return site;
  },

  'pathumthani-river-warehouse'() {
    const [w, d, h] = [150, 84, 36];
    const site = new Site(w, d, 80);
    for (let x = 6; x < w; x += 34) site.pole([x, d + 2, 0], [x, d + 2, 12], 2.4, of.umber);
    site.box(0, 0, 8, w, d + 8, 3, { left: of.umber, right: of.umber, top: planks(w, d + 8, of.wood) });
    const left = planks(w - 10, h, of.teal, true);
    for (const u of [14, 82]) shutter(left, u, 0, 42, 28, of.wood, u === 82 ? 0.8 : 0);
    const right = planks(d - 14, h, of.teal, true);
    site.box(5, 5, 11, w - 10, d - 14, h, { left, right, top: of.teal });
    site.gable(1, 1, 11 + h, w - 2, d - 6, 22, tin(of.rust, true), of.teal);
    for (const x of [64, 74]) crate(site, x, d - 4, 11, 9);
    return site;
  },

  'nonthaburi-civic'() {
    const [w, d, h] = [170, 130, 128];
    const site = new Site(w, d, 200);
    const left = lettered(w - 6, h, of.paper, (p) => {
      for (let u = 6; u < w - 14; u += 18) {
        p.rect(u, 12, 10, h - 26, of.denim);
        for (let v = 14; v < h - 16; v += 14) p.rect(u, v, 10, 2, of.paper);
        p.rect(u + 2, 16 + ((u * 7) % 80), 6, 8, light.cool);
      }
      p.rect(0, h - 9, w, 4, of.amber);
    });
    door(left, 66, 34, 36, of.umber, light.warm);
    const right = lettered(d - 6, h, of.paper, (p) => {
      for (let u = 6; u < d - 14; u += 18) {
        p.rect(u, 12, 10, h - 26, of.denim);
        for (let v = 14; v < h - 16; v += 14) p.rect(u, v, 10, 2, of.paper);
      }
      p.rect(0, h - 9, d, 4, of.amber);
    });
    flat(site, 3, 3, w - 6, d - 6, h, left, right, of.paper);
    site.hip(52, 36, h + 5, 66, 56, 34, tiles(of.jade, of.amber));
    site.pole([85, 64, h + 36], [85, 64, h + 60], 1.2, of.amber);
    for (let i = 0; i < 4; i++) site.box(52, d - 4 + i * 3, 0, 62, 3, 9 - i * 2, of.paper);
    sign(site, 'ศูนย์ราชการ', 'left', 36, d - 1, h - 32, 98, 20, of.navy, light.warm);
    return site;
  },

  'nonthaburi-metro-station'() {
    const [w, d] = [180, 84];
    const site = new Site(w, d, 110);
    for (const x of [24, w - 30]) site.box(x, 28, 0, 14, 26, 40, of.concrete);
    const deck = lettered(w, 10, of.concrete, (p) => p.rect(0, 6, w, 2, of.violet));
    site.box(0, 8, 40, w, d - 16, 10, { left: deck, right: of.concrete, top: of.slate });
    const hall = lettered(w - 12, 28, of.denim, (p) => {
      for (let u = 4; u < w - 14; u += 15)
        p.rect(u, 6, 12, 16, (u / 15) % 4 < 1 ? light.cool : of.navy).rect(u + 1, 16, 4, 4, of.sky);
    });
    site.box(6, 14, 50, w - 12, d - 28, 28, { left: hall, right: of.denim, top: of.steel });
    site.box(0, 8, 78, w, d - 16, 4, { left: of.violet, right: of.violet, top: tinTop(w, d - 16) });
    for (let i = 0; i < 8; i++) site.box(60 + i * 3, d - 6 + (7 - i) * 1.5, 0, 24, 3, 5 + i * 5, of.steel);
    sign(site, 'สถานีรถไฟฟ้า', 'left', 40, d - 7, 52, 98, 18, of.violet, light.paper);
    return site;
  },

  'nonthaburi-court'() {
    const [w, d, h] = [170, 100, 70];
    const site = new Site(w, d, 150);
    for (let i = 0; i < 4; i++) site.box(i * 2, i * 2, i * 5, w - i * 4, d + 10 - i * 5, 5, of.paper);
    const left = lettered(w - 24, h, of.sand, (p) => {
      p.rect(62, 0, 22, 42, light.warm);
      for (const u of [12, 36, 98, 122]) p.rect(u, 10, 12, 34, of.umber, -1);
      for (let u = 2; u < w - 24; u += 24)
        p.rect(u, 0, 7, h, of.paper, 1)
          .rect(u - 1, h - 6, 9, 6, of.paper, 1)
          .rect(u - 1, 0, 9, 4, of.paper, 1);
    });
    const right = lettered(d - 24, h, of.sand, (p) => {
      for (let u = 8; u < d - 34; u += 24) p.rect(u, 10, 10, 34, of.umber, -1);
    });
    site.box(12, 12, 20, w - 24, d - 24, h, { left, right, top: of.sand });
    site.gable(6, 6, 20 + h, w - 12, d - 12, 34, tiles(of.brick, of.amber), of.paper);
    site.box(w / 2 - 12, d - 12, h + 4, 24, 2, 14, of.amber);
    sign(site, 'ศาล', 'left', 58, d - 10, h - 2, 52, 19, of.umber, light.warm);
    return site;
  },

  'port-customs-office'() {
    const [w, d, h] = [160, 100, 110];
    const site = new Site(w, d, 170);
    const left = bricks(w - 6, h, of.brick);
    windows(left, {
      floors: 3,
      floor: 36,
      across: 7,
      w: 13,
      h: 20,
      sill: 10,
      from: 1,
      how: some(6, light.warm, of.paper, 4),
    });
    for (const u of [6, 34, 96, 124])
      window(left, u, 8, 18, 20, { frame: of.paper, lit: u === 34 ? light.warm : undefined });
    door(left, 64, 24, 32, of.teal, light.warm);
    for (const v of [33, 69]) band(left, v, 3, of.paper);
    const right = bricks(d - 6, h, of.brick);
    windows(right, { floors: 3, floor: 36, across: 4, w: 13, h: 20, sill: 10, how: some(5, light.warm, of.paper, 4) });
    for (const v of [33, 69]) band(right, v, 3, of.paper);
    site.box(3, 3, 0, w - 6, d - 6, h, { left, right, top: of.brick });
    site.hip(-1, -1, h, w + 2, d + 2, 32, tiles(of.slate, of.teal));
    sign(site, 'ด่านศุลกากร', 'left', 32, d - 2, h - 4, 96, 19, of.navy, light.warm);
    site.pole([w - 22, d + 4, 0], [w - 22, d + 4, 66], 1.2, of.silver);
    site.box(w - 21, d + 4, 50, 22, 1, 14, of.coral);
    return site;
  },

  'port-crane-control'() {
    const [w, d] = [110, 84];
    const site = new Site(w, d, 190);
    site.box(6, 6, 0, w - 12, d - 12, 34, {
      left: corrugated(w - 12, 34, of.iron, 0.6, 70),
      right: corrugated(d - 12, 34, of.iron, 0.6, 71),
      top: of.slate,
    });
    for (const [x, y] of [
      [24, 20],
      [70, 20],
      [24, 60],
      [70, 60],
    ] as const)
      site.pole([x, y, 34], [x, y, 118], 2.4, of.amber);
    for (const z of [56, 84, 110]) {
      site.pole([24, 60, z], [70, 60, z + 8], 1.3, of.amber);
      site.pole([70, 60, z], [70, 20, z + 8], 1.3, of.amber);
    }
    const cab = lettered(56, 30, of.amber, (p) =>
      p.rect(4, 9, 48, 15, light.cool).rect(20, 9, 2, 15, of.coal).rect(36, 9, 2, 15, of.coal),
    );
    site.box(18, 14, 118, 58, 52, 30, {
      left: cab,
      right: lettered(52, 30, of.amber, (p) => p.rect(4, 9, 44, 15, of.navy)),
      top: of.coal,
    });
    antenna(site, 46, 40, 148, 18);
    sign(site, 'เครน 3', 'left', 26, d - 5, 12, 52, 16, of.coal, light.warm);
    for (let i = 0; i < 6; i++) site.box(82, d - 8 - i * 8, 34 - i * 6, 10, 8, 2, of.steel);
    return site;
  },

  'port-container-depot'() {
    const [w, d] = [150, 130];
    const site = new Site(w, d, 90);
    const colours = [of.rust, of.teal, of.denim, of.amber, of.brick, of.olive];
    for (const [x, y, z, c] of [
      [2, 4, 0, 0],
      [52, 4, 0, 1],
      [102, 4, 0, 2],
      [2, 4, 42, 3],
      [52, 4, 42, 4],
    ] as const)
      container(site, x, y, z, colours[c]!, 118, 44, 40);
    sign(site, 'ลานตู้', 'left', 58, 123, 50, 34, 14, of.navy, light.warm);
    lamp(site, 100, 128, 74);
    return site;
  },

  'port-radio-relay'() {
    const [w, d] = [70, 60];
    const site = new Site(w, d, 120);
    site.box(4, 4, 0, w - 8, d - 8, 26, {
      left: lettered(w - 8, 26, of.olive, (p) => p.rect(10, 0, 12, 20, of.coal).rect(32, 8, 20, 10, light.jade)),
      right: of.olive,
      top: of.moss,
    });
    for (const [x, y] of [
      [24, 18],
      [42, 18],
      [42, 36],
    ] as const)
      site.pole([x, y, 26], [34, 27, 92], 1.2, of.coral);
    for (const z of [40, 54, 68])
      site.pole([27 + z / 16, 20 + z / 16, z], [42 - z / 16, 20 + z / 16, z + 4], 0.8, of.paper);
    site.ball([34, 27, 94], 2.6, light.coral);
    dish(site, 20, 40, 24);
    return site;
  },

  'port-cargo-pile'() {
    const site = new Site(130, 90, 80);
    container(site, 4, 10, 0, of.teal, 76, 38, 34);
    container(site, 48, 6, 0, of.rust, 76, 38, 34);
    container(site, 22, 8, 34, of.amber, 76, 38, 34);
    crate(site, 96, 50, 0, 20);
    crate(site, 100, 26, 0, 16);
    barrel(site, 100, 82, 0, of.coral);
    return site;
  },

  'latkrabang-cargo-stack'() {
    const site = new Site(100, 80, 90);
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
    site.box(30, 10, 78, 76, 48, 10, of.concrete);
    site.box(0, 4, 88, 128, 62, 9, {
      left: lettered(128, 9, of.concrete, (p) => p.rect(0, 4, 128, 1, of.amber)),
      right: of.concrete,
      top: of.slate,
    });
    site.box(0, 63, 97, 100, 3, 9, of.concrete);
    site.pole([128, 20, 92], [146, 18, 84], 0.8, of.rust);
    site.pole([128, 46, 92], [144, 50, 80], 0.8, of.rust);
    rubble(site, 96, 20, 50, 40, 12, 75);
    return site;
  },

  'bangkhen-stadium-bleachers'() {
    const site = new Site(150, 60, 60);
    for (let i = 0; i < 5; i++) {
      site.box(4, 4 + i * 10, 0, 142, 11, 46 - i * 9, { left: of.concrete, right: of.concrete, top: of.brick });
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
    for (const z of [24, 40, 56])
      site.pole([13 + z / 12, 27 - z / 12, z], [27 - z / 12, 27 - z / 12, z], 0.8, of.paper);
    site.drum(20, 20, 78, 6, 3, of.coal);
    site.ball([20, 20, 86], 6.5, light.coral);
    return site;
  },

  'donmueang-baggage-cart'() {
    const site = new Site(80, 40, 50);
    const bed = lettered(70, 9, of.amber, (p) => p.rect(6, 0, 11, 7, of.coal).rect(52, 0, 11, 7, of.coal));
    site.box(4, 8, 3, 70, 26, 9, { left: bed, right: of.amber, top: of.slate });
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
    const rise = (x: number): number => Math.sin((x / 150) * Math.PI) * 26;
    for (let x = 0; x < 150; x += 5) site.box(x, 6, rise(x + 2.5), 5, 32, 4, x % 10 ? of.wood : of.umber);
    for (const y of [8, 36])
      for (let x = 2; x < 148; x += 18) {
        site.pole([x, y, rise(x) + 4], [x, y, rise(x) + 20], 1.3, of.teal);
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
      left: lettered(30, 26, of.teal, (p) => p.rect(4, 8, 14, 12, of.slate).rect(21, 14, 5, 5, light.coral)),
      right: of.teal,
      top: of.jade,
    });
    site.stage.limb([42, 28, 18], [62, 28, 18], 7, 7, { ramp: of.denim, part: 310 });
    site.stage.limb([62, 28, 18], [70, 50, 6], 7, 7, { ramp: of.denim, part: 310 });
    site.stage.limb([62, 28, 18], [62, 28, 44], 4, 4, { ramp: of.steel, part: 311 });
    site.stage.ball([62, 28, 50], [9, -9, 0], [2, 2, 0], [0, 0, 2.4], { ramp: of.coral, part: 312 });
    return site;
  },

  'pathumthani-chemical-tank'() {
    const site = new Site(90, 80, 110);
    site.box(4, 4, 0, 82, 72, 5, of.concrete);
    site.drum(44, 38, 5, 27, 62, of.paper, of.silver, (turn, up) => [
      up > 28 && up < 40 ? of.lemon : of.paper,
      Math.abs(turn - 1.2) < 0.06 ? -1 : Math.floor(up) % 16 === 0 ? -1 : 0,
    ]);
    site.drum(44, 38, 67, 10, 5, of.steel);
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
    site.drum(55, 55, 0, 46, 9, of.paper, of.sky);
    site.drum(55, 55, 8, 41, 1.4, of.teal, of.teal);
    site.drum(55, 55, 8, 15, 12, of.paper, of.sky);
    site.drum(55, 55, 20, 5, 10, of.paper);
    for (let i = 0; i < 8; i++) {
      const turn = (i / 8) * Math.PI * 2;
      site.stage.limb([55, 55, 34], [55 + Math.cos(turn) * 10, 55 + Math.sin(turn) * 10, 32], 1.6, 1.2, {
        ramp: light.cool,
        part: 320,
      });
      site.stage.limb(
        [55 + Math.cos(turn) * 10, 55 + Math.sin(turn) * 10, 32],
        [55 + Math.cos(turn) * 15, 55 + Math.sin(turn) * 15, 22],
        1.2,
        0.8,
        { ramp: light.cool, part: 320 },
      );
    }
    return site;
  },

  'bangkoknoi-hospital'() {
    const [w, d, h] = [190, 130, 140];
    const site = new Site(w, d, 190);
    const left = plaster(w - 6, h, of.bone, 80);
    windows(left, { floors: 4, floor: 35, across: 9, w: 11, h: 20, sill: 9, how: some(11, light.cool, of.teal, 3) });
    const right = plaster(d - 6, h, of.bone, 81);
    windows(right, { floors: 4, floor: 35, across: 6, w: 11, h: 20, sill: 9, how: some(12, light.cool, of.teal, 3) });
    for (const panel of [left, right]) {
      for (const v of [32, 67, 102]) band(panel, v, 3, of.teal);
      overgrow(panel, 0.16, panel.width);
    }
    door(left, 76, 34, 28, of.teal, light.cool);
    site.box(3, 3, 0, w - 6, d - 6, h, { left, right, top: of.teal });
    site.hip(-2, -2, h, w + 4, d + 4, 36, tiles(of.teal, of.jade));
    sign(site, 'โรงพยาบาลเก่า', 'left', 44, d - 2, 44, 102, 19, of.jade, light.paper);
    tree(site, 20, d + 10, 52);
    rubble(site, 120, d + 2, 44, 10, 7, 82);
    return site;
  },

  'bangkoknoi-shophouses'() {
    const [w, d, h] = [170, 80, 84];
    const site = new Site(w, d, 120);
    const tones = [of.amber, of.rose, of.sky, of.leaf];
    const left = lettered(w - 4, h, of.plaster, (p) => {
      tones.forEach((tone, i) => {
        const u = i * 42;
        p.rect(u, 0, 41, h, tone).rect(u, 0, 2, h, of.paper);
        shutter(p, u + 6, 0, 30, 30, i % 2 ? of.wood : of.teal, i === 2 ? 0.7 : 0);
        for (const k of [7, 23])
          window(p, u + k, 46, 12, 22, {
            frame: of.paper,
            lit: i === 1 && k === 7 ? light.lamp : undefined,
            broken: i === 3,
            curtain: of.coral,
          });
        p.rect(u, 38, 41, 3, of.paper);
      });
    });
    const right = plaster(d - 4, h, of.amber, 83);
    overgrow(right, 0.12, 84);
    site.box(2, 2, 0, w - 4, d - 4, h, { left, right, top: of.brick });
    site.gable(-2, -2, h, w + 4, d + 4, 20, tin(of.rust, true), of.amber);
    site.awning(4, d - 2, 38, 78, 12, 6, striped(of.coral, of.paper, 6));
    site.awning(88, d - 2, 38, 78, 12, 6, striped(of.jade, of.paper, 6));
    sign(site, 'กาแฟโบราณ', 'left', 88, d - 1, 38, 74, 15, of.umber, light.warm);
    goods(site, 8, d + 4, 0, [of.leaf, of.orange], 11);
    return site;
  },

  'bangkoknoi-station'() {
    const [w, d, h] = [180, 90, 66];
    const site = new Site(w, d, 130);
    const left = bricks(w - 20, h, of.rust);
    windows(left, { floors: 1, floor: 60, across: 6, w: 14, h: 28, sill: 14, how: some(5, light.warm, of.paper, 3) });
    door(left, 70, 20, 40, of.wood, light.warm);
    const right = bricks(d - 30, h, of.rust);
    site.box(10, 8, 0, w - 20, d - 30, h, { left, right, top: of.brick });
    site.hip(4, 2, h, w - 8, d - 18, 26, tiles(of.slate, of.amber));
    const clock = lettered(26, 34, of.rust, (p) =>
      p.rect(6, 12, 14, 14, light.paper).rect(12, 18, 1, 6, light.night).rect(12, 18, 5, 1, light.night),
    );
    site.box(76, 20, h + 10, 26, 26, 34, { left: clock, right: of.rust, top: of.slate });
    site.hip(73, 17, h + 44, 32, 32, 18, tiles(of.slate, of.amber));
    site.box(0, d - 24, 46, w, 26, 3, { left: of.umber, right: of.umber, top: tinTop(w, 26) });
    for (let x = 6; x < w; x += 42) site.pole([x, d, 0], [x, d, 46], 1.6, of.umber);
    sign(site, 'บางกอกน้อย', 'left', 42, d + 2, 40, 92, 17, of.paper, light.night);
    return site;
  },

  'bangkoknoi-quay'() {
    const site = new Site(130, 60, 60);
    for (const [x, y] of [
      [8, 52],
      [46, 52],
      [84, 52],
      [120, 52],
      [120, 12],
    ] as const)
      site.pole([x, y, 0], [x, y, 26], 2.6, of.umber);
    site.box(0, 0, 12, 126, 54, 4, { left: of.umber, right: of.umber, top: planks(126, 54, of.wood) });
    for (const x of [20, 66]) barrel(site, x, 14, 16, x > 40 ? of.teal : of.rust);
    crate(site, 92, 10, 16, 14);
    lamp(site, 30, 44, 52);
    site.stage.limb([46, 56, 14], [70, 60, 6], 0.8, 0.8, { ramp: of.sand, part: 330 });
    return site;
  },
};

const tinTop = (w: number, d: number): Panel => corrugated(w, d, of.steel, 0.25, w + d);
const overgrown = (panel: Panel, seed: number): Panel => {
  overgrow(panel, 0.2, seed);
  return panel;
};
const striped2 = (w: number, h: number, a: Ramp, b: Ramp): { left: Panel; right: Panel; top: Ramp } => {
  const panel = new Panel(w, h, a);
  for (let u = 0; u < w; u += 8) panel.rect(u, 0, 4, h, b);
  return { left: panel, right: panel, top: a };
};
