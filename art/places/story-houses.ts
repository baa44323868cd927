/*
 * Holds the recipes for five enterable houses, looked up by name, each in two or three looks. A
 * build paints a left and a right wall panel, hangs them on a box set in by one pixel, then adds
 * the roof edge or gable and any fittings, and returns the undeveloped Site. Because of the inset,
 * column u of a left panel lies at x = u + 1, while a right panel counts back from the near
 * corner. Painting order matters, since openings go over the finished wall.
 */
import type { Ramp } from '../kit/color.ts';
import { of } from '../kit/palette.ts';
import { burnt, dead, neglected, ruined, SOOT, windows } from './derelict.ts';
import { band, corrugated, overgrow, planks, plaster, shutter, tin } from './facade.ts';
import { cooler, dish, sign, tank } from './fittings.ts';
import type { Panel } from './panel.ts';
import { Site } from './site.ts';

/** Houses with quests behind their doors. The game knows the doors' positions in the pictures, so they must stay. */

export interface StoryHouse {
  /**
   * How many looks there are. Valid values for build run from 0 to looks - 1; the lists indexed by
   * look have no fallback, so raising this number means extending them too.
   */
  looks: number;
  build: (look: number) => Site;
}

/** A doorway without a door. */
const doorway = (panel: Panel, u: number, w: number, h: number, frame: Ramp): void =>
  void panel
    .rect(u - 2, 0, w + 4, h + 3, frame, -1)
    .rect(u, 0, w, h, SOOT)
    .rect(u + w - 4, 0, 4, h - 2, frame);

/**
 * Edges only the two far sides of the roof, at low y and low x. A rim on the near sides would
 * stand in front of the roof and hide part of it.
 */
function parapet(site: Site, w: number, d: number, h: number, tone: Ramp, high = 5): void {
  site.box(1, 1, h, w - 2, 3, high, tone);
  site.box(1, 1, h, 3, d - 2, high, tone);
}

