/*
 * Draws the university and a block of flats, both as two wings with painted walls. A local facade
 * function paints each long wall from a length and a seed; doors and burns are added to the
 * finished panel before wings receives it. Roofs, towers, balconies and signs follow, placed from
 * the wall height and wing depth. The look selects ramps and, for the flats, the number of floors.
 */
import { light, of } from '../../kit/palette.ts';
import { band, door, overgrow, plaster, tiles } from '../facade.ts';
import { antenna, balcony, bush, laundry, palm, sign, tank, tree } from '../fittings.ts';
import { burnt, dead, ruined, SOOT, windows } from '../derelict.ts';
import { Panel } from '../panel.ts';

import { banner, type Quarter, rim, tips, wings } from './quarter.ts';

/** The university and its flats. */
export const CAMPUS: Record<string, Quarter> = {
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
        // Piers go over the dark strip, leaving the arches between them. For u = 28 the pier
        // covers columns 28 to 35 and its cap 26 to 37; at u = 0 the cap starts at -2 and the
        // panel drops the cells outside.
        for (let u = 0; u < long; u += 28)
          panel
            .rect(u, 0, 8, 56, wall)
            .rect(u, 0, 1, 56, wall, -1)
            .rect(u - 2, 52, 12, 4, wall, 1);
        // The band begins at row 56, directly above the piers, whose top row is 55.
        band(panel, 56, 6, trim);
        overgrow(panel, 0.27, seed);
        return panel;
      };
      // Seeds are 48 and 50 for look 0, and 49 and 51 for look 1, so no two of these walls share
      // one.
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
      // The roof starts at -3 and is 6 longer and deeper than the wing, which gives eaves of 3 on
      // all sides.
      site.gable(-3, -3, h, 194, deep + 6, 26, roof, wall);
      site.gable(-3, deep, h, thick + 6, 146, 24, roof, wall, false);
      // A clock tower where the wings meet.
      const clock = plaster(34, 70, wall, 3);
      clock.rect(6, 40, 22, 22, trim).rect(8, 42, 18, 18, of.bone, 1).rect(16, 50, 2, 8, SOOT).rect(16, 50, 7, 2, SOOT);
      site.box(26, 28, h, 34, 34, 42, { left: clock, right: clock, top: trim });
      // The tower is 42 high, so its roof starts at h + 42. Its base of 42 over a shaft of 34
      // overhangs by 4.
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
      // The list needs one ramp for each of the three looks; the assertion hides a missing entry
      // from the type checker.
      const wall = [of.rose, of.sand, of.sky][look]!;
      const [deep, thick, floor] = [54, 50, 49];
      // Look 1 has four floors in both wings. The others drop the side wing to three, giving
      // heights of 202 and 153.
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
      // Row 2 * 49 + 9 = 107 is the window sill of floor 2, so the burn begins at a window.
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
      // Floors count from 0 at the ground, so tall - 1 is the top one. Laundry hangs 30 above its
      // balcony.
      for (const [u, f] of [
        [62, 1],
        [122, 2],
        [92, tall - 1],
      ] as const) {
        balcony(site, 'left', u, deep - 1, f * floor + 4, 40, wall, of.iron);
        laundry(site, 'left', u + 2, deep + 8, f * floor + 34, 34, u + look);
      }
      // Floors 1 and 2 exist in each look, since the side wing has at least three.
      for (const [y, f] of [
        [66, 1],
        [110, 2],
      ] as const)
        balcony(site, 'right', thick - 1, y, f * floor + 4, 36, wall, of.iron);
      // A banner that calls for help.
      site.box(64, deep, h - 30, 66, 1, 22, { left: banner('ช่วยด้วย', 66, 22), right: of.paper, top: of.paper });
      tank(site, 110, 26, h);
      tank(site, 140, 26, h);
      antenna(site, 70, 20, h, 20);
      tips(site, 180, 184, 12, of.concrete);
      palm(site, 208, 10, 62);
      bush(site, 10, 206, 10, of.moss);
    },
  },
};
