import { chance } from '../kit/chance.ts';
import { type Ramp } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import type { Raster } from '../kit/raster.ts';
import { band, bricks, corrugated, door, overgrow, planks, plaster, shutter, tiles, tin, window } from './facade.ts';
import {
  antenna,
  balcony,
  barrel,
  bush,
  crate,
  dish,
  laundry,
  neon,
  palm,
  railing,
  rubble,
  sign,
  tank,
  tree,
} from './fittings.ts';
import { burnt, dead, neglected, ruined, SOOT, windows } from './derelict.ts';
import { Panel } from './panel.ts';
import { container } from './props.ts';
import { Site, TILE, write } from './site.ts';

/**
 * Houses of the western districts. Each stands along the two far sides of its plot, so that walls are where people are
 * stopped, and opens towards the viewer; the yard before it is painted into the ground.
 */

export interface Quarter {
  /** Tiles of the plot. */
  plot: readonly [across: number, down: number];
  /** Where looks stand on plots of different size. */
  plots?: readonly (readonly [across: number, down: number])[];
  /** World pixels from the middle of the plot to the top of the picture. */
  height: number;
  /** Each look is a picture of its own, for districts with several of a kind. */
  build: (site: Site, look: number) => void;
  looks?: number;
}

export function siteOf({ plot, plots, height, build }: Quarter, look = 0): Site {
  const [across, down] = plots?.[look] ?? plot;
  const site = new Site(across * TILE, down * TILE, height);
  build(site, look);
  return site;
}

export const drawQuarter = (quarter: Quarter, look = 0): Raster => siteOf(quarter, look).farHalf(quarter.height);

const COLUMNS = 24;

/** How tall the picture is in each 24th of its width, from 0 to 1: lone poles don't count. */
export function skyline({ width, height, data }: Raster): number[] {
  const wide = width / COLUMNS;
  return Array.from({ length: COLUMNS }, (_, i) => {
    const [left, right] = [Math.floor(i * wide), Math.floor((i + 1) * wide)];
    for (let y = 0; y < height; y++) {
      let solid = 0;
      for (let x = left; x < right; x++) if (data[(y * width + x) * 4 + 3]) solid++;
      if (solid > wide / 2) return Math.round((1 - y / height) * 100) / 100;
    }
    return 0;
  });
}

/** A wing along the far right side (from the northern corner to the right) or along the far left one. */
interface Wings {
  /** How deep the wings are, and how far they reach along their sides. */
  depth: readonly [right: number, left: number];
  reach: readonly [right: number, left: number];
  height: readonly [right: number, left: number];
  walls: readonly [right: Panel, left: Panel];
  ends: readonly [right: Ramp, left: Ramp];
  roof?: Ramp;
}

/** Two wings that meet in the northern corner. Their panels are the walls that look into the yard. */
function wings(site: Site, { depth, reach, height, walls, ends, roof = of.slate }: Wings): void {
  const [deep, thick] = depth;
  const top = (w: number, d: number): Panel => neglected(w, d, roof, deep + w);
  site.box(0, 0, 0, reach[0], deep, height[0], { left: walls[0], right: ends[0], top: top(reach[0], deep) });
  site.box(0, deep, 0, thick, reach[1] - deep, height[1], {
    right: walls[1],
    left: ends[1],
    top: top(thick, reach[1] - deep),
  });
}

/** The raised rim of a flat roof. */
function rim(site: Site, x: number, y: number, z: number, w: number, d: number, tone: Ramp, high = 6): void {
  site.box(x, y + d - 3, z, w, 3, high, tone);
  site.box(x + w - 3, y, z, 3, d, high, tone);
  site.box(x, y, z, w, 2, high, tone);
  site.box(x, y, z, 2, d, high, tone);
}

/** What stands at the ends of the wings, so that the plot is closed from corner to corner. */
function tips(site: Site, rightFrom: number, leftFrom: number, high: number, tone: Ramp): void {
  const [across, down] = site.footprint;
  const line = (across + down) / 2 - 4;
  site.box(rightFrom, 0, 0, Math.min(across, line) - rightFrom, 3, high, tone);
  site.box(0, leftFrom, 0, 3, Math.min(down, line) - leftFrom, high, tone);
}