export const STORY_HOUSES: Record<string, StoryHouse> = {
  'latkrabang-cargo-office': {
    looks: 3,
    build(look) {
      const [w, d, h, floor] = [98, 82, 138, 46];
      const site = new Site(w, d, 170);
      const [wall, trim] = [
        [of.sand, of.teal],
        [of.concrete, of.orange],
        [of.plaster, of.brick],
      ][look]! as [Ramp, Ramp];
      // Paints what both walls share, at either length. The bands at 44 and 90 lie across the
      // floor lines at 46 and 92, so they have to move if the floor height changes.
      const facade = (long: number, seed: number): Panel => {
        const panel = plaster(long, h, wall, seed);
        windows(panel, {
          from: 1,
          floors: 3,
          floor,
          sill: 13,
          w: 15,
          h: 23,
          step: 23,
          start: 7,
          how: dead(trim, seed),
        });
        for (const v of [44, 90]) band(panel, v, 3, trim);
        return panel;
      };
      const left = facade(w - 2, 43 + look);
      // The frame reaches 38 + 3 = 41, just below the band at 44. On the finished site the opening
      // spans x 29 to 53.
      doorway(left, 28, 24, 38, trim);
      shutter(left, 62, 8, 28, 26, of.iron, 0.4, SOOT);
      // Across the three looks the left wall uses seeds 43 to 45 and this one 46 to 48, so the two
      // never share a seed.
      const right = facade(d - 2, 46 + look);
      overgrow(right, 0.4, 45 + look);
      site.box(1, 1, 0, w - 2, d - 2, h, { left, right, top: neglected(w - 2, d - 2, of.slate, look) });
      parapet(site, w, d, h, trim);
      tank(site, 30, 30, h - 8, of.sky);
      cooler(site, 'right', w - 4, 18, 50);
      cooler(site, 'right', w - 4, 50, 96);
      return site;
    },
  },

  'bangkhen-canteen': {
    looks: 2,
    build(look) {
      const [w, d, h] = [150, 52, 56];
      const site = new Site(w, d, 100);
      const wall = look ? of.ochre : of.leaf;
      const left = planks(w - 2, h, wall);
      for (const [u, wide] of [
        [4, 40],
        [76, 66],
      ] as const) {
        left.rect(u, 16, wide, 28, SOOT).rect(u - 2, 12, wide + 4, 4, of.paper, -1);
        // The bound keeps each 9-wide block inside its opening: the last k allowed is u + wide -
        // 9. The first opening gets blocks at 8 and 22, the second at 80, 94, 108 and 122.
        for (let k = u + 4; k < u + wide - 8; k += 14)
          left.rect(k, 16, 9, 9, of.umber, -1).rect(k + 5, 25, 2, 3, of.umber);
      }
      left.rect(92, 22, 46, 5, of.wood).rect(90, 34, 50, 4, of.wood, -1);
      // Has to follow the openings, because the first one's sill runs through column 45, where
      // this door frame begins.
      doorway(left, 47, 22, 44, of.wood);
      overgrow(left, 0.24, 4 + look);
      const right = planks(d - 2, h, wall);
      right.rect(14, 18, 24, 22, SOOT);
      site.box(1, 1, 0, w - 2, d - 2, h, { left, right, top: of.umber });
      // The gable covers the full footprint, one pixel beyond the walls on each side, and its
      // ridge runs along x at 56 + 30 = 86. The triangular end takes the wall's colour, so it
      // reads as a continuation of it.
      site.gable(0, 0, h, w, d, 30, ruined(tin(look ? of.iron : of.orange, true)), wall);
      return site;
    },
  },

  'donmueang-ground-ops': {
    looks: 3,
    build(look) {
      const [w, d, h] = [138, 61, 90];
      const site = new Site(w, d, 110);
      const wall = [of.amber, of.steel, of.orange][look]!;
      const left = corrugated(w - 2, h, wall, 0.8, 56 + look);
      windows(left, {
        from: 1,
        floors: 2,
        floor: 46,
        sill: 12,
        w: 17,
        h: 22,
        step: 22,
        start: 6,
        how: dead(of.slate, 5 + look),
      });
      doorway(left, 40, 24, 40, of.slate);
      // Ground-floor openings are placed by hand here to leave room for the door frame, which
      // takes columns 38 to 65.
      left
        .rect(8, 12, 22, 20, SOOT)
        .rect(76, 12, 24, 20, of.navy, -1)
        .rect(106, 12, 22, 20, SOOT)
        .rect(104, 20, 26, 4, of.wood);
      band(left, 44, 5, of.coal);
      const right = corrugated(d - 2, h, wall, 0.8, 59 + look);
      windows(right, {
        floors: 2,
        floor: 46,
        sill: 12,
        w: 17,
        h: 22,
        step: 26,
        start: 7,
        how: dead(of.slate, 8 + look),
      });
      band(right, 44, 5, of.coal);
      site.box(1, 1, 0, w - 2, d - 2, h, { left, right, top: neglected(w - 2, d - 2, of.slate, look) });
      parapet(site, w, d, h, of.coal, 4);
      dish(site, 50, 22, h);
      return site;
    },
  },

  'rangsit-canal-shophouse': {
    looks: 3,
    build(look) {
      const [w, d, h, floor] = [105, 76, 148, 49];
      const site = new Site(w, d, 180);
      const wall = [of.teal, of.rose, of.amber][look]!;
      const facade = (long: number, seed: number): Panel => {
        const panel = plaster(long, h, wall, seed);
        windows(panel, {
          from: 1,
          floors: 3,
          floor,
          sill: 13,
          w: 14,
          h: 26,
          step: 24,
          start: 8,
          how: dead(of.paper, seed),
        });
        for (const v of [46, 95]) band(panel, v, 4, of.paper, -1);
        // Growth is added before the shutters and the doorway, so on the left wall those are
        // painted over it.
        overgrow(panel, 0.3, seed);
        return panel;
      };
      const left = facade(w - 2, 63 + look);
      shutter(left, 4, 0, 30, 40, of.iron);
      shutter(left, 72, 0, 28, 40, of.iron, 0.4, SOOT);
      doorway(left, 41, 24, 40, of.wood);
      if (look === 1) burnt(left, 56, 62, 14);
      site.box(1, 1, 0, w - 2, d - 2, h, {
        left,
        right: facade(d - 2, 66 + look),
        top: neglected(w - 2, d - 2, of.slate, look),
      });
      parapet(site, w, d, h, of.paper, 8);
      // Gold shop, Thai cloth or Chinese medicine, in the order of the looks. The sign's d - 1 is
      // the plane of the left wall.
      sign(site, ['ร้านทอง', 'ผ้าไทย', 'ยาจีน'][look]!, 'left', 54, d - 1, 41, 46, 15, of.brick, of.amber);
      cooler(site, 'right', w - 4, 20, 56);
      cooler(site, 'right', w - 4, 46, 100);
      return site;
    },
  },

  'pathumthani-industrial-office': {
    looks: 3,
    build(look) {
      const [w, d, h] = [114, 101, 112];
      const site = new Site(w, d, 140);
      const wall = [of.concrete, of.khaki, of.steel][look]!;
      const facade = (long: number, seed: number): Panel => {
        const panel = plaster(long, h, wall, seed);
        for (const v of [46, 80]) {
          panel.rect(3, v, long - 7, 22, of.navy, -1);
          for (let u = 3; u < long - 6; u += 13) {
            panel.rect(u, v, 2, 22, wall);
            // Darkens panes by arithmetic rather than chance, so a look comes out the same each
            // time. One step of 13 raises the remainder by 1, which gives two dark panes in every
            // five. With seed 67 and v 46, u 3 gives 134 % 5 = 4 and stays navy, while u 16 gives
            // 225 % 5 = 0 and turns to soot.
            if ((u * 7 + v + seed) % 5 < 2) panel.rect(u + 2, v, 11, 22, SOOT);
          }
        }
        overgrow(panel, 0.36, seed);
        return panel;
      };
      const left = facade(w - 2, 67 + look);
      doorway(left, 32, 24, 36, of.steel);
      left.rect(62, 8, 42, 24, SOOT).rect(60, 18, 46, 4, of.wood);
      // Amber and coal alternate every 5 pixels. Drawn after the doorway, the stripe covers the
      // top row of its frame, at 38.
      for (let u = 0; u < w; u += 10) left.rect(u, 38, 5, 4, of.amber).rect(u + 5, 38, 5, 4, of.coal);
      site.box(1, 1, 0, w - 2, d - 2, h, {
        left,
        right: facade(d - 2, 70 + look),
        top: neglected(w - 2, d - 2, of.slate, look),
      });
      parapet(site, w, d, h, wall, 6);
      // Stands directly on the roof, since its base is h, and is clear of the parapet on the far
      // edges.
      site.box(40, 40, h, 26, 20, 7, of.steel);
      return site;
    },
  },
};
