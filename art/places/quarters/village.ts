/*
 * Fills the `VILLAGE` record with a hospital, a row of shophouses and a station, each made of two
 * wings with ruined roofs and a few things in the yard. The wall panels are painted completely
 * before `wings` takes them, and roofs, signs and low walls then reuse the same depths and
 * heights. The hospital alone measures its site, because its plot differs from look to look; the
 * other two work with fixed lengths.
 */
import { light, of } from '../../kit/palette.ts';
import { band, bricks, corrugated, overgrow, plaster, shutter, tiles, tin, window } from '../facade.ts';
import { bush, palm, sign, tree } from '../fittings.ts';
import { dead, ruined, SOOT, windows } from '../derelict.ts';
import { Panel } from '../panel.ts';

import { type Quarter, tips, wings } from './quarter.ts';

/** Hospital, shophouses and station of the old community. */
export const VILLAGE: Record<string, Quarter> = {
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
      // Taken from the site and not from `plot`, since the first look has 10 by 8 tiles and the
      // second 8 by 7. Half the sum is 9 or 7.5 tiles.
      const [across, down] = site.footprint;
      const line = (across + down) / 2;
      const tall = look ? 3 : 2;
      const [h, g] = [tall * floor + 4, 2 * floor + 4];
      // Subtracting the wing's own depth keeps it short of the line on which `tips` ends, 4 before
      // `line`. That leaves 64 for the low wall on the right. The left wing also stays 16 inside
      // the plot.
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
          // `from` lets the second row start two colours later, and `look` shifts both rows. House
          // 2 of that row in look 1 gets (2 + 2 + 1) % 5 = 0, amber.
          const [u, tone] = [i * 42, tones[(i + from + look) % tones.length]!];
          panel.rect(u, 0, 42, h, tone, -1).rect(u, 0, 2, h, of.paper, -1).rect(u, 46, 42, 3, of.paper, -1);
          // The fraction is 0.4 for one house of the long row in each look: the fourth, the first
          // and the second. In the short row look 0 has none, as it lacks a fourth house.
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
      // `look + 1` is at most 3, so both end colours exist among the five tones. A look beyond 3
      // would break the second `!`.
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

  'bangkoknoi-station': {
    plot: [9, 6],
    height: 207,
    build(site) {
      const [deep, thick, h] = [42, 40, 60];
      const left = bricks(222, h, of.rust);
      // The windows start at 48 because the other wing, 40 thick, covers the beginning of this
      // wall. The doorway is painted afterwards and replaces whatever lies under it.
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
      // The platform roof, and the station's sign.
      for (let x = 54; x < 214; x += 38) site.pole([x, deep + 16, 0], [x, deep + 16, 44], 1.8, of.umber);
      // The roof lies on the posts, which are 44 high, and begins 2 inside the wall so that no gap
      // shows between them.
      site.box(46, deep - 2, 44, 166, 22, 3, {
        left: of.umber,
        right: of.umber,
        top: corrugated(166, 22, of.rust, 0.6, 5),
      });
      sign(site, 'สถานีบางพลัด', 'left', 62, deep + 18, 44, 124, 18, of.paper, light.night);
      tips(site, 222, 222, 10, of.concrete);
      bush(site, 240, 10, 10, of.moss);
      palm(site, 12, 240, 50);
    },
  },
};
