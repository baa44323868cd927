/*
 * Draws a mall and a bus station, with look choosing ramps, seeds and some sign text. The mall
 * paints its two long walls through one local function that rolls each shop front, then passes
 * them to wings. The station is put together from separate boxes: two halls in a corner, then
 * posts, a bus and flat roofs over the bays. Post height and roof height are separate literals
 * that have to agree.
 */
import { chance } from '../../kit/chance.ts';
import { light, of } from '../../kit/palette.ts';
import { corrugated, overgrow, plaster, shutter } from '../facade.ts';
import { bush, rubble, sign } from '../fittings.ts';
import { dead, SOOT, windows } from '../derelict.ts';
import { Panel } from '../panel.ts';

import { type Quarter, rim, tips, wings } from './quarter.ts';

/** The mall and the bus stations around the market. */
export const MARKET: Record<string, Quarter> = {
  'rangsit-mall': {
    plot: [7, 6],
    height: 228,
    looks: 2,
    build(site, look) {
      const [deep, thick, h] = [52, 48, 100];
      const front = (long: number, seed: number): Panel => {
        const panel = plaster(long, h, of.concrete, seed);
        const random = chance(`mall${seed}`);
        // The bound leaves room for a whole shop front. At a length of 182 the shops start at 8,
        // 42, 76, 110 and 144, and the last sign board ends at column 173.
        for (let u = 8; u < long - 26; u += 34) {
          // Three draws are made per shop, in the order ramp, window, boards; adding or moving one
          // changes the later shops. A draw of 0.6 gives index 2, amber.
          const shop = [of.coral, of.teal, of.amber, of.violet][Math.floor(random() * 4)]!;
          panel.rect(u, 0, 28, 36, random() < 0.5 ? SOOT : of.navy, -1).frame(u, 0, 28, 36, of.steel);
          panel.rect(u - 2, 37, 32, 8, shop, -1).rect(u + 2, 40, 14, 2, of.paper);
          // The boards reach 2 past the window on both sides and come after its frame, so they
          // cross over it.
          if (random() < 0.5) for (const v of [10, 22]) panel.rect(u - 2, v, 32, 4, of.wood);
        }
        panel.rect(0, 50, long, 3, of.coral);
        overgrow(panel, 0.34, seed);
        return panel;
      };
      // Seeds are 58 and 60 for look 0, and 59 and 61 for look 1, so the two walls do not share
      // one.
      const left = front(182, 58 + look);
      wings(site, {
        depth: [deep, thick],
        reach: [182, 186],
        height: [h, h - 14],
        walls: [left, front(134, 60 + look)],
        ends: [of.concrete, of.concrete],
      });
      rim(site, 0, 0, h, 182, deep, of.coral);
      // The side wing is 14 lower, so its rim needs h - 14 as well or it would float above the
      // roof.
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
      // These boxes stand on the front wing: z is its height, and y from 16 to 36 stays within its
      // depth of 52.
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
      // Roofs over the bays, and a bus.
      for (const x of [50, 100, 150]) site.pole([x, 74, 0], [x, 74, 76], 2, of.steel);
      // The posts end at 76, where the roof slabs begin. Raising the roofs means changing both.
      for (const y of [110, 160]) site.pole([66, y, 0], [66, y, 76], 2, of.steel);
      const bus = new Panel(100, 46, look ? of.coral : of.orange);
      bus.rect(0, 12, 100, 5, of.paper);
      // Of the starts 6, 22, 38, 54, 70 and 86, those divisible by 3 are 6 and 54, so these two
      // windows are dark with SOOT. Panes of 13 every 16 cells leave bars of 3.
      for (let u = 6; u < 90; u += 16) bus.rect(u, 22, 13, 17, u % 3 ? of.navy : SOOT, -1);
      for (const u of [16, 76]) bus.rect(u - 6, 0, 13, 8, of.coal, -1);
      site.box(58, 32, 2, 100, 28, 46, { left: bus, right: look ? of.coral : of.orange, top: of.paper });
      site.box(-2, 10, 76, 168, 58, 4, { left: roofTone, right: roofTone, top: corrugated(168, 58, of.steel, 0.5, 5) });
      // Starts at y = 68, where the first slab ends (10 + 58), at the same height, so the two form
      // one corner roof without overlapping.
      site.box(-2, 68, 76, 62, 104, 4, { left: roofTone, right: roofTone, top: corrugated(62, 104, of.steel, 0.6, 6) });
      sign(site, 'สถานีขนส่งบางกอกน้อย', 'left', 14, 68, 79, 140, 20, of.navy, light.paper);
      tips(site, 176, 166, 12, of.concrete);
      for (const x of [186, 204]) site.box(x, 6, 0, 12, 12, 10, of.wood);
      bush(site, 12, 196, 9, of.moss);
    },
  },
};