export const QUARTERS: Record<string, Quarter> = {
  'latkrabang-freight-terminal': {
    plot: [7, 6],
    height: 207,
    looks: 2,
    build(site, look) {
      const tone = look ? of.iron : of.steel;
      const [deep, thick, h] = [48, 44, 75];
      const left = corrugated(186, h, tone, 0.7, 41 + look);
      for (const [i, u] of [54, 98, 142].entries()) {
        left.rect(u - 3, 0, 40, 56, of.coal, -1).rect(u - 3, 0, 40, 7, of.amber);
        for (let k = 0; k < 40; k += 10) left.rect(u - 3 + k, 0, 5, 7, of.coal);
        shutter(left, u, 7, 34, 48, [of.orange, of.teal, of.ochre][(i + look) % 3]!, i === 1 ? 0.6 : 0, SOOT);
      }
      const right = corrugated(140, h, tone, 0.8, 43 + look);
      windows(right, { floors: 1, floor: 60, sill: 30, w: 20, h: 14, step: 32, how: dead(of.iron, 5 + look) });
      overgrow(right, 0.27, 9);
      wings(site, {
        depth: [deep, thick],
        reach: [186, 188],
        height: [h, h],
        walls: [left, right],
        ends: [tone, tone],
        roof: of.iron,
      });
      site.gable(-2, -2, h, 190, deep + 4, 24, ruined(tin(look ? of.rust : of.teal, true)), tone);
      site.gable(-2, deep + 2, h, thick + 4, 140, 20, ruined(tin(look ? of.rust : of.teal, true)), tone, false);
      sign(site, look ? 'โกดัง 4' : 'คลังขนส่ง', 'left', 62, deep, h - 14, 92, 20, of.navy, light.paper);
      tips(site, 186, 188, 14, of.concrete);
      crate(site, 192, 8, 0, 20);
      crate(site, 196, 8, 20, 15);
      barrel(site, 12, 200, 0, of.rust);
    },
  },

  'latkrabang-truck-garage': {
    plot: [7, 6],
    height: 148,
    looks: 2,
    build(site, look) {
      const paint = look ? of.brick : of.denim;
      // The workshop stands forward, so that lorries fit under its roof.
      const left = corrugated(128, 54, paint, 0.8, 46);
      for (const u of [6, 46, 88]) {
        left.rect(u, 0, 34, 46, of.coal, -1);
        if (u !== 46) shutter(left, u, 0, 34, 46, of.iron, u === 88 ? 0.3 : 0, SOOT);
      }
      left
        .rect(50, 0, 26, 12, of.coal, -1)
        .rect(50, 10, 26, 18, of.ochre)
        .rect(53, 17, 20, 8, of.navy)
        .rect(50, 6, 6, 4, of.paper);
      site.box(36, 30, 0, 128, 44, 54, { left, right: corrugated(44, 54, paint, 0.9, 47), top: of.iron });
      site.box(32, 28, 54, 136, 50, 4, {
        left: of.orange,
        right: of.orange,
        top: corrugated(136, 50, of.steel, 0.8, 3),
      });
      sign(site, 'อู่รถบรรทุก', 'left', 54, 77, 42, 88, 17, of.orange, light.night);
      // Walls of tin close the plot behind it.
      site.box(0, 0, 0, 226, 2, 24, { left: corrugated(226, 24, of.iron, 1, 12), right: of.iron, top: of.iron });
      site.box(0, 2, 0, 2, 224, 24, { right: corrugated(224, 24, of.iron, 1, 13), left: of.iron, top: of.iron });
      for (const z of [0, 5, 10, 15]) site.drum(180, 30, z, 9, 5, of.coal, of.slate);
      for (const z of [0, 5]) site.drum(200, 14, z, 9, 5, of.coal, of.slate);
      container(site, 6, 86, 0, look ? of.olive : of.rust, 104, 30, 34);
      barrel(site, 22, 204, 0, of.teal);
    },
  },

  'bangkhen-university': {
    plot: [7, 6],
    height: 276,
    looks: 2,
    build(site, look) {
      const wall = look ? of.bone : of.paper;
      const trim = look ? of.teal : of.brick;
      const [deep, thick, h] = [46, 44, 126];
      const facade = (long: number, seed: number): Panel => {
        const panel = plaster(long, h, wall, seed);
        windows(panel, {
          from: 1,
          floors: 2,
          floor: 62,
          sill: 14,
          w: 16,
          h: 36,
          step: 28,
          start: 12,
          how: dead(trim, seed),
        });
        // An arcade runs along the ground floor.
        panel.rect(0, 0, long, 52, of.coal, -1);
        for (let u = 0; u < long; u += 28)
          panel
            .rect(u, 0, 8, 56, wall)
            .rect(u, 0, 1, 56, wall, -1)
            .rect(u - 2, 52, 12, 4, wall, 1);
        band(panel, 56, 6, trim);
        overgrow(panel, 0.27, seed);
        return panel;
      };
      const left = facade(188, 48 + look);
      burnt(left, 96, 76, 16);
      wings(site, {
        depth: [deep, thick],
        reach: [188, 190],
        height: [h, h],
        walls: [left, facade(144, 50 + look)],
        ends: [wall, wall],
        roof: trim,
      });
      const roof = ruined(tiles(look ? of.slate : of.brick, of.rust));
      site.gable(-3, -3, h, 194, deep + 6, 26, roof, wall);
      site.gable(-3, deep, h, thick + 6, 146, 24, roof, wall, false);
      // The clock tower stands where the wings meet; its clock stopped.
      const clock = plaster(34, 70, wall, 3);
      clock.rect(6, 40, 22, 22, trim).rect(8, 42, 18, 18, of.bone, 1).rect(16, 50, 2, 8, SOOT).rect(16, 50, 7, 2, SOOT);
      site.box(26, 28, h, 34, 34, 42, { left: clock, right: clock, top: trim });
      site.hip(22, 24, h + 42, 42, 42, 30, roof);
      sign(site, 'มหาวิทยาลัย', 'left', 82, deep, 54, 92, 19, trim, light.paper);
      tips(site, 188, 190, 10, wall);
      tree(site, 206, 12, 62);
      tree(site, 14, 204, 58, of.olive);
    },
  },

  'bangkhen-dorm': {
    plot: [7, 6],
    height: 328,
    looks: 3,
    build(site, look) {
      const wall = [of.rose, of.sand, of.sky][look]!;
      const [deep, thick, floor] = [54, 50, 49];
      const [tall, lower] = look === 1 ? [4, 4] : [4, 3];
      const facade = (long: number, floors: number, seed: number): Panel => {
        const panel = plaster(long, floors * floor + 6, wall, seed);
        windows(panel, { floors, floor, sill: 9, w: 17, h: 30, step: 30, start: 10, how: dead(of.paper, seed) });
        for (let f = 1; f < floors; f++) band(panel, f * floor - 2, 3, of.paper);
        overgrow(panel, 0.34, seed);
        return panel;
      };
      const left = facade(180, tall, 51 + look);
      const right = facade(130, lower, 54 + look);
      door(left, 70, 26, 42, of.umber);
      burnt(left, 130, 2 * floor + 9, 17);
      const [h, g] = [tall * floor + 6, lower * floor + 6];
      wings(site, {
        depth: [deep, thick],
        reach: [180, 184],
        height: [h, g],
        walls: [left, right],
        ends: [wall, wall],
      });
      rim(site, 0, 0, h, 180, deep, of.paper);
      rim(site, 0, deep, g, thick, 130, of.paper);
      for (const [u, f] of [
        [62, 1],
        [122, 2],
        [92, tall - 1],
      ] as const) {
        balcony(site, 'left', u, deep - 1, f * floor + 4, 40, wall, of.iron);
        laundry(site, 'left', u + 2, deep + 8, f * floor + 34, 34, u + look);
      }
      for (const [y, f] of [
        [66, 1],
        [110, 2],
      ] as const)
        balcony(site, 'right', thick - 1, y, f * floor + 4, 36, wall, of.iron);
      // Somebody once hoped to be seen from the air.
      site.box(64, deep, h - 30, 66, 1, 22, { left: banner('ช่วยด้วย', 66, 22), right: of.paper, top: of.paper });
      tank(site, 110, 26, h);
      tank(site, 140, 26, h);
      antenna(site, 70, 20, h, 20);
      tips(site, 180, 184, 12, of.concrete);
      palm(site, 208, 10, 62);
      bush(site, 10, 206, 10, of.moss);
    },
  },

  'donmueang-hangar': {
    plot: [7, 6],
    height: 185,
    looks: 2,
    build(site, look) {
      // A round roof over the whole far side, its gates open on a dark hall.
      const [w, deep] = [184, 50];
      site.box(0, 0, 0, w, deep, 40, { left: corrugated(w, 40, of.silver, 0.4, 53), right: of.silver, top: of.steel });
      for (let i = 0; i <= 26; i++) {
        const turn = (i / 26) * Math.PI;
        const [x, z] = [w / 2 - Math.cos(turn) * (w / 2 - 2), 38 + Math.sin(turn) * 48];
        site.stage.limb([x, 5, z], [x, deep - 6, z], 7, 7, {
          ramp: i % 5 === 2 ? of.steel : i % 11 === 7 ? of.rust : of.silver,
          part: 300,
        });
      }
      const gate = new Panel(w - 12, 84, of.iron);
      for (let u = 0; u < w - 12; u++) {
        const top = 32 + Math.sin((u / (w - 12)) * Math.PI) * 50;
        gate.rect(u, top, 1, 84 - top, undefined);
        if (u % 20 === 0) gate.rect(u, 0, 1, top, of.slate);
      }
      gate.rect(40, 0, 96, 58, SOOT).rect(40, 58, 96, 3, of.slate);
      for (const u of [20, 142]) gate.rect(u, 8, 3, 30, of.rust, -1);
      site.box(6, deep - 4, 0, w - 12, 4, 84, { left: gate, right: of.iron });
      if (!look) {
        site.stage.limb([92, deep - 4, 24], [92, deep + 26, 20], 13, 6, { ramp: of.paper, part: 301 });
        site.stage.limb([92, deep + 25, 20], [92, deep + 30, 20], 6, 3, { ramp: of.coral, part: 302 });
      } else rubble(site, 60, deep, 70, 14, 14, 61);
      sign(site, look ? 'โรงซ่อม' : 'โรงเก็บเครื่องบิน', 'left', 34, deep, 62, 116, 18, of.navy, light.paper);
      const shed = corrugated(136, 40, of.amber, 0.8, 54);
      windows(shed, { floors: 1, floor: 40, sill: 14, w: 18, h: 14, step: 30, how: dead(of.iron, 8) });
      site.box(0, deep, 0, 38, 136, 40, { right: shed, left: of.amber, top: corrugated(38, 136, of.iron, 0.7, 4) });
      tips(site, w, 186, 12, of.concrete);
      barrel(site, 196, 12, 0, of.coral);
      barrel(site, 210, 10, 0, of.teal);
      barrel(site, 16, 198, 0, of.coral);
    },
  },

  'donmueang-terminal': {
    plot: [7, 6],
    height: 276,
    looks: 2,
    build(site, look) {
      const stripe = look ? of.teal : of.coral;
      const [deep, thick, h] = [52, 46, 116];
      const glazed = (long: number, seed: number): Panel => {
        const panel = new Panel(long, h, of.silver);
        const random = chance(`glass${seed}`);
        for (let u = 4; u < long - 10; u += 15)
          for (const [v, tall] of [
            [6, 44],
            [66, 42],
          ] as const) {
            const gone = random() < 0.28;
            panel.rect(u, v, 12, tall, gone ? SOOT : of.denim, gone ? 0 : -1);
            if (!gone) for (let k = 0; k < 9; k++) panel.dot(u + 2 + k, v + tall - 12 + k, of.sky);
          }
        panel.rect(0, 54, long, 7, stripe);
        overgrow(panel, 0.19, seed);
        return panel;
      };
      const left = glazed(182, 1 + look);
      left.rect(84, 0, 44, 48, SOOT).frame(84, 0, 44, 48, of.steel);
      wings(site, {
        depth: [deep, thick],
        reach: [182, 186],
        height: [h, h - 30],
        walls: [left, glazed(134, 3 + look)],
        ends: [of.silver, of.silver],
        roof: of.iron,
      });
      rim(site, 0, 0, h, 182, deep, of.paper);
      rim(site, 0, deep, h - 30, thick, 134, of.paper);
      site.box(78, deep - 2, 49, 60, 18, 3, stripe);
      sign(site, look ? 'ผู้โดยสารขาเข้า' : 'อาคารผู้โดยสาร', 'left', 40, deep, h + 2, 120, 21, of.navy, light.paper);
      // The tower watches over an empty runway.
      const cab = new Panel(40, 18, of.navy)
        .rect(0, 4, 40, 10, of.sky, -1)
        .rect(10, 4, 2, 10, of.navy)
        .rect(26, 4, 9, 10, SOOT);
      site.box(10, 12, h, 26, 26, 28, {
        left: plaster(26, 28, of.paper, 54),
        right: plaster(26, 28, of.paper, 55),
        top: of.paper,
      });
      site.box(4, 6, h + 28, 38, 38, 17, { left: cab, right: cab, top: stripe });
      antenna(site, 24, 24, h + 45, 14);
      tips(site, 182, 186, 12, of.steel);
      barrel(site, 198, 12, 0, of.coral);
    },
  },

  'rangsit-mall': {
    plot: [7, 6],
    height: 228,
    looks: 2,
    build(site, look) {
      const [deep, thick, h] = [52, 48, 100];
      const front = (long: number, seed: number): Panel => {
        const panel = plaster(long, h, of.concrete, seed);
        const random = chance(`mall${seed}`);
        for (let u = 8; u < long - 26; u += 34) {
          const shop = [of.coral, of.teal, of.amber, of.violet][Math.floor(random() * 4)]!;
          panel.rect(u, 0, 28, 36, random() < 0.5 ? SOOT : of.navy, -1).frame(u, 0, 28, 36, of.steel);
          panel.rect(u - 2, 37, 32, 8, shop, -1).rect(u + 2, 40, 14, 2, of.paper);
          if (random() < 0.5) for (const v of [10, 22]) panel.rect(u - 2, v, 32, 4, of.wood);
        }
        panel.rect(0, 50, long, 3, of.coral);
        overgrow(panel, 0.34, seed);
        return panel;
      };
      const left = front(182, 58 + look);
      wings(site, {
        depth: [deep, thick],
        reach: [182, 186],
        height: [h, h - 14],
        walls: [left, front(134, 60 + look)],
        ends: [of.concrete, of.concrete],
      });
      rim(site, 0, 0, h, 182, deep, of.coral);
      rim(site, 0, deep, h - 14, thick, 134, of.coral);
      sign(
        site,
        look ? 'ซูเปอร์มาร์เก็ต' : 'ห้างบางกอกน้อย',
        'left',
        56,
        deep,
        62,
        116,
        28,
        look ? of.jade : of.coral,
        light.paper,
      );
      sign(site, 'SALE', 'right', thick, 84, 50, 58, 20, of.amber, light.night);
      for (const x of [64, 110, 150]) site.box(x, 16, h, 24, 20, 10, of.steel);
      tips(site, 182, 186, 12, of.concrete);
      rubble(site, 186, 4, 36, 10, 10, 60 + look);
      bush(site, 12, 204, 9, of.leaf);
    },
  },

  'rangsit-bus-station': {
    plot: [7, 6],
    height: 199,
    looks: 2,
    build(site, look) {
      const roofTone = look ? of.jade : of.amber;
      const hall = plaster(176, 62, of.sky, 61 + look);
      windows(hall, {
        floors: 1,
        floor: 50,
        sill: 12,
        w: 24,
        h: 34,
        step: 38,
        start: 52,
        how: dead(of.paper, 62 + look),
      });
      site.box(0, 0, 0, 176, 26, 62, { left: hall, right: of.sky, top: of.slate });
      const side = plaster(140, 62, of.sky, 63);
      shutter(side, 20, 0, 34, 50, of.iron, 0.2, SOOT);
      shutter(side, 70, 0, 34, 50, of.teal);
      site.box(0, 26, 0, 24, 140, 62, { right: side, left: of.sky, top: of.slate });
      // Roofs over the bays, with a bus that never left.
      for (const x of [50, 100, 150]) site.pole([x, 74, 0], [x, 74, 76], 2, of.steel);
      for (const y of [110, 160]) site.pole([66, y, 0], [66, y, 76], 2, of.steel);
      const bus = new Panel(100, 46, look ? of.coral : of.orange);
      bus.rect(0, 12, 100, 5, of.paper);
      for (let u = 6; u < 90; u += 16) bus.rect(u, 22, 13, 17, u % 3 ? of.navy : SOOT, -1);
      for (const u of [16, 76]) bus.rect(u - 6, 0, 13, 8, of.coal, -1);
      site.box(58, 32, 2, 100, 28, 46, { left: bus, right: look ? of.coral : of.orange, top: of.paper });
      site.box(-2, 10, 76, 168, 58, 4, { left: roofTone, right: roofTone, top: corrugated(168, 58, of.steel, 0.5, 5) });
      site.box(-2, 68, 76, 62, 104, 4, { left: roofTone, right: roofTone, top: corrugated(62, 104, of.steel, 0.6, 6) });
      sign(site, 'สถานีขนส่งบางกอกน้อย', 'left', 14, 68, 79, 140, 20, of.navy, light.paper);
      tips(site, 176, 166, 12, of.concrete);
      for (const x of [186, 204]) site.box(x, 6, 0, 12, 12, 10, of.wood);
      bush(site, 12, 196, 9, of.moss);
    },
  },

  'pathumthani-factory': {
    plot: [7, 6],
    height: 207,
    looks: 2,
    build(site, look) {
      const [deep, thick, h] = [50, 46, 56];
      const tone = look ? of.olive : of.iron;
      const left = corrugated(184, h, tone, 1, 66 + look);
      for (const u of [56, 126]) shutter(left, u, 0, 44, 44, look ? of.ochre : of.orange, u === 126 ? 0.5 : 0, SOOT);
      left.rect(48, 46, 130, 5, of.amber);
      for (let u = 48; u < 176; u += 12) left.rect(u, 46, 6, 5, of.coal);
      const right = corrugated(138, h, tone, 0.9, 68);
      windows(right, { floors: 1, floor: 50, sill: 22, w: 24, h: 16, step: 36, how: dead(of.slate, 69) });
      overgrow(right, 0.31, 4);
      wings(site, {
        depth: [deep, thick],
        reach: [184, 188],
        height: [h, h - 8],
        walls: [left, right],
        ends: [tone, tone],
      });
      // Saw-tooth roof.
      for (let i = 0; i < 4; i++)
        site.gable(
          i * 46,
          0,
          h,
          45,
          deep,
          17,
          (u, v) => (v > 16 ? [of.navy, 0] : [of.iron, Math.floor(u) % 4 ? 0 : -1]),
          of.steel,
          false,
        );
      for (const [x, r, up] of [
        [18, 9, 34],
        [42, 7, 26],
      ] as const)
        site.drum(x, 16, h, r, up + 10, of.brick, of.coal, (_, z) => [
          z > up - 6 && z < up + 1 ? of.paper : of.brick,
          Math.floor(z) % 8 === 0 ? -1 : 0,
        ]);
      site.box(6, 62, h - 8, 26, 26, 14, of.steel);
      site.stage.limb([40, 66, 20], [72, 66, 20], 5, 5, { ramp: of.jade, part: 310 });
      site.stage.limb([72, 66, 20], [72, 66, 4], 5, 5, { ramp: of.jade, part: 310 });
      sign(
        site,
        look ? 'ห้ามเข้า' : 'โรงงานบางพลัด',
        'left',
        64,
        deep,
        h - 2,
        104,
        19,
        look ? of.amber : of.coral,
        look ? light.night : light.paper,
      );
      tips(site, 184, 188, 16, of.concrete);
      barrel(site, 196, 12, 0, of.leaf);
      barrel(site, 212, 10, 0, of.leaf);
      barrel(site, 14, 200, 0, of.leaf);
    },
  },

  'pathumthani-river-warehouse': {
    plot: [7, 6],
    height: 157,
    looks: 2,
    build(site, look) {
      const wood = look ? of.ochre : of.teal;
      const left = planks(132, 50, wood, true);
      for (const u of [12, 76]) shutter(left, u, 0, 44, 42, of.wood, u === 76 ? 0.4 : 0, SOOT);
      left.rect(64, 8, 4, 40, wood, -1);
      site.box(26, 12, 0, 136, 54, 50, { left, right: planks(54, 50, wood, true), top: wood });
      site.gable(22, 8, 50, 144, 62, 20, ruined(tin(of.rust, true)), wood);
      sign(site, look ? 'ข้าวสาร' : 'คลังริมแม่น้ำ', 'left', 54, 68, 40, 84, 17, of.umber, light.paper);
      site.box(0, 0, 0, 228, 2, 20, { left: planks(228, 20, of.umber, true), right: of.umber, top: of.wood });
      site.box(0, 2, 0, 2, 226, 20, { right: planks(226, 20, of.umber, true), left: of.umber, top: of.wood });
      // Sacks and nets under a lean-to.
      for (let i = 0; i < 8; i++) site.ball([176 + (i % 4) * 11, 12 + Math.floor(i / 4) * 12, 5], 8, of.sand, 5);
      for (const [x, y, tone] of [
        [10, 84, of.wood],
        [10, 110, of.ochre],
        [14, 136, of.wood],
      ] as const)
        crate(site, x, y, 0, 22, tone);
      crate(site, 12, 98, 22, 18);
      barrel(site, 16, 176, 0, of.teal);
      barrel(site, 14, 196, 0, of.leaf);
    },
  },

  'nonthaburi-civic': {
    plot: [7, 6],
    height: 335,
    looks: 2,
    build(site, look) {
      const [deep, thick] = [58, 52];
      const [tall, lower] = look ? [206, 176] : [208, 150];
      const fins = look ? of.sand : of.paper;
      const facade = (long: number, h: number, seed: number): Panel => {
        const panel = new Panel(long, h, fins);
        const random = chance(`tower${seed}`);
        for (let u = 5; u < long - 12; u += 19)
          for (let v = 10; v < h - 20; v += 22) {
            const gone = random() < 0.22;
            panel.rect(u, v, 12, 18, gone ? SOOT : of.denim, gone ? 0 : -1);
            if (!gone) panel.rect(u + 1, v + 11, 3, 5, of.sky, -1);
          }
        panel.rect(0, h - 10, long, 5, of.amber, -1);
        overgrow(panel, 0.23, seed);
        return panel;
      };
      const left = facade(176, tall, 70 + look);
      left.rect(92, 0, 46, 52, SOOT).frame(92, 0, 46, 52, of.umber, 1);
      burnt(left, 62, 98, 24);
      wings(site, {
        depth: [deep, thick],
        reach: [176, 182],
        height: [tall, lower],
        walls: [left, facade(124, lower, 72 + look)],
        ends: [fins, fins],
      });
      rim(site, 0, 0, tall, 176, deep, of.amber);
      rim(site, 0, deep, lower, thick, 124, of.amber);
      sign(site, look ? 'อาคารบางพลัด' : 'ศูนย์ราชการ', 'left', 62, deep, 58, 108, 22, of.navy, light.paper);
      site.box(84, 12, tall, 40, 34, 16, of.steel);
      antenna(site, 104, 28, tall + 16, 24);
      dish(site, 24, 90, lower);
      tips(site, 176, 182, 12, fins);
      tree(site, 204, 14, 54);
      bush(site, 12, 202, 10, of.moss);
    },
  },

  'nonthaburi-metro-station': {
    plot: [7, 6],
    height: 178,
    looks: 2,
    build(site, look) {
      const line = look ? of.teal : of.violet;
      // The track runs on piers along the far side; a train stands where the power left it.
      for (const x of [20, 90, 160])
        site.box(x, 12, 0, 16, 24, 46, { left: plaster(16, 46, of.concrete, x), right: of.concrete, top: of.concrete });
      const deck = plaster(190, 10, of.concrete, 8).rect(0, 5, 190, 3, line);
      site.box(0, 4, 46, 190, 40, 10, { left: deck, right: of.concrete, top: of.slate });
      const train = new Panel(150, 26, of.silver).rect(0, 4, 150, 4, line);
      for (let u = 5; u < 142; u += 14) train.rect(u, 11, 10, 11, u % 4 ? of.navy : SOOT, -1);
      site.box(30, 14, 56, 150, 18, 26, { left: train, right: of.silver, top: of.steel });
      const hall = plaster(140, 46, of.denim, 9 + look);
      windows(hall, { floors: 1, floor: 46, sill: 14, w: 22, h: 22, step: 34, how: dead(of.silver, 10 + look) });
      site.box(0, 44, 0, 40, 140, 46, { right: hall, left: of.denim, top: of.slate });
      rim(site, 0, 44, 46, 40, 140, line, 4);
      // The way up to the platform.
      for (let i = 0; i < 9; i++) site.box(58 + i * 9, 48, 0, 9, 20, 4 + i * 4.5, of.steel);
      sign(site, look ? 'บางยี่ขัน' : 'สถานีรถไฟฟ้า', 'right', 40, 72, 22, 86, 18, line, light.paper);
      tips(site, 190, 184, 10, of.concrete);
      bush(site, 204, 10, 9, of.moss);
      bush(site, 12, 204, 9, of.moss);
    },
  },

  'nonthaburi-court': {
    plot: [7, 6],
    height: 263,
    build(site) {
      const [deep, thick, h] = [56, 44, 120];
      const left = plaster(178, h, of.sand, 11);
      left.rect(44, 0, 134, h - 12, of.umber, -1);
      left.rect(96, 0, 30, 74, SOOT).frame(96, 0, 30, 74, of.amber, -1);
      for (let u = 46; u < 176; u += 22)
        left
          .rect(u, 0, 9, h - 12, of.paper)
          .rect(u + 7, 0, 2, h - 12, of.paper, -1)
          .rect(u - 2, h - 16, 13, 5, of.paper, 1)
          .rect(u - 2, 0, 13, 5, of.paper, 1);
      const right = plaster(128, h - 20, of.sand, 12);
      windows(right, { floors: 1, floor: 60, sill: 18, w: 16, h: 36, step: 30, how: dead(of.paper, 13) });
      overgrow(right, 0.38, 14);
      wings(site, {
        depth: [deep, thick],
        reach: [178, 184],
        height: [h, h - 20],
        walls: [left, right],
        ends: [of.sand, of.sand],
      });
      site.gable(-2, -2, h, 182, deep + 4, 34, ruined(tiles(of.brick, of.amber)), of.paper);
      site.gable(-2, deep + 2, h - 20, thick + 4, 128, 20, ruined(tiles(of.brick, of.amber)), of.paper, false);
      sign(site, 'ศาล', 'left', 92, deep, h - 10, 44, 22, of.umber, light.paper);
      for (let i = 0; i < 3; i++) site.box(74, deep + i * 4, 0, 74 - i * 4, 4, 9 - i * 3, of.paper);
      tips(site, 178, 184, 12, of.paper);
      tree(site, 204, 12, 56);
      bush(site, 12, 204, 10, of.olive);
    },
  },

  'port-customs-office': {
    plot: [7, 6],
    height: 273,
    looks: 2,
    build(site, look) {
      const [deep, thick, floor] = [52, 46, 62];
      const brick = look ? of.rust : of.brick;
      const facade = (long: number, floors: number, seed: number): Panel => {
        const panel = bricks(long, floors * floor + 4, brick);
        windows(panel, { floors, floor, sill: 11, w: 16, h: 36, step: 28, start: 10, how: dead(of.paper, seed) });
        for (let f = 1; f <= floors; f++) band(panel, f * floor - 1, 4, of.paper, -1);
        overgrow(panel, 0.27, seed);
        return panel;
      };
      const left = facade(182, 2, 15 + look);
      door(left, 100, 28, 54, of.teal);
      const [h, g] = [128, 128];
      wings(site, {
        depth: [deep, thick],
        reach: [182, 186],
        height: [h, g],
        walls: [left, facade(134, 2, 17 + look)],
        ends: [brick, brick],
      });
      site.gable(-3, -3, h, 188, deep + 6, 26, ruined(tiles(of.slate, of.teal)), brick);
      site.gable(-3, deep, g, thick + 6, 138, 24, ruined(tiles(of.slate, of.teal)), brick, false);
      const tower = bricks(36, 56, brick);
      tower.rect(8, 28, 20, 18, of.bone).rect(17, 36, 2, 8, SOOT).rect(12, 36, 6, 2, SOOT);
      site.box(20, 22, h, 36, 36, 34, { left: tower, right: tower, top: of.slate });
      site.hip(16, 18, h + 34, 44, 44, 32, tiles(of.teal, of.amber));
      sign(site, look ? 'สำนักงานท่าเรือ' : 'ด่านศุลกากร', 'left', 58, deep, 59, 112, 21, of.navy, light.paper);
      tips(site, 182, 186, 12, of.concrete);
      crate(site, 192, 8, 0, 18);
      barrel(site, 14, 198, 0, of.teal);
    },
  },

  'port-container-depot': {
    plot: [7, 6],
    height: 202,
    looks: 3,
    build(site, look) {
      const tones = [of.rust, of.teal, of.denim, of.ochre, of.brick, of.olive, of.steel];
      const tone = (i: number): Ramp => tones[(i + look * 3) % tones.length]!;
      // Two layers along both sides, and a third where the stacks meet.
      const lying = (x: number, y: number, z: number, i: number): void => {
        const side = corrugated(92, 38, tone(i), 0.6, i + look).frame(0, 0, 92, 38, tone(i), -1);
        site.box(x, y, z, 92, 36, 38, { left: side, right: tone(i), top: corrugated(92, 36, tone(i), 0.3, i) });
      };
      lying(0, 0, 0, 0);
      lying(96, 0, 0, 1);
      container(site, 0, 40, 0, tone(2), 84, 38, 38);
      container(site, 0, 128, 0, tone(3), 62, 38, 38);
      lying(look === 1 ? 12 : 0, 0, 38, 4);
      if (look !== 2) container(site, 0, 42, 38, tone(5), 84, 38, 38);
      lying(44, look === 2 ? 40 : 38, 0, 6);
      sign(site, 'ลานตู้', 'left', 100, 36, 12, 50, 18, of.navy, light.paper);
      tips(site, 190, 192, 10, of.concrete);
      barrel(site, 204, 10, 0, of.coral);
      crate(site, 6, 198, 0, 16);
    },
  },

  'port-crane-control': {
    plot: [7, 6],
    height: 225,
    looks: 2,
    build(site, look) {
      const steel = look ? of.coral : of.amber;
      site.box(0, 0, 0, 186, 30, 42, {
        left: corrugated(186, 42, of.iron, 0.9, 70),
        right: of.iron,
        top: corrugated(186, 30, of.steel, 0.5, 2),
      });
      site.box(0, 30, 0, 28, 156, 42, {
        right: corrugated(156, 42, of.iron, 0.9, 71),
        left: of.iron,
        top: corrugated(28, 156, of.steel, 0.5, 3),
      });
      for (const [x, y] of [
        [44, 42],
        [104, 42],
        [44, 96],
        [104, 96],
      ] as const)
        site.pole([x, y, 0], [x + (74 - x) * 0.2, y + (69 - y) * 0.2, 112], 3, steel);
      for (const z of [26, 56, 86]) {
        site.pole([46, 94, z], [100, 94, z + 16], 1.5, steel);
        site.pole([102, 92, z], [102, 46, z + 16], 1.5, steel);
      }
      const cab = new Panel(64, 34, steel)
        .rect(4, 10, 56, 18, of.navy)
        .rect(22, 10, 2, 18, of.coal)
        .rect(42, 10, 15, 18, SOOT);
      site.box(42, 40, 112, 64, 58, 34, { left: cab, right: cab, top: of.coal });
      antenna(site, 74, 68, 146, 22);
      sign(site, look ? 'เครน 5' : 'เครน 3', 'left', 118, 30, 14, 56, 18, of.coal, light.paper);
      tips(site, 186, 186, 12, of.concrete);
      site.drum(204, 14, 0, 12, 10, of.wood, of.umber);
      site.drum(14, 200, 0, 10, 9, of.wood, of.umber);
    },
  },

  'port-radio-relay': {
    plot: [7, 6],
    height: 125,
    build(site) {
      // Low walls behind, and the mast well in front: it is the smallest house of the port.
      const wall = plaster(230, 7, of.concrete, 5);
      overgrow(wall, 0.31, 6);
      site.box(0, 0, 0, 230, 3, 7, { left: wall, right: of.concrete, top: of.concrete });
      site.box(0, 3, 0, 3, 213, 7, { right: wall, left: of.concrete, top: of.concrete });
      const hut = plaster(74, 34, of.olive, 7);
      door(hut, 10, 18, 30, of.coal);
      hut.rect(38, 12, 26, 14, of.navy, -1).frame(38, 12, 26, 14, of.iron);
      site.box(60, 36, 0, 74, 42, 34, { left: hut, right: of.olive, top: of.moss });
      const legs = [
        [150, 26],
        [184, 26],
        [184, 48],
      ] as const;
      const leg = ([x, y]: readonly [number, number], z: number): [number, number, number] => [
        x + ((172 - x) * z) / 96,
        y + ((38 - y) * z) / 96,
        z,
      ];
      for (const [i, foot] of legs.entries()) {
        site.pole(leg(foot, 0), leg(foot, 92), 1.7, of.coral);
        for (const z of [4, 28, 52]) site.pole(leg(foot, z), leg(legs[(i + 1) % 3]!, z + 24), 1, of.paper);
      }
      site.ball([172, 38, 94], 2.6, of.coral);
      dish(site, 84, 54, 34);
      dish(site, 116, 56, 34);
      site.box(14, 100, 0, 30, 46, 24, { left: of.iron, right: corrugated(46, 24, of.iron, 0.8, 4), top: of.steel });
      barrel(site, 20, 168, 0, of.teal);
      barrel(site, 18, 188, 0, of.coral);
      crate(site, 204, 8, 0, 16);
    },
  },

  'bangkoknoi-hospital': {
    plot: [10, 8],
    plots: [
      [10, 8],
      [8, 7],
    ],
    height: 335,
    looks: 2,
    build(site, look) {
      const [deep, thick, floor] = [62, 56, 58];
      const facade = (long: number, floors: number, seed: number): Panel => {
        const panel = plaster(long, floors * floor + 4, of.bone, seed);
        windows(panel, { floors, floor, sill: 12, w: 17, h: 34, step: 30, start: 10, how: dead(of.teal, seed) });
        for (let f = 1; f <= floors; f++) band(panel, f * floor - 2, 4, of.teal, -1);
        overgrow(panel, 0.5, seed);
        return panel;
      };
      const [across, down] = site.footprint;
      const line = (across + down) / 2;
      const tall = look ? 3 : 2;
      const [h, g] = [tall * floor + 4, 2 * floor + 4];
      const [right, aside] = [line - deep - 6, Math.min(down - 16, line - thick - 4)];
      const left = facade(right, tall, 80 + look);
      left.rect(112, 0, 42, 54, SOOT).frame(112, 0, 42, 54, of.teal);
      wings(site, {
        depth: [deep, thick],
        reach: [right, aside],
        height: [h, g],
        walls: [left, facade(aside - deep, 2, 82 + look)],
        ends: [of.bone, of.bone],
      });
      site.gable(-3, -3, h, right + 6, deep + 6, 30, ruined(tiles(of.teal, of.jade)), of.bone);
      site.gable(-3, deep, g, thick + 6, aside - deep + 4, 26, ruined(tiles(of.teal, of.jade)), of.bone, false);
      sign(site, look ? 'อาคารพักฟื้น' : 'โรงพยาบาลเก่า', 'left', 80, deep, 58, 112, 21, of.jade, light.paper);
      const cross = new Panel(26, 26, of.paper).rect(10, 4, 6, 18, of.coral).rect(4, 10, 18, 6, of.coral);
      site.box(28, deep + 2, h - 34, 26, 2, 26, { left: cross, right: of.paper, top: of.paper });
      tips(site, right, aside, 14, of.concrete);
      tree(site, right + 30, 14, 66);
      bush(site, 12, aside + 8, 9, of.moss);
    },
  },

  'bangkoknoi-shophouses': {
    plot: [7, 5],
    height: 214,
    looks: 3,
    build(site, look) {
      const tones = [of.amber, of.rose, of.sky, of.leaf, of.sand];
      const [deep, thick, h] = [50, 46, 92];
      const row = (houses: number, from: number, seed: number): Panel => {
        const panel = new Panel(houses * 42, h, of.plaster);
        for (let i = 0; i < houses; i++) {
          const [u, tone] = [i * 42, tones[(i + from + look) % tones.length]!];
          panel.rect(u, 0, 42, h, tone, -1).rect(u, 0, 2, h, of.paper, -1).rect(u, 46, 42, 3, of.paper, -1);
          shutter(
            panel,
            u + 5,
            0,
            32,
            42,
            (i + look) % 2 ? of.wood : of.iron,
            (i * 3 + look) % 4 === 1 ? 0.4 : 0,
            SOOT,
          );
          const how = dead(of.wood, seed);
          for (const k of [7, 23]) window(panel, u + k, 54, 12, 26, how(k, i));
        }
        overgrow(panel, 0.46, seed);
        return panel;
      };
      wings(site, {
        depth: [deep, thick],
        reach: [166, 168],
        height: [h, h],
        walls: [row(4, 0, 83 + look), row(3, 2, 86 + look)],
        ends: [tones[look]!, tones[look + 1]!],
      });
      site.gable(-3, -3, h, 172, deep + 6, 20, ruined(tin(of.rust, true)), of.plaster);
      site.gable(-3, deep, h, thick + 6, 122, 18, ruined(tin(look ? of.iron : of.rust, true)), of.plaster, false);
      site.awning(52, deep, 50, 40, 13, 7, (u) => [Math.floor(u / 6) % 2 ? of.coral : of.paper, -1]);
      sign(site, ['กาแฟโบราณ', 'ร้านยา', 'ร้านขายของ'][look]!, 'left', 98, deep, 48, 64, 17, of.umber, light.paper);
      site.pole([170, 8, 0], [170, 8, 96], 1.6, of.concrete);
      site.cable([170, 8, 92], [60, deep + 2, 84], 12);
      tips(site, 166, 168, 10, of.concrete);
      bush(site, 186, 10, 10, of.leaf);
      bush(site, 10, 186, 10, of.moss);
    },
  },

  'bangphlat-haven-exterior': {
    plot: [10, 8],
    height: 498,
    build(site) {
      haven(site, 0, 34, 214, 74, 328, false);
      const annex = plaster(74, 76, of.slate, 94);
      windows(annex, {
        floors: 1,
        floor: 70,
        sill: 24,
        w: 18,
        h: 27,
        step: 30,
        how: () => ({ frame: of.iron, lit: light.warm }),
      });
      site.box(216, 0, 0, 74, 33, 76, { left: annex, right: of.slate, top: of.iron });
      rim(site, 216, 0, 76, 74, 33, of.amber, 5);
      palm(site, 304, 8, 64);
    },
  },

  'bangkoknoi-haven-rear': {
    plot: [8, 6],
    height: 498,
    build(site) {
      haven(site, 0, 0, 150, 100, 350, true);
      const annex = plaster(70, 60, of.slate, 95);
      windows(annex, { floors: 1, floor: 60, sill: 18, w: 18, h: 27, step: 32, how: dead(of.iron, 96) });
      site.box(152, 0, 0, 70, 29, 60, { left: annex, right: of.slate, top: of.iron });
      site.box(0, 100, 0, 3, 44, 24, { right: corrugated(44, 24, of.iron, 0.8, 7), left: of.iron, top: of.iron });
      bush(site, 236, 6, 8, of.moss);
    },
  },

  'bangkoknoi-station': {
    plot: [9, 6],
    height: 207,
    build(site) {
      const [deep, thick, h] = [42, 40, 60];
      const left = bricks(222, h, of.rust);
      windows(left, { floors: 1, floor: 56, sill: 14, w: 18, h: 32, step: 34, start: 48, how: dead(of.paper, 90) });
      left.rect(116, 0, 28, 48, SOOT).frame(116, 0, 28, 48, of.paper);
      overgrow(left, 0.23, 91);
      const right = bricks(180, h, of.rust);
      windows(right, { floors: 1, floor: 56, sill: 14, w: 18, h: 32, step: 38, how: dead(of.paper, 92) });
      wings(site, {
        depth: [deep, thick],
        reach: [222, 222],
        height: [h, h - 10],
        walls: [left, right],
        ends: [of.rust, of.rust],
      });
      site.gable(-3, -3, h, 228, deep + 6, 18, ruined(tiles(of.slate, of.amber)), of.rust);
      site.gable(-3, deep, h - 10, thick + 6, 182, 16, ruined(tiles(of.slate, of.amber)), of.rust, false);
      // The platform roof, and the board that everybody knew.
      for (let x = 54; x < 214; x += 38) site.pole([x, deep + 16, 0], [x, deep + 16, 44], 1.8, of.umber);
      site.box(46, deep - 2, 44, 166, 22, 3, {
        left: of.umber,
        right: of.umber,
        top: corrugated(166, 22, of.rust, 0.6, 5),
      });
      sign(site, 'สถานีบางกอกน้อย', 'left', 62, deep + 18, 44, 124, 18, of.paper, light.night);
      tips(site, 222, 222, 10, of.concrete);
      bush(site, 240, 10, 10, of.moss);
      palm(site, 12, 240, 50);
    },
  },
};

