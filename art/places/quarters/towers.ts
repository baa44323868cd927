/*
 * Fills the `TOWERS` record with a civic block, a metro station and a court, each built by a
 * function that `siteOf` calls with a fresh `Site`. Panels are painted first, then set on boxes,
 * and what stands on a roof or deck takes its z from the heights below it. The civic block and the
 * court get their main volumes from `wings`, while the station stacks piers, deck and train
 * itself.
 */
import { chance } from '../../kit/chance.ts';
import { light, of } from '../../kit/palette.ts';
import { overgrow, plaster, tiles } from '../facade.ts';
import { antenna, bush, dish, sign, tree } from '../fittings.ts';
import { burnt, dead, ruined, SOOT, windows } from '../derelict.ts';
import { Panel } from '../panel.ts';

import { type Quarter, rim, tips, wings } from './quarter.ts';

/** Offices, court and stations between the towers. */
export const TOWERS: Record<string, Quarter> = {
  'nonthaburi-civic': {
    plot: [7, 6],
    height: 335,
    looks: 2,
    build(site, look) {
      const [deep, thick] = [58, 52];
      const [tall, lower] = look ? [206, 176] : [208, 150];
      const fins = look ? of.sand : of.paper;
      // Draws one random number for each window, so a change to the loops or their order hands the
      // numbers to other windows. About 22 in 100 become black holes without a glint.
      const facade = (long: number, h: number, seed: number): Panel => {
        const panel = new Panel(long, h, fins);
        const random = chance(`tower${seed}`);
        for (let u = 5; u < long - 12; u += 19)
          for (let v = 10; v < h - 20; v += 22) {
            const gone = random() < 0.22;
            panel.rect(u, v, 12, 18, gone ? SOOT : of.denim, gone ? 0 : -1);
            if (!gone) panel.rect(u + 1, v + 11, 3, 5, of.sky, -1);
          }
        // Comes after the windows because it may cut across them: on the wall of 208 the top row
        // reaches from 186 to 204, and this band starts at 198.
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
      // The track runs on piers along the far side, with a train on it.
      for (const x of [20, 90, 160])
        site.box(x, 12, 0, 16, 24, 46, { left: plaster(16, 46, of.concrete, x), right: of.concrete, top: of.concrete });
      const deck = plaster(190, 10, of.concrete, 8).rect(0, 5, 190, 3, line);
      // The heights build on each other: piers of 46 carry a deck of 10, so the train has to stand
      // at 56.
      site.box(0, 4, 46, 190, 40, 10, { left: deck, right: of.concrete, top: of.slate });
      const train = new Panel(150, 26, of.silver).rect(0, 4, 150, 4, line);
      for (let u = 5; u < 142; u += 14) train.rect(u, 11, 10, 11, u % 4 ? of.navy : SOOT, -1);
      site.box(30, 14, 56, 150, 18, 26, { left: train, right: of.silver, top: of.steel });
      const hall = plaster(140, 46, of.denim, 9 + look);
      windows(hall, { floors: 1, floor: 46, sill: 14, w: 22, h: 22, step: 34, how: dead(of.silver, 10 + look) });
      site.box(0, 44, 0, 40, 140, 46, { right: hall, left: of.denim, top: of.slate });
      rim(site, 0, 44, 46, 40, 140, line, 4);
      // Stairs to the platform.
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
      // The dark ground of the colonnade starts at 44, the thickness of the other wing, which
      // hides the wall before that point. It must be painted before the doorway and the columns.
      left.rect(44, 0, 134, h - 12, of.umber, -1);
      left.rect(96, 0, 30, 74, SOOT).frame(96, 0, 30, 74, of.amber, -1);
      // Six columns, from 46 to 156, are painted over the doorway and so stand in front of it.
      // Capital and base reach 2 beyond the shaft on both sides.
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
      // Three steps go down into the yard, 9, 6 and 3 high. They share their start at x 74, and
      // each is 4 shorter than the one behind it.
      for (let i = 0; i < 3; i++) site.box(74, deep + i * 4, 0, 74 - i * 4, 4, 9 - i * 3, of.paper);
      tips(site, 178, 184, 12, of.paper);
      tree(site, 204, 12, 56);
      bush(site, 12, 204, 10, of.olive);
    },
  },
};