/** The one house for miles that still has light. */
function haven(site: Site, x: number, y: number, w: number, d: number, h: number, rear: boolean): void {
  const floor = 46;
  const wall = (long: number, seed: number): Panel => {
    const panel = plaster(long, h, of.slate, seed);
    const random = chance(`haven${seed}`);
    for (let f = 1; f * floor + 36 < h; f++) {
      band(panel, f * floor - 2, 4, of.amber);
      for (let u = 9; u < long - 20; u += 27) {
        const roll = random();
        window(panel, u, f * floor + 9, 18, 27, {
          frame: of.iron,
          lit: roll < 0.34 ? light.warm : roll < 0.5 ? light.lamp : undefined,
          curtain: roll < 0.16 ? of.coral : undefined,
        });
      }
    }
    return panel;
  };
  const left = wall(w, rear ? 91 : 90);
  if (rear) shutter(left, 8, 0, 30, 40, of.iron);
  else {
    left.rect(4, 0, 36, 44, light.warm).frame(4, 0, 36, 44, of.iron).rect(21, 0, 2, 44, of.iron);
    for (const [u, tone, open] of [
      [54, of.teal, 0.9],
      [106, of.coral, 0.9],
      [158, of.amber, 0.4],
    ] as const)
      shutter(left, u, 0, 40, 40, tone, open);
  }
  site.box(x, y, 0, w, d, h, { left, right: wall(d, 92), top: of.slate });
  rim(site, x, y, h, w, d, of.amber, 7);
  const front = y + d;
  if (rear) {
    // The fire escape goes down the wall in turns.
    for (let f = 1; f * floor < h; f++) {
      site.box(x + 48, front, f * floor + 2, 84, 14, 3, of.rust);
      railing(site, 'left', x + 48, front + 13, f * floor + 5, 84, 12, of.rust);
      const [a, b] = f % 2 ? [56, 120] : [120, 56];
      site.pole([x + a, front + 8, f * floor + 4], [x + b, front + 8, (f - 1) * floor + 4], 2, of.coral);
    }
  } else {
    sign(site, 'ศูนย์พักพิงบางพลัด', 'left', x + 50, front, 50, 158, 28, of.navy, light.lamp);
    neon(site, 'ปลอดภัย', x + 10, front, 104, 130, light.jade);
    for (const [u, f, seed] of [
      [62, 3, 1],
      [116, 4, 2],
      [142, 6, 3],
    ] as const) {
      balcony(site, 'left', x + u, front - 1, f * floor + 4, 50, of.concrete, of.teal);
      laundry(site, 'left', x + u + 2, front + 8, f * floor + 36, 44, seed + 90);
    }
  }
  tank(site, x + 24, y + 26, h, of.sky);
  tank(site, x + 50, y + 26, h, of.sky);
  dish(site, x + w - 30, y + d - 24, h);
}

const banner = (text: string, w: number, h: number): Panel => {
  const cloth = new Panel(w, h, of.paper);
  for (let u = 0; u < w; u += 9) cloth.shade(u, 0, 2, h, -1);
  write(cloth, text, 0, 0, w, h, of.brick);
  return cloth;
};
